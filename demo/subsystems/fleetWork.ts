/*
 * Serves a fleet's cost, failure, load, utilization and timesheet reports. Costs start from the
 * fixed table of yearly amounts, scaled to the chosen period, and add what closed contractor
 * requests came to. Load is generated by a repeating pattern over the days of a month that have
 * already come, and utilization and the timesheet are derived from that same load, so the three
 * agree. Machines and operators are limited to the user's company, and each report checks a
 * permission before it reads the query.
 */
import type { Context } from "hono";
import { z } from "zod";
import type { FleetCostReport, FleetFailureReport, MachineCostRow } from "@/fleet/costs/costRecords";
import type { ShiftTimesheet, ShiftUtilization } from "@/fleet/indicators/indicatorRecords";
import type { MachineLoad, OperatorLoad, ShiftLoadMonth } from "@/fleet/load/loadRecords";
import { toKopecks } from "@/model/money/money";
import { daysInclusive } from "@/model/time/daySpans";
import { addDaysIso } from "@/model/time/days";
import { addMonths } from "@/model/time/months";
import { type Env, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { actTotal } from "./actTotals";
import type { Machine } from "./equipment";
import { assertMay } from "./requestRules";
import type { Person } from "./users";

type Costs = Omit<MachineCostRow, "equipment">;

/**
 * Keyed by inventory number; a machine without an entry gets no cost row. Materials and labor are
 * kopecks for twelve months.
 */
const COSTS: Record<string, Costs & { materials: number; labor: number }> = {
  "БЛ-301": cost(48_250_000, 31_400_000, {
    failures: 7,
    recentFailures: 4,
    repairDays: 19.5,
    mtbfHours: 412,
  }),
  "БЛ-201": cost(21_730_000, 6_900_000, { failures: 3, recentFailures: 1, repairDays: 11, mtbfHours: 1280 }),
  "БЛ-101": cost(9_412_000, 4_150_000, { failures: 2, recentFailures: 2, repairDays: 3.5, mtbfHours: null }),
  "БЛ-1010": cost(0, 0, { maintenance: 2, requests: 1 }),
  "БЛ-102": cost(0, 0, { requests: 1 }),
  "БЛ-1001": cost(0, 0, { maintenance: 0, requests: 0 }),
};

/**
 * Has to stay a function declaration: COSTS calls it while the module loads, above this line, and
 * a const would not be initialized yet. The values in more are spread last, so they override the
 * usual ones.
 */
function cost(materials: number, labor: number, more: Partial<Costs>) {
  const usual = {
    failures: 0,
    maintenance: 4,
    repairDays: 0,
    mtbfHours: null,
    recentFailures: 0,
    requests: 9,
  };
  return { ...usual, materials, labor, total: materials + labor, ...more };
}

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

/** What a fleet's machines cost, and how much they and their operators worked. */
export const fleetWork = subsystem(
  () => ({}),
  (routes, world) => {
    const costQuery = z.object({ months: z.enum(["3", "12", "24"]) });

    routes.get("/fleet-costs", (c) => {
      assertMay(c.var.user, "dashboard:read");
      // The table holds a year, so 3 months give 0.25 and 24 months give 2. For БЛ-301 over 3
      // months, materials are 48,250,000 × 0.25 = 12,062,500 kopecks.
      const share = Number(queryOf(c, costQuery).months) / 12;
      /** In kopecks; the deals of the sample are all of the last months. */
      const paidFor = (machineId: string) =>
        sum(
          world.requests
            .filter(
              ({ equipment, contractorName, status }) =>
                equipment.id === machineId && contractorName && status === "CLOSED",
            )
            .map((request) => toKopecks(actTotal(request) ?? 0)),
        );
      // Starts from the table rather than from the machines, so rows keep the table's order, and
      // entries whose machine isn't in the user's company drop out.
      const rows = Object.entries(COSTS).flatMap(([number, { materials, labor, ...row }]) => {
        const machine = machinesOf(world, c.var.user).find(
          ({ inventoryNumber }) => inventoryNumber === number,
        );
        if (!machine) return [];
        const { id, inventoryNumber, manufacturer, model } = machine;
        const equipment = { id, inventoryNumber, manufacturer, model };
        const parts = { materials: materials * share, labor: labor * share, contractor: paidFor(id) };
        // The later keys win: the yearly total inside row is replaced by the sum of the scaled
        // parts and the contractor's share.
        return [{ ...row, ...parts, total: sum(Object.values(parts)), equipment }];
      });
      // Needs the rows with their parts still in place; materials, labor and contractor are
      // removed from them only in the answer.
      const total = (part: "total" | "materials" | "labor" | "contractor" | "failures" | "repairDays") =>
        sum(rows.map((row) => row[part]));
      return c.json({
        totals: {
          total: total("total"),
          materials: total("materials"),
          labor: total("labor"),
          contractor: total("contractor"),
          failures: total("failures"),
          repairDays: total("repairDays"),
        },
        rows: rows.map(({ materials: _, labor: __, contractor: ___, ...row }) => row),
      } satisfies FleetCostReport);
    });

    routes.get("/fleet-costs/failures", (c) => {
      assertMay(c.var.user, "dashboard:read");
      // Called for its validation alone: the report is the same for each period.
      queryOf(c, costQuery);
      const isFleet = c.var.user.company === "fleet";
      // The unit counts add up to the fleet's total, 7 + 3 + 2 = 12, and the causes of the first
      // unit to its 7, so a change to one number needs the others adjusted.
      return c.json({
        total: isFleet ? 12 : 0,
        byModel: [
          { manufacturer: "Тайгар", model: "Т-25Б", perMachine: 7, machines: 1 },
          { manufacturer: "Горан", model: "ЭГ-380", perMachine: 3, machines: 1 },
          { manufacturer: "Горан", model: "СГ-45", perMachine: 0.007, machines: 298 },
        ],
        byUnit: [
          { unit: "Гидросистема", count: 7, causes: { NORMAL_WEAR: 5, MANUFACTURING_DEFECT: 2 } },
          { unit: "Система охлаждения", count: 3, causes: {} },
          { unit: "Тормозная система", count: 2, causes: {} },
        ],
      } satisfies FleetFailureReport);
    });

    // Shared by the three shift routes, so they have the same permission check and month format.
    const loadOf = (c: Context<Env>) => {
      assertMay(c.var.user, "shift:read");
      const { month } = queryOf(c, z.object({ month: z.string().regex(/^\d{4}-\d{2}$/) }));
      return monthLoad(world, c.var.user, month);
    };

    routes.get("/shifts/load", (c) => c.json(loadOf(c)));

    routes.get("/shifts/utilization", (c) => {
      const { days, machines } = loadOf(c);
      // The pattern gives a machine at most one shift a day, so days and shifts are the same
      // number. With 21 shifts, hours are 241.5 and engine hours round(193.2) = 193.
      return c.json({
        daysInMonth: days.length,
        machines: machines.map(({ shiftDays, hours }) => ({
          days: shiftDays,
          shifts: shiftDays,
          engineHours: Math.round(hours * 0.8),
        })),
      } satisfies ShiftUtilization);
    });

    routes.get("/shifts/timesheet", (c) => {
      const rows = loadOf(c).operators.map(({ hours }) => ({ total: hours }));
      return c.json({ rows } satisfies ShiftTimesheet);
    });
  },
);

const machinesOf = ({ equipment }: World, user: Person) =>
  equipment.filter(({ company }) => company === user.company);

const SHIFT_HOURS = 11.5;

/** The same pattern for every month: most days are worked, some machines stand, some operators are away. */
function monthLoad(world: World, user: Person, month: string): ShiftLoadMonth {
  const first = `${month}-01`;
  // The day before the next month's first is the last of this one: 2026-02 leads to 2026-03-01 and
  // back to 2026-02-28, whatever the month's length.
  const last = addDaysIso(`${addMonths(month, 1)}-01`, -1);
  const days = Array.from({ length: daysInclusive(first, last) }, (_, place) => addDaysIso(first, place));
  const today = new Date().toISOString().slice(0, 10);
  // ISO dates sort as text, so <= compares them correctly. Today is the UTC date; a future month
  // leaves past empty, and its sums are zero.
  const past = days.filter((day) => day <= today);
  const operators = world.users.filter(
    ({ company, role }) => company === user.company && role === "OPERATOR",
  );
  return {
    days,
    machines: machinesOf(world, user).map((machine, index) => machineLoad(machine, index, past)),
    operators: operators.map((operator, index) => operatorLoad(operator, index, past)),
  };
}

function machineLoad({ id, inventoryNumber, model }: Machine, index: number, past: string[]): MachineLoad {
  const isIdle = inventoryNumber === "БЛ-1001";
  // Skips one day in seven, shifted by the machine's index so that machines don't all pause
  // together. The idle machine also loses its last three days: with 28 past days, places 25 to 27,
  // which matches idleDays of 3.
  const known = past.filter((_, day) => (index + day) % 7 !== 6 && !(isIdle && day > past.length - 4));
  // place counts the known days, not calendar days. For index 0 over 28 days, 24 are known and
  // places 4, 13 and 22 have no shift, which leaves 21 shift days and 3 of downtime.
  const byDay = Object.fromEntries(
    known.map((day, place) => [day, { shifts: (index + place) % 9 === 4 ? 0 : 1 }]),
  );
  const shiftDays = sum(Object.values(byDay).map(({ shifts }) => shifts));
  return {
    equipment: { id, inventoryNumber, model },
    idleDays: isIdle ? 3 : null,
    byDay,
    shiftDays,
    hours: shiftDays * SHIFT_HOURS,
    downtimeDays: known.length - shiftDays,
  };
}

function operatorLoad({ id, fullName }: Person, index: number, past: string[]): OperatorLoad {
  // Two days on, two days off, shifted by index. Index 0 over 28 days has 14 known days.
  const known = past.filter((_, day) => (index + day) % 4 < 2);
  // Only the first operator is ever away, on the third to fifth known days: 14 known days then
  // give 11 shifts, 126.5 hours and 3 absence days.
  const isAway = (place: number) => index === 0 && place >= 2 && place < 5;
  const byDay = Object.fromEntries(
    known.map((day, place) => [day, isAway(place) ? { shifts: 0, absence: "SICK" } : { shifts: 1 }]),
  );
  const shifts = sum(Object.values(byDay).map((day) => day.shifts));
  return {
    operator: { id, fullName },
    byDay,
    shifts,
    hours: shifts * SHIFT_HOURS,
    absenceDays: known.length - shifts,
  };
}
