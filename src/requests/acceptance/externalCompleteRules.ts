import { LIMITS } from "@/model/server/limits";

/** What the office writes for a contractor who does not use the platform. */
export interface ExternalReport {
  engineerReport: string;
  /** Roubles. */
  price: number;
}

/** Reads the typed report and amount; null while one of them is missing. */
export function externalReport(typed: Record<keyof ExternalReport, string>): ExternalReport | null {
  const engineerReport = typed.engineerReport.trim();
  const price = Number(typed.price.replace(/\s/g, "").replace(",", "."));
  if (engineerReport.length < LIMITS.MIN_REASON_LENGTH) return null;
  return price > 0 && Number.isFinite(price) ? { engineerReport, price } : null;
}
