import type { Role } from "@/model/company/companies";
import type { RequestStatus } from "@/model/requests/requestCodes";
import { vatPart } from "./platformInvoices";

interface Invoiced {
  status: RequestStatus;
  hasAct: boolean;
  hasCustomer: boolean;
}

/** Whether the company may bill its customer for a request itself. */
export function invoiceAvailable({ status, hasAct, hasCustomer }: Invoiced, role: Role): boolean {
  return status === "CLOSED" && hasAct && hasCustomer && role !== "ENGINEER" && role !== "OPERATOR";
}

export const INVOICE_PREFIX = "СЧ-";

/** A company's own invoice has the number of its act. */
export const invoiceNumber = (actNumber: string): string =>
  `${INVOICE_PREFIX}${actNumber.replace(/^АКТ-/, "")}`;

/** What an invoice can't do without, in the order in which a lack is told. */
export const INVOICE_SELLER_LABELS = {
  name: "название",
  inn: "ИНН",
  bankName: "банк",
  bik: "БИК",
  bankAccount: "расчётный счёт",
  corrAccount: "корр. счёт",
} as const;
type InvoiceSellerKey = keyof typeof INVOICE_SELLER_LABELS;
export type SellerRequisites = { readonly [K in InvoiceSellerKey]?: string | null };

export const invoiceSellerMissing = (requisites: SellerRequisites): InvoiceSellerKey[] =>
  (Object.keys(INVOICE_SELLER_LABELS) as InvoiceSellerKey[]).filter((key) => !requisites[key]?.trim());

export const invoiceSellerMissingMessage = (keys: readonly InvoiceSellerKey[]): string =>
  `Для счёта заполните в Настройках: ${keys.map((key) => INVOICE_SELLER_LABELS[key]).join(", ")}`;

export const invoicePurpose = (
  number: string,
  dateText: string,
  requestNumber: string,
  vatRate: number | null,
  vatKopecks: number,
): string =>
  `Оплата по счёту № ${number} от ${dateText} за ремонт по заявке ${requestNumber}. ${vatPart(vatRate, vatKopecks)}`;
