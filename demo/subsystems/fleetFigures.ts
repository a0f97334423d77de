/*
 * Serves the fleet's reports on downtime, moved deadlines, reliability and repair quality. Most
 * draw on the stops kept in world.fleetFigures; the moves come from the history that fleetDay
 * writes, and the repair checks are built anew at each read. The monthly routes pass through
 * ofMonth, which checks the user's right and decides whether the month has data, while the others
 * filter by dates. A stop's length and end are not stored but derived from its stages, so the
 * reports agree on them.
 */
import type { Context } from "hono";
import { z } from "zod";
import type {
  BranchComparisonReport,
  DeadlineShiftReasonGroup,
  DeadlineShiftRow,
  DowntimeReasonRow,
  FleetMonthReport,
} from "@/fleet/indicators/indicatorRecords";
import type { FleetDowntimeReason } from "@/fleet/indicators/reportRules";
import type { RepairCheckRow, RepairQualityReport } from "@/fleet/quality/qualityRecords";
import type {
  DowntimeStage,
  FleetReliabilityReport,
  LongDowntime,
  MachineStop,
  StageMinutes,
} from "@/fleet/reliability/reliabilityRecords";
import { FLEET_DOWNTIME_STAGES } from "@/model/fleet/fleetCodes";
import { fleetReliabilityQuerySchema, repairQualityQuerySchema } from "@/model/fleet/reportQueries";
import { dots } from "@/model/text/texts";
import { addDaysIso } from "@/model/time/days";
import { addMonths } from "@/model/time/months";
import { type Env, queryOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES } from "./companies";
import type { Machine } from "./equipment";
import type { RequestRecord } from "./requestRecords";
import { assertMay } from "./requestRules";

/** The time for which a machine stood. */
interface Stop {
  id: string;
  machine: Machine;
  request: RequestRecord | null;
  reason: FleetDowntimeReason;
  /** What it was spent on, in order; the last stage lasts while the machine stands. */
  stages: { stage: DowntimeStage; minutes: number }[];
  /**
   * The end is not kept beside it: endOf adds the length of the stages to this time.
   */
  startedAt: string;
  isOver: boolean;
}

const HOUR = 3_600_000;
const hoursAgo = (hours: number) => new Date(Date.now() - hours * HOUR).toISOString();
const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

function sample({ equipment, requests }: World) {
  const stop = (
    number: number,
    machineNumber: string,
    title: string | null,
    reason: FleetDowntimeReason,
    minutes: [DowntimeStage, number][],
    isOver = true,
  ): Stop => {
    const stages = minutes.map(([stage, minutes]) => ({ stage, minutes }));
    // The length in hours sets the start below. An unfinished stop begins exactly that long ago,
    // so its stages reach up to now: 310 + 1250 minutes are 26 hours. A finished one is shifted
    // back by 30 more: 2310 minutes are 38.5 hours, so it began 68.5 hours ago and ended 30 hours
    // ago.
    const length = sum(stages.map(({ minutes }) => minutes)) / 60;
    return {
      id: sampleId("stop", number),
      machine: equipment.find(({ inventoryNumber }) => inventoryNumber === machineNumber)!,
      request: requests.find((known) => known.title === title && known.company === "fleet") ?? null,
      reason,
      stages,
      startedAt: hoursAgo(length + (isOver ? 30 : 0)),
      isOver,
    };
  };
  return [
    stop(
      1,
      "БЛ-101",
      "Стук в заднем мосту",
      "REPAIR",
      [
        ["ENGINEER", 310],
        ["REPAIR", 1250],
      ],
      false,
    ),
    stop(
      2,
      "БЛ-201",
      "Ремонт поворотного редуктора",
      "PARTS",
      [
        ["ENGINEER", 185],
        ["PARTS", 4135],
      ],
      false,
    ),
    stop(3, "БЛ-301", "Течь радиатора", "ACCEPTANCE", [
      ["PARTS", 600],
      ["REPAIR", 420],
      ["ACCEPTANCE", 1290],
    ]),
    stop(4, "БЛ-1002", null, "NO_OPERATOR", [["UNCLASSIFIED", 1455]]),
  ];
}

