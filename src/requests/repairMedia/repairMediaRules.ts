/*
 * Formats file sizes and the line for a video waiting in the phone's queue, and picks a request's
 * repair media by kind.
 */
import type { ArchiveFile } from "@/model/requests/archiveFiles";
import { REPAIR_MEDIA_KINDS } from "@/model/requests/archiveKinds";
import { withComma } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { fileWaitsFor } from "@/sync/queueRules";
import { waitingState } from "@/sync/queueTexts";
import type { QueuedVideo } from "@/sync/videoQueue";

const MIB = 1024 * 1024;

export function sizeLabel(bytes: number): string {
  // Anything under 1024 KB is shown in whole KB and never as 0: 100 bytes round to 0 and are
  // raised to 1.
  if (bytes < MIB) return `${Math.max(1, Math.round(bytes / 1024))} КБ`;
  // Multiplying and dividing by 10 keeps one decimal: 1 572 864 bytes give 1.5, shown as "1,5 МБ".
  return `${withComma(Math.round((bytes / MIB) * 10) / 10)} МБ`;
}

export const repairMedia = (files: readonly ArchiveFile[]) =>
  files.filter(({ kind }) => REPAIR_MEDIA_KINDS.includes(kind));

/** A video that waits on the phone, and what for. */
export function queuedVideoLine(video: QueuedVideo, wifiOnly: boolean): string {
  const { name, size, error, status } = video;
  const state = waitingState(fileWaitsFor(video), wifiOnly ? "ждёт Wi-Fi или связи" : "ждёт связи");
  // A failed video shows its error alone; otherwise the waiting state comes first and any error
  // follows it.
  return `${dots(name, sizeLabel(size))} — ${status === "failed" ? error : dots(state, error)}`;
}
