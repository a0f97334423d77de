import type { api } from "@/core/api";
import { heldFor, isTemporaryError } from "@/core/errors";
import { reportConflict } from "@/model/requests/reportConflict";
import type { RequestPhoto } from "@/model/requests/requestDetail";
import type { PhotoKind } from "@/model/requests/requestPhotos";
import { ActionQueue } from "./actionQueue";
import { actionSender } from "./actionSending";
import { localId } from "./localId";
import { isFinalRefusal, isPhotoRefusal, photoSender, sendNeedPhoto } from "./photoSending";
import type { QueuedAction } from "./queuedAction";
import { holdsPhotos, photosAllow, stepsBeforePhoto } from "./queueRules";
import type { QueueFiles, QueueStorage } from "./queueStorage";
import { metLostSession, refusalText, waitingMessage } from "./queueTexts";
import { PROBE_EVERY_MS, UpgradeQueue } from "./upgradeQueue";
import { type QueuedPhoto, UploadQueue } from "./uploadQueue";
import type { UploadSpeed } from "./uploadSpeed";

interface Surroundings {
  api: typeof api;
  files: QueueFiles;
  storage: QueueStorage;
  lightCopy: (uri: string) => Promise<string | null>;
  speed: UploadSpeed;
  /** Tells that the server's data under this key has changed. */
  refresh: (queryKey: readonly unknown[]) => void;
  /** Puts what the server has taken into the request on the phone, which would miss it until it is read again. */
  showPhoto?: (requestId: string, photo: RequestPhoto, uploadKey: string) => void;
  showStep?: (step: QueuedAction) => void;
  /** Notes that a full-size file has taken a light copy's place in the request. */
  noteUpgrade?: (requestId: string) => void;
  /** The number under which the user knows a request. */
  numberOf?: (requestId: string) => string | undefined;
  /** Clears away what cut-off writes left behind. It runs after the lists are read and before they are written. */
  sweep?: () => Promise<unknown>;
  now?: () => number;
  schedule?: (callback: () => void, ms: number) => void;
}

/** A photo as the camera or the gallery gave it. */
export type PhotoFile = Pick<QueuedPhoto, "uri" | "mimeType" | "takenAt">;

