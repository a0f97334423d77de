/*
 * Holds the rules for the platform's invoices: their numbers, statuses, due days and the purposes
 * written in bank orders. Numbers found in a payer's free text are rebuilt in the same form in
 * which they are issued, so the two can be compared. Statuses depend on a `today` that callers may
 * pass in, and days are compared as ISO strings.
 */
import { formatMoney, vatLabel } from "@/model/money/money";
import { codes } from "@/model/text/codes";
import { plural } from "@/model/text/texts";
import { addDaysIso, dayMonth, formatIsoDate } from "@/model/time/days";
import { addWorkingDaysIso, daysBetweenIso, paymentsToday, type WorkingDayCalendar } from "./workingDays";

// The invoices that the platform sends to customers as their contractors' agent. The server applies these rules; the
// app shows their results.

export const KALVOR_INVOICE_PREFIX = "KLV-С-";

/**
 * The sequence is padded to five digits, 42 becoming 00042, and a longer one is not cut. Strings
 * are accepted as well, since `invoiceNumbersIn` passes on the digits that it has matched.
 */
export const kalvorInvoiceNumber = (year: number | string, sequence: number | string): string =>
  `${KALVOR_INVOICE_PREFIX}${year}-${String(sequence).padStart(5, "0")}`;

// However a payer wrote it down: with a Latin letter, other dashes, or none at all.
const WRITTEN_NUMBER = /KLV[\s\-–—_]*[СC][\s\-–—_]*(\d{4})[\s\-–—_/]*(\d{1,5})(?!\d)/giu;

/** The invoices that a bank payment names, each once. */
export function invoiceNumbersIn(text: string | null | undefined): string[] {
  // Null and undefined are read as an empty text and give an empty list.
  const found = [...(text ?? "").matchAll(WRITTEN_NUMBER)];
  // Duplicates are removed after the numbers are rebuilt, not before: "2025/42" and "2025-00042"
  // differ as typed but are one invoice. The order of first mention is kept.
  return [...new Set(found.map(([, year = "", sequence = ""]) => kalvorInvoiceNumber(year, sequence)))];
}

const kinds = codes({ ACT: "По акту", PREPAYMENT: "Предоплата" });
export const INVOICE_KINDS = kinds.codes;
export const INVOICE_KIND_LABELS = kinds.labels;
/**
 * Comes from the table of kinds, so a new kind needs to be added in one place only.
 */
export type InvoiceKind = (typeof INVOICE_KINDS)[number];

const statuses = codes({
  ISSUED: "Выставлен",
  PARTIAL: "Оплачен частично",
  PAID: "Оплачен",
  OVERDUE: "Просрочен",
  CANCELLED: "Отменён",
});
export const INVOICE_STATUSES = statuses.codes;
export const INVOICE_STATUS_LABELS = statuses.labels;
export type InvoiceStatus = (typeof INVOICE_STATUSES)[number];

export const workingDaysText = (n: number): string =>
  `${n} ${plural(n, "рабочий день", "рабочих дня", "рабочих дней")}`;

export function effectiveInvoiceStatus(
  status: InvoiceStatus,
  dueDate: string,
  today = paymentsToday(),
): InvoiceStatus {
  // An invoice due today is not yet overdue, as the comparison is strict. PAID and CANCELLED stay
  // whatever the day, and so does an OVERDUE that is already stored.
  return (status === "ISSUED" || status === "PARTIAL") && dueDate < today ? "OVERDUE" : status;
}

/**
 * Never negative: a due day still ahead counts as 0.
 */
export const overdueDays = (dueDate: string, today = paymentsToday()): number =>
  Math.max(0, daysBetweenIso(dueDate, today));

