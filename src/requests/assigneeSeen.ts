import type { RequestListItem } from "@/model/requests/requestList";
import { formatHours } from "@/model/text/numbers";
import { formatDate, formatDateTime, formatTime } from "@/model/time/dates";
import type { Instant } from "@/model/time/timeZones";

/** After so long an unopened assignment is worth a call, unless the company says otherwise. */
export const DEFAULT_ASSIGN_NUDGE_MINUTES = 45;
/** After so long the platform tells the engineer's superiors. */
export const ASSIGN_ESCALATE_MINUTES = 60;

export interface SeenLabel {
  text: string;
  late: boolean;
}

type Assigned = Pick<RequestListItem, "status" | "assignedAt" | "assigneeSeenAt">;

/** Whether the engineer has opened his assignment; nothing once he has answered it. Never late without a nudge. */
export function assigneeSeenLabel(
  { status, assignedAt, assigneeSeenAt }: Assigned,
  now: Instant,
  nudgeMinutes: number | null = DEFAULT_ASSIGN_NUDGE_MINUTES,
): SeenLabel | null {
  if (status !== "ASSIGNED" || !assignedAt) return null;
  if (assigneeSeenAt) {
    const isToday = formatDate(assigneeSeenAt) === formatDate(now);
    const seenAt = isToday ? formatTime(assigneeSeenAt) : formatDateTime(assigneeSeenAt);
    return { text: `видел в ${seenAt}`, late: false };
  }
  const waited = new Date(now).getTime() - new Date(assignedAt).getTime();
  const minutes = Math.max(0, Math.floor(waited / 60_000));
  return {
    text: `ещё не открывал · ${formatHours(minutes / 60)}`,
    late: nudgeMinutes !== null && minutes >= nudgeMinutes,
  };
}
