import { round2 } from "@/model/money/rounding";

/** Amounts in roubles. */
export const ESTIMATE_LIMITS = { MAX_LINES: 100, MAX_OPTIONS: 4, MAX_TOTAL: 100_000_000 } as const;

/** An option's days of work and months of warranty. */
export const TERMS = {
  leadDays: { least: 1, most: 365 },
  warrantyMonths: { least: 0, most: 120 },
} as const;

/** A line as far as its amount goes: hours at a rate, or a quantity at a price, in roubles. */
export type AmountLine =
  { kind: "WORK"; hours: number; rate: number } | { kind: "PART"; quantity: number; price: number };

/** In roubles. */
export interface EstimateTotals {
  /** Without VAT. */
  net: number;
  vat: number;
  total: number;
}

export function estimateLineTotal(line: AmountLine): number {
  return round2(line.kind === "WORK" ? line.hours * line.rate : line.quantity * line.price);
}

/** Lines are rounded one by one, the VAT once on their sum. */
export function estimateTotals(lines: readonly AmountLine[], vatRate: number | null): EstimateTotals {
  const net = round2(lines.reduce((sum, line) => sum + estimateLineTotal(line), 0));
  const vat = Math.round(net * (vatRate ?? 0)) / 100;
  return { net, vat, total: round2(net + vat) };
}
