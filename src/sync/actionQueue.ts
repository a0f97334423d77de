import type { HeldFor } from "@/core/errors";
import { formRest } from "@/core/formRest";
import { RETRY_DELAYS_MS, retryDelayFor } from "@/core/retryDelays";
import { serverNow } from "@/core/serverClock";
import type { ReportBasis } from "@/model/requests/reportBasis";
import { AppError } from "@/model/server/errors";
import type { ActionCode, NewAction, QueuedAction } from "./queuedAction";
import { type WaitsFor, waitsFor } from "./queueRules";
import { SendingQueue, toSend } from "./sendingQueue";
import type { QueuedPhoto } from "./uploadQueue";

export const ACTION_RETRY_DELAYS_MS = RETRY_DELAYS_MS;

const WAITS_FOR_NETWORK = "Нет связи — отправится автоматически";
export const NOT_KEPT = "Не удалось сохранить на телефоне. Проверьте свободную память и повторите";

/** Steps that a request takes only once, whoever queued them. */
const SINGLE: readonly ActionCode[] = ["ACCEPT", "ARRIVE", "COMPLETE"];

interface ActionQueueOptions {
  /** Completes when the server accepted the step. */
  send: (item: QueuedAction) => Promise<unknown>;
  /** Whether to try again later; otherwise the server refused the step. */
  isTemporary: (error: unknown) => boolean;
  waitingText?: (error: unknown) => string | null | undefined;
  /** What a step waits for when it is not a network. */
  heldFor?: (error: unknown) => HeldFor | undefined;
  describe: (error: unknown) => string;
  reportConflict?: (error: unknown) => ReportBasis | null | undefined;
  /** Says no while a step has to wait for something outside this queue. */
  ready?: (item: QueuedAction) => boolean;
  /** The photos of a request that are still on the phone. */
  photosOf?: (requestId: string) => readonly QueuedPhoto[];
  persist?: (items: QueuedAction[]) => void;
  /** Completes when the present list is on the phone, and fails when it can't be written. */
  stored?: () => Promise<void>;
  onSent?: (item: QueuedAction) => void;
  /** Called for a step that the server has refused. */
  onRefused?: (item: QueuedAction) => void;
  schedule?: (callback: () => void, ms: number) => void;
  /** The server's time. */
  now?: () => Date;
  /** Whether a refused step is worth another try once its user has signed in again. */
  revives?: (item: QueuedAction) => boolean;
  /** Whether steps read from the file stand ahead of those queued before it was read. */
  storedFirst?: boolean;
}

/** The request steps that wait on the phone: sent one at a time, those of one request strictly in order. */
export class ActionQueue extends SendingQueue<QueuedAction> {
  private signIns = 0;

  constructor(private readonly options: ActionQueueOptions) {
    super(options);
  }

  /** The user's steps that will still go out by themselves. */
  countUnsent(userId: string): number {
    return this.items.filter((item) => item.userId === userId && item.status !== "failed").length;
  }

  override setUser(userId: string | null | undefined): void {
    this.userId = userId ?? null;
    this.signIns += 1;
    this.change(
      (item) => this.isRevived(item),
      (item) => toSend(item, 0),
    );
    void this.drain();
  }

  override restore(stored: readonly QueuedAction[]): void {
    const early = this.options.storedFirst ? this.items : [];
    this.items = this.items.filter((item) => !early.includes(item));
    super.restore(stored);
    for (const item of early) {
      // The same step may have been stored, waiting or refused. Of two reports each stays until its user has seen it.
      if (item.code === "COMPLETE") this.items = [...this.items, item];
      else this.enqueue(item, true);
    }
    if (early.length > 0) this.emit();
  }

  /**
   * Gives false, and changes nothing, when the same step already waits. A step taken `again` gets the place of its
   * user's refused try, so that the steps queued since still follow it; a mark always does, and a new signature to the
   * same addition.
   */
  enqueue(step: NewAction, again = false): boolean {
    return this.place({ ...step, status: "pending", attempts: 0 }, again);
  }

  /**
   * Puts a step in its place while its screen is sending it, so that all that follows it waits. It goes from here when
   * the app ends before that. Gives false when the same step already waits.
   */
  hold(step: NewAction): boolean {
    return this.place({ ...step, status: "sending", attempts: 0 });
  }

  /** A held step's screen is about to call the server. */
  begin(id: string): void {
    this.change(
      (item) => item.id === id,
      (item) => this.tried(item),
    );
  }

  /** Its screen could not send a held step: it goes from here. */
  release(id: string): void {
    this.change(
      (item) => item.id === id,
      (item) => toSend(item, 0),
    );
    void this.drain();
  }

  /** The server has answered the screen about a held step. */
  settle(id: string): void {
    const item = this.items.find((other) => other.id === id);
    if (!item) return;
    this.drop(item);
    this.emit();
  }

  /**
   * For a user who leaves the form of a queued step: completes once the step is on the phone's disk or with the server.
   * When neither works, the step leaves the queue and this fails: what he typed is still in his form.
   */
  async kept(id: string): Promise<void> {
    const stored = await this.options.stored?.().then(
      () => true,
      () => false,
    );
    if (stored !== false) return;
    const find = () => this.items.find((item) => item.id === id);
    // The answer to the first try may be lost: the second one hears of it.
    for (let tries = 0; tries < 2 && find() && find()?.status !== "failed"; tries += 1) {
      this.kick();
      await this.drain();
    }
    const step = find();
    if (!step) return;
    this.remove(id);
    throw new AppError("NOT_KEPT", (step.status === "failed" && step.error) || NOT_KEPT);
  }