/**
 * The fixed width matters: ofMonth compares months as text, which gives the right order for this
 * form.
 */
const monthQuery = z.object({ month: z.string().regex(/^\d{4}-\d{2}$/) });

/** What a fleet's month was like, and how its repairs held. The last two months look alike, older ones are empty. */
export const fleetFigures = subsystem(sample, (routes, world) => {
  // Checks the right to read before anything else, so the routes that go through it have no check
  // of their own.
  const ofMonth = (c: Context<Env>) => {
    assertMay(c.var.user, "dashboard:read");
    const { month } = queryOf(c, monthQuery);
    const today = new Date().toISOString().slice(0, 10);
    const partial = today.startsWith(month);
    // With today in May 2024, "2024-04" passes and "2024-03" does not. Companies that do not own a
    // fleet get no figures for any month.
    const isRecent =
      COMPANIES[c.var.user.company].mode === "FLEET_OWNER" && month >= addMonths(today.slice(0, 7), -1);
    // The current month ends today. For another one, the last day is the day before the first of
    // the next: "2024-02" goes to 2024-03-01 and back to 2024-02-29, so month lengths and leap
    // years need no table.
    return { partial, to: partial ? today : addDaysIso(`${addMonths(month, 1)}-01`, -1), isRecent };
  };
  const stopsOf = (isRecent: boolean) => (isRecent ? world.fleetFigures : []);

  routes.get("/fleet/report", (c) => {
    const { partial, to, isRecent } = ofMonth(c);
    const stops = stopsOf(isRecent);
    const machines = world.equipment.filter(({ company }) => company === c.var.user.company).length;
    // The hours are added before rounding, so parts of days are not lost stop by stop. The four
    // sample stops last 26, 72, 38.5 and 24.25 hours, together 160.75, which gives 7 days and a
    // cost of 336,000.
    const days = Math.round(sum(stops.map(hoursOf)) / 24);
    return c.json({
      partial,
      to,
      readiness: { machines, average: isRecent ? 94.5 : null, today: partial ? 99 : null },
      downtime: { cost: days * 48_000, days, reasons: stops.map(reasonRow) },
      costs: {
        rentalIncome: isRecent ? 4_820_000 : 0,
        service: isRecent ? 1_274_500 : 0,
        ownershipPerHour: isRecent ? 1640 : null,
      },
    } satisfies FleetMonthReport);
  });

  routes.get("/fleet/branch-comparison", (c) => {
    const stops = stopsOf(ofMonth(c).isRecent);
    const branches = byBranch(stops).map(([branchName, own]) => {
      const downtime = own.map((stop) => ({
        equipmentId: stop.machine.id,
        label: nameOf(stop.machine),
        hours: hoursOf(stop),
      }));
      const maintenance = own.flatMap(({ request }, index) => {
        // A stop without a request adds no maintenance row, though its hours still count as
        // downtime.
        if (!request) return [];
        const { id: requestId, number } = request;
        const completedAt = request.status === "CLOSED" ? hoursAgo(30) : null;
        return [{ requestId, number, onTime: index === 1, completedAt, plannedAt: hoursAgo(40) }];
      });
      return {
        branchName,
        downtimeHours: sum(downtime.map(({ hours }) => hours)),
        maintenance,
        completedOnTime: maintenance.filter(({ onTime }) => onTime).length,
        averageClaimHours: null,
        downtime,
        claims: [],
      };
    });
    return c.json({ branches } satisfies BranchComparisonReport);
  });

  /** The moves of next steps to another time, by step. */
  const movesOf = (c: Context<Env>) => {
    // The call to ofMonth also checks the right to read for both routes that use these moves.
    if (!ofMonth(c).isRecent) return [];
    const moves = world.fleetDay.history.flatMap((change) => {
      const { previousDueAt: from, dueAt: to, requestId, equipmentId } = change;
      // First assignments and completions have no previous due time, and a change of assignee
      // alone keeps the same one; none of these is a move. Of the four sample entries, the two
      // updates remain.
      if (!from || from === to) return [];
      const machine = world.equipment.find(({ id }) => id === equipmentId)!;
      const request = world.requests.find(({ id }) => id === requestId);
      // The id joins the kind with the request, or with the machine if there is no request. The
      // moves of one step thus share an id, by which they are grouped later.
      const subject = {
        id: `${change.kind} ${requestId ?? equipmentId}`,
        number: request?.number ?? machine.inventoryNumber,
        requestId: request?.id,
        equipmentId,
      };
      const { at, reasonCategory, reason } = change;
      const moved = { at, from, to, reasonCategory, reason: reason ?? "" };
      return [{ subject, branchName: machine.branchName ?? null, moved }];
    });
    // The history is newest first, while the report of shifts needs the oldest move first. flatMap
    // has made a new array, so reversing it in place leaves the history untouched.
    return moves.reverse();
  };

  routes.get("/fleet/deadline-shift-reasons", (c) => {
    // Moves to an earlier time are left out, as these groups explain delays.
    const later = movesOf(c).filter(({ moved }) => moved.to > moved.from);
    // Map.groupBy compares keys by identity, so branch and category are joined into one string; an
    // array built for each move would put each into a group of its own.
    const groups = Map.groupBy(later, ({ branchName, moved }) => `${branchName} ${moved.reasonCategory}`);
    return c.json(
      [...groups.values()].map((own): DeadlineShiftReasonGroup => {
        // A group has at least one move, and its moves share branch and category, so the first can
        // speak for the group. The category is then dropped from the entries.
        const { branchName, moved } = own[0]!;
        const entries = own.map(({ subject, moved: { reasonCategory: _, ...move } }) => ({
          ...subject,
          ...move,
        }));
        return { branchName, category: moved.reasonCategory, entries };
      }),
    );
  });

  routes.get("/fleet/deadline-shifts", (c) => {
    // Steps moved just once are filtered out below, so a row stands for a deadline that shifted
    // repeatedly.
    const steps = Map.groupBy(movesOf(c), ({ subject }) => subject.id);
    return c.json(
      [...steps.values()]
        .filter(({ length }) => length > 1)
        .map((own): DeadlineShiftRow => {
          const { subject, branchName } = own[0]!;
          const changes = own.map(({ moved }) => moved);
          // Measured from the first original time to the last new one. The sample step went from
          // 96 to 60 and then to 34 hours ago, moves of 36 and 26 hours, which gives 62.
          const shift = Date.parse(changes.at(-1)!.to) - Date.parse(changes[0]!.from);
          return { ...subject, branchName, changes, shiftHours: shift / HOUR };
        }),
    );
  });

  routes.get("/fleet/reliability", (c) => {
    assertMay(c.var.user, "dashboard:read");
    const { from, to, equipmentId } = queryOf(c, fleetReliabilityQuerySchema);
    // Keeps the stops that touch the period, even if they began before it or ended after it; both
    // border days count. A stop that still lasts is treated as reaching up to now.
    const stops = world.fleetFigures.filter(
      (stop) =>
        (!equipmentId || stop.machine.id === equipmentId) &&
        stop.startedAt.slice(0, 10) <= to &&
        (endOf(stop) ?? hoursAgo(0)).slice(0, 10) >= from,
    );
    const branches = byBranch(stops).map(([name, own]) => ({
      name,
      minutes: stageMinutes(own.flatMap(({ stages }) => stages)),
      longest: own.map(longDowntime),
    }));
    // With a machine chosen, the answer carries its stops with their timelines instead of the
    // repeated failures.
    if (equipmentId)
      return c.json({ branches, stops: stops.map(machineStop) } satisfies FleetReliabilityReport);
    // Both requests must exist in the sample, even when no stop falls into the period. The first
    // is the earlier repair, the second the failure that followed it.
    const [first, second] = ["Течь радиатора", "Не держит давление гидросистема"].map(
      (title) => world.requests.find((known) => known.title === title && known.company === "fleet")!,
    );
    const repeated = {
      id: sampleId("repeat", 1),
      requestId: second!.id,
      number: second!.number,
      previousId: first!.id,
      previousNumber: first!.number,
      symptom: second!.title,
      previousWorks: "Замена шлангов радиатора",
      works: null,
    };
    return c.json({
      branches,
      repeated: stops.length ? [{ model: "Т-25Б", unit: "Шланги", cases: [repeated] }] : [],
    } satisfies FleetReliabilityReport);
  });

  routes.get("/fleet/repair-quality", (c) => {
    assertMay(c.var.user, "dashboard:read");
    const { from, to, performer } = queryOf(c, repairQualityQuerySchema);
    const checks = repairChecks(world).filter(
      ({ row }) => row.returnedAt.slice(0, 10) >= from && row.returnedAt.slice(0, 10) <= to,
    );
    // Built from the checks before the performer filter, so choosing one performer does not
    // shorten the list of performers.
    const performers = [...Map.groupBy(checks, ({ key }) => key)].map(([key, own]) => {
      // Pending and superseded checks say nothing about the repair's outcome and do not count as
      // checked.
      const results = own
        .map(({ row }) => row.result)
        .filter((result) => result === "CONFIRMED" || result === "REPEAT");
      const repeats = results.filter((result) => result === "REPEAT").length;
      // Null stands for no results yet, where the division would give NaN. In the last 30 days the
      // engineer has one confirmed check and gets 100, the contractor has one repeat and gets 0.
      const firstPass = results.length ? Math.round((1 - repeats / results.length) * 100) : null;
      return { key, name: own[0]!.name, checked: results.length, repeats, firstPass };
    });
    const shown = checks.filter(({ key }) => !performer || key === performer);
    const branches = [...Map.groupBy(shown, ({ branchName }) => branchName)].map(([branchName, own]) => {
      return { branchName, rows: own.map(({ row }) => row) };
    });
    return c.json({ performers, branches } satisfies RepairQualityReport);
  });
});

