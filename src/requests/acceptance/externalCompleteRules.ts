import { missingReason } from "@/model/server/limits";
import { readNumber } from "@/model/text/decimals";
import { plural } from "@/model/text/texts";

/** What the office writes for a contractor who does not use the platform. */
export interface ExternalReport {
  engineerReport: string;
  /** Roubles. */
  price: number;
}

type Typed = Record<keyof ExternalReport, string>;

const read = (typed: Typed): ExternalReport => ({
  engineerReport: typed.engineerReport.trim(),
  price: readNumber(typed.price) ?? 0,
});

/** What is missing or too short, in words. */
export function externalLacks(typed: Typed): string[] {
  const { engineerReport, price } = read(typed);
  const letters = missingReason(engineerReport);
  return [
    ...(letters > 0
      ? [`что сделал подрядчик (ещё ${letters} ${plural(letters, "знак", "знака", "знаков")})`]
      : []),
    ...(price > 0 ? [] : ["сумма по акту"]),
  ];
}

/** Reads the typed report and amount; null while one of them is missing. */
export const externalReport = (typed: Typed): ExternalReport | null =>
  externalLacks(typed).length > 0 ? null : read(typed);
