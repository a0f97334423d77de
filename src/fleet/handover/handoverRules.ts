/*
 * Turns handover records into lines and links to draw, and reads the minutes allowed for
 * confirming. The two readers share the range 5 to 240 and differ in what text they accept. Events
 * go through one link builder, whether from the snapshot taken at the handover or from the changes
 * since, so they look and lead alike. Nothing here keeps state: the current time is passed in
 * where it is needed.
 */
import { FLEET_ATTENTION_TYPES } from "@/model/fleet/fleetCodes";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { confirmBy } from "@/requests/visits/confirmBy";
import type { Line } from "@/ui/Lines";
import type { Linked } from "@/ui/LinkLines";
import { eventPath } from "../attention/attentionTexts";
import type { FleetHandoverDetail, FleetHandoverItem, HandoverEvent } from "./handoverRecords";

/**
 * Null stands for a deleted user, so every name of a sender or recipient passes through here.
 */
const personName = (name: string | null) => name ?? "Сотрудник удалён";

export const ACK_MINUTES = "От 5 до 240 минут";

/**
 * A blank field gives no message, as nothing has been entered yet; "4" or "abc" gives the range.
 */
export const ackError = (text: string): string | undefined =>
  text.trim() && readNewAckMinutes(text) === null ? ACK_MINUTES : undefined;

/** The minutes to confirm a handover in, as typed with digits alone; nothing out of range. */
export function readAckMinutes(text: string): number | null {
  const minutes = Number(text);
  // The pattern is needed because `Number` alone is lenient: " 30" and "1e2" would become 30 and
  // 100. Leading zeros pass, so "005" gives 5.
  return /^\d{1,3}$/.test(text) && minutes >= 5 && minutes <= 240 ? minutes : null;
}

/** The same for another recipient, where the text may be any number. */
export function readNewAckMinutes(text: string): number | null {
  const minutes = Number(text);
  // Blank text becomes 0 and falls below the range; "abc" becomes NaN and "30.5" is no integer, so
  // all three give null. "30.0" gives 30.
  return Number.isInteger(minutes) && minutes >= 5 && minutes <= 240 ? minutes : null;
}

/** The minutes that its recipient got to confirm it, counted from when he got it. */
export const minutesToAck = (since: string, { ackDueAt }: Pick<FleetHandoverItem, "ackDueAt">) =>
  ackDueAt && Math.round((Date.parse(ackDueAt) - Date.parse(since)) / 60_000);

export function handoverLines(item: FleetHandoverItem, now: Date): Line[] {
  const { sender, recipient, createdAt, acknowledgedAt, ackDueAt, note } = item;
  // Only `acknowledgedAt` decides the state; a passed deadline does not change this text.
  const state = acknowledgedAt
    ? `Ознакомление подтверждено ${formatDateTime(acknowledgedAt)}`
    : "Ждёт подтверждения";
  // The third entry is a line only while the handover is unconfirmed and has a deadline; otherwise
  // it is a false or null entry in the list.
  return [
    `${personName(sender)} → ${personName(recipient)}`,
    { text: dots(formatDateTime(createdAt), state), kind: "secondary" },
    !acknowledgedAt && ackDueAt && { ...confirmBy(ackDueAt, now), kind: "secondary" },
    note,
  ];
}

export const recipientChangeLines = ({ recipientChanges }: FleetHandoverDetail): Line[] =>
  recipientChanges.map(({ at, previous, next }) => ({
    text: dots(formatDateTime(at), `${personName(previous)} → ${personName(next)}`),
    kind: "secondary",
  }));

/**
 * The title is the label of the event's kind and the number; `below` is the one part that differs
 * between callers.
 */
const eventLink = (event: HandoverEvent, below: string): Linked => ({
  title: dots(FLEET_ATTENTION_TYPES.labels[event.kind], event.number),
  of: [{ text: below, kind: "secondary" }],
  to: eventPath(event),
});

export const snapshotLinks = ({ snapshot }: FleetHandoverItem): Linked[] =>
  snapshot.map((event) => {
    const { since, dueAt, assignee } = event;
    // Any of the three may be missing; the empty ones are filtered out before joining, so no stray
    // spaces are left.
    const times = [since && `С ${formatDateTime(since)}`, dueAt && `· до ${formatDateTime(dueAt)}`, assignee];
    return eventLink(event, times.filter(Boolean).join(" "));
  });

/** What has changed in the branch since it was handed over, by kinds of change. */
export function changesSince(detail: FleetHandoverDetail): { title: string; events: Linked[] }[] {
  const { newOverdue, closedDowntime, reassigned } = detail;
  // Null here means that nobody is assigned, unlike in `personName`, where it means a deleted
  // user.
  const name = (assignee: string | null) => assignee ?? "Не назначен";
  return [
    {
      title: "Новые просрочки",
      events: newOverdue.map((event) => eventLink(event, formatDateTime(event.dueAt))),
    },
    {
      title: "Закрытые простои",
      events: closedDowntime.map((event) => eventLink(event, formatDateTime(event.endedAt))),
    },
    {
      title: "Сменились ответственные",
      events: reassigned.map((event) =>
        eventLink(event, `${name(event.previousAssignee)} → ${name(event.assignee)}`),
      ),
    },
  ].filter(({ events }) => events.length > 0);
}
