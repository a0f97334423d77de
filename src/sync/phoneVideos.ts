import type { QueryClient } from "@tanstack/react-query";
import { workApi } from "@/core/api";
import { signedInUserId } from "@/core/tokens";
import { documentFile, readJson, writeText } from "@/device/files";
import { extraValue } from "@/device/settings";
import { isUnmetered } from "@/device/videos";
import { type PickedVideo, uploadVideo } from "@/media/videos";
import type { ArchiveFile } from "@/model/requests/archiveFiles";
import { formStore } from "@/ui/formStore";
import { type DirectTry, fieldVideos } from "./fieldVideos";
import { phoneStorage } from "./queueStorage";
import { inRequest } from "./stepCheck";

let client: QueryClient | undefined;

// One for as long as the app runs: a second one over the same file would undo what the first one writes.
export const phoneVideos = fieldVideos({
  upload: ({ id, requestId, userId: owner, ...video }) => {
    // Whoever is signed in sends what belongs to nobody.
    const userId = owner || (signedInUserId() ?? "");
    return uploadVideo(requestId, video, { key: id, userId, check: videoCheck(requestId, userId) });
  },
  storage: phoneStorage,
  mayGo: canSendVideoNow,
  refresh: (queryKey) => void client?.invalidateQueries({ queryKey }),
});

/** For the `check` of a video: without any by its user the request surely lacks it. */
export function videoCheck(requestId: string, userId: string) {
  const isOwn = ({ kind, createdById }: ArchiveFile) => kind === "REPAIR_VIDEO" && createdById === userId;
  return inRequest(workApi, { requestId, userId }, ({ repairMedia }) => !repairMedia.some(isOwn));
}

/** Says whose data a sent video changes. */
export function setVideoClient(queries: QueryClient): void {
  client = queries;
}

export const enqueueVideo = (userId: string, requestId: string, video: PickedVideo, direct: DirectTry) =>
  phoneVideos.enqueue(userId, requestId, video, direct);

const settingsFile = () => documentFile("video-settings.json");

/** For the switches of the screens. */
export const videoSettings = formStore({ wifiOnly: false });
let reading: Promise<void> | undefined;
let isChosen = false;

/** Whether the user sends videos over Wi-Fi only. */
export async function wifiOnly(): Promise<boolean> {
  reading ??= readJson(settingsFile()).then((stored) => {
    // What the user has chosen since stands.
    if (!isChosen) videoSettings.fill({ wifiOnly: extraValue(stored, "wifiOnly") === true });
  });
  await reading;
  return videoSettings.get().wifiOnly;
}

export async function setWifiOnly(flag: boolean): Promise<void> {
  isChosen = true;
  videoSettings.fill({ wifiOnly: flag });
  await writeText(settingsFile(), JSON.stringify({ wifiOnly: flag }));
  phoneVideos.queue.kick();
}

/** A phone that can't tell its network sends at once. */
export async function canSendVideoNow(): Promise<boolean> {
  if (!(await wifiOnly())) return true;
  return (await isUnmetered().catch(() => null)) ?? true;
}
