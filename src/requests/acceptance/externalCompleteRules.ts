import { LIMITS } from "@/model/server/limits";
import { readNumber } from "@/model/text/decimals";

/** What the office writes for a contractor who does not use the platform. */
export interface ExternalReport {
  engineerReport: string;
  /** Roubles. */
  price: number;
}

/** Reads the typed report and amount; null while one of them is missing. */
export function externalReport(typed: Record<keyof ExternalReport, string>): ExternalReport | null {
  const engineerReport = typed.engineerReport.trim();
  const price = readNumber(typed.price, { blanks: true }) ?? 0;
  if (engineerReport.length < LIMITS.MIN_REASON_LENGTH) return null;
  return price > 0 ? { engineerReport, price } : null;
}
