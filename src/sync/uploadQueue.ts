import type { PhotoKind } from "@/model/requests/requestPhotos";
import { type QueueItem, retryDelayFor, SendingQueue, toSend } from "./sendingQueue";

export { RETRY_DELAYS_MS, retryDelayFor } from "./sendingQueue";

/** A request photo that waits on the phone. Its id is also the key under which the server takes it once. */
export interface QueuedPhoto extends QueueItem {
  /** The copy that the queue keeps. */
  uri: string;
  mimeType: "image/jpeg" | "image/png";
  takenAt: string;
  kind: PhotoKind;
  status: "pending" | "uploading" | "waiting" | "failed";
}

export type NewPhoto = Omit<QueuedPhoto, "status" | "attempts" | "error">;

interface UploadQueueOptions {
  persist?: (items: QueuedPhoto[]) => void;
  /** Called for a photo that left the queue, uploaded or discarded. */
  onRemove?: (photo: QueuedPhoto) => void;
  /** Whether the server refused the photo for good. */
  isPermanent?: (error: unknown) => boolean;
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

  hasUnsent(requestId: string): boolean {
    return this.items.some((photo) => photo.requestId === requestId);
  }

  /** The user's photos in the queue, refused ones included. */
  countUnsent(userId: string): number {
    return this.items.filter((photo) => photo.userId === userId).length;
  }

  countFailed(requestId: string): number {
    return this.items.filter((photo) => photo.requestId === requestId && photo.status === "failed").length;
  }

  enqueue(photo: NewPhoto): void {
    this.items = [...this.items, { ...photo, status: "pending", attempts: 0 }];
    this.emit();
    void this.drain();
  }

  retry(id: string): void {
    this.sendAgain((photo) => photo.id === id && photo.status !== "uploading");
  }

  retryAll(requestId: string): void {
    this.sendAgain(
      (photo) => photo.requestId === requestId && (photo.status === "failed" || photo.status === "waiting"),
    );
  }

  discard(id: string): void {
    const photo = this.items.find((other) => other.id === id);
    if (photo && photo.status !== "uploading") this.leave(photo);
  }

  /** Sets the rule that may keep a photo back. */
  setHold(rule: (photo: QueuedPhoto) => boolean): void {
    this.hold = rule;
  }

  handleFailure(photo: QueuedPhoto, error: unknown): void {
    const text = error instanceof Error ? error.message : "Не удалось отправить";
    const status = this.options.isPermanent?.(error) ? "failed" : "waiting";
    const next = this.replace(photo, { ...photo, status, error: text });
    this.emit();
    if (status === "failed") return;
    const wake = () =>
      this.sendAgain(
        (other) => other === next,
        (other) => other.attempts,
      );
    const delay = retryDelayFor(photo.attempts);
    if (this.options.scheduler) this.options.scheduler.schedule(wake, delay);
    else setTimeout(wake, delay);
  }

  protected next(): QueuedPhoto | undefined {
    return this.items.find(
      (photo) => photo.status === "pending" && photo.userId === this.userId && !this.hold(photo),
    );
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

  private leave(photo: QueuedPhoto): void {
    this.drop(photo);
    this.options.onRemove?.(photo);
    this.emit();
  }
}

/** The status line of a queued photo. */
export function queueItemLabel({ status, error }: Pick<QueuedPhoto, "status" | "error">): string {
  switch (status) {
    case "uploading":
      return "Отправляется…";
    case "pending":
      return "В очереди";
    case "waiting":
      return "Нет связи — отправится само";
    case "failed":
      return error ? `Не принято: ${error}` : "Не отправлено";
  }
}
