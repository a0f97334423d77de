import { numberError } from "@/model/text/decimals";
import { TERMS } from "./estimateTotals";

/** What stands under an option's days of work or months of warranty that can't be sent. */
export function termError(name: keyof typeof TERMS, text = ""): string | undefined {
  const { least, most } = TERMS[name];
  return numberError(text, { positive: least > 0, whole: true, most });
}
