import { numberError, parseDecimal } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";

/** What stands under a quantity that can't be sent: parts are more than none, and no more than there are. */
export function quantityError(text: string, most = Number.POSITIVE_INFINITY): string | undefined {
  const quantity = parseDecimal(text);
  if (quantity === null) return numberError(text);
  if (quantity <= 0) return "Больше нуля";
  return quantity > most ? `Не больше ${formatNumber(most)}` : undefined;
}
