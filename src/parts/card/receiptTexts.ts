/*
 * Picks the title and text shown after a receipt was booked; the first case that fits wins.
 */
import type { PartQuote } from "@/model/parts/quoteRecords";
import type { Came } from "./receiptRules";

/** What the buyer is told of a receipt: a title and a text. */
export function receiptNews(
  { order, request }: Pick<PartQuote, "order" | "request">,
  { discrepancies, toRequest }: Pick<Came, "discrepancies"> & { toRequest: boolean },
): [string, string] {
  // Discrepancies come before the order status, so a partial receipt with a broken part is told as
  // one with discrepancies.
  if (discrepancies.length > 0)
    return ["Расхождения сохранены", "В доступный остаток зачислены годные позиции"];
  if (order?.status === "PARTIAL")
    return ["Получено частично", "Остаток примите, когда придёт, или закройте заказ с недопоставкой"];
  // The request is named only if the parts go to it and the quote has one.
  if (toRequest && request) return ["Получено", `Позиции на складе и в заявке ${request.number}`];
  return ["Получено", "Позиции оприходованы на склад по цене поставщика"];
}
