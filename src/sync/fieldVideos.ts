import type { PickedVideo } from "@/media/videos";
import { localId } from "./localId";
import type { QueueStorage } from "./queueStorage";
import { type QueuedVideo, VideoQueue } from "./videoQueue";

interface Surroundings {
  /** Completes when the server has the video. */
  upload: (video: QueuedVideo) => Promise<unknown>;
  storage: QueueStorage;
  mayGo: () => Promise<boolean>;
  /** Tells that the server's data under this key has changed. */
  refresh: (queryKey: readonly unknown[]) => void;
  now?: () => number;
  schedule?: (callback: () => void, ms: number) => void;
}

/** What its screen does or did to send a video itself. */
export interface DirectTry extends Pick<QueuedVideo, "notBefore" | "turnedAway"> {
  id?: string;
  /** It is still at it. */
  held?: boolean;
}

/** The queue of repair videos with its files. */
export function fieldVideos({ upload, storage, mayGo, refresh, ...surroundings }: Surroundings) {
  let userId: string | null = null;
  let started: Promise<void> | undefined;
  // Until the file is read the list here is not the whole, so nothing is written and nothing goes.
  let isRead = false;
  const queue = new VideoQueue(upload, {
    mayGo,
    now: surroundings.now ?? Date.now,
    schedule: surroundings.schedule ?? ((callback, ms) => void setTimeout(callback, ms)),
    persist: (items) => {
      if (isRead) void storage.saveVideos(items);
    },
    onRemove: ({ uri }) => void storage.forgetVideo(uri).catch(() => {}),
    onSent: () => {
      refresh(["requests"]);
      refresh(["equipment"]);
    },
  });

  async function begin(): Promise<void> {
    const stored = await storage.loadVideos();
    isRead = true;
    queue.restore(stored);
    queue.setUser(userId);
  }

  return {
    queue,
    start: (): Promise<void> => {
      started ??= begin();
      return started;
    },
    /** Says who is signed in. */
    setUser(id: string | null | undefined): void {
      userId = id ?? null;
      if (isRead) queue.setUser(userId);
    },
    /** Keeps a copy of a video and queues it for its user. Fails when the copy can't be made. */
    async enqueue(
      user: string,
      requestId: string,
      video: PickedVideo,
      direct: DirectTry = {},
    ): Promise<void> {
      const { id = localId(), held, ...pause } = direct;
      const { name, size } = video;
      const uri = await storage.keepVideo(video.uri, id);
      const queuedAt = new Date().toISOString();
      queue.enqueue({ id, userId: user, requestId, name, size, uri, queuedAt, ...pause }, held);
    },
  };
}
