/*
 * Turns the cost and failure reports into Russian lines for the screen. Amounts are kopecks until
 * roundedAmount writes them as whole roubles. No figure is worked out here and nothing is sorted:
 * the code leaves out machines without requests, cuts long lists and skips the parts that have no
 * value.
 */
import { roundedAmount } from "@/equipment/plan/planRules";
import { FAILURE_CAUSE_LABELS, type FailureCause } from "@/model/requests/failures";
import { formatNumber } from "@/model/text/numbers";
import { russianNumber } from "@/model/text/russianNumber";
import { dots } from "@/model/text/texts";
import type { Line } from "@/ui/Lines";
import type { FleetCostReport, FleetFailureReport, MachineCostRow } from "./costRecords";
import { TROUBLE } from "./costRules";

const days = (count: number) => `в ремонте ${russianNumber(count, 1)} сут`;

export function totalLines({ totals }: FleetCostReport): Line[] {
  const { total, materials, labor, contractor, failures, repairDays } = totals;
  return [
    { text: roundedAmount(total), kind: "heading" },
    {
      text: `запчасти ${roundedAmount(materials)} · работы ${roundedAmount(labor)} · исполнители ${roundedAmount(contractor)}`,
      kind: "secondary",
    },
    { text: `Отказов ${formatNumber(failures)} · ${days(repairDays)}`, kind: "secondary" },
  ];
}

/** Machines without a request in the period cost nothing and are left out. */
export const costlyMachines = ({ rows }: FleetCostReport): MachineCostRow[] =>
  rows.filter(({ requests }) => requests > 0);

/**
 * Without a mean between failures that part of the line is dropped, but a mean that was rounded to
 * 0 is still written. The warning rests on recentFailures with its own 90 days, not on the period
 * chosen for the other figures: 3 bring it up, 2 do not.
 */
export function machineLines(row: MachineCostRow): Line[] {
  const { failures, maintenance, repairDays, mtbfHours, recentFailures } = row;
  return [
    {
      text: dots(
        `отказов ${failures}`,
        `ТО ${maintenance}`,
        days(repairDays),
        mtbfHours !== null && `на отказ ${formatNumber(mtbfHours)} мото·ч`,
      ),
      kind: "secondary",
    },
    recentFailures >= TROUBLE.MIN_FAILURES && {
      text: `часто отказывает: ${recentFailures} за ${TROUBLE.WINDOW_DAYS} дней`,
      kind: "secondary",
      tone: "crit",
    },
  ];
}

/** Only the worst of each list. */
const SHOWN = 5;

/**
 * Models come before units, and each list is cut from the front, so the report has to arrive with
 * the worst first.
 */
export function failureLines({ byModel, byUnit }: FleetFailureReport): string[] {
  return [
    ...byModel
      .slice(0, SHOWN)
      .map(
        ({ manufacturer, model, perMachine, machines }) =>
          `${manufacturer} ${model}: ${russianNumber(perMachine, 3)} отказа на машину (машин ${machines})`,
      ),
    ...byUnit.slice(0, SHOWN).map(({ unit, count, causes }) => {
      // Object.entries gives the keys as plain strings, hence the cast. A unit without causes ends
      // after its count.
      const known = Object.entries(causes).map(
        ([cause, times]) => `${FAILURE_CAUSE_LABELS[cause as FailureCause].toLowerCase()} ${times}`,
      );
      return `${unit} — ${count}${known.length > 0 ? `: ${known.join(", ")}` : ""}`;
    }),
  ];
}
