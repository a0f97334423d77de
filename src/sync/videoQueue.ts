import { ApiError, heldFor, isTurnedAway, statusOf } from "@/core/errors";
import { isPhotoRefusal } from "./photoSending";
import { type QueueItem, SendingQueue, toSend } from "./sendingQueue";

/** A repair video that waits on the phone. Its id is also the key under which the server takes it once. */
export interface QueuedVideo extends QueueItem {
  /** Empty for a video of an earlier version, which anybody may send. */
  userId: string;
  name: string;
  /** The copy that the queue keeps. */
  uri: string;
  /** In bytes. */
  size: number;
  queuedAt: string;
  status: "pending" | "uploading" | "waiting" | "failed";
  /** Not to be tried before this time, in epoch milliseconds. */
  notBefore?: number;
  /** So many times in a row the server, or somebody in its place, has answered and not taken it. */
  turnedAway?: number;
}

export type NewVideo = Omit<QueuedVideo, "status" | "attempts" | "error" | "heldFor">;

/** Whether a video's own screen is sending it. */
export const isHeld = ({ status, attempts }: QueuedVideo): boolean =>
  status === "uploading" && attempts === 0;

/** The period of the runs, and the least time before a video goes again that was turned away once. */
const RETRY_MS = 60_000;
/** A video is too much to send every minute to somebody who does not take it. */
const TURNED_AWAY_RETRY_MS = 60 * 60_000;

/** Something turned a video away without saying why, such as a proxy that takes no large files. */
function isUnexplainedRefusal(error: unknown): boolean {
  const status = statusOf(error) ?? 0;
  return !(error instanceof ApiError) && status >= 400 && status < 500 && ![401, 408, 429].includes(status);
}

type Pause = Pick<QueuedVideo, "notBefore" | "turnedAway">;

/** How a video that was not sent goes on. One that was turned away once may have met a server that has just started. */
export function pauseAfter(error: unknown, { turnedAway = 0 }: Pause = {}, now = Date.now()): Pause {
  if (isUnexplainedRefusal(error)) return { turnedAway, notBefore: now + TURNED_AWAY_RETRY_MS };
  if (!isTurnedAway(error)) return { turnedAway, notBefore: undefined };
  const pause = turnedAway === 0 ? RETRY_MS : TURNED_AWAY_RETRY_MS;
  return { turnedAway: turnedAway + 1, notBefore: now + pause };
}

interface VideoQueueOptions {
  persist: (items: QueuedVideo[]) => void;
  /** Called for a video that left the queue, sent or removed. */
  onRemove: (video: QueuedVideo) => void;
  onSent: (video: QueuedVideo) => void;
  /** Whether the user lets videos go over the present network. */
  mayGo: () => Promise<boolean>;
  now: () => number;
  schedule: (callback: () => void, ms: number) => void;
}

/** The repair videos that wait on the phone. They go one at a time; one that can't go ends the run for all. */
export class VideoQueue extends SendingQueue<QueuedVideo> {
  /** No more is tried before the next kick. */
  private isResting = false;
  private isWaking = false;

  constructor(
    private readonly upload: (video: QueuedVideo) => Promise<unknown>,
    private readonly options: VideoQueueOptions,
  ) {
    super(options);
  }

  /** A phone may be shared: what others have left on it is theirs. */
  isOwn = ({ userId }: QueuedVideo, user = this.userId): boolean => !userId || userId === user;

  /** The user's videos that will still go out by themselves. */
  countUnsent(userId: string): number {
    return this.items.filter((video) => this.isOwn(video, userId) && video.status !== "failed").length;
  }

  /** A video that is `held` is being sent by its screen. It goes from here only when the app ends before that. */
  enqueue(video: NewVideo, held = false): void {
    this.items = [...this.items, { ...video, status: held ? "uploading" : "pending", attempts: 0 }];
    this.emit();
    this.kick();
  }

  /** The screen could not send a held video: it goes from here. */
  release(id: string, pause: Pause = {}): void {
    this.change(
      (video) => video.id === id,
      (video) => ({ ...toSend(video, 0), ...pause }),
    );
    this.kick();
  }

  /** The server has answered the screen about a held video. */
  settle(id: string): void {
    const video = this.items.find((other) => other.id === id);
    if (video) this.leave(video);
  }

  /** Tries a refused video once more. */
  retry(id: string): void {
    this.change(
      (video) => video.id === id && video.status === "failed" && this.isOwn(video),
      (video) => toSend(video, 0),
    );
    this.kick();
  }

  /** For a user who wants them sent now, whatever they wait for. */
  sendNow(): Promise<void> {
    this.change(
      (video) => video.notBefore !== undefined && this.isOwn(video),
      (video) => ({ ...video, notBefore: undefined }),
    );
    this.kick();
    return this.drain();
  }

  /** Takes a video out, whatever its state. */
  discard(id: string): void {
    const video = this.items.find((other) => other.id === id);
    if (video && this.isOwn(video)) this.leave(video);
  }

  override setUser(userId: string | null | undefined): void {
    super.setUser(userId);
    this.kick();
  }

  override kick(): void {
    this.isResting = false;
    super.kick();
  }

  protected next(): QueuedVideo | undefined {
    if (this.isResting) return undefined;
    const now = this.options.now();
    const own = this.items.filter((video) => video.status === "pending" && this.isOwn(video));
    // One that lies further ahead was set by a clock that has been put back since.
    const due = own.find(({ notBefore = 0 }) => notBefore <= now || notBefore > now + TURNED_AWAY_RETRY_MS);
    if (!due && own.length > 0) this.rest();
    return due;
  }

  protected async deliver(video: QueuedVideo): Promise<void> {
    if (!(await this.options.mayGo())) return this.rest();
    // Its user may have taken it out meanwhile.
    if (!this.items.includes(video)) return;
    const uploading = this.replace(video, {
      ...video,
      status: "uploading",
      attempts: video.attempts + 1,
    });
    this.emit();
    try {
      await this.upload(uploading);
    } catch (error) {
      this.handleFailure(uploading, error);
      return;
    }
    this.options.onSent(uploading);
    this.leave(uploading);
  }

  private handleFailure(video: QueuedVideo, error: unknown): void {
    if (isPhotoRefusal(error)) {
      this.replace(video, { ...video, status: "failed", error: (error as Error).message });
      this.emit();
      return;
    }
    const pause = pauseAfter(error, video, this.options.now());
    const held = heldFor(error);
    const told = held && { heldFor: held, error: (error as Error).message };
    const waiting: QueuedVideo = { ...video, status: "waiting", ...pause, ...told };
    this.replace(video, waiting);
    if (pause.notBefore !== undefined && this.items.includes(waiting)) {
      this.drop(waiting);
      this.items = [...this.items, waiting];
      this.options.persist(this.snapshot());
    }
    this.rest();
    this.emit();
  }

  /** Ends the run, and sees to the next one. */
  private rest(): void {
    this.isResting = true;
    if (this.isWaking) return;
    this.isWaking = true;
    this.options.schedule(() => {
      this.isWaking = false;
      this.kick();
    }, RETRY_MS);
  }

  private leave(video: QueuedVideo): void {
    this.drop(video);
    this.options.onRemove(video);
    this.emit();
  }
}
