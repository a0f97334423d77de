/*
 * Rules for changing a deal's price and planned time: who may propose new terms and when, how a
 * change reads as text, and how the proposal form becomes a request body. proposalTexts fills the
 * form from the agreed values, and proposalBody later compares the typed texts with those same
 * values, so both need the same record. A term that was left alone travels as null, and
 * contractTerms leaves a null term out of its line.
 */
import type { ContractChange } from "@/model/exchange/exchangeDeals";
import { formatRub } from "@/model/money/roubles";
import { isOpenForPlanning } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { missingReason } from "@/model/server/limits";
import { readNumber, withComma } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { formatDateTimeInput, parseDateTimeInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import type { Typed } from "@/ui/formStore";
import { dealSide } from "../deal/dealSide";

/** What stays as it is goes as null. */
export interface ContractChangeInput {
  price: number | null;
  plannedAt: string | null;
  comment: string;
}

/** 52 000 ₽ → 58 000 ₽ · срок — → 04.10.2026, 18:00 */
export function contractTerms(
  change: Pick<ContractChange, "price" | "previousPrice" | "plannedAt" | "previousPlannedAt">,
): string {
  const { price, previousPrice, plannedAt, previousPlannedAt } = change;
  return dots(
    price !== null && `${formatRub(previousPrice)} → ${formatRub(price)}`,
    plannedAt !== null && `срок ${formatDateTime(previousPlannedAt)} → ${formatDateTime(plannedAt)}`,
  );
}

type Deal = Pick<RequestDetail, "contractor" | "source" | "status">;

/**
 * The choice falls on the whole side, not on its list: a contractor without changes gives an empty
 * list even when the source has some.
 */
export const changesOf = ({ contractor, source }: Omit<Deal, "status">): ContractChange[] =>
  (contractor ?? source)?.changes ?? [];

/** The contractor may ask for other terms while the works go on and no earlier question of his is open. */
export const mayProposeTerms = (request: Deal): boolean =>
  dealSide(request) === "contractor" &&
  isOpenForPlanning(request.status) &&
  !changesOf(request).some(({ status }) => status === "PENDING");

/** New terms only reach the contractor's act before it is issued. */
export const mayAgreeTerms = ({ contractor }: Pick<Deal, "contractor">): boolean => !contractor?.request?.act;

type Agreed = Pick<RequestDetail, "source" | "plannedAt">;

/**
 * The loose `== null` covers both a missing source and a missing price, while an agreed price of 0
 * is still written into the field instead of leaving it blank.
 */
export const proposalTexts = ({ source, plannedAt }: Agreed) => ({
  price: source?.price == null ? "" : withComma(source.price),
  plannedAt: formatDateTimeInput(plannedAt),
  comment: "",
});
type ProposalTexts = Typed<keyof ReturnType<typeof proposalTexts>>;

/**
 * Blank text is no error, so an emptied field shows no hint; only text that has something in it
 * and can't be parsed does.
 */
export const deadlineError = (text: string): string | undefined =>
  text.trim() && !parseDateTimeInput(text) ? "Формат: 04.10.2026 18:00" : undefined;

/**
 * Null means that the form can't be sent yet: the price is unreadable, the time is malformed or
 * the comment falls short. With 52000 agreed, a typed 52000 goes as null and a typed 58000 goes as
 * 58000.
 */
export function proposalBody(typed: ProposalTexts, agreed: Agreed): ContractChangeInput | null {
  const price = readNumber(typed.price);
  if (price === undefined || deadlineError(typed.plannedAt) || missingReason(typed.comment) > 0) return null;
  // Parsed and agreed times are both turned back into the field's text before they are compared.
  // An agreed 18:00:25 shows as 18:00, so sending the untouched field gives null and not a new
  // time.
  const plannedAt = parseDateTimeInput(typed.plannedAt);
  // The record may have seconds, which no text shows.
  const isSameMinute = formatDateTimeInput(plannedAt) === formatDateTimeInput(agreed.plannedAt);
  return {
    price: price === agreed.source?.price ? null : price,
    plannedAt: isSameMinute ? null : plannedAt,
    comment: typed.comment.trim(),
  };
}