const nameOf = ({ inventoryNumber, model }: Machine) => dots(inventoryNumber, model);
const minutesOf = ({ stages }: Stop) => sum(stages.map(({ minutes }) => minutes));
const hoursOf = (stop: Stop) => minutesOf(stop) / 60;
/**
 * Null while the machine still stands, which callers must expect.
 */
const endOf = (stop: Stop) =>
  stop.isOver ? new Date(Date.parse(stop.startedAt) + hoursOf(stop) * HOUR).toISOString() : null;

/**
 * Gives pairs of branch and stops. Machines without a branch form a group under null.
 */
const byBranch = (stops: readonly Stop[]) => [
  ...Map.groupBy(stops, ({ machine }) => machine.branchName ?? null),
];

/**
 * Goes through the known stage codes and not the stages present, so a stage that did not occur
 * still gets 0. Stages that occur several times are added up.
 */
const stageMinutes = (stages: Stop["stages"]) =>
  Object.fromEntries(
    FLEET_DOWNTIME_STAGES.codes.map((code) => [
      code,
      sum(stages.filter(({ stage }) => stage === code).map(({ minutes }) => minutes)),
    ]),
  ) as StageMinutes;

/**
 * A stop becomes a reason with a single row, so both carry the same hours.
 */
function reasonRow(stop: Stop): DowntimeReasonRow {
  const { id, reason, machine, request } = stop;
  const { id: equipmentId, inventoryNumber, model } = machine;
  const hours = hoursOf(stop);
  const row = {
    id,
    hours,
    equipment: { id: equipmentId, inventoryNumber, model },
    request: request && { id: request.id, number: request.number },
  };
  return { reason, hours, rows: [row] };
}

