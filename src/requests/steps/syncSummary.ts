/*
 * Counts what the server already has of a request and what still waits on this side, and turns the
 * counts into caption lines, a retry flag and a separate report line. It works from its arguments
 * alone and stores nothing. A count of zero gives `false` in place of a line, except for the
 * received photos, which are named in any summary.
 */
import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { QueuedAction } from "@/sync/queuedAction";
import type { QueuedPhoto } from "@/sync/uploadQueue";
import type { Line } from "@/ui/Lines";

type Received = Pick<
  RequestDetail,
  "status" | "photos" | "customerSignature" | "additions" | "equipmentHoursAtWork"
>;

/** What of a request the server has, and what of the user's work still waits; nothing when there is neither. */
export function syncSummary(
  request: Received,
  photos: readonly Pick<QueuedPhoto, "status">[],
  steps: readonly Pick<QueuedAction, "status">[],
): { lines: Line[]; canRetry: boolean; report: Line } | null {
  const { status, customerSignature, additions, equipmentHoursAtWork: hours } = request;
  const received = request.photos.length;
  // An addition counts only once it has `signedAt`: a customer signature and two additions, one of
  // them signed, give 2.
  const signatures = (customerSignature ? 1 : 0) + additions.filter((addition) => addition.signedAt).length;
  const hasReport = status === "COMPLETED_BY_ENGINEER" || status === "CLOSED";
  // A report alone is enough for a summary, even when all counts are zero.
  if (photos.length + steps.length + received + signatures === 0 && !hasReport) return null;

  const uploading = photos.filter((photo) => photo.status === "uploading").length;
  const refused = photos.filter((photo) => photo.status === "failed").length;
  // Any status but the two counted above lands here, so the three numbers add up to
  // `photos.length`: of 5 photos, 1 uploading and 1 failed, 3 wait.
  const waiting = photos.length - uploading - refused;
  // Failed steps are left out, so a request with nothing but a failed step gets a summary without
  // a retry.
  const stepsWait = steps.some((step) => step.status === "pending" || step.status === "waiting");
  // Zero hours are still shown; only null leaves them out.
  const report = dots("Отчёт получен сервером", hours !== null && `${formatNumber(hours)} мото·ч`);
  return {
    lines: [
      { text: `Фото получено сервером: ${received}`, kind: "caption" },
      waiting > 0 && { text: `Фото ждут отправки: ${waiting}`, kind: "caption", tone: "warn" },
      uploading > 0 && { text: `Фото отправляются: ${uploading}`, kind: "caption" },
      signatures > 0 && { text: `Подписей получено сервером: ${signatures}`, kind: "caption" },
      refused > 0 && { text: `Фото не приняты сервером: ${refused}`, kind: "caption", tone: "crit" },
    ],
    canRetry: refused + waiting > 0 || stepsWait,
    /** Stands last, below the button. */
    report: hasReport && { text: report, kind: "caption", tone: "safe" },
  };
}
