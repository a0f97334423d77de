import { REASSIGNMENT_HISTORY } from "@/model/requests/assignment";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatDateTime } from "@/model/time/dates";

/** What an engineer should know about works that a colleague has begun. */
export interface HandoverSummary {
  assignedAt: string;
  assignedTo: string;
  seenAt: string | null;
  acceptedAt: string | null;
  workPhotos: number;
  report: string | null;
  /** The machine's hours, as measured at the works or stated by the customer. */
  hours: number | null;
  /** The number of the order that parts are awaited from. */
  parts: string | null;
  /** Where to continue. */
  step: string;
}

/** Nothing when the latest assignment was no reassignment. */
export function repairHandover(request: RequestDetail): HandoverSummary | null {
  const { assignedTo, partsWait, history } = request;
  const last = history.findLast(({ kind, toStatus }) => kind === "TRANSITION" && toStatus === "ASSIGNED");
  const [marker, ...note] = last?.comment?.split("\n") ?? [];
  if (!assignedTo || !last || marker !== REASSIGNMENT_HISTORY) return null;
  const fallback = partsWait
    ? "Проверьте поставку запчастей и согласуйте продолжение работ."
    : "Посмотрите материалы заявки и согласуйте с диспетчером продолжение работ.";
  return {
    assignedAt: last.createdAt,
    assignedTo: assignedTo.fullName,
    seenAt: request.assigneeSeenAt,
    acceptedAt: request.acceptedAt,
    workPhotos: request.photos.filter(({ kind }) => kind !== "PROBLEM").length,
    report: request.engineerReport,
    hours: request.equipmentHoursAtWork ?? request.reportedEngineHours,
    parts: partsWait?.quoteNumber ?? null,
    step: note.join("\n").trim() || fallback,
  };
}

/** How far the new assignee has got to know the request. */
export function acquaintance({ acceptedAt, seenAt }: Pick<HandoverSummary, "acceptedAt" | "seenAt">): string {
  if (acceptedAt) return `Принял ${formatDateTime(acceptedAt)}`;
  return seenAt ? `Открыл ${formatDateTime(seenAt)}` : "Пока не открыл заявку";
}