/**
 * Without a request, the machine's number takes the place of the request's.
 */
const requestOf = ({ request, machine }: Stop) => ({
  requestId: request?.id ?? null,
  number: request?.number ?? machine.inventoryNumber,
});

function longDowntime(stop: Stop): LongDowntime {
  // Sorts a copy, because sort works in place and the original order tells which stage is the
  // current one and shapes the timeline. There must be at least one stage. For the stop of БЛ-301,
  // with 600, 420 and 1290 minutes, the result is "ACCEPTANCE".
  const [longest] = [...stop.stages].sort((a, b) => b.minutes - a.minutes);
  const { id, machine, request, isOver, stages } = stop;
  return {
    id,
    equipmentId: machine.id,
    equipment: nameOf(machine),
    ...requestOf(stop),
    minutes: minutesOf(stop),
    reason: request?.title ?? "Нет машиниста",
    longestStage: longest!.stage,
    currentStage: isOver ? null : stages.at(-1)!.stage,
    responsible: request?.assignedTo?.fullName ?? "Главный механик",
    nextStep: isOver ? null : "Уточнить срок поставки",
  };
}

function machineStop(stop: Stop): MachineStop {
  // Runs through the stages as a clock, so each begins where the one before it ended. Stages of
  // 600, 420 and 1290 minutes cover minutes 0 to 600, 600 to 1020 and 1020 to 2310. For a finished
  // stop the last end agrees with endOf.
  let passed = Date.parse(stop.startedAt);
  const timeline = stop.stages.map(({ stage, minutes }) => {
    const from = new Date(passed).toISOString();
    passed += minutes * 60_000;
    return { stage, from, to: new Date(passed).toISOString() };
  });
  const { id, startedAt, stages } = stop;
  return {
    id,
    from: startedAt,
    to: endOf(stop),
    ...requestOf(stop),
    minutes: stageMinutes(stages),
    timeline,
  };
}

