/*
 * Pairs the codes of a reconciled day and the reasons for matching an invoice with Russian labels,
 * and takes the code types from the same tables.
 */
import { type CodeOf, codes } from "@/model/text/codes";

const dayStatuses = codes({
  PROCESSED: "Обработана",
  EMPTY: "Операций нет",
  ERROR: "Ошибка",
  PENDING: "Ожидает сверки",
});
export const BANK_SYNC_DAY_LABELS = dayStatuses.labels;
export type BankSyncDayStatus = CodeOf<typeof dayStatuses.codes>;

const matchReasons = codes({ NUMBER: "номер счёта", INN: "ИНН плательщика", AMOUNT: "сумма остатка" });
export const BANK_MATCH_LABELS = matchReasons.labels;
export type BankMatchReason = CodeOf<typeof matchReasons.codes>;
