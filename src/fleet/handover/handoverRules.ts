import { FLEET_ATTENTION_TYPES } from "@/model/fleet/fleetCodes";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import { eventPath } from "../attention/attentionTexts";
import type { FleetHandoverDetail, FleetHandoverItem, HandoverEvent } from "./handoverRecords";

const personName = (name: string | null) => name ?? "Сотрудник удалён";

/** The minutes to confirm a handover in, as typed with digits alone; nothing out of range. */
export function readAckMinutes(text: string): number | null {
  const minutes = Number(text);
  return /^\d{1,3}$/.test(text) && minutes >= 5 && minutes <= 240 ? minutes : null;
}

/** The same for another recipient, where the text may be any number. */
export function readNewAckMinutes(text: string): number | null {
  const minutes = Number(text);
  return Number.isInteger(minutes) && minutes >= 5 && minutes <= 240 ? minutes : null;
}

export function handoverLines(item: FleetHandoverItem): Line[] {
  const { sender, recipient, createdAt, acknowledgedAt, ackDueAt, note } = item;
  const state = acknowledgedAt
    ? `Ознакомление подтверждено ${formatDateTime(acknowledgedAt)}`
    : "Ждёт подтверждения";
  return [
    `${personName(sender)} → ${personName(recipient)}`,
    { text: dots(formatDateTime(createdAt), state), kind: "secondary" },
    !acknowledgedAt && ackDueAt && { text: `Подтвердить до ${formatDateTime(ackDueAt)}`, kind: "secondary" },
    note,
  ];
}

export const recipientChangeLines = ({ recipientChanges }: FleetHandoverDetail): Line[] =>
  recipientChanges.map(({ at, previous, next }) => ({
    text: dots(formatDateTime(at), `${personName(previous)} → ${personName(next)}`),
    kind: "secondary",
  }));

const eventLink = (event: HandoverEvent): Line => ({
  text: dots(FLEET_ATTENTION_TYPES.labels[event.kind], event.number),
  to: eventPath(event),
});
const below = (text: string): Line => ({ text, kind: "secondary" });

export const snapshotLines = ({ snapshot }: FleetHandoverItem): Line[] =>
  snapshot.flatMap((event) => {
    const { since, dueAt, assignee } = event;
    const times = [since && `С ${formatDateTime(since)}`, dueAt && `· до ${formatDateTime(dueAt)}`, assignee];
    return [eventLink(event), below(times.filter(Boolean).join(" "))];
  });

/** What has changed in the branch since it was handed over, by kinds of change. */
export function changesSince(detail: FleetHandoverDetail): { title: string; lines: Line[] }[] {
  const { newOverdue, closedDowntime, reassigned } = detail;
  const name = (assignee: string | null) => assignee ?? "Не назначен";
  return [
    {
      title: "Новые просрочки",
      lines: newOverdue.flatMap((event) => [eventLink(event), below(formatDateTime(event.dueAt))]),
    },
    {
      title: "Закрытые простои",
      lines: closedDowntime.flatMap((event) => [eventLink(event), below(formatDateTime(event.endedAt))]),
    },
    {
      title: "Сменились ответственные",
      lines: reassigned.flatMap((event) => [
        eventLink(event),
        below(`${name(event.previousAssignee)} → ${name(event.assignee)}`),
      ]),
    },
  ].filter(({ lines }) => lines.length > 0);
}
