import { formatRub } from "@/model/money/roubles";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { Line } from "@/ui/Lines";
import {
  ESTIMATE_ACT_ROW_LABELS,
  type EstimateActLine,
  type EstimateActRow,
  estimateActualText,
} from "../actComparison";

export interface ActDecision {
  decision: "APPROVED" | "RETURNED";
  comment: string;
}

export interface DecisionPoint {
  /** None where nothing has to be decided. */
  decisionKey: string | null;
  decision: ActDecision | null;
}

/** The approved estimate of a request set against its act. Sums are roubles. */
export interface EstimateActReconciliation {
  /** Its version. */
  updatedAt: string;
  approvedTotal: number;
  /** None while the act's prices are being filled in. */
  actualTotal: number | null;
  delta: number | null;
  /** The act is a document of a contractor outside the platform: only its total is known. */
  external: boolean;
  /** The hours of all works. */
  labor: { uneven: boolean; plannedHours: number; actualHours: number };
  totalDecision: DecisionPoint | null;
  rows: (EstimateActRow & DecisionPoint)[];
  /** Approved along the way. */
  additions: {
    seq: number;
    reason: string;
    lines: (Pick<EstimateActLine, "unit" | "quantity" | "total"> & { name: string })[];
  }[];
  canDecide: boolean;
  canReturn: boolean;
}

export function totalLines(record: EstimateActReconciliation): Line[] {
  const { approvedTotal, actualTotal, delta, external, labor } = record;
  const actual = actualTotal === null ? "цены ещё заполняются" : formatRub(actualTotal);
  const difference = delta !== null && `разница ${delta > 0 ? "+" : ""}${formatRub(delta)}`;
  const { plannedHours, actualHours } = labor;
  return [
    dots(`Согласовано ${formatRub(approvedTotal)}`, `по акту ${actual}`, difference),
    external && "По внешнему акту доступна итоговая сумма. Строки можно сверить в приложенном документе.",
    labor.uneven &&
      !external &&
      `Часы всего · смета ${formatNumber(plannedHours)} · акт ${formatNumber(actualHours)}`,
  ];
}

/** What is decided under a key: the total or one of the rows. */
export const pointOf = (
  record: EstimateActReconciliation | null,
  key: string,
): DecisionPoint | null | undefined =>
  record && [record.totalDecision, ...record.rows].find((point) => point?.decisionKey === key);

/**
 * All that a decision goes by, and the decision itself. Also the amounts: what was approved must not reach an act that
 * has changed since.
 */
export function decidedOn(
  record: EstimateActReconciliation | null,
  key: string,
  made = pointOf(record, key)?.decision,
) {
  const point = { ...pointOf(record, key), decision: null };
  return [point, record?.actualTotal, made?.decision, made?.comment];
}

export const totalDecisionLine = ({ decision }: DecisionPoint): Line =>
  decision && dots("Превышение согласовано", decision.comment);

export function rowLines({
  label,
  status,
  planned,
  actual,
  decision,
}: EstimateActRow & DecisionPoint): Line[] {
  const amounts = `смета ${estimateActualText(planned)} → акт ${estimateActualText(actual)}`;
  return [
    {
      text: dots(label, ESTIMATE_ACT_ROW_LABELS[status], amounts),
      tone: status === "CHANGED" ? "warn" : undefined,
    },
    decision && dots(decision.decision === "APPROVED" ? "Согласовано" : "На уточнение", decision.comment),
  ];
}

export function additionLines({
  seq,
  reason,
  lines,
}: EstimateActReconciliation["additions"][number]): Line[] {
  return [
    dots(`Согласованное дополнение №${seq}`, reason),
    ...lines.map((line) => ({ text: dots(line.name, estimateActualText(line)), kind: "caption" as const })),
  ];
}
