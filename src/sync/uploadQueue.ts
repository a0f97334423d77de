import { type HeldFor, isTurnedAway } from "@/core/errors";
import { formRest } from "@/core/formRest";
import { retryDelayFor } from "@/core/retryDelays";
import type { PhotoKind } from "@/model/requests/requestPhotos";
import { type QueueItem, SendingQueue, toSend } from "./sendingQueue";

/** A request photo that waits on the phone. Its id is also the key under which the server takes it once. */
export interface QueuedPhoto extends QueueItem {
  /** The copy that the queue keeps. */
  uri: string;
  mimeType: "image/jpeg" | "image/png";
  takenAt: string;
  kind: PhotoKind;
  /** For display only; photos of earlier versions have none. */
  requestNumber?: string;
  status: "pending" | "uploading" | "waiting" | "failed";
  /** When it was last turned away or had to rest, in epoch milliseconds. */
  turnedAwayAt?: number;
}

/** How long a photo rests at most before it looks again: another form may have ended the rest. */
const LONGEST_REST_MS = 120_000;

export type NewPhoto = Omit<QueuedPhoto, "status" | "attempts" | "error" | "heldFor">;

interface UploadQueueOptions {
  persist?: (items: QueuedPhoto[]) => void;
  /** Called for a photo that left the queue, uploaded or discarded. */
  onRemove?: (photo: QueuedPhoto) => void;
  /** Whether the server refused the photo for good. */
  isPermanent?: (error: unknown) => boolean;
  /** Called for a photo that the server has refused. */
  onRefused?: (photo: QueuedPhoto) => void;
  /** What a photo waits for when it is not a network. */
  heldFor?: (error: unknown) => HeldFor | undefined;
  scheduler?: { schedule: (callback: () => void, ms: number) => void };
}

/** The request photos that wait on the phone: uploaded one at a time. A photo never waits for another. */
export class UploadQueue extends SendingQueue<QueuedPhoto> {
  private hold: (photo: QueuedPhoto) => boolean = () => false;

  constructor(
    private readonly upload: (photo: QueuedPhoto) => Promise<unknown>,
    private readonly options: UploadQueueOptions = {},
  ) {
    super(options);
  }

  /** Whether the signed-in user still has photos of the request here, refused ones included. */
  hasUnsent(requestId: string): boolean {
    return this.items.some((photo) => photo.requestId === requestId && this.isOwn(photo));
  }

  /** The user's photos in the queue, refused ones included. */
  countUnsent(userId: string): number {
    return this.items.filter((photo) => photo.userId === userId).length;
  }

  countFailed(requestId: string): number {
    return this.items.filter(
      (photo) => photo.requestId === requestId && photo.status === "failed" && this.isOwn(photo),
    ).length;
  }

  enqueue(photo: NewPhoto): void {
    this.items = [...this.items, { ...photo, status: "pending", attempts: 0 }];
    this.emit();
    void this.drain();
  }

  retry(id: string): void {
    formRest.end();
    this.sendAgain((photo) => photo.id === id && photo.status !== "uploading" && this.isOwn(photo));
  }

  retryAll(requestId: string): void {
    formRest.end();
    this.sendAgain(
      (photo) =>
        photo.requestId === requestId &&
        (photo.status === "failed" || photo.status === "waiting") &&
        this.isOwn(photo),
    );
  }

  discard(id: string): void {
    const photo = this.items.find((other) => other.id === id);
    if (photo && photo.status !== "uploading" && this.isOwn(photo)) this.leave(photo);
  }

  /** Sets the rule that may keep a photo back. */
  setHold(rule: (photo: QueuedPhoto) => boolean): void {
    this.hold = rule;
  }

  handleFailure(photo: QueuedPhoto, error: unknown): void {
    const text = error instanceof Error ? error.message : "Не удалось отправить";
    const status = this.options.isPermanent?.(error) ? "failed" : "waiting";
    const heldFor = status === "waiting" ? this.options.heldFor?.(error) : undefined;
    const turnedAwayAt = isTurnedAway(error) ? Date.now() : photo.turnedAwayAt;
    const next = this.replace(photo, { ...photo, status, error: text, heldFor, turnedAwayAt });
    this.emit();
    if (status === "failed") {
      this.options.onRefused?.(next);
      return;
    }
    const wake = () =>
      this.sendAgain(
        (other) => other === next,
        (other) => other.attempts,
      );
    const delay = Math.min(formRest.left(photo.id) || retryDelayFor(photo.attempts), LONGEST_REST_MS);
    if (this.options.scheduler) this.options.scheduler.schedule(wake, delay);
    else setTimeout(wake, delay);
  }

  /** Of what was turned away the first goes first, after all others. The list keeps its order: the newest is last. */
  protected next(): QueuedPhoto | undefined {
    return this.items
      .filter((photo) => photo.status === "pending" && photo.userId === this.userId)
      .sort((one, other) => (one.turnedAwayAt ?? 0) - (other.turnedAwayAt ?? 0))
      .find((photo) => !this.hold(photo));
  }

  protected async deliver(photo: QueuedPhoto): Promise<void> {
    const uploading = this.replace(photo, { ...photo, status: "uploading", attempts: photo.attempts + 1 });
    this.emit();
    try {
      await this.upload(uploading);
    } catch (error) {
      this.handleFailure(uploading, error);
      return;
    }
    this.leave(uploading);
  }

  private sendAgain(
    picks: (photo: QueuedPhoto) => boolean,
    attempts: (photo: QueuedPhoto) => number = () => 0,
  ): void {
    this.change(picks, (photo) => toSend(photo, attempts(photo)));
    void this.drain();
  }

  /** A phone may be shared: what others have left on it is theirs. */
  private isOwn(photo: QueuedPhoto): boolean {
    return photo.userId === this.userId;
  }

  private leave(photo: QueuedPhoto): void {
    this.drop(photo);
    this.options.onRemove?.(photo);
    this.emit();
  }
}

/** The status line of a queued photo. */
export function queueItemLabel({
  status,
  error,
  heldFor,
}: Pick<QueuedPhoto, "status" | "error" | "heldFor">): string {
  switch (status) {
    case "uploading":
      return "Отправляется…";
    case "pending":
      return "В очереди";
    case "waiting":
      return (heldFor && error) || "Нет связи — отправится само";
    case "failed":
      return error ? `Не принято: ${error}` : "Не отправлено";
  }
}
