import * as phoneFiles from "@/device/files";
import { type api, workApi } from "./api";
import { heldFor, isTemporaryError, messageOf, statusOf } from "./errors";
import { formRest } from "./formRest";
import { signedInUserId } from "./tokens";

export interface OutboxOptions<Item> {
  /** Completes when the server took the item. */
  send(item: Item): Promise<unknown>;
  /** Whether the item stays for a later try; otherwise the server refused it for good. */
  isTemporary(error: unknown): boolean;
  /** The reason that the user reads about a refused item, which stays until he has decided. Without it, it is dropped. */
  refusal?(error: unknown): string;
  /** Reads what an earlier run left. */
  load(): Promise<unknown>;
  /** Keeps the whole list. */
  persist(items: Item[]): Promise<void>;
  /** How many may wait: one more pushes out the oldest, unsent. Only for what nobody would miss. */
  max?: number;
  /** Says no to an item that may not go now, such as another user's. */
  ready?(item: Item): boolean;
  isRepeat?(last: Item, next: Item): boolean;
  /** Called for each item that leaves: sent, dropped, taken out, or pushed out by newer ones. */
  onRemoved?(item: Item): void;
  schedule?(callback: () => void, ms: number): void;
}

/** An item that the server has refused, with the reason. */
export type Refused<Item> = Item & { refusal: string };

/** A list that could not be written, for want of space as a rule, is tried again after so long. */
const REWRITE_MS = 30_000;

const isRefused = <Item extends object>(item: Item): item is Refused<Item> => "refusal" in item;

/** What users made on the phone and the server must still get: in order, one at a time. */
export class Outbox<Item extends object> {
  /** Also the refused ones, each in its place. */
  private items: readonly Item[] = [];
  private waiting: readonly Item[] = [];
  private turnedAway: readonly Refused<Item>[] = [];
  private readonly listeners = new Set<() => void>();
  private pass: Promise<void> | undefined;
  private underWay: { item: Item; tried: Promise<boolean> } | undefined;
  private restoring: Promise<void> | undefined;
  private isRestored = false;
  private written: Promise<void> = Promise.resolve();

  constructor(private readonly options: OutboxOptions<Item>) {}

  /** The items that wait, oldest first; the same list until something changes. */
  readonly pending = (): readonly Item[] => this.waiting;

  /** The items that the server refused, oldest first; the same list until something changes. */
  readonly refused = (): readonly Refused<Item>[] => this.turnedAway;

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

  /**
   * Adds items for a user who is told that they are on the phone: all of them at once. When they can't be written this
   * fails and they are taken out again: what he typed is still in his form.
   */
  async keep(...items: Item[]): Promise<void> {
    for (const item of items) this.append(item);
    this.changed();
    try {
      await this.stored();
    } catch (failure) {
      // The server may be taking one at this moment.
      if (this.underWay && items.includes(this.underWay.item)) await this.underWay.tried;
      if (!items.some((item) => this.items.includes(item))) return;
      for (const item of items) this.remove(item);
      throw failure;
    }
  }

  /** Takes an item out: one that was refused, as a rule. */
  remove(item: Item): void {
    if (this.take(item)) this.changed();
  }

  /**
   * Changes an item that waits, and completes when that is on the phone. If it is being sent, this waits for the answer:
   * only what stays here is changed.
   */
  async edit(item: Item, edits: Partial<Item>): Promise<void> {
    if (this.underWay?.item === item) await this.underWay.tried;
    if (!this.waiting.includes(item)) return;
    // It stays the same object: a pass that is about to send it knows it by that.
    Object.assign(item, edits);
    this.hold([...this.items]);
    this.changed();
    // What can't be written is written a little later.
    await this.stored().catch(() => {});
  }

  /** Lets refused items wait again, each in its old place, and tries them at once. */
  async sendAgain(...refused: Refused<Item>[]): Promise<void> {
    formRest.end();
    const asNew = ({ refusal: _, ...item }: Refused<Item>) => item as unknown as Item;
    const isMeant = (item: Item): item is Refused<Item> => refused.some((one) => one === item);
    this.hold(this.items.map((item) => (isMeant(item) ? asNew(item) : item)));
    this.changed();
    // It has no part in a pass that runs already.
    await this.pass;
    await this.flush();
  }

  /**
   * Sends what may go, and completes when all of it was tried; while a pass runs there is no other. A temporary
   * failure ends it, so that the order holds.
   */
  flush(): Promise<void> {
    this.pass ??= this.sendAll().then(() => {
      this.pass = undefined;
    });
    return this.pass;
  }

  /** Completes when everything added so far is on the phone. Fails when it could not be written. */
  async stored(): Promise<void> {
    await this.start();
    await this.written;
  }

  private async sendAll(): Promise<void> {
    await this.start();
    const mayGo = (item: Item) => this.options.ready?.(item) !== false;
    // Only what may go now: of a user who signs in meanwhile the later items would overtake the earlier ones.
    for (const item of this.waiting.filter(mayGo)) {
      if (!this.items.includes(item)) continue;
      if (!mayGo(item)) return;
      this.underWay = { item, tried: this.trySending(item) };
      const goesOn = await this.underWay.tried;
      this.underWay = undefined;
      if (!goesOn) return;
    }
  }