/** The queues of an engineer's field work, each aware of the other: request steps and request photos. */
export function fieldQueues(surroundings: Surroundings) {
  const { storage, speed, refresh, now = Date.now } = surroundings;
  const schedule = surroundings.schedule ?? ((callback, ms) => void setTimeout(callback, ms));
  const sender = photoSender({ ...surroundings, now });

  let userId: string | null = null;
  let started: Promise<void> | undefined;
  // Until the files are read the lists here are not the whole, so nothing is written and nobody's work goes.
  let isRead = false;
  const onceRead =
    <Item>(save: (items: Item[]) => unknown) =>
    (items: Item[]) => {
      if (isRead) save(items);
    };

  /** What is refused may be so because the request is another's by now, which only its card tells. */
  const readCard = ({ requestId }: { requestId: string }) => refresh(["requests", "detail", requestId]);

  let upgradesWritten: Promise<void> = Promise.resolve();
  let handedOver: QueuedPhoto[] = [];
  const upgrades = new UpgradeQueue(
    async (upgrade) => {
      if ("needId" in upgrade) {
        await sendNeedPhoto(surroundings, upgrade);
        return refresh(["requests", "part-needs", upgrade.requestId]);
      }
      await sender.replace(upgrade);
      surroundings.noteUpgrade?.(upgrade.requestId);
      refresh(["requests", "detail", upgrade.requestId]);
    },
    {
      isSlow: () => speed.isSlow(),
      isRefused: isPhotoRefusal,
      isPermanent: isFinalRefusal,
      persist: (items) => {
        upgradesWritten = storage.saveUpgrades(items);
      },
      onDone: ({ id, uri }) => {
        const isQueued = photos.all().some((photo) => photo.id === id);
        if (!isQueued) forget(uri);
      },
      now,
    },
  );

  const photos: UploadQueue = new UploadQueue(
    async (photo) => {
      const { id, userId, requestId, uri } = photo;
      const { record, full, light } = await sender.upload(photo);
      surroundings.showPhoto?.(requestId, record, id);
      if (light) upgrades.add({ id, userId, requestId, photoId: record.id, uri });
      if (full) void upgrades.run();
      refresh(["requests", "detail", requestId]);
    },
    {
      persist: onceRead(savePhotos),
      onRemove: (photo) => {
        sender.forget(photo.id);
        if (upgrades.has(photo.id)) void handOver(photo);
        else forget(photo.uri);
        actions.kick();
      },
      isPermanent: isPhotoRefusal,
      onRefused: (photo) => {
        readCard(photo);
        actions.kick();
      },
      heldFor,
      scheduler: { schedule },
    },
  );

  const actions = new ActionQueue({
    send: actionSender({
      ...surroundings,
      refusedPhotos: {
        add(photo) {
          upgrades.addRefused(photo);
          return storage.saveUpgradesNow(upgrades.snapshot());
        },
        holds: (uri) => upgrades.holdsFile(uri),
      },
    }),
    isTemporary: (error) => isTemporaryError(error) || !!heldFor(error),
    waitingText: waitingMessage,
    heldFor,
    describe: refusalText,
    reportConflict,
    ready: (step) => photosAllow(step, photos.ofRequest(step.requestId)),
    photosOf: (requestId) => photos.ofRequest(requestId),
    persist: onceRead(storage.saveActions),
    // What the queue had before must be read first: its list is written whole.
    stored: () => start().then(() => storage.saveActionsNow(actions.snapshot())),
    onSent: (step) => {
      const { code, requestId } = step;
      surroundings.showStep?.(step);
      refresh(["requests"]);
      if (code !== "ACCEPT" && code !== "ARRIVE") return;
      refresh(["fleet", "field-work", requestId]);
      photos.kick();
    },
    onRefused: readCard,
    schedule,
    now: surroundings.now && (() => new Date(now())),
    revives: metLostSession,
    storedFirst: true,
  });

  photos.setHold((photo) => holdsPhotos(stepsBeforePhoto(actions.ofRequest(photo.requestId), photo)));
  // A step that was refused or removed may have held photos and later steps that no timer would wake.
  actions.subscribe(() => {
    void photos.drain();
    void actions.drain();
  });

  function savePhotos(items: QueuedPhoto[]): void {
    void storage.saveQueue([...handedOver, ...items]);
  }

  /**
   * Keeps a photo in its stored list until that of the full-size files names it. If the app ended between two writes
   * that overtook each other, neither would.
   */
  async function handOver(photo: QueuedPhoto): Promise<void> {
    handedOver = [...handedOver, photo];
    await upgradesWritten;
    handedOver = handedOver.filter((other) => other !== photo);
    savePhotos(photos.snapshot());
  }

  function forget(uri: string): void {
    storage.forgetPhoto(uri).catch(() => {});
  }

  /** Tries at once whatever waits. */
  function wake(): void {
    photos.kick();
    actions.kick();
    void upgrades.run();
  }

  function followUser(): void {
    if (!isRead) return;
    // The steps first: those that a lost sign-in had stopped hold their photos again.
    photos.setUser(null);
    actions.setUser(userId);
    photos.setUser(userId);
    upgrades.setUser(userId);
    wake();
  }

  async function begin(): Promise<void> {
    const [steps, pictures, fullSizes] = await Promise.all([
      storage.loadActions(),
      storage.loadQueue(),
      storage.loadUpgrades(),
    ]);
    await surroundings.sweep?.().catch(() => {});
    isRead = true;
    upgrades.restore(fullSizes);
    photos.restore(pictures);
    actions.restore(steps);
    followUser();
    const probe = () => {
      void upgrades.run();
      schedule(probe, PROBE_EVERY_MS);
    };
    schedule(probe, PROBE_EVERY_MS);
  }

  /** Reads what waits on the phone; the queues work from then on. */
  function start(): Promise<void> {
    started ??= begin();
    return started;
  }

  return {
    actions,
    photos,
    wake,
    start,
    /** Says who is signed in. */
    setUser(id: string | null | undefined): void {
      userId = id ?? null;
      followUser();
    },
    /**
     * Keeps a copy of a photo and queues it for its user. A required one takes the place of those of its kind that were
     * refused. Fails when the copy can't be made.
     */
    async enqueuePhoto(
      userId: string,
      requestId: string,
      { uri, mimeType, takenAt }: PhotoFile,
      kind: PhotoKind = "WORK",
    ): Promise<void> {
      const id = localId("local");
      const copy = await storage.keepPhoto(uri, id);
      const requestNumber = surroundings.numberOf?.(requestId);
      photos.enqueue({ id, userId, requestId, requestNumber, uri: copy, mimeType, takenAt, kind });
      if (kind === "WORK" || kind === "PROBLEM") return;
      // A photo whose camera outlived the app comes before the queue has been read.
      await start();
      const isRetaken = (other: QueuedPhoto) =>
        other.status === "failed" && other.userId === userId && other.kind === kind;
      for (const other of photos.forRequest(requestId).filter(isRetaken)) photos.discard(other.id);
    },
  };
}
export type FieldQueues = ReturnType<typeof fieldQueues>;
