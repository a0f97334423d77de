/*
 * Turns the loads of machines and operators into rows of one shape, so that a single card can draw
 * both. Each row maker takes the month and the number of begun days first and returns a function
 * to map over the records; `dayStates` does the shared work, and the makers differ in how they
 * judge a day's entry.
 */
import { dots, plural } from "@/model/text/texts";
import { formatShiftHours } from "@/operator/shiftTexts";
import type { MachineLoad, OperatorLoad, ShiftLoadMonth } from "./loadRecords";

/** How a day is painted. Of a past day may be nothing known; later ones are empty. */
type DayState = "worked" | "stood" | "absent" | "unknown" | "ahead";

export interface LoadRow {
  id: string;
  title: string;
  warning: string | null;
  days: DayState[];
  summary: string;
}

/** `past`: how many of the month's days have begun. */
function dayStates<Entry>(
  { days }: ShiftLoadMonth,
  byDay: { [day: string]: Entry },
  past: number,
  stateOf: (entry: Entry) => DayState,
): DayState[] {
  return days.map((day, place) => {
    const entry = byDay[day];
    // An entry is judged wherever it stands; `past` matters only for days without one. Places
    // start at 0, so with `past` 3 the places 0 to 2 are unknown and place 3 is ahead.
    return entry ? stateOf(entry) : place < past ? "unknown" : "ahead";
  });
}

/**
 * Null idle days mean the count does not apply, so there is no warning. Without downtime its part
 * is false and `dots` leaves it out.
 */
export const machineRow =
  (month: ShiftLoadMonth, past: number) =>
  ({ equipment, idleDays, byDay, shiftDays, hours, downtimeDays }: MachineLoad): LoadRow => ({
    id: equipment.id,
    title: `${equipment.inventoryNumber} · ${equipment.model}`,
    warning:
      idleDays === null
        ? null
        : `без работы ${idleDays} ${plural(idleDays, "рабочий день", "рабочих дня", "рабочих дней")}`,
    days: dayStates(month, byDay, past, ({ shifts }) => (shifts > 0 ? "worked" : "stood")),
    summary: dots(
      `в сменах ${shiftDays} дн.`,
      formatShiftHours(hours),
      downtimeDays > 0 && `простой ${downtimeDays} дн.`,
    ),
  });

export const operatorRow =
  (month: ShiftLoadMonth, past: number) =>
  ({ operator, byDay, shifts, hours, absenceDays }: OperatorLoad): LoadRow => ({
    id: operator.id,
    title: operator.fullName,
    warning: null,
    days: dayStates(month, byDay, past, (day) => (day.shifts === 0 && day.absence ? "absent" : "worked")),
    summary: dots(
      `смен ${shifts}`,
      formatShiftHours(hours),
      absenceDays > 0 && `отсутствовал ${absenceDays} дн.`,
    ),
  });
