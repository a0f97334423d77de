import { retryDelayFor } from "@/core/retryDelays";
import * as phone from "@/device/files";
import type { QueuedAction } from "./queuedAction";
import type { PhotoUpgrade } from "./upgradeQueue";
import type { QueuedPhoto } from "./uploadQueue";
import type { QueuedVideo } from "./videoQueue";

export type QueueFiles = Pick<
  typeof phone,
  | "documentDir"
  | "documentFile"
  | "readJson"
  | "writeText"
  | "removeFile"
  | "copyFile"
  | "fileExists"
  | "fileSize"
  | "makeFolder"
  | "appendFile"
  | "isInside"
>;

/** How the queues stand on the phone: their lists and the copies of the photos and videos that wait. */
export function queueStorage(
  files: QueueFiles,
  schedule: (callback: () => void, ms: number) => void = (callback, ms) => void setTimeout(callback, ms),
) {
  const folder = () => files.documentDir("pending-photos");
  const videoFolder = () => files.documentDir("pending-videos");

  function list<Item>(uri: () => string, prepare: () => Promise<unknown> = async () => {}) {
    let newest = "";
    let writing: Promise<void> | null = null;
    let tryNow = () => {};
    let disappoint: ((failure: unknown) => void)[] = [];

    async function write(): Promise<void> {
      let written: string | null;
      let failures = 0;
      do {
        const text = newest;
        written = await prepare()
          .then(() => files.writeText(uri(), text))
          .then(
            () => text,
            (failure: unknown) => {
              for (const tell of disappoint.splice(0)) tell(failure);
              return null;
            },
          );
        if (written !== null) continue;
        failures += 1;
        await new Promise<void>((resolve) => {
          tryNow = resolve;
          schedule(resolve, retryDelayFor(failures));
        });
      } while (written !== newest);
      writing = null;
      disappoint = [];
    }

    const list = {
      /** Completes when the newest list is on the phone. A write that fails is tried again. */
      save(items: readonly Item[]): Promise<void> {
        newest = JSON.stringify(items);
        tryNow();
        writing ??= write();
        return writing;
      },
      /** The same for somebody who waits for it: it fails with the first write that does. */
      saveNow: (items: readonly Item[]): Promise<void> =>
        new Promise((resolve, reject) => {
          disappoint.push(reject);
          void list.save(items).then(resolve);
        }),
      async load(): Promise<Item[]> {
        const stored = await files.readJson(uri());
        // A damaged entry must not take the others along.
        return Array.isArray(stored) ? stored.filter((item) => typeof item?.id === "string") : [];
      },
    };
    return list;
  }

  async function withFile<Item extends { uri: string }>(items: Item[]): Promise<Item[]> {
    const there = await Promise.all(items.map((item) => files.fileExists(item.uri).catch(() => false)));
    return items.filter((_, place) => there[place]);
  }

  const makeFolder = () => files.makeFolder(folder());
  const actions = list<QueuedAction>(() => files.documentFile("pending-actions.json"));
  const photos = list<QueuedPhoto>(() => `${folder()}queue.json`, makeFolder);
  const upgrades = list<PhotoUpgrade>(() => `${folder()}upgrades.json`, makeFolder);
  const videos = list<QueuedVideo>(() => files.documentFile("pending-videos.json"));

  return {
    saveActions: actions.save,
    saveActionsNow: actions.saveNow,
    loadActions: actions.load,
    saveQueue: photos.save,
    loadQueue: async () => withFile(await photos.load()),
    saveUpgrades: upgrades.save,
    saveUpgradesNow: upgrades.saveNow,
    loadUpgrades: async () => withFile(await upgrades.load()),
    saveVideos: videos.save,
    loadVideos: async () => (await withFile(await videos.load())).map(ofPresentForm),

    /** Copies a photo to where it survives until it is sent; gives the copy's address. */
    async keepPhoto(uri: string, id: string): Promise<string> {
      const copy = `${folder()}${id}${/\.png$/i.test(uri) ? ".png" : ".jpg"}`;
      await makeFolder();
      await files.copyFile(uri, copy);
      return copy;
    },
    /** Deletes a kept copy; any other file stays. */
    async forgetPhoto(uri: string): Promise<void> {
      if (files.isInside(uri, folder())) await files.removeFile(uri);
    },
    async keepVideo(uri: string, id: string): Promise<string> {
      const copy = `${videoFolder()}${id}.mp4`;
      await files.makeFolder(videoFolder());
      await files.copyFile(uri, copy);
      return copy;
    },
    async forgetVideo(uri: string): Promise<void> {
      if (files.isInside(uri, videoFolder())) await files.removeFile(uri);
    },
  };
}
/** Earlier versions kept neither a video's user nor its status: one with an error had been refused. */
function ofPresentForm(video: QueuedVideo): QueuedVideo {
  const { userId = "", status = video.error ? "failed" : "pending", attempts = 0 } = video;
  return { ...video, userId, status, attempts };
}

export type QueueStorage = ReturnType<typeof queueStorage>;

export const phoneStorage = queueStorage(phone);
export const {
  saveActions,
  loadActions,
  saveQueue,
  loadQueue,
  saveUpgrades,
  loadUpgrades,
  keepPhoto,
  forgetPhoto,
} = phoneStorage;
