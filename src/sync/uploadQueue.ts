import type { HeldFor } from "@/core/errors";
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
}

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
  /** Those that wait for the end of `formRest`, and not each for a network. */
  private readonly resting = new WeakSet<QueuedPhoto>();
  /** When the next of these may go. */
  private wakesAt = Number.POSITIVE_INFINITY;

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
    if (this.options.isPermanent?.(error)) {
      const refused = this.replace(photo, told(photo, "failed", error));
      this.emit();
      this.options.onRefused?.(refused);
      return;
    }
    const rests = formRest.left(photo.id) > 0;
    const next = this.replace(photo, this.waiting(photo, error, rests));
    this.emit();
    const wake = () =>
      this.sendAgain(
        (other) => other === next,
        (other) => other.attempts,
      );
    if (!rests) this.schedule(wake, retryDelayFor(photo.attempts));
  }

  /** The one that was tried least. While all rest chance decides: the first ones may be what the server can't take. */
  protected next(): QueuedPhoto | undefined {
    this.change(
      (photo) => this.isReady(photo) && formRest.left(photo.id) > 0 && !this.hold(photo),
      (photo) => this.waiting(photo, formRest.lastFailure(), true),
    );
    const chance = formRest.isForAll() ? Math.random : () => 0;
    const next = this.items
      .filter((photo) => this.isReady(photo))
      .map((photo) => ({ photo, chance: chance() }))
      .sort((one, other) => one.photo.attempts - other.photo.attempts || one.chance - other.chance)
      .find(({ photo }) => !this.hold(photo));
    const resting = this.items.filter((photo) => this.resting.has(photo) && this.isOwn(photo));
    if (!next && resting.length > 0) this.wakeIn(Math.min(...resting.map(({ id }) => formRest.left(id))));
    return next?.photo;
  }

  private isReady(photo: QueuedPhoto): boolean {
    return photo.status === "pending" && this.isOwn(photo);
  }

  /** The rest is over, at least for some. */
  private readonly wake = () =>
    this.sendAgain(
      (photo) => this.resting.has(photo),
      ({ attempts }) => attempts,
    );

  private wakeIn(ms: number): void {
    formRest.whenOver(this.wake);
    const at = performance.now() + ms;
    if (at >= this.wakesAt) return;
    this.wakesAt = at;
    this.schedule(() => {
      if (this.wakesAt === at) this.wakesAt = Number.POSITIVE_INFINITY;
      this.wake();
    }, ms);
  }

  private schedule(callback: () => void, ms: number): void {
    if (this.options.scheduler) this.options.scheduler.schedule(callback, ms);
    else setTimeout(callback, ms);
  }

  private waiting(photo: QueuedPhoto, error: unknown, rests: boolean): QueuedPhoto {
    const next = { ...told(photo, "waiting", error), heldFor: this.options.heldFor?.(error) };
    if (rests) this.resting.add(next);
    return next;
  }

  protected async deliver(photo: QueuedPhoto): Promise<void> {
    const uploading = this.replace(photo, {
      ...toSend(photo, photo.attempts + 1),
      status: "uploading",
    });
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

const told = (photo: QueuedPhoto, status: "waiting" | "failed", error: unknown): QueuedPhoto => ({
  ...photo,
  status,
  error: error instanceof Error ? error.message : "Не удалось отправить",
  heldFor: undefined,
});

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
