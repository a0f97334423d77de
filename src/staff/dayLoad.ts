import { round2 } from "@/model/money/rounding";
import type { AbsenceKind } from "@/model/staff/absenceKinds";
import type { Schedule } from "@/model/staff/schedule";
import { dayMonth } from "@/model/time/days";

/** Counted for a request without planned hours. */
export const DEFAULT_PLANNED_HOURS = 2;
/** The capacity of a day for which neither the day nor the user gives one. */
export const DEFAULT_WORK_HOURS_PER_DAY = 8;
export const ENGINEER_DAY_NOTE_MAX = 300;
/** Days on one page of an engineer's own load. */
export const MY_LOAD_DAYS = 14;
/** Per cell of the engineers' schedule. */
export const SCHEDULE_CHIPS_SHOWN = 3;

/** An engineer's load on one day, in hours. */
export type DayLoad = Omit<Schedule["engineers"][number]["load"][number], "entry">;

type MaybeHours = number | null | undefined;

/** 7,5 */
export function hoursNumber(hours: number): string {
  return String(round2(hours)).replace(".", ",");
}

export function requestHours(plannedHours: MaybeHours): number {
  return plannedHours ?? DEFAULT_PLANNED_HOURS;
}

export function dayCapacity(workHoursPerDay: MaybeHours, capacityHours: MaybeHours, absent: unknown): number {
  return absent ? 0 : (capacityHours ?? workHoursPerDay ?? DEFAULT_WORK_HOURS_PER_DAY);
}

interface LoadedDay {
  requests: readonly { plannedHours?: MaybeHours }[];
  /** Hours busy outside the platform. */
  extraHours?: MaybeHours;
  workHoursPerDay?: MaybeHours;
  /** The day's own working hours; 0 is a day off. */
  capacityHours?: MaybeHours;
  absent?: AbsenceKind | boolean | null;
}

export function dayLoad(day: LoadedDay): DayLoad {
  const { requests, extraHours, workHoursPerDay, capacityHours, absent } = day;
  return {
    count: requests.length,
    planned: round2(requests.reduce((sum, { plannedHours }) => sum + requestHours(plannedHours), 0)),
    unknown: requests.filter(({ plannedHours }) => plannedHours == null).length,
    extra: extraHours ?? 0,
    capacity: dayCapacity(workHoursPerDay, capacityHours, absent),
    dayOff: capacityHours === 0,
  };
}

type Hours = Pick<DayLoad, "planned" | "extra" | "capacity">;

export function busyHours({ planned, extra }: Pick<DayLoad, "planned" | "extra">): number {
  return round2(planned + extra);
}

export function isOverloaded(load: Hours): boolean {
  return busyHours(load) > load.capacity;
}

/** The busy share of the day; infinite for work on a day without capacity. */
export function loadRatio(load: Hours): number {
  const busy = busyHours(load);
  if (load.capacity > 0) return busy / load.capacity;
  return busy > 0 ? Number.POSITIVE_INFINITY : 0;
}

/** "≈5,75 / 8 ч", the sign telling that some requests have no hours of their own. */
export function loadLabel(load: Hours & Pick<DayLoad, "unknown">): string {
  const about = load.unknown > 0 ? "≈" : "";
  return `${about}${hoursNumber(busyHours(load))} / ${hoursNumber(load.capacity)} ч`;
}

export function estimatedNote(unknown: number): string | null {
  return unknown === 0 ? null : `${unknown} без длительности — считаем по ${DEFAULT_PLANNED_HOURS} ч`;
}

const ABSENT: { [K in AbsenceKind]?: string } = { SICK: "на больничном", VACATION: "в отпуске" };

/** Warns an engineer who is about to take more hours on a day. */
export function dayLoadWarning(
  day: string,
  load: Hours & Pick<DayLoad, "dayOff"> & { absent?: AbsenceKind | null },
  addHours = 0,
): string | null {
  if (load.absent) return `${dayMonth(day)} вы ${ABSENT[load.absent] ?? "отсутствуете"}`;
  if (load.dayOff) return `${dayMonth(day)} у вас выходной`;
  const busy = busyHours(load);
  // Compared with the rounded rest: 0.2 + 0.01 is more than 0.21 in floating point.
  if (!(addHours > round2(load.capacity - busy))) return null;
  return `На ${dayMonth(day)} уже ${hoursNumber(busy)} из ${hoursNumber(load.capacity)} ч`;
}
