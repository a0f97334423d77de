/*
 * Turns one history record into the lines of a list entry: what happened, when and by whom, then
 * the person and the time with their earlier values, and a reason if there is one.
 */
import {
  FLEET_ATTENTION_LABELS,
  FLEET_DELAY_REASONS,
  FLEET_TASK_HISTORY_LABELS,
} from "@/model/fleet/fleetCodes";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { FleetTaskHistoryEntry } from "./stepRecords";

/**
 * A null before gives no arrow, so a first assignment shows just the new name.
 */
const change = (before: string | null, now: string) =>
  before !== null && before !== now ? `${before} → ${now}` : now;

export function taskHistoryLines(entry: FleetTaskHistoryEntry): Line[] {
  const { action, kind, at, actorName, assigneeName, previousAssigneeName, dueAt, previousDueAt } = entry;
  const { reasonCategory, reason } = entry;
  const assignee = change(previousAssigneeName, assigneeName ?? "Ответственный не указан");
  // Compared as formatted text: two instants that read the same get no arrow.
  const due = change(previousDueAt && formatDateTime(previousDueAt), formatDateTime(dueAt));
  const why = dots(reasonCategory && FLEET_DELAY_REASONS.labels[reasonCategory], reason);
  return [
    dots(FLEET_TASK_HISTORY_LABELS[action], FLEET_ATTENTION_LABELS[kind]),
    { text: dots(formatDateTime(at), actorName ?? "Система"), kind: "caption" },
    { text: `${assignee} · срок ${due}`, kind: "secondary" },
    why && { text: `Причина переноса — ${why}`, kind: "secondary" },
  ];
}
