/*
 * Supplies sample repairs on site and the field work of one whose visit has a past. The repairs
 * are requests to be added to the world; movedVisit then finds the hub repair among them by its
 * title, so they have to be there first. Its times are counted from now, which keeps the visit
 * ahead and its earlier moves behind whenever the demo starts.
 */
import type { VisitReschedule } from "@/model/fleet/fieldVisits";
import type { World } from "../world";
import { type FieldWorkRecord, newFieldWork } from "./fieldWorkRecords";
import type { SampleRequest } from "./requestSample";

/**
 * The const assertion keeps type and status as literals; widened to strings, they would not
 * satisfy SampleRequest.
 */
const repair = { type: "REPAIR", status: "ASSIGNED", engineer: "engineer@fleet.example.com" } as const;

/** Repairs on site whose visits the fleet's sides still have to agree on. */
export const FIELD_REPAIRS = {
  /** On one site with others of the same engineer. */
  heating: {
    ...repair,
    machine: "БЛ-1003",
    title: "Не греет кузов",
    description: "Порода примерзает к кузову, заслонка выхлопа не переключается.",
    due: 60,
    age: 30,
  },
  steering: {
    ...repair,
    machine: "БЛ-1005",
    title: "Люфт рулевой тяги",
    description: "На прямой самосвал уводит влево, тяга стучит.",
    due: 52,
    age: 28,
  },
  /** Its engineer has been asked to come later. */
  hub: {
    ...repair,
    machine: "БЛ-1006",
    title: "Подтекает ступичный редуктор",
    description: "Масло на внутренней стороне левого заднего колеса.",
    due: 80,
    age: 90,
  },
} satisfies Record<string, SampleRequest>;

const HOUR = 3_600_000;
const hoursFromNow = (hours: number) => new Date(Date.now() + hours * HOUR).toISOString();

/**
 * A past move of a three-hour window by the given hours, proposed nine hours before the old start
 * and confirmed four hours before it. Fields in more come last and win.
 */
const moved = (hoursAgo: number, by: number, more: Partial<VisitReschedule>): VisitReschedule => ({
  previousStartsAt: hoursFromNow(-hoursAgo),
  previousEndsAt: hoursFromNow(3 - hoursAgo),
  startsAt: hoursFromNow(by - hoursAgo),
  endsAt: hoursFromNow(by + 3 - hoursAgo),
  reason: "",
  proposedAt: hoursFromNow(-hoursAgo - 9),
  confirmedAt: hoursFromNow(-hoursAgo - 4),
  ...more,
});

/** A visit that was moved before, and is to be moved once more. */
export function movedVisit({ requests }: World): FieldWorkRecord {
  const { id } = requests.find(({ title }) => title === FIELD_REPAIRS.hub.title)!;
  // Serves as the version too: versions are ISO times, which nextVersion parses to find a later
  // one.
  const confirmedAt = hoursFromNow(-20);
  return newFieldWork(id, {
    visit: { startsAt: hoursFromNow(18), endsAt: hoursFromNow(21), confirmedAt, version: confirmedAt },
    pendingReschedule: {
      startsAt: hoursFromNow(42),
      endsAt: hoursFromNow(45),
      reason: "Уплотнения привезут завтра к вечеру",
      delayCause: "PARTS",
      proposedAt: hoursFromNow(-3),
    },
    rescheduleHistory: [
      moved(70, 24, { delayCause: "ACCESS", reason: "Пропуск на борт не выписали" }),
      moved(46, 6, { reason: "Сначала ремонтируют соседний самосвал" }),
    ],
  });
}
