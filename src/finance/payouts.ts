/*
 * Holds the rules for money going out to contractors and for the account where customers' money
 * comes in. It derives a payout's day and its wording, and lists what still prevents a payout or
 * the switching on of payments. Both checks return texts for people, and an empty list means that
 * they found nothing to object to. Days are ISO strings, so they compare correctly as text.
 */
import type { CompanyMode } from "@/model/company/companies";
import { type LegalForm, requisitesFormatIssues } from "@/model/company/requisites";
import { codes } from "@/model/text/codes";
import { dayMonth } from "@/model/time/days";
import { INVOICE_SELLER_LABELS, invoiceSellerMissing, type SellerRequisites } from "./invoiceRules";
import { workingDaysText } from "./platformInvoices";
import { PLATFORM_OPERATOR } from "./platformOperator";
import { addWorkingDaysIso, type WorkingDayCalendar } from "./workingDays";

const statuses = codes({
  PLANNED: "К выплате",
  SENT: "Отправлено в банк",
  DONE: "Выплачено",
  CANCELLED: "Отменена",
});
/** Of payouts to contractors, and of refunds to customers. */
export const PAYOUT_STATUSES = statuses.codes;
export const PAYOUT_STATUS_LABELS = statuses.labels;
/**
 * Derived from the codes, so a status added to the table above widens this type and has its label
 * at once.
 */
export type PayoutStatus = (typeof PAYOUT_STATUSES)[number];

export const PAYOUT_KIND_LABELS = codes({
  PAYOUT: "Выплата",
  REFUND: "Возврат",
  WITHHOLD: "Удержание",
}).labels;

/** From the acceptance of the works. */
export const PAYOUT_DELAY_WORKING_DAYS_DEFAULT = 2;

/** Never before the customer's money has come. */
export function payoutDueDate(
  acceptedOn: string,
  paidOn: string | null,
  delayWorkingDays: number | undefined,
  calendar: WorkingDayCalendar,
): string {
  // Only a missing delay takes the default; an explicit 0 is kept.
  const delay = delayWorkingDays ?? PAYOUT_DELAY_WORKING_DAYS_DEFAULT;
  const due = addWorkingDaysIso(acceptedOn, delay, calendar);
  // The later of the two days wins: due 2026-03-16 and paid 2026-03-18 gives 2026-03-18. An unpaid
  // invoice, with null, gives the day counted from acceptance alone.
  return paidOn && paidOn > due ? paidOn : due;
}

/**
 * Without a delay there is no number of days to name, so the text speaks of acceptance and payment
 * instead.
 */
export const payoutDateText = (dueOn: string, delayWorkingDays: number): string =>
  delayWorkingDays <= 0
    ? `Выплата ${dayMonth(dueOn)} — после приёмки и оплаты`
    : `Выплата ${dayMonth(dueOn)} — через ${workingDaysText(delayWorkingDays)} после приёмки`;

/**
 * The format check may report on other requisites as well; only errors in these fields are passed
 * on as reasons to block a payout.
 */
const PAID_BY = ["inn", "bik", "bankAccount", "corrAccount"];

/** What a contractor has to mend before money can go out to him. */
export function payoutBlockReasons(
  requisites: SellerRequisites & { legalForm?: LegalForm | null; mode: CompanyMode },
): string[] {
  // Gaps come first and end the check, gathered into one reason. Formats are looked at only when
  // nothing is missing, so a contractor does not get both kinds at once.
  const missing = invoiceSellerMissing(requisites);
  if (missing.length > 0) {
    const fields = missing.map((key) => INVOICE_SELLER_LABELS[key]).join(", ");
    return [`Не заполнены реквизиты для выплаты: ${fields} — «Настройки» → «Реквизиты»`];
  }
  const { inn, bik, bankAccount, corrAccount, legalForm, mode } = requisites;
  return requisitesFormatIssues({ inn, bik, bankAccount, corrAccount, legalForm }, mode)
    .filter(({ field }) => PAID_BY.includes(field))
    .map(({ message }) => `${message} — «Настройки» → «Реквизиты»`);
}

/** Where customers' money comes in: the platform's nominal account. */
export interface PaymentRecipient {
  recipientName?: string | null;
  recipientInn?: string | null;
  recipientKpp?: string | null;
  bankName?: string | null;
  bik?: string | null;
  account?: string | null;
  corrAccount?: string | null;
  /** The offers have been signed. */
  offersConfirmed?: boolean;
}

/**
 * The account and the confirmation of the offers have no default here; they have to come from
 * elsewhere before payments can be enabled.
 */
export const PAYMENT_RECIPIENT_DEFAULTS = {
  recipientName: PLATFORM_OPERATOR.name,
  recipientInn: PLATFORM_OPERATOR.inn,
  recipientKpp: PLATFORM_OPERATOR.kpp,
  bankName: PLATFORM_OPERATOR.bank.name,
  bik: PLATFORM_OPERATOR.bank.bik,
  corrAccount: PLATFORM_OPERATOR.bank.correspondentAccount,
} as const satisfies PaymentRecipient;

/**
 * Doubles as the list of required fields, in the order in which they are reported. `recipientKpp`
 * is not in it, so a missing one does not block.
 */
const RECIPIENT_LABELS = {
  recipientName: "получатель",
  recipientInn: "ИНН получателя",
  bankName: "банк",
  bik: "БИК",
  account: "номинальный счёт",
  corrAccount: "корр. счёт",
} as const;

/** What is missing before payments can be switched on. */
export function paymentEnableMissing(recipient: PaymentRecipient): string[] {
  const { recipientInn: inn, bik, account: bankAccount, corrAccount, offersConfirmed } = recipient;
  const names = Object.keys(RECIPIENT_LABELS) as (keyof typeof RECIPIENT_LABELS)[];
  // A field of blanks only counts as missing, just like null.
  const missing = names.filter((name) => !recipient[name]?.trim()).map((name) => RECIPIENT_LABELS[name]);
  // Formats are checked only once both the account and the BIK hold text. Until then the list of
  // missing fields already names at least one of them.
  const issues =
    bankAccount?.trim() && bik?.trim()
      ? requisitesFormatIssues({ legalForm: "LEGAL", inn, bik, bankAccount, corrAccount }, "FACTORY")
      : [];
  return [
    ...missing,
    ...issues.map(({ message }) => message),
    ...(offersConfirmed ? [] : ["отметка «Оферты подписаны»"]),
  ];
}
