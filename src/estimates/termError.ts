import { numberError, readNumber } from "@/model/text/decimals";
import { TERMS } from "./estimateTotals";

/** What stands under an option's days of work or months of warranty that can't be sent. */
export function termError(name: keyof typeof TERMS, text = ""): string | undefined {
  const { least, most } = TERMS[name];
  const term = readNumber(text);
  if (term == null) return numberError(text);
  if (!Number.isInteger(term)) return "Целое число";
  if (term < least) return least > 0 ? "Больше нуля" : "Не меньше нуля";
  return term > most ? `Не больше ${most}` : undefined;
}