export function invoiceStatusText(
  { status, dueDate }: { status: InvoiceStatus; dueDate: string },
  today = paymentsToday(),
): string {
  // The effective status is worked out first, so a late PARTIAL reads as overdue and not as partly
  // paid. The same `today` is handed on, which keeps the status and the number of days in
  // agreement.
  const effective = effectiveInvoiceStatus(status, dueDate, today);
  if (effective === "PAID" || effective === "CANCELLED") return INVOICE_STATUS_LABELS[effective];
  if (effective === "OVERDUE") {
    const days = overdueDays(dueDate, today);
    return `Просрочен на ${days} ${plural(days, "день", "дня", "дней")}`;
  }
  if (effective === "PARTIAL") return `Оплачен частично, до ${dayMonth(dueDate)}`;
  // Only ISSUED is left here, and its due day is today or later.
  return dueDate === today ? "Оплатить сегодня" : `Ждёт оплаты до ${dayMonth(dueDate)}`;
}

export const PAY_DUE_WORKING_DAYS_DEFAULT = 3;

/** By the calendar where a deferral is agreed, else in working days. */
export function invoiceDueDate(
  startDay: string,
  deferDays: number | null | undefined,
  workingDays: number | undefined,
  calendar: WorkingDayCalendar,
): string {
  // Tests for a number and not for truth, because an agreed deferral of 0 days must not fall back
  // to working days. Only the second branch consults the calendar.
  return typeof deferDays === "number"
    ? addDaysIso(startDay, deferDays)
    : addWorkingDaysIso(startDay, workingDays ?? PAY_DUE_WORKING_DAYS_DEFAULT, calendar);
}

/** Bank orders are written with plain blanks. */
const bankMoney = (kopecks: number): string => formatMoney(kopecks).replace(/\u00A0|\u202F/g, " ");

/**
 * A rate of null or 0 gives the label alone; the amount passed in is then ignored.
 */
export const vatPart = (vatRate: number | null, vatKopecks: number): string =>
  vatRate ? `В т. ч. ${vatLabel(vatRate)} ${bankMoney(vatKopecks)} руб.` : vatLabel(vatRate);

type Purpose = (
  number: string,
  issuedOn: string,
  requestNumber: string,
  vatRate: number | null,
  vatKopecks: number,
) => string;

/**
 * Takes the opening word and returns the function that writes the rest, so that payments and
 * prepayments differ in that word only.
 */
const purposeOf =
  (what: string): Purpose =>
  (number, issuedOn, requestNumber, vatRate, vatKopecks) =>
    `${what} по счёту № ${number} от ${formatIsoDate(issuedOn)} за ремонт по заявке ${requestNumber} (агентский договор). ${vatPart(vatRate, vatKopecks)}`;

export const kalvorInvoicePurpose = purposeOf("Оплата");
export const prepaymentPurpose = purposeOf("Предоплата");

/** What a bank takes of an outgoing payment's purpose. */
const PURPOSE_MAX = 210;

/**
 * The limit is applied to the finished text, so an overlong one loses its end, where the words on
 * VAT stand.
 */
export const refundPurpose = (number: string): string =>
  `Возврат предоплаты по счёту № ${number}: сделка отменена. НДС не облагается`.slice(0, PURPOSE_MAX);

export const returnToPayerPurpose = (docNumber: string, docDate: string): string =>
  `Возврат ошибочно перечисленных средств по п/п № ${docNumber} от ${formatIsoDate(docDate)}: счёт KALVOR не найден. НДС не облагается`.slice(
    0,
    PURPOSE_MAX,
  );

/**
 * The fee is not calculated here: percentage and kopecks both come from the caller and have to
 * belong together.
 */
export function payoutPurpose(number: string, feePercent: number, feeKopecks: number): string {
  // Without a fee the clause on the agent's remuneration is left out altogether, its leading space
  // included.
  const withheld =
    feePercent > 0 ? ` за вычетом вознаграждения агента ${feePercent} % (${bankMoney(feeKopecks)} руб.)` : "";
  return `Перечисление по агентскому договору: оплата заказчика по счёту № ${number}${withheld}. НДС не облагается`.slice(
    0,
    PURPOSE_MAX,
  );
}
