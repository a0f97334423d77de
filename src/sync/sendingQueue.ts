import type { HeldFor } from "@/core/errors";

/** What the queues of steps and of photos ask of an item. */
export interface QueueItem {
  /** Made by the caller; unique. */
  id: string;
  userId: string;
  requestId: string;
  status: string;
  /** Tries begun since the item was queued, read from its file or set going again by hand. */
  attempts: number;
  /** When the first call that may have brought it to the server began, by the server's clock. Only steps tell. */
  triedAt?: string;
  /** Why the item waits or was refused. */
  error?: string;
  /** It waits for this, as `error` tells, and not for a network. */
  heldFor?: HeldFor;
}

interface ListOptions<Item> {
  /** Called before the listeners when an item has come, gone, been refused or been set going after a refusal. */
  persist?: (items: Item[]) => void;
}

/** An item that is to be sent, without what an earlier try left on it. */
export function toSend<Item extends QueueItem>(item: Item, attempts: number): Item {
  return { ...item, status: "pending", attempts, error: undefined, heldFor: undefined };
}

/**
 * An ordered list that sends its items one at a time, for the user who queued them. An item is replaced, never
 * altered: whoever holds one can tell by its identity whether anything has happened to it since.
 */
export abstract class SendingQueue<Item extends QueueItem> {
  protected items: readonly Item[] = [];
  protected userId: string | null = null;
  private running = false;
  private run: Promise<void> = Promise.resolve();
  private persisted: string | null = null;
  private readonly listeners = new Set<() => void>();

  protected constructor(private readonly list: ListOptions<Item>) {}

  /** The item to send now. */
  protected abstract next(): Item | undefined;
  protected abstract deliver(item: Item): Promise<void>;

  /** Copies of the items of all users, in order. */
  snapshot(): Item[] {
    return this.items.map((item) => ({ ...item }));
  }

  /** Copies of one request's items, of all users, in order. */
  forRequest(requestId: string): Item[] {
    return this.ofRequest(requestId).map((item) => ({ ...item }));
  }

  // Hundreds may wait, and each try asks about them. Whoever only looks needs no copies.

  all(): readonly Item[] {
    return this.items;
  }

  ofRequest(requestId: string): readonly Item[] {
    return this.items.filter((item) => item.requestId === requestId);
  }

  /** Calls back after every change; gives the function that ends it. */
  subscribe(listener: () => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  /** Takes in the items read from the file. */
  restore(stored: readonly Item[]): void {
    const known = new Set(this.items.map((item) => item.id));
    const restored = stored
      .filter((item) => !known.has(item.id))
      .map((item) => (item.status === "failed" ? { ...item } : toSend(item, 0)));
    this.items = [...this.items, ...restored];
    this.persisted = null;
    this.emit();
    void this.drain();
  }

  /** Says whose items go. Without a user nothing does. */
  setUser(userId: string | null | undefined): void {
    this.userId = userId ?? null;
    void this.drain();
  }

  /** Tries the waiting items again at once. */
  kick(): void {
    this.change(
      (item) => item.status === "waiting",
      (item) => toSend(item, item.attempts),
    );
    void this.drain();
  }

  /** Sends what may go, and completes when it was tried. A running drain also picks up what becomes free meanwhile. */
  drain(): Promise<void> {
    if (!this.running && this.userId !== null) {
      this.running = true;
      this.run = this.sendAll();
    }
    return this.run;
  }

  emit(): void {
    // After a restart all but refused items start anew, so the file need not follow each of their tries.
    const kept = this.items
      .map(({ id, status, triedAt }) => `${id} ${status === "failed"} ${triedAt}`)
      .join();
    if (kept !== this.persisted) {
      this.persisted = kept;
      this.list.persist?.(this.snapshot());
    }
    for (const listener of [...this.listeners]) listener();
  }

  /** Replaces the items that a test picks, and tells of it when there were any. */
  protected change(picks: (item: Item) => boolean, next: (item: Item) => Item): void {
    if (!this.items.some(picks)) return;
    this.items = this.items.map((item) => (picks(item) ? next(item) : item));
    this.emit();
  }

  private async sendAll(): Promise<void> {
    try {
      for (let item = this.next(); item; item = this.next()) await this.deliver(item);
    } finally {
      this.running = false;
    }
  }

  protected replace(item: Item, next: Item): Item {
    this.items = this.items.map((other) => (other.id === item.id ? next : other));
    return next;
  }

  protected drop(item: Item): void {
    this.items = this.items.filter((other) => other.id !== item.id);
  }
}
