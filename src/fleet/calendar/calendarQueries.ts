import { at } from "@/core/at";
import { read } from "@/core/read";
import { type AskedBranch, branchQuery } from "../branches";
import type { FleetCalendarWeek } from "./calendarRecords";

export interface CalendarPlace {
  /** The first day; none leaves the present week to the server. */
  start: string | null;
  branch: AskedBranch;
  /** Of the jobs without a date, from 1. */
  queuePage: number;
}

export const fleetCalendar = ({ start, branch, queuePage }: CalendarPlace) =>
  read<FleetCalendarWeek>(["fleet", "calendar", start, branch, queuePage], at("fleet", "calendar"), {
    query: { start, ...branchQuery(branch), queuePage },
    refetchInterval: 30_000,
    // On the way to another week a form in the queue keeps its place.
    placeholderData: (previous, query) => (query?.queryKey[3] === branch ? previous : undefined),
  });
