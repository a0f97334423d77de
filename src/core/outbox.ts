import { documentFile, readJson, writeText } from "@/device/files";
import { isHeldUntilUserActs, isTemporaryError, statusOf } from "./errors";

export interface OutboxOptions<Item> {
  /** Completes when the server took the item. */
  send(item: Item): Promise<unknown>;
  /** Whether the item stays for a later try; otherwise the server refused it for good. */
  isTemporary(error: unknown): boolean;
  /** Reads what an earlier run left. */
  load(): Promise<unknown>;
  /** Keeps the whole list. */
  persist(items: Item[]): Promise<void>;
  max: number;
  /** Says no to an item that may not go now, such as another user's. */
  ready?(item: Item): boolean;
  isRepeat?(last: Item, next: Item): boolean;
  /** Called for each item that leaves: sent, refused, or pushed out by newer ones. */
  onRemoved?(item: Item): void;
}

/** A list that could not be written, for want of space as a rule, is tried again after so long. */
const REWRITE_MS = 30_000;

/** What users made on the phone and the server must still get: in order, one at a time, the newest `max` of them. */
export class Outbox<Item extends object> {
  private items: readonly Item[] = [];
  private readonly listeners = new Set<() => void>();
  private flushing = false;
  private restoring: Promise<void> | undefined;
  private isRestored = false;
  private written: Promise<void> = Promise.resolve();

  constructor(private readonly options: OutboxOptions<Item>) {}

  /** A copy of the list, oldest first; the same one until something changes. */
  readonly pending = (): readonly Item[] => this.items;

  /** Calls back after every change; gives the function that ends it. */
  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  /** Reads the stored items, once. Until then nothing is written: it would erase them. */
  readonly start = (): Promise<void> => {
    this.restoring ??= this.options.load().then(
      (stored) => this.restore(stored),
      () => this.restore(null),
    );
    return this.restoring;
  };

  add(item: Item): void {
    if (!this.append(item)) return;
    this.changed();
    void this.start();
  }

  /** Sends what may go. A temporary failure ends the pass, so that the order holds. */
  async flush(): Promise<void> {
    if (this.flushing) return;
    this.flushing = true;
    await this.start();
    for (const item of this.items) {
      if (!this.items.includes(item) || this.options.ready?.(item) === false) continue;
      const failure = await this.options.send(item).then(
        () => null,
        (error: unknown) => ({ error }),
      );
      if (failure && this.options.isTemporary(failure.error)) break;
      // A newer item may have pushed it out meanwhile.
      if (!this.items.includes(item)) continue;
      this.items = this.items.filter((other) => other !== item);
      this.options.onRemoved?.(item);
      this.changed();
    }
    this.flushing = false;
  }

  /** Completes when everything added so far is on the phone, as far as it can be written. */
  async stored(): Promise<void> {
    await this.start();
    await this.written;
  }

  private restore(stored: unknown): void {
    const early = this.items;
    const known = Array.isArray(stored) ? stored.filter((item) => typeof item === "object" && item) : [];
    this.items = known.slice(-this.options.max);
    this.isRestored = true;
    for (const item of early) this.append(item);
    if (early.length > 0) this.changed();
    else this.emit();
  }

  private append(item: Item): boolean {
    const { isRepeat, max, onRemoved } = this.options;
    const last = this.items.at(-1);
    if (last && isRepeat?.(last, item)) return false;
    const all = [...this.items, item];
    this.items = all.slice(-max);
    for (const pushedOut of all.slice(0, -max)) onRemoved?.(pushedOut);
    return true;
  }

  private changed(): void {
    if (this.isRestored) this.written = this.write();
    this.emit();
  }

  private write(): Promise<void> {
    const { items } = this;
    const writeAgain = () => {
      if (items === this.items) this.written = this.write();
    };
    return this.options.persist([...items]).catch(() => void setTimeout(writeAgain, REWRITE_MS));
  }

  private emit(): void {
    for (const listener of [...this.listeners]) listener();
  }
}

/** A lost sign-in loses nothing: the item waits for its user's next one. */
const staysInOutbox = (error: unknown): boolean =>
  isTemporaryError(error) || statusOf(error) === 401 || isHeldUntilUserActs(error);

/** An outbox that keeps its list in a file of this name. */
export function fileOutbox<Item extends object>(
  file: string,
  options: Omit<OutboxOptions<Item>, "isTemporary" | "load" | "persist">,
): Outbox<Item> {
  return new Outbox({
    ...options,
    isTemporary: staysInOutbox,
    load: () => readJson(documentFile(file)),
    persist: (items) => writeText(documentFile(file), JSON.stringify(items)),
  });
}
