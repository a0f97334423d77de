import type { Role } from "../company/companies";
import { type CodeOf, codes } from "../text/codes";
import { russianNumber } from "../text/russianNumber";

const outcomes = codes({
  REPLACEMENT: "Замена детали",
  REFUND: "Возврат денег",
  REFUSED: "Поставщик отказал",
});
/** How a supplier makes good for parts that came back to him. */
export const SUPPLIER_SETTLEMENTS = outcomes.codes;
export const SUPPLIER_SETTLEMENT_LABELS = outcomes.labels;
export const SUPPLIER_SETTLEMENT_CHOICES = outcomes.choices;
type SupplierSettlementOutcome = CodeOf<typeof SUPPLIER_SETTLEMENTS>;

/** A sum for a refund, else a quantity. */
export function supplierSettlementAmountLabel(outcome: SupplierSettlementOutcome, amount: number): string {
  return `${russianNumber(amount, 2)} ${outcome === "REFUND" ? "₽" : "ед."}`;
}

export const canManageSupplierFollowUp = (role: Role): boolean =>
  role === "MANAGER" || role === "ADMIN" || role === "OWNER";
