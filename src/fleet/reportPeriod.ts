import { fleetReliabilityQuerySchema } from "@/model/fleet/reportQueries";
import { parseDateInput } from "@/model/time/dateInput";
import { addDaysIso } from "@/model/time/days";
import { displayTimeZone, type Instant, toZonedInput } from "@/model/time/timeZones";

/** The days of a report, both of which count, as YYYY-MM-DD. */
export interface Period {
  from: string;
  to: string;
}

export function last30Days(now: Instant): Period {
  const to = toZonedInput(now, displayTimeZone()).slice(0, 10);
  return { from: addDaysIso(to, -29), to };
}

/** The typed period; none while a day can't be read, or the period is longer than a report may be. */
export function typedPeriod({ from, to }: Period): Period | null {
  const period = { from: parseDateInput(from), to: parseDateInput(to) };
  return fleetReliabilityQuerySchema.safeParse(period).data ?? null;
}
