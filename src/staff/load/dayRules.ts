import { round2 } from "@/model/money/rounding";
import { ABSENCE_KIND_LABELS } from "@/model/staff/absenceKinds";
import { readNumber } from "@/model/text/decimals";
import type { Typed } from "@/ui/formStore";
import { estimatedNote, hoursNumber, isOverloaded, loadLabel } from "../dayLoad";
import type { EngineerDay, EngineerDayEntry } from "../engineerDays";

type DayTyped = Typed<"extraHours" | "capacityHours" | "note">;

/** The state of a day in a few words, at the top of its card. */
export function dayState(day: EngineerDay): { text: string; tone: "warn" | "crit" | "smoke" } {
  if (day.absent) return { text: ABSENCE_KIND_LABELS[day.absent], tone: "warn" };
  if (day.dayOff) return { text: "Выходной", tone: "warn" };
  return isOverloaded(day)
    ? { text: `${loadLabel(day)} — перегруз`, tone: "crit" }
    : { text: loadLabel(day), tone: "smoke" };
}

export const isWorkingDay = ({ absent, dayOff }: EngineerDay) => !absent && !dayOff;

export function dayRequestLine({ number, customer, plannedHours }: EngineerDay["requests"][number]): string {
  // Of a short number the last four begin with what stands before its hyphen.
  const ending = number.slice(-4).replace(/^.*-/, "");
  return `${ending} · ${customer} · ${plannedHours === null ? "≈2" : hoursNumber(plannedHours)} ч`;
}

/** What else there is to say of a day, below its requests. */
export function dayNotes(day: EngineerDay): {
  estimate: string | null;
  outside: string | null;
  isFree: boolean;
} {
  const { extra, note, requests, unknown } = day;
  const outside = extra > 0 ? `Вне КАЛВОР: ${hoursNumber(extra)} ч${note ? ` — ${note}` : ""}` : note;
  return {
    estimate: estimatedNote(unknown),
    outside,
    isFree: requests.length === 0 && extra === 0 && isWorkingDay(day),
  };
}

const typedHours = (hours: number | null) => (hours ? hoursNumber(hours) : "");

export const dayTyped = ({ extraHours, capacityHours, note }: EngineerDayEntry): DayTyped => ({
  extraHours: typedHours(extraHours),
  capacityHours: typedHours(capacityHours),
  note: note ?? "",
});

/** What is sent, as the server keeps it. A day off keeps its capacity of 0, for which it has no field. */
export function dayEntry(typed: DayTyped, dayOff: boolean): EngineerDayEntry | null {
  const extraHours = readNumber(typed.extraHours);
  const capacityHours = dayOff ? 0 : readNumber(typed.capacityHours);
  if (extraHours === undefined || capacityHours === undefined) return null;
  return {
    extraHours: round2(extraHours ?? 0) || null,
    capacityHours: capacityHours && round2(capacityHours),
    note: typed.note.trim() || null,
  };
}