  /** What a step waits for; nothing while it is being sent or when it has gone. */
  waitsFor(id: string): WaitsFor | null {
    const step = this.items.find((item) => item.id === id);
    if (!step) return null;
    const { requestId } = step;
    return waitsFor(step, this.ofRequest(requestId), this.options.photosOf?.(requestId) ?? []);
  }

  /** Sends a completion again after the user chose which report goes. */
  resolveReport(id: string, body: Record<string, unknown>): void {
    this.change(
      (item) =>
        item.id === id && item.userId === this.userId && item.status === "failed" && !!item.reportConflict,
      (item) => ({ ...toSend(item, 0), body, reportConflict: undefined, triedAt: undefined }),
    );
    this.kick();
  }

  /** Sends a refused step once more, as it is. */
  sendAgain(id: string): void {
    formRest.end();
    this.change(
      (item) => item.id === id && item.userId === this.userId && item.status === "failed",
      (item) => ({ ...toSend(item, 0), triedAt: undefined }),
    );
    this.kick();
  }

  /** Drops a step unless it is being sent. Its files are the caller's to delete. */
  remove(id: string): void {
    const item = this.items.find((other) => other.id === id);
    if (!item || item.status === "sending") return;
    this.drop(item);
    this.emit();
  }

  next(): QueuedAction | undefined {
    const begun = new Set<string>();
    return this.items.find((item) => {
      const isFirst = !begun.has(item.requestId);
      begun.add(item.requestId);
      return (
        isFirst &&
        item.status === "pending" &&
        item.userId === this.userId &&
        (this.options.ready?.(item) ?? true)
      );
    });
  }

  protected async deliver(item: QueuedAction): Promise<void> {
    const sending = this.replace(item, {
      ...this.tried(item),
      status: "sending",
      attempts: item.attempts + 1,
    });
    const { signIns } = this;
    this.emit();
    try {
      await this.options.send(sending);
    } catch (error) {
      this.handleFailure(sending, error, signIns !== this.signIns);
      return;
    }
    this.drop(sending);
    // What the server notes of this report from now on is no deed of another one that was tried before it.
    const isNextReport = ({ code, requestId, status }: QueuedAction) =>
      item.code === "COMPLETE" && code === "COMPLETE" && requestId === item.requestId && status === "pending";
    this.items = this.items.map((other) => (isNextReport(other) ? { ...other, triedAt: undefined } : other));
    this.emit();
    this.options.onSent?.(sending);
  }

  private place(item: QueuedAction, again = false): boolean {
    const isMark = item.code === "WARRANTY_MARK";
    const isSingle = SINGLE.includes(item.code);
    const same = this.items.filter(
      (other) =>
        other.requestId === item.requestId &&
        other.code === item.code &&
        (!isMark || other.userId === item.userId) &&
        other.body?.additionId === item.body?.additionId,
    );
    if ((isMark || isSingle) && same.some((other) => other.status !== "failed")) return false;
    const replaces = isMark || item.code === "ADDITION_SIGN" || (isSingle && again);
    const refused = same.filter(
      (other) => replaces && other.userId === item.userId && other.status === "failed",
    );
    this.items = refused[0]
      ? this.items
          .map((other) => (other === refused[0] ? item : other))
          .filter((other) => !refused.includes(other))
      : [...this.items, item];
    this.emit();
    void this.drain();
    return true;
  }

  private tried(item: QueuedAction): QueuedAction {
    return { ...item, triedAt: item.triedAt ?? (this.options.now ?? serverNow)().toISOString() };
  }

  private handleFailure(item: QueuedAction, error: unknown, isOldSignIn: boolean): void {
    const { isTemporary, waitingText, heldFor, describe, reportConflict } = this.options;
    if (isTemporary(error)) {
      const text = waitingText?.(error) || WAITS_FOR_NETWORK;
      const waiting = this.replace(item, {
        ...item,
        status: "waiting",
        error: text,
        heldFor: heldFor?.(error),
      });
      const schedule = this.options.schedule ?? setTimeout;
      // Every kick tries all waiting steps: timers of earlier tries would multiply if they kicked as well.
      schedule(() => {
        if (this.items.includes(waiting)) this.kick();
      }, retryDelayFor(item.attempts));
    } else {
      const conflict = item.code === "COMPLETE" ? reportConflict?.(error) : null;
      const refused: QueuedAction = {
        ...item,
        status: "failed",
        error: describe(error),
        reportConflict: conflict ?? undefined,
      };
      // What ended was an earlier sign-in of a user who is signed in again by now.
      this.replace(item, isOldSignIn && this.isRevived(refused) ? toSend(item, 0) : refused);
      this.options.onRefused?.(refused);
    }
    this.emit();
  }

  private isRevived(item: QueuedAction): boolean {
    return item.status === "failed" && item.userId === this.userId && !!this.options.revives?.(item);
  }
}