/** The checks after repairs, with who had repaired. */
function repairChecks({ equipment, requests, users }: World) {
  const mechanic = users.find(({ email }) => email === "engineer@fleet.example.com")!;
  const { id, name } = COMPANIES.service;
  // The prefix keeps the keys of people and companies apart. Checks are grouped by this key, and
  // the performer filter is compared with it.
  const own = { key: `ENGINEER:${mechanic.id}`, name: mechanic.fullName };
  const contractor = { key: `COMPANY:${id}`, name };
  // The days count back from the moment of reading, so the checks keep their age. The last one, at
  // 40 days, lies outside a 30-day period.
  const SAMPLE = [
    { by: own, machine: "БЛ-301", title: "Течь радиатора", result: "PENDING", days: 1 },
    { by: own, machine: "БЛ-102", title: null, result: "CONFIRMED", days: 6 },
    { by: own, machine: "БЛ-102", title: null, result: "SUPERSEDED", days: 9 },
    { by: contractor, machine: "БЛ-201", title: "Ремонт гидромотора хода", result: "REPEAT", days: 12 },
    { by: contractor, machine: "БЛ-101", title: null, result: "CONFIRMED", days: 40 },
  ] as const;
  return SAMPLE.map(({ by, machine: number, title, result, days }, index) => {
    const machine = equipment.find(({ inventoryNumber }) => inventoryNumber === number)!;
    const request = requests.find((known) => known.title === title && known.company === "fleet");
    // The id comes from the position in the list, so reordering the entries would give the checks
    // other ids.
    const row: RepairCheckRow = {
      id: sampleId("repair-check", index + 1),
      result,
      equipmentId: machine.id,
      equipment: nameOf(machine),
      request: request ? { id: request.id, number: request.number } : null,
      returnedAt: hoursAgo(days * 24),
    };
    // The key, name and branch stand beside the row because they serve for filtering and grouping;
    // the report hands out the row without them.
    return { ...by, branchName: machine.branchName ?? null, row };
  });
}
