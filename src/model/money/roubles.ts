/*
 * Rounds an amount to whole kopecks first, then derives sign, roubles and fraction from that one
 * integer so that they cannot disagree.
 */
import { formatNumber } from "../text/numbers";

/** Roubles for screens: "1 234,50 ₽", without kopecks when there are none. */
export function formatRub(amount: number | null | undefined): string {
  if (amount == null) return "—";
  // 2.9999999999999996 gives 300 here, hence "3 ₽".
  const kopecks = Math.round(Math.abs(amount) * 100);
  const rest = kopecks % 100;
  // -0.004 rounds to 0 kopecks and so loses its minus.
  const sign = amount < 0 && kopecks > 0 ? "-" : "";
  const fraction = rest > 0 ? `,${String(rest).padStart(2, "0")}` : "";
  return `${sign}${formatNumber(Math.floor(kopecks / 100))}${fraction}\u00A0₽`;
}
