import type { Href } from "expo-router";
import { VISIT_RISK_LABELS } from "@/model/fleet/fleetCodes";
import { VISIT_REPLY_LABELS } from "@/model/requests/followUpRules";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { addDaysIso, formatIsoDate } from "@/model/time/days";
import { requestPath } from "@/shell/requestLinks";
import type { Line } from "@/ui/Lines";
import { branchLabel } from "../branches";
import {
  FLEET_CALENDAR_KIND_LABELS,
  type FleetCalendarEntry,
  type FleetCalendarVisit,
  type FleetCalendarWeek,
  type FleetDeliveryRisk,
  type FleetUnscheduledJob,
} from "./calendarRecords";

/** The way to a price request, while this version has its screen. */
type LinkTo = (path: string) => Href | undefined;

export const weekText = (start: string) => `${formatIsoDate(start)} — ${formatIsoDate(addDaysIso(start, 6))}`;

export const isInWeek = (day: string, start: string) => day >= start && day < addDaysIso(start, 7);

/** The days of the week on which something happens. */
export function calendarDays({ start, entries, visits = [] }: FleetCalendarWeek) {
  return Array.from({ length: 7 }, (_, index) => addDaysIso(start, index))
    .map((day) => ({
      day,
      entries: entries.filter(({ date }) => date === day),
      visits: visits.filter(({ date }) => date === day),
    }))
    .filter((day) => day.entries.length + day.visits.length > 0);
}

export function entryLines(entry: FleetCalendarEntry, linkTo: LinkTo): Line[] {
  const { id, time, kind, equipment, number, branchName, requestId, fleetEquipmentId } = entry;
  const isDelivery = kind === "DELIVERY";
  const to = fleetEquipmentId
    ? (`/equipment/${fleetEquipmentId}` as const)
    : isDelivery
      ? linkTo(`/part-quotes/${id}`)
      : requestPath(requestId);
  return [
    { text: dots(time, FLEET_CALENDAR_KIND_LABELS[kind], equipment, number), to },
    {
      text: dots(branchLabel(branchName), entry.waitingForParts && !isDelivery && "ждём запчасти"),
      kind: "secondary",
    },
  ];
}

export function visitLines(visit: FleetCalendarVisit): Line[] {
  const { requestId, number, equipment, startsAt, endsAt, followUpPurpose, followUpReply } = visit;
  const name = followUpPurpose ? "Повторный выезд" : "Выезд";
  const reply = followUpReply && VISIT_REPLY_LABELS[followUpReply];
  return [
    { text: dots(name, equipment, number, followUpPurpose, reply), to: requestPath(requestId) },
    { text: `${formatDateTime(startsAt)} — ${formatDateTime(endsAt)}`, kind: "secondary" },
    ...visit.permitWarnings.map((text): Line => ({ text, kind: "secondary", tone: "warn" })),
  ];
}

export function visitRiskLines({ requestId, number, equipment, startsAt, risk }: FleetCalendarVisit): Line[] {
  if (!risk) return [];
  const { status, note, obstacle } = risk;
  return [
    { text: dots(number, equipment, formatDateTime(startsAt)), to: requestPath(requestId) },
    { text: dots(VISIT_RISK_LABELS[status], note), kind: "secondary", tone: "warn" },
    obstacle && {
      text: obstacle.reported
        ? "Ждём повторного подтверждения заказчика"
        : dots(obstacle.assignee, `Устранить до ${formatDateTime(obstacle.dueAt)}`),
      kind: "secondary",
    },
  ];
}

export function deliveryRiskLines(risk: FleetDeliveryRisk, linkTo: LinkTo): Line[] {
  const { quoteId, quoteNumber, requestId, requestNumber, plannedOn, expectedOn, parts } = risk;
  const days = [`Ремонт ${formatIsoDate(plannedOn)}`, `поставка ${formatIsoDate(expectedOn)}`];
  return [
    { text: `Ремонт ${requestNumber}`, to: requestPath(requestId) },
    { text: dots(...days, parts.join(", ")), kind: "secondary" },
    { text: `Поставка ${quoteNumber}`, to: linkTo(`/part-quotes/${quoteId}`) },
  ];
}

export const jobLines = ({
  requestId,
  kind,
  equipment,
  number,
  branchName,
  partsReady,
}: FleetUnscheduledJob): Line[] => [
  { text: dots(FLEET_CALENDAR_KIND_LABELS[kind], equipment, number), to: requestPath(requestId) },
  { text: branchLabel(branchName), kind: "secondary" },
  partsReady && { text: "Машина стоит · запчасти получены", kind: "secondary", tone: "safe" },
];
