import {
  type AmountLine,
  ESTIMATE_LIMITS,
  type EstimateTotals,
  estimateLineTotal,
  estimateTotals,
} from "@/estimates/estimateTotals";
import { formatRub } from "@/model/money/roubles";
import type { Addition, AdditionLine } from "@/model/requests/additions";
import { dots } from "@/model/text/texts";

export const ADDITION_LIMITS = { MAX_LINES: 50 } as const;
export const ADDITION_MONEY_LIMITS = ESTIMATE_LIMITS;

/** Lines of a form have no totals yet. */
type Work = Pick<Extract<AdditionLine, { kind: "WORK" }>, "kind" | "hours" | "rate">;
type Part = Pick<Extract<AdditionLine, { kind: "PART" }>, "kind" | "quantity" | "price">;

function isPriced(line: Work | Part): line is AmountLine {
  return (line.kind === "WORK" ? line.rate : line.price) !== null;
}

export function additionPriced(lines: readonly (Work | Part)[]): boolean {
  return lines.every(isPriced);
}

export function additionLineTotal(line: Work | Part): number | null {
  return isPriced(line) ? estimateLineTotal(line) : null;
}

/** The price without VAT of a part whose price was typed with it. Not rounded: only line totals are. */
export function additionPartUnitNet(gross: number, vatRate: number | null): number {
  return gross / (1 + (vatRate ?? 0) / 100);
}

/** None while a line has no price. */
export function additionTotals(
  lines: readonly (Work | Part)[],
  vatRate: number | null,
): EstimateTotals | null {
  return lines.every(isPriced) ? estimateTotals(lines, vatRate) : null;
}

/** Without a total the customer's representative signs for the scope alone. */
export function canSignOnSite(total: number | null, signLimit: number | null): boolean {
  return total === null || signLimit === null || total <= signLimit;
}

/** Without VAT. */
export function approvedAdditionsKopecks(additions: readonly Pick<Addition, "status" | "net">[]): number {
  const approved = additions.filter(({ status }) => status === "APPROVED");
  return Math.round(approved.reduce((sum, { net }) => sum + (net ?? 0), 0) * 100);
}

/** The lines for a reader who may not see prices. */
export function withoutAdditionPrices(lines: readonly AdditionLine[]): AdditionLine[] {
  return lines.map((line) =>
    line.kind === "WORK" ? { ...line, rate: null, total: null } : { ...line, price: null, total: null },
  );
}

/** "— Замена рукава · 2 ч × 2 500 ₽" */
export const additionLineText = (line: Parameters<typeof lineDetail>[0] & { name: string }): string =>
  `— ${dots(line.name, lineDetail(line))}`;

/** "2 ч × 2 500 ₽", or the amount alone while there is no price. */
export function lineDetail(line: Work | (Part & { unit: string })): string {
  const [amount, price] =
    line.kind === "WORK" ? [`${line.hours} ч`, line.rate] : [`${line.quantity} ${line.unit}`, line.price];
  return price === null ? amount : `${amount} × ${formatRub(price)}`;
}