  /** Gives false when the item has to wait, and all after it. */
  private async trySending(item: Item): Promise<boolean> {
    const { send, isTemporary, refusal } = this.options;
    const failure = await send(item).then(
      () => null,
      (error: unknown) => ({ error }),
    );
    if (failure && isTemporary(failure.error)) return false;
    // A newer item may have pushed it out meanwhile.
    if (!this.items.includes(item)) return true;
    if (failure && refusal) {
      const refused = { ...item, refusal: refusal(failure.error) };
      this.hold(this.items.map((other) => (other === item ? refused : other)));
    } else this.take(item);
    this.changed();
    return true;
  }

  private restore(stored: unknown): void {
    const early = this.items;
    const known = Array.isArray(stored) ? stored.filter((item) => typeof item === "object" && item) : [];
    this.hold(known);
    const { max = Number.POSITIVE_INFINITY } = this.options;
    const surplus = new Set(this.waiting.slice(0, -max));
    this.hold(known.filter((item) => !surplus.has(item)));
    this.isRestored = true;
    for (const item of early) this.append(item);
    if (early.length > 0) this.changed();
    else this.emit();
  }

  private append(item: Item): boolean {
    const { isRepeat, max = Number.POSITIVE_INFINITY } = this.options;
    const last = this.items.at(-1);
    if (last && isRepeat?.(last, item)) return false;
    this.hold([...this.items, item]);
    for (const pushedOut of this.waiting.slice(0, -max)) this.take(pushedOut);
    return true;
  }

  private take(item: Item): boolean {
    if (!this.items.includes(item)) return false;
    this.hold(this.items.filter((other) => other !== item));
    this.options.onRemoved?.(item);
    return true;
  }

  private hold(items: readonly Item[]): void {
    this.items = items;
    this.waiting = items.filter((item) => !isRefused(item));
    this.turnedAway = items.filter(isRefused);
  }

  private changed(): void {
    if (this.isRestored) this.written = this.write();
    this.emit();
  }

  private write(): Promise<void> {
    const { items } = this;
    const { persist, schedule = setTimeout } = this.options;
    const writeAgain = () => {
      if (items === this.items) this.written = this.write();
    };
    const writing = persist([...items]);
    writing.catch(() => void schedule(writeAgain, REWRITE_MS));
    return writing;
  }

  private emit(): void {
    for (const listener of [...this.listeners]) listener();
  }
}

/** What stands around an outbox. Tests hand in a phone and a server on which everything fails now and then. */
export interface Surroundings {
  api: typeof api;
  files: Pick<
    typeof phoneFiles,
    | "documentDir"
    | "documentFile"
    | "readJson"
    | "writeText"
    | "removeFile"
    | "copyFile"
    | "fileExists"
    | "makeFolder"
    | "appendFile"
  >;
  /** The id of the signed-in user. */
  userId(): string | null;
  schedule(callback: () => void, ms: number): void;
}

export const thisPhone: Surroundings = {
  api: workApi,
  files: phoneFiles,
  userId: signedInUserId,
  schedule: (callback, ms) => void setTimeout(callback, ms),
};

/** A lost sign-in loses nothing: the item waits for its user's next one. */
export const staysInOutbox = (error: unknown): boolean =>
  isTemporaryError(error) || statusOf(error) === 401 || !!heldFor(error);

interface FileOutboxOptions<Item>
  extends Omit<OutboxOptions<Item>, "isTemporary" | "load" | "persist" | "schedule"> {
  /** Where the file holds something else than the plain list. */
  format?: { read(stored: unknown): unknown; write(items: readonly Item[]): unknown };
}

const PLAIN_LIST = {
  read: (stored: unknown) => stored,
  write: (items: readonly unknown[]): unknown => items,
};

/** An outbox that keeps its list in a file of this name. */
export function fileOutbox<Item extends object>(
  file: string,
  { format = PLAIN_LIST, ...options }: FileOutboxOptions<Item>,
  { files, schedule } = thisPhone,
): Outbox<Item> {
  return new Outbox({
    ...options,
    schedule,
    isTemporary: staysInOutbox,
    load: async () => format.read(await files.readJson(files.documentFile(file))),
    persist: (items) => files.writeText(files.documentFile(file), JSON.stringify(format.write(items))),
  });
}

/** Such an outbox for work that goes under its user's name alone and that he hears of when the server refuses it. */
export function userOutbox<Item extends { userId: string }>(
  file: string,
  options: Omit<FileOutboxOptions<Item>, "ready" | "refusal">,
  surroundings: Surroundings,
): Outbox<Item> {
  const ready = ({ userId }: Item) => userId === surroundings.userId();
  const refusal = (error: unknown) => messageOf(error, "Сервер не принял. Повторите позже");
  return fileOutbox<Item>(file, { ...options, ready, refusal }, surroundings);
}
