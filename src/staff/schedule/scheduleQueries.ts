import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Schedule } from "@/model/staff/schedule";

/** The week from the given day on, or the one that the server gives by itself. */
export const weekSchedule = (from: string | null) =>
  read<Schedule>(["dashboard", "schedule", from], at("dashboard", "schedule"), {
    query: { days: 7, from },
  });
