/*
 * Labels an ISO day with its Russian weekday and date.
 */
import { dayMonth } from "@/model/time/days";

/**
 * Sunday comes first, as `getUTCDay` counts from it.
 */
const WEEKDAYS = ["вс", "пн", "вт", "ср", "чт", "пт", "сб"];

/** пн 05.01 */
export function dayLabel(day: string): string {
  // Parsed and read in UTC, so the device's time zone cannot shift the weekday.
  return `${WEEKDAYS[new Date(`${day}T00:00:00Z`).getUTCDay()]} ${dayMonth(day)}`;
}
