import { formatRub } from "@/model/money/roubles";
import { round2 } from "@/model/money/rounding";
import { type CodeOf, codes } from "@/model/text/codes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { EstimateLine } from "./estimateRecords";
import { estimateLineTotal } from "./estimateTotals";

// The approved estimate set against the act of the works done.

const rowStatuses = codes({
  ADDED: "Добавлено",
  REMOVED: "Отсутствует в акте",
  CHANGED: "Изменилось",
  SAME: "Совпадает",
  UNALLOCATED: "Часы указаны общей строкой",
});
export const ESTIMATE_ACT_ROW_LABELS = rowStatuses.labels;
type EstimateActRowStatus = CodeOf<typeof rowStatuses.codes>;

export interface EstimateActLine {
  kind: EstimateLine["kind"];
  name: string;
  /** Of a part. */
  article?: string | null;
  unit: string;
  quantity: number | null;
  /** In roubles. */
  total: number | null;
}

export interface EstimateActRow {
  label: string;
  kind: EstimateActLine["kind"];
  unit: string;
  planned: EstimateActLine | null;
  actual: EstimateActLine | null;
  status: EstimateActRowStatus;
}

export function estimateActualText(
  line: Pick<EstimateActLine, "quantity" | "unit" | "total"> | null,
): string {
  if (!line) return "—";
  const { quantity, unit, total } = line;
  const known = dots(
    quantity !== null && `${formatNumber(quantity)} ${unit}`,
    total !== null && formatRub(total),
  );
  return known || "Часы не разбиты по работам";
}

// The platform's server compares; the app shows what it found.

/** How far an act may exceed its estimate, in percent. */
export const ESTIMATE_OVERRUN_PERCENT = 10;

/** What an act costs more than was approved, in roubles, once that is too much. */
export function estimateOverrun(actual: number | null, approved: number | null): number | null {
  if (actual === null || approved === null) return null;
  return actual > approved * (1 + ESTIMATE_OVERRUN_PERCENT / 100) ? round2(actual - approved) : null;
}

export function estimateActualLine(line: EstimateLine): EstimateActLine {
  const { kind, name } = line;
  const total = estimateLineTotal(line);
  if (line.kind === "WORK") return { kind, name, unit: "ч", quantity: line.hours, total };
  return { kind, name, article: line.article, unit: line.unit, quantity: line.quantity, total };
}

/** `hoursPerWork`: the act says how long each work took, not only all of them together. */
export function reconcileEstimateLines(
  planned: readonly EstimateActLine[],
  actual: readonly EstimateActLine[],
  hoursPerWork: boolean,
): EstimateActRow[] {
  const before = grouped(planned);
  const after = grouped(actual);
  return [...new Set([...before.keys(), ...after.keys()])].map((key) => {
    const pair = { planned: before.get(key) ?? null, actual: after.get(key) ?? null };
    // One of the two lists has given the key.
    const { article, name, kind, unit } = (pair.actual ?? pair.planned)!;
    return { label: dots(article, name), kind, unit, ...pair, status: rowStatus(pair, kind, hoursPerWork) };
  });
}

function rowStatus(
  { planned, actual }: Pick<EstimateActRow, "planned" | "actual">,
  kind: EstimateActLine["kind"],
  hoursPerWork: boolean,
): EstimateActRowStatus {
  if (kind === "WORK" && (!hoursPerWork || (planned && actual?.quantity === null))) return "UNALLOCATED";
  if (!planned) return "ADDED";
  if (!actual) return "REMOVED";
  return planned.quantity === actual.quantity && planned.total === actual.total ? "SAME" : "CHANGED";
}

const normal = (text: string) => text.trim().toLowerCase().replace(/\s+/g, " ");

/** What stands on several lines counts as one. */
function grouped(lines: readonly EstimateActLine[]): Map<string, EstimateActLine> {
  const groups = new Map<string, EstimateActLine>();
  for (const line of lines) {
    const key = JSON.stringify([line.kind, normal(line.article || line.name), normal(line.unit)]);
    const group = groups.get(key);
    groups.set(
      key,
      group
        ? { ...group, quantity: sum(group.quantity, line.quantity), total: sum(group.total, line.total) }
        : line,
    );
  }
  return groups;
}

const sum = (a: number | null, b: number | null) => (a === null || b === null ? null : round2(a + b));
