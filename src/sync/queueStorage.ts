import * as phone from "@/device/files";
import type { QueuedAction } from "./queuedAction";
import { retryDelayFor } from "./sendingQueue";
import type { PhotoUpgrade } from "./upgradeQueue";
import type { QueuedPhoto } from "./uploadQueue";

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

/** How the queues stand on the phone: three lists and the copies of the photos that wait. */
export function queueStorage(
  files: QueueFiles,
  schedule: (callback: () => void, ms: number) => void = (callback, ms) => void setTimeout(callback, ms),
) {
  const folder = () => files.documentDir("pending-photos");

  function list<Item>(uri: () => string, prepare: () => Promise<unknown> = async () => {}) {
    let newest = "";
    let writing: Promise<void> | null = null;
    let tryNow = () => {};

    async function write(): Promise<void> {
      let written: string | null;
      let failures = 0;
      do {
        const text = newest;
        written = await prepare()
          .then(() => files.writeText(uri(), text))
          .then(
            () => text,
            () => null,
          );
        if (written !== null) continue;
        failures += 1;
        await new Promise<void>((resolve) => {
          tryNow = resolve;
          schedule(resolve, retryDelayFor(failures));
        });
      } while (written !== newest);
      writing = null;
    }

    return {
      /** Completes when the newest list is on the phone. A write that fails is tried again. */
      save(items: readonly Item[]): Promise<void> {
        newest = JSON.stringify(items);
        tryNow();
        writing ??= write();
        return writing;
      },
      async load(): Promise<Item[]> {
        const stored = await files.readJson(uri());
        // A damaged entry must not take the others along.
        return Array.isArray(stored) ? stored.filter((item) => typeof item?.id === "string") : [];
      },
    };
  }

  async function withFile<Item extends { uri: string }>(items: Item[]): Promise<Item[]> {
    const there = await Promise.all(items.map((item) => files.fileExists(item.uri).catch(() => false)));
    return items.filter((_, place) => there[place]);
  }

  const makeFolder = () => files.makeFolder(folder());
  const actions = list<QueuedAction>(() => files.documentFile("pending-actions.json"));
  const photos = list<QueuedPhoto>(() => `${folder()}queue.json`, makeFolder);
  const upgrades = list<PhotoUpgrade>(() => `${folder()}upgrades.json`, makeFolder);

  return {
    saveActions: actions.save,
    loadActions: actions.load,
    saveQueue: photos.save,
    loadQueue: async () => withFile(await photos.load()),
    saveUpgrades: upgrades.save,
    loadUpgrades: async () => withFile(await upgrades.load()),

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
  };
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
