/*
 * Turns bank reconciliation records into lines of Russian text, and works out what tying a payment
 * to an invoice would leave unpaid. For a payment, foundInvoices offers invoices beyond the
 * proposed ones, choiceOf resolves the chosen id to a customer and an amount, and previewLines
 * shows the result. The functions keep no state: the last two compare an earlier reading with a
 * newer one to tell whether a change has arrived. Statement differences come in kopecks and
 * invoice amounts in roubles, so the two need different formatting.
 */
import { formatMoney, toKopecks, toRubles } from "@/model/money/money";
import { formatRub } from "@/model/money/roubles";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Line } from "@/ui/Lines";
import { BANK_SYNC_DAY_LABELS } from "./bankCodes";
import type {
  BankContinuity,
  BankIntegrity,
  BankPayment,
  BankSyncDay,
  BankSyncState,
  MatchInvoice,
} from "./bankRecords";

export { addMonths as shiftBankSyncMonth } from "@/model/time/months";

/** "-1 234,50 ₽", as banks write it. */
const differenceText = (kopecks: number) => `${formatMoney(kopecks).replace("−", "-")}\u00A0₽`;

/**
 * Any status besides the two named counts as a mismatch. A difference of 0 then means that the
 * closing balance agrees, so the text speaks of turnovers.
 */
export function bankIntegrityLabel({ status, difference }: BankIntegrity): string {
  if (status === "UNAVAILABLE") return "Банк не передал оба остатка для проверки полноты";
  if (status === "MATCHED") return "Начальный и конечный остатки сошлись";
  return difference
    ? `Расхождение конечного остатка · ${differenceText(difference)}`
    : "Обороты по документам отличаются от итогов выписки";
}

/**
 * A status outside the four gives null, so that a new one from the server shows no wrong claim;
 * syncDayLines puts an empty text in its place.
 */
export function bankContinuityLabel(continuity: BankContinuity): string | null {
  const { status, previousDate, from, through, difference } = continuity;
  switch (status) {
    case "MATCHED":
      return `Остаток сошёлся с ${formatIsoDate(previousDate)}`;
    case "UNAVAILABLE":
      return `Для сравнения с ${formatIsoDate(previousDate)} нужны оба остатка`;
    case "GAP":
      // A gap of a single day has equal ends and is named by one date.
      return from === through
        ? `Пропуск сверки за ${formatIsoDate(from)}`
        : `Пропуск сверки с ${formatIsoDate(from)} по ${formatIsoDate(through)}`;
    case "MISMATCH":
      return `Расхождение с ${formatIsoDate(previousDate)} · ${differenceText(difference)}`;
    default:
      return null;
  }
}

/**
 * A missing value leaves a falsy entry in its place, so the schedule line stays first and the
 * others keep their order.
 */
export const syncLines = ({ configured, lastSuccessAt, lastAttemptAt, error }: BankSyncState): Line[] => [
  configured ? "Запланирована каждые 10 минут" : "Ожидает подключения Sber API",
  lastSuccessAt && {
    text: `Последняя успешная сверка · ${formatDateTime(lastSuccessAt)}`,
    kind: "secondary",
  },
  lastAttemptAt && { text: `Последняя попытка · ${formatDateTime(lastAttemptAt)}`, kind: "secondary" },
  error && { text: error, tone: "crit" },
];

/**
 * The operation count is told only for a processed day, since 0 on a failed or pending one would
 * read as a result.
 */
export const syncDayLines = (day: BankSyncDay): Line[] => [
  dots(
    formatIsoDate(day.date),
    BANK_SYNC_DAY_LABELS[day.status],
    day.status === "PROCESSED" && `операций ${day.operations}`,
  ),
  day.error && { text: day.error, tone: "crit" },
  day.integrity && { text: bankIntegrityLabel(day.integrity), kind: "secondary" },
  day.continuity && { text: bankContinuityLabel(day.continuity) ?? "", kind: "secondary" },
];

/**
 * An empty payer name gets the fallback as well as null, hence || and not ??.
 */
export const paymentLines = ({ docDate, payerName, payerInn, purpose, reason }: BankPayment): Line[] => [
  dots(formatIsoDate(docDate), payerName || "Плательщик не указан"),
  payerInn && { text: `ИНН ${payerInn}`, kind: "secondary" },
  purpose && { text: purpose, kind: "secondary" },
  reason && { text: reason, kind: "secondary", tone: "warn" },
];

/**
 * Names the closed statuses, so any other status, even one added later, counts as open.
 */
const isOpen = ({ status }: MatchInvoice) => status !== "PAID" && status !== "CANCELLED";

