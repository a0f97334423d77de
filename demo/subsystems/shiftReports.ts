/*
 * Gives the office its company's shifts, a single shift or its photos, with totals over the listed
 * ones. Every route goes through shiftsOf, which checks the right to read and keeps to the user's
 * company, so another company's shift answers like one that does not exist. Hours are worked out
 * by shiftReport at each read.
 */
import type { Context } from "hono";
import type { ShiftList, ShiftReport } from "@/model/operator/shiftReports";
import { displayTimeZone, toZonedInput } from "@/model/time/timeZones";
import { type Env, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import { assertMay } from "./requestRules";
import { shiftReport } from "./shifts";

function totalsOf(items: readonly ShiftReport[]): ShiftList["totals"] {
  const count = (is: (shift: ShiftReport) => boolean) => items.filter(is).length;
  const sum = (hoursOf: (shift: ShiftReport) => number) =>
    items.reduce((total, shift) => total + hoursOf(shift), 0);
  // A running shift has no end reading, so it adds 0 engine hours, and it is not counted as
  // unsigned before it ends.
  return {
    shifts: items.length,
    open: count(({ endedAt }) => !endedAt),
    unsigned: count(({ endedAt, signed }) => !!endedAt && !signed),
    work: sum(({ hours }) => hours.work),
    downtime: sum(({ hours }) => hours.downtime),
    engineHours: sum(({ hoursStart, hoursEnd }) => (hoursEnd ?? hoursStart) - hoursStart),
    hoursGaps: count(({ hoursGap }) => !!hoursGap),
  };
}

/** The operators' shifts as the fleet's office reads them. */
export const shiftReports = subsystem(
  () => ({}),
  (routes, world) => {
    const shiftsOf = (c: Context<Env>) => {
      assertMay(c.var.user, "shift:read");
      return world.shifts.filter(({ company }) => company === c.var.user.company);
    };
    const shiftOf = (c: Context<Env>) => {
      const shift = shiftsOf(c).find(({ id }) => id === c.req.param("id"));
      if (!shift) throw notFound("Смена не найдена");
      return shift;
    };

    routes.get("/shifts", (c) => {
      // The bounds are compared as text and both are inclusive. Without an upper one, a day such
      // as 2025-03-14 still sorts before 9, so the end stays open.
      const { from = "", to = "9" } = c.req.query();
      const items = shiftsOf(c)
        .filter(({ startedAt }) => {
          // The day is the one in the display time zone, so a shift begun near midnight may fall
          // on another date than in UTC.
          const day = toZonedInput(startedAt, displayTimeZone()).slice(0, 10);
          return from <= day && day <= to;
        })
        .map((shift) => shiftReport(shift));
      return c.json({ items, totals: totalsOf(items) } satisfies ShiftList);
    });
    // Beside "/shifts/load" and others like it.
    routes.get("/shifts/:id{[0-9a-f-]+}", (c) => c.json(shiftReport(shiftOf(c))));
    routes.get("/shifts/:id/photos/:moment", (c) => {
      // Photos are kept as flags, not files: each moment that has one is answered with the same
      // sample picture.
      const { photos } = shiftOf(c);
      if (!photos[c.req.param("moment") as keyof typeof photos]) throw notFound("Фото нет");
      return c.body(SAMPLE_PICTURE.stream());
    });
  },
);
