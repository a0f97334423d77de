/*
 * Turns the server's week, kept per engineer, into one record per day for the screen. The lists of
 * counts, absences, loads and unassigned requests run parallel to `days`, so one index picks a
 * day's value from each.
 */
import { ABSENCE_KIND_LABELS } from "@/model/staff/absenceKinds";
import { type Schedule, SPECIALIZATION_GAP_LABELS, type SpecializationGap } from "@/model/staff/schedule";
import { dots, shortName } from "@/model/text/texts";
import { dayMonth } from "@/model/time/days";
import { dayLabel } from "../dayLabel";
import { isOverloaded, loadLabel } from "../dayLoad";

export interface ScheduleDayEngineer {
  id: string;
  name: string;
  /** Requests due that day. */
  count: number;
  /** Why he is away although requests are due. */
  away: string | null;
  /**
   * Left out together with `overload` when the day has no load.
   */
  hours?: string;
  overload?: boolean;
}

/** All engineers on one day. */
export interface ScheduleDay {
  date: string;
  label: string;
  busy: ScheduleDayEngineer[];
  free: string[];
  /**
   * Ready texts of name and reason, including those who are also in `busy`.
   */
  away: string[];
  unassigned: number;
}

export function scheduleByDay({ days, engineers, unassigned }: Schedule): ScheduleDay[] {
  return days.map(({ date }, place) => {
    // Built anew for each day. A missing count becomes 0, so that engineer can still be listed as
    // free.
    const people = engineers.map(({ id, fullName, counts, absent, load }) => {
      const kind = absent[place];
      const hours = load[place];
      return {
        id,
        name: shortName(fullName),
        count: counts[place] ?? 0,
        away: kind ? ABSENCE_KIND_LABELS[kind].toLowerCase() : null,
        ...(hours && { hours: loadLabel(hours), overload: isOverloaded(hours) }),
      };
    });
    // Busy and away may overlap, but free excludes both. The sort works on the new array that
    // filter returns, so `people` keeps its order for the other lists.
    return {
      date,
      label: dayLabel(date),
      busy: people
        .filter(({ count }) => count > 0)
        .sort((a, b) => b.count - a.count || a.name.localeCompare(b.name, "ru")),
      free: people.filter(({ count, away }) => count === 0 && !away).map(({ name }) => name),
      away: people.filter(({ away }) => away).map(({ name, away }) => `${name} — ${away}`),
      unassigned: unassigned[place] ?? 0,
    };
  });
}

export const gapTitle = ({ day, brand, permits }: SpecializationGap) =>
  dots(dayMonth(day), brand, permits.join(", "));

/**
 * Gives, for example, "У подходящих инженеров нет свободных часов · Ким Я."
 */
export const gapReason = ({ reason, candidates }: SpecializationGap["requests"][number]) =>
  dots(SPECIALIZATION_GAP_LABELS[reason], candidates.join(", "));