/** What is still to be paid, in roubles. */
export const outstandingOf = ({ amount, paidAmount, bonusAmount }: MatchInvoice) =>
  Math.max(0, toRubles(toKopecks(amount) - toKopecks(paidAmount) - toKopecks(bonusAmount)));

/**
 * The limit keeps the first matches in the order of the invoice list; nothing is ranked.
 */
const HITS = 15;

/** Open invoices besides the proposed ones, by number and customer. */
export function foundInvoices(
  { candidates }: BankPayment,
  invoices: readonly MatchInvoice[],
  search: string,
): MatchInvoice[] {
  // Number and customer are searched as one lowercased text joined by a space, so "2027-2 КАРЬЕР"
  // can match across the two. The words must stand in that order.
  const wanted = search.trim().toLocaleLowerCase("ru");
  // Every text includes the empty string, so without this a blank search would list the first open
  // invoices.
  if (!wanted) return [];
  return invoices
    .filter(
      (invoice) =>
        isOpen(invoice) &&
        !candidates.some(({ id }) => id === invoice.id) &&
        `${invoice.number} ${invoice.customer.name}`.toLocaleLowerCase("ru").includes(wanted),
    )
    .slice(0, HITS);
}

/**
 * What previewLines needs of an invoice, whether it came from a proposal or from the list.
 */
interface Choice {
  invoiceId: string;
  customer: string;
  /** In roubles. */
  outstanding: number;
}

/** The chosen invoice, as long as something is still to be paid on it. */
export function choiceOf(
  { candidates }: BankPayment,
  invoices: readonly MatchInvoice[],
  chosen: string | null,
): Choice | null {
  // The id is looked up in both places, as a proposed invoice may be absent from the list and a
  // found one is not among the proposals.
  const candidate = candidates.find(({ id }) => id === chosen);
  const invoice = invoices.find(({ id }) => id === chosen);
  // The proposal's amount wins, and the open check applies only to an amount worked out from the
  // list. An invoice of 100.3 with 50.1 paid and 0.1 in bonuses gives 50.1.
  const outstanding = candidate?.outstanding ?? (invoice && isOpen(invoice) ? outstandingOf(invoice) : null);
  if (!chosen || outstanding === null) return null;
  return {
    invoiceId: chosen,
    customer: candidate?.customerName ?? invoice?.customer.name ?? "",
    outstanding,
  };
}

/** What a payment leaves to be paid on an invoice, or pays too much. All in roubles. */
export function bankMatchPreview(
  outstandingRoubles: number,
  paymentRoubles: number,
): { remaining: number; overpaid: number } {
  // Subtracting roubles as floating-point numbers would leave traces: 1000.01 − 1000 is not
  // exactly 0.01.
  const left = toKopecks(outstandingRoubles) - toKopecks(paymentRoubles);
  // The two are one difference split by sign, so at most one of them is above 0.
  return { remaining: toRubles(Math.max(0, left)), overpaid: toRubles(Math.max(0, -left)) };
}

export function previewLines({ customer, outstanding }: Choice, payment: number): Line[] {
  const { remaining, overpaid } = bankMatchPreview(outstanding, payment);
  return [
    `${customer} · остаток до привязки ${formatRub(outstanding)}`,
    dots(
      `Остаток после привязки ${formatRub(remaining)}`,
      overpaid > 0 && `переплата ${formatRub(overpaid)}`,
    ),
  ];
}

/** Whether more has been paid on the invoice than before. */
export function isPaidMore(
  now: readonly MatchInvoice[],
  before: readonly MatchInvoice[] | undefined,
  invoiceId: string,
): boolean {
  // An invoice that isn't in a list counts as paid 0, so one that first appears with a payment on
  // it counts as paid more.
  const paidIn = (invoices: readonly MatchInvoice[]) =>
    invoices.find(({ id }) => id === invoiceId)?.paidAmount ?? 0;
  // Without an earlier list there is nothing to compare with, and the answer is no.
  return !!before && paidIn(now) > paidIn(before);
}

/** Whether a run for a day, or one for now, shows in the state of the reconciliation. */
export function hasRun(
  now: BankSyncState,
  before: BankSyncState | undefined,
  date: string | undefined,
): boolean {
  // A day's run is recognised by the day being listed and no longer open to a retry; the earlier
  // state plays no part.
  if (date) return now.days.some((day) => day.date === date && !day.canRetry);
  // A run for now is recognised by a changed attempt time, not by a success, so a failed attempt
  // counts too.
  return !!before && now.lastAttemptAt !== before.lastAttemptAt;
}
