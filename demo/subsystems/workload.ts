/*
 * Serves figures on engineers: how full their days are, the dispatcher's schedule, and what they
 * have closed. Both views of load rest on dayOf, which joins a person's due requests, his own
 * entry for the day and a confirmed absence, and hands them to dayLoad. Entries sit in a map by
 * user and day, written by one route and read by dayOf. The two reports of closed work share
 * closedBy and hoursOf, and differ in how they bound the period.
 */
import { z } from "zod";
import { STATUS_META } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import type { Schedule } from "@/model/staff/schedule";
import { daysInclusive } from "@/model/time/daySpans";
import { addDaysIso } from "@/model/time/days";
import { fromZonedInput } from "@/model/time/timeZones";
import { absenceOn } from "@/staff/absenceRules";
import { dayLoad, MY_LOAD_DAYS } from "@/staff/dayLoad";
import {
  type EngineerDayEntry,
  type EngineerDays,
  engineerDayAccess,
  engineerDayDateSchema,
  engineerDaySchema,
  engineerDaysQuerySchema,
} from "@/staff/engineerDays";
import type { ActCorrections, EngineerMonthTotals } from "@/staff/work/workRecords";
import { bodyOf, checked, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { dayIn } from "./absences";
import { COMPANIES } from "./companies";
import type { RequestRecord } from "./requestRecords";
import { assertMay } from "./requestRules";
import type { Person } from "./users";

const WORK_HOURS = 8;
/**
 * Stands in where nothing was entered, so that a day in the answer has these fields either way.
 */
const NO_ENTRY: EngineerDayEntry = { extraHours: null, capacityHours: null, note: null };
/**
 * User u1 on 4 March gives "u1|2030-03-04". Reads and writes must both build the key here, or an
 * entry won't be found again.
 */
const keyOf = (userId: string, day: string) => `${userId}|${day}`;

/** What engineers entered for single days. */
function sample({ users }: World): Map<string, EngineerDayEntry> {
  const owner = users.find(({ email }) => email === "owner@solo.example.com")!;
  // Counted from the current day, so the sample entry lies ahead whenever the demo is started.
  const tomorrow = addDaysIso(dayIn("solo", new Date()), 1);
  return new Map([
    [keyOf(owner.id, tomorrow), { extraHours: 3, capacityHours: null, note: "Заказчик не в КАЛВОР" }],
  ]);
}

/** How full the engineers' days are, and what they got done. */
export const workload = subsystem(sample, (routes, world) => {
  // Gathers what fills one person's day. The entry stays undefined if there is none, and each
  // caller puts its own substitute in.
  const dayOf = (user: Person, date: string) => {
    const requests = world.requests.filter(
      (request) => isDue(request, date) && request.assignedTo?.id === user.id,
    );
    const entry = world.workload.get(keyOf(user.id, date));
    // An absence that nobody has confirmed doesn't free the day.
    const away = world.absences.filter(({ userId, confirmedAt }) => userId === user.id && confirmedAt);
    const absent = absenceOn(away, date)?.kind ?? null;
    return {
      requests,
      entry,
      absent,
      load: dayLoad({ ...entry, requests, absent, workHoursPerDay: WORK_HOURS }),
    };
  };

  routes.get("/engineer-days", (c) => {
    const { user } = c.var;
    if (!engineerDayAccess(user.role, COMPANIES[user.company].mode))
      throw new AppError("FORBIDDEN", "Недостаточно прав");
    const today = dayIn(user.company, new Date());
    // The default end builds on the start, whether sent or defaulted. Both ends count, hence the
    // minus one: a span of 7 days from 4 March would end on the 10th.
    const { from = today, to = addDaysIso(from, MY_LOAD_DAYS - 1) } = queryOf(c, engineerDaysQuerySchema);
    const days = daysFrom(from, daysInclusive(from, to)).map((date) => {
      const { requests, entry = NO_ENTRY, absent, load } = dayOf(user, date);
      const shown = requests.map(({ id, number, title, client, site, plannedHours }) => {
        // A request without a client is shown under the name of its site.
        return { id, number, title, customer: client?.name ?? site.name, plannedHours };
      });
      // The entry is spread after the load, so where both have a field, what the engineer entered
      // wins.
      return { ...load, ...entry, date, absent, requests: shown };
    });
    return c.json({ workHoursPerDay: WORK_HOURS, days } satisfies EngineerDays);
  });

  routes.put("/engineer-days/:userId/:date", async (c) => {
    // The path names a user, but people may write only their own days.
    if (c.req.param("userId") !== c.var.user.id) throw new AppError("FORBIDDEN", "Недостаточно прав");
    const date = checked(engineerDayDateSchema, c.req.param("date"));
    // Replaces the day's entry as a whole; nothing of the former one is merged in.
    world.workload.set(keyOf(c.var.user.id, date), await bodyOf(c, engineerDaySchema));
    return c.body(null, 204);
  });

  routes.get("/dashboard/schedule", (c) => {
    const { user } = c.var;
    assertMay(user, "request:assign");
    // The length arrives as text and is turned into a number, 31 at most.
    const query = z.object({ from: engineerDayDateSchema.optional(), days: z.coerce.number().max(31) });
    const { from = dayIn(user.company, new Date()), days: length } = queryOf(c, query);
    const { timeZone } = COMPANIES[user.company];
    const days = daysFrom(from, length);
    // The moment at which a day begins in the company's time zone. A day ends where the next
    // begins, so one on which the clocks change keeps its true length of 23 or 25 hours.
    const start = (date: string) => fromZonedInput(`${date}T00:00`, timeZone) ?? "";
    // Drafts that nobody has taken: neither offered on the exchange nor given to a contractor.
    const unassigned = world.requests.filter(
      ({ company, status, onExchange, contractorName }) =>
        company === user.company && status === "DRAFT" && !onExchange && !contractorName,
    );
    // One list per day, in the order of days. The gaps, the counts and the hours below all rely on
    // the same position meaning the same day.
    const open = days.map((date) => unassigned.filter((request) => isDue(request, date)));
    const engineers = world.users.filter(
      // Who works alone is his own engineer.
      ({ company, role }) => company === user.company && (role === "ENGINEER" || role === "OWNER"),
    );
    return c.json({
      timeZone,
      specializationGaps: open.flatMap((requests, place) =>
        requests.map(({ id, number, title, equipment }) => ({
          day: days[place]!,
          brand: equipment.manufacturer,
          permits: [],
          requests: [{ id, number, title, reason: "REASSIGN" as const, candidates: [] }],
        })),
      ),
      days: days.map((date) => ({ date, from: start(date), to: start(addDaysIso(date, 1)) })),
      engineers: engineers.map((engineer) => {
        // Worked out once per engineer, so that counts, absences and load describe the same days
        // in the same order.
        const week = days.map((date) => dayOf(engineer, date));
        const counts = week.map(({ requests }) => requests.length);
        return {
          id: engineer.id,
          fullName: engineer.fullName,
          counts,
          total: counts.reduce((sum, count) => sum + count, 0),
          absent: week.map(({ absent }) => absent),
          workHoursPerDay: WORK_HOURS,
          load: week.map(({ load, entry }) => ({ ...load, entry: entry ?? null })),
        };
      }),
      unassigned: open.map((requests) => requests.length),
      unassignedHours: open.map((requests) => dayLoad({ requests }).planned),
      requests: [],
    } satisfies Schedule);
  });

  // The caller's test sees only closing times that are set, so it needn't deal with null.
  const closedBy = ({ id }: Person, isCounted: (closedAt: string) => boolean) =>
    world.requests.filter(
      ({ assignedTo, status, closedAt }) =>
        status === "CLOSED" && assignedTo?.id === id && closedAt !== null && isCounted(closedAt),
    );
  // Requests without recorded hours add nothing to the sum.
  const hoursOf = (requests: readonly RequestRecord[]) =>
    requests.reduce((sum, { engineerHours }) => sum + (engineerHours ?? 0), 0);

  routes.get("/dashboard/my-month", (c) => {
    const { month } = queryOf(c, z.object({ month: z.string().regex(/^\d{4}-\d{2}$/) }));
    // Compares text: "2030-03-04T07:00:00.000Z" begins with "2030-03". The month is therefore the
    // one written in the stored time, not the one in the company's time zone.
    const closed = closedBy(c.var.user, (closedAt) => closedAt.startsWith(month));
    const byType: Record<string, number> = {};
    for (const { type } of closed) byType[type] = (byType[type] ?? 0) + 1;
    // Several values are fixed for the demo, such as the trip days and the deadlines, all of which
    // count as met. The number of corrected acts is capped at one, so 0 closed gives 0 and 5 give
    // 1, in line with the single act that my-work lists.
    const row = {
      place: closed.length > 0 ? 1 : null,
      closed: closed.length,
      byType,
      hours: hoursOf(closed),
      tripDays: 0,
      machines: new Set(closed.map(({ equipment }) => equipment.id)).size,
      absence: {},
      corrected: Math.min(closed.length, 1),
      withDeadline: closed.length,
      onTime: closed.length,
    };
    return c.json({ ranked: 3, rows: [row], ratings: null } satisfies EngineerMonthTotals);
  });

  routes.get("/dashboard/my-work", (c) => {
    const { months } = queryOf(c, z.object({ months: z.enum(["1", "3", "6"]) }));
    // A month counts as 30 days here, so "3" reaches back 90 days. ISO times of the same form sort
    // as text, which lets the next line compare strings.
    const since = new Date(Date.now() - Number(months) * 30 * 86_400_000).toISOString();
    const closed = closedBy(c.var.user, (closedAt) => closedAt >= since);
    // The dispatcher has put prices into the last act and corrected nothing else.
    const recent = closed.slice(0, 1).map(({ id, number, closedAt }) => {
      return { requestId: id, number, closedAt: closedAt!, what: [] };
    });
    return c.json({
      closed: closed.length,
      hours: hoursOf(closed),
      withNorm: 0,
      normHours: 0,
      normFactHours: 0,
      corrected: recent.length,
      correctedHours: 0,
      correctedParts: 0,
      correctedReport: 0,
      recent,
    } satisfies ActCorrections);
  });
});

/**
 * From 2030-03-04 with length 3 come the 4th, 5th and 6th; length 0 gives an empty list.
 */
const daysFrom = (first: string, length: number) =>
  Array.from({ length }, (_, place) => addDaysIso(first, place));

/**
 * A request fills a day while it is still open and planned for that day, as counted for its own
 * company. Finished ones drop out, and those without a planned time are due on no day.
 */
const isDue = ({ status, plannedAt, company }: RequestRecord, date: string) =>
  !STATUS_META[status].terminal && plannedAt !== null && dayIn(company, plannedAt) === date;
