/*
 * Turns calendar records into titles, lines and paths, and sorts a week's records into its days.
 * The functions are pure and work on YYYY-MM-DD texts, which `addDaysIso` shifts. The week view
 * groups with `calendarDays` first and then makes a link of each entry and visit, while risks and
 * undated jobs have link builders of their own. Optional parts of a title are passed to `dots` as
 * they are, empty or false, and leave no gap.
 */
import { VISIT_RISK_LABELS } from "@/model/fleet/fleetCodes";
import { VISIT_REPLY_LABELS } from "@/model/requests/followUpRules";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { addDaysIso, formatIsoDate } from "@/model/time/days";
import type { Line } from "@/ui/Lines";
import type { Linked } from "@/ui/LinkLines";
import { branchLabel } from "../branches";
import {
  FLEET_CALENDAR_KIND_LABELS,
  type FleetCalendarEntry,
  type FleetCalendarVisit,
  type FleetCalendarWeek,
  type FleetDeliveryRisk,
  type FleetUnscheduledJob,
} from "./calendarRecords";

/**
 * Names the last day itself, hence 6 and not 7: 2026-03-30 gives "30.03.2026 — 05.04.2026".
 */
export const weekText = (start: string) => `${formatIsoDate(start)} — ${formatIsoDate(addDaysIso(start, 6))}`;

/**
 * Comparing texts works because YYYY-MM-DD sorts in date order; another format would break it. The
 * upper limit is excluded: for 2026-03-30 it is 2026-04-06.
 */
export const isInWeek = (day: string, start: string) => day >= start && day < addDaysIso(start, 7);

/** The days of the week on which something happens. */
export function calendarDays({ start, entries, visits = [] }: FleetCalendarWeek) {
  // Starts from the seven days rather than the records, which puts the days in order and drops
  // records dated outside the week. Within a day the records keep the order they came in.
  return Array.from({ length: 7 }, (_, index) => addDaysIso(start, index))
    .map((day) => ({
      day,
      entries: entries.filter(({ date }) => date === day),
      visits: visits.filter(({ date }) => date === day),
    }))
    .filter((day) => day.entries.length + day.visits.length > 0);
}

/**
 * The target is chosen in order: the machine if the entry names one, then the price request for a
 * delivery, else the request.
 */
export function entryLink(entry: FleetCalendarEntry): Linked {
  const { id, time, kind, equipment, number, branchName, requestId, fleetEquipmentId } = entry;
  const isDelivery = kind === "DELIVERY";
  // A delivery is itself the arrival of parts, so the remark is kept from it even when the flag is
  // set.
  const waits = entry.waitingForParts && !isDelivery;
  return {
    title: dots(time, FLEET_CALENDAR_KIND_LABELS[kind], equipment, number),
    of: [{ text: dots(branchLabel(branchName), waits && "ждём запчасти"), kind: "secondary" }],
    to: fleetEquipmentId
      ? `/equipment/${fleetEquipmentId}`
      : isDelivery
        ? `/part-quotes/${id}`
        : requestPath(requestId),
  };
}

/**
 * A purpose is what marks a visit as a follow-up: it changes the name and is repeated in the
 * title. Permit warnings get a line apiece below the times.
 */
export function visitLink(visit: FleetCalendarVisit): Linked {
  const { requestId, number, equipment, startsAt, endsAt, followUpPurpose, followUpReply } = visit;
  const name = followUpPurpose ? "Повторный выезд" : "Выезд";
  const reply = followUpReply && VISIT_REPLY_LABELS[followUpReply];
  return {
    title: dots(name, equipment, number, followUpPurpose, reply),
    of: [
      { text: `${formatDateTime(startsAt)} — ${formatDateTime(endsAt)}`, kind: "secondary" },
      ...visit.permitWarnings.map((text): Line => ({ text, kind: "secondary", tone: "warn" })),
    ],
    to: requestPath(requestId),
  };
}

/**
 * Also accepts a visit without a risk, which then has a title and no lines of text.
 */
export function visitRiskLink({ requestId, number, equipment, startsAt, risk }: FleetCalendarVisit): Linked {
  const obstacle = risk?.obstacle;
  // Once the removal is reported, the person and the deadline no longer matter, and the line tells
  // that the customer's confirmation is awaited.
  const isRemoved = obstacle?.reported;
  return {
    title: dots(number, equipment, formatDateTime(startsAt)),
    of: [
      risk && { text: dots(VISIT_RISK_LABELS[risk.status], risk.note), kind: "secondary", tone: "warn" },
      obstacle && {
        text: isRemoved
          ? "Ждём повторного подтверждения заказчика"
          : dots(obstacle.assignee, `Устранить до ${formatDateTime(obstacle.dueAt)}`),
        kind: "secondary",
      },
    ],
    to: requestPath(requestId),
  };
}

/** The repair, and the delivery that comes too late for it. */
export function deliveryRiskLinks(risk: FleetDeliveryRisk): Linked[] {
  // Gives two links per risk, which is why `weekBlocks` flattens the result. Both dates and the
  // parts stand under the repair; the delivery's link has just its title.
  const { quoteId, quoteNumber, requestId, requestNumber, plannedOn, expectedOn, parts } = risk;
  const days = [`Ремонт ${formatIsoDate(plannedOn)}`, `поставка ${formatIsoDate(expectedOn)}`];
  return [
    {
      title: `Ремонт ${requestNumber}`,
      of: [{ text: dots(...days, parts.join(", ")), kind: "secondary" }],
      to: requestPath(requestId),
    },
    { title: `Поставка ${quoteNumber}`, of: [], to: `/part-quotes/${quoteId}` },
  ];
}

/**
 * The line about received parts appears only when `partsReady` is set; a job without it gets no
 * remark on its parts.
 */
export const jobLink = (job: FleetUnscheduledJob): Linked => ({
  title: dots(FLEET_CALENDAR_KIND_LABELS[job.kind], job.equipment, job.number),
  of: [
    { text: branchLabel(job.branchName), kind: "secondary" },
    job.partsReady && { text: "Машина стоит · запчасти получены", kind: "secondary", tone: "safe" },
  ],
  to: requestPath(job.requestId),
});
