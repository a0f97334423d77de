/*
 * Turns a month's report and the shift figures into the tiles of the indicators screen, and words
 * hours and downtime reasons for the other sections. The report is complete when the tiles are
 * built, but the shift data may still be on its way or not allowed to the user. The three shift
 * tiles therefore tell "no shifts" from "not known yet" and share one fallback for both. The
 * remaining tiles use the report alone.
 */
import { formatRub } from "@/model/money/roubles";
import { round2 } from "@/model/money/rounding";
import { russianNumber } from "@/model/text/russianNumber";
import { plural } from "@/model/text/texts";
import { formatShiftHours } from "@/operator/shiftTexts";
import type { Tile } from "../Tiles";
import type {
  DowntimeReasonRow,
  FleetMonthReport,
  ShiftTimesheet,
  ShiftUtilization,
} from "./indicatorRecords";
import { FLEET_DOWNTIME_REASON_LABELS } from "./reportRules";

/** What the shifts tell, as far as it is known. */
export interface ShiftFigures {
  /** Who may not read the shifts is told the same as a fleet without any. */
  mayRead: boolean;
  /**
   * Undefined while it is being read, after a failure, or when the query is switched off for lack
   * of the right.
   */
  utilization?: ShiftUtilization;
  timesheet?: ShiftTimesheet;
}

/**
 * Null becomes a dash, while 0 is a real value and is shown with its sign.
 */
const percent = (value: number | null) => (value === null ? "—" : `${russianNumber(value, 3)} %`);
const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

/** 2,5 ч */
export const hoursText = (hours: number): string => `${russianNumber(hours, 1)} ч`;

/**
 * The order of the list is the order of the tiles. The shift tiles keep their places even without
 * data, so the row does not jump when the shifts arrive.
 */
export function indicatorTiles(report: FleetMonthReport, shifts: ShiftFigures): Tile[] {
  const { readiness, downtime, costs } = report;
  return [
    {
      label: "Готовность парка",
      value: percent(readiness.average),
      note: `сегодня ${percent(readiness.today)}`,
    },
    {
      label: "Простой",
      value: formatRub(downtime.cost),
      note: `${downtime.days} ${plural(downtime.days, "сутки", "суток", "суток")}`,
    },
    utilizationTile(report, shifts),
    { label: "Выручка по актам", value: formatRub(costs.rentalIncome), note: "без НДС" },
    engineHoursTile(shifts),
    operatorHoursTile(shifts),
    { label: "Затраты", value: formatRub(costs.service), note: "ремонт, ТО, запчасти" },
    {
      label: "Владение на моточас",
      value: formatRub(costs.ownershipPerHour),
      note: "обслуживание + простой",
    },
  ];
}

/** A month whose shifts are still being read is no month without shifts. */
const withoutShifts = (label: string, isKnown: boolean): Tile => ({
  label,
  value: "—",
  note: isKnown ? "смен нет — сменный рапорт" : undefined,
});

/**
 * Data that is not there counts as 0 here, just like a month without shifts, so callers also test
 * `utilization` itself to tell the two apart.
 */
const shiftsOf = ({ utilization }: ShiftFigures) =>
  sum(utilization?.machines.map(({ shifts }) => shifts) ?? []);

function utilizationTile({ partial, to, readiness }: FleetMonthReport, shifts: ShiftFigures): Tile {
  const label = "Загрузка техники";
  const { utilization, mayRead } = shifts;
  // Three cases meet here. Loaded data with 0 shifts and a user without the right both get the
  // note about no shifts; a user with the right whose data is not there gets a bare dash.
  if (!utilization || shiftsOf(shifts) === 0) return withoutShifts(label, !!utilization || !mayRead);
  const worked = sum(utilization.machines.map(({ days }) => days));
  // A running month counts only the days up to `to`, whose day is read from characters 8 and 9 of
  // a date that begins YYYY-MM-DD. For 10 machines up to the 12th that makes 120 machine-days, and
  // 90 worked days give 75 %.
  const possible = readiness.machines * (partial ? Number(to.slice(8, 10)) : utilization.daysInMonth);
  // A fleet of no machines has 0 possible days; the test keeps the division from giving Infinity
  // or NaN.
  return {
    label,
    value: possible > 0 ? `${Math.round((worked / possible) * 100)} %` : "—",
    note: `${worked} из ${possible} машино-дней`,
  };
}

function engineHoursTile(shifts: ShiftFigures): Tile {
  const label = "Наработка";
  const { utilization, mayRead } = shifts;
  const count = shiftsOf(shifts);
  if (!utilization || count === 0) return withoutShifts(label, !!utilization || !mayRead);
  // Rounded once, after adding up, so that fractions such as 0.1 + 0.2 do not show a long tail and
  // rounding errors do not pile up by machine.
  const hours = round2(sum(utilization.machines.map(({ engineHours }) => engineHours)));
  return { label, value: `${hours} мото·ч`, note: `смен ${count}` };
}

function operatorHoursTile({ timesheet, mayRead }: ShiftFigures): Tile {
  const label = "Часы машинистов";
  // Catches both a missing timesheet and one without rows; the second argument then tells them
  // apart. Rows whose hours add up to 0 still count as a timesheet and get a value.
  if (!timesheet?.rows.length) return withoutShifts(label, !!timesheet || !mayRead);
  const hours = sum(timesheet.rows.map(({ total }) => total));
  return { label, value: formatShiftHours(hours), note: `машинистов ${timesheet.rows.length}` };
}

export const reasonTitle = ({ reason, hours }: DowntimeReasonRow): string =>
  `${FLEET_DOWNTIME_REASON_LABELS[reason]} · ${hoursText(hours)}`;
