/*
 * Handles the exchange between buyer and seller about delivering an offer earlier: the buyer
 * requests, the seller proposes or says it can't be done, the buyer accepts or declines.
 * expediteSteps decides who may act, expeditedLines and expediteTexts prepare the form, and the
 * body builders turn its texts into a request. They return undefined when the schema refuses the
 * terms. After sending, hasStepped compares the offer before and after to see whether the step
 * took effect.
 */
import { hasKept } from "@/core/taken";
import { formatRub } from "@/model/money/roubles";
import {
  type BuyerExpedite,
  buyerExpediteSchema,
  type ExpediteLine,
  type OfferExpedite,
  type SellerExpedite,
  sellerExpediteSchema,
} from "@/model/parts/expedites";
import { EXPEDITE_LABELS } from "@/model/parts/quoteCodes";
import type { PartOffer, PartQuoteLine } from "@/model/parts/quoteRecords";
import { readNumber, withComma } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";

export type AskedLine = Pick<PartQuoteLine, "id" | "name" | "quantity">;

type Offered = Pick<PartOffer, "status" | "expired" | "viaLink" | "expedite">;

/** What the viewer may do about an earlier delivery now. `today` is a day in UTC. */
export function expediteSteps(
  { status, expired, viaLink, expedite }: Offered,
  { seller, editable }: { seller: boolean; editable: boolean },
  today = new Date().toISOString().slice(0, 10),
) {
  // Offers from a supplier who answers by link are shut out for both sides.
  const isOpen = editable && status === "ACTIVE" && !expired && !viaLink;
  // A new request is possible once nothing is pending: none was made, it was refused, or its day
  // has passed. A proposed day replaces the requested one. ISO days compare correctly as strings,
  // and a day equal to today has not passed yet.
  const isOver =
    !expedite ||
    expedite.status === "UNAVAILABLE" ||
    expedite.status === "DECLINED" ||
    (expedite.proposal ?? expedite.requested).on < today;
  // For a buyer the first two can both hold, when the day of a proposal has passed before he
  // decided.
  return {
    mayRequest: isOpen && !seller && isOver,
    mayDecide: isOpen && !seller && expedite?.status === "PROPOSED",
    mayAnswer: isOpen && seller && expedite?.status === "REQUESTED",
  };
}

const linesText = (expedited: readonly ExpediteLine[], asked: readonly AskedLine[]): string =>
  expedited
    .map(({ quoteLineId, quantity }) => {
      // The line may be absent from the asked ones; its quantity is still told.
      const name = asked.find(({ id }) => id === quoteLineId)?.name ?? "Позиция";
      return `${name} × ${formatNumber(quantity)}`;
    })
    .join(", ");

/** What was asked and answered so far. */
export function expediteLines(expedite: OfferExpedite, asked: readonly AskedLine[]): Line[] {
  const { status, requested, proposal, note } = expedite;
  const caption = (text: string): Line => ({ text, kind: "caption" });
  // The rows follow the exchange: state, request, proposal, then the note on the expedite itself.
  // A row that doesn't apply is falsy.
  return [
    EXPEDITE_LABELS[status],
    caption(dots(`Запрос к ${formatDateInput(requested.on)}`, linesText(requested.lines, asked))),
    proposal &&
      caption(
        dots(
          `Поставка к ${formatDateInput(proposal.on)}`,
          linesText(proposal.lines, asked),
          `доплата ${formatRub(proposal.surcharge)}`,
          proposal.note,
        ),
      ),
    !!note && caption(note),
  ];
}

/** The lines of the form, each with the quantity that it suggests. */
export function expeditedLines(
  { lines, expedite }: Pick<PartOffer, "lines" | "expedite">,
  asked: readonly AskedLine[],
  seller: boolean,
): (AskedLine & { suggested: number })[] {
  return asked.flatMap((line) => {
    const requested = expedite?.requested.lines.find(({ quoteLineId }) => quoteLineId === line.id);
    const isOffered = lines.some(({ quoteLineId, price }) => quoteLineId === line.id && price != null);
    // The seller answers just the lines that were asked for, the buyer asks just for lines with a
    // price. A price of 0 counts as one, as only null and undefined are excluded.
    if (seller ? !requested : !isOffered) return [];
    // An earlier request sets the suggestion, here 2.5 of a line of 4; otherwise the whole line is
    // suggested.
    return { ...line, suggested: requested?.quantity ?? line.quantity };
  });
}

/** What the form begins with. */
export function expediteTexts(
  lines: readonly { id: string; suggested: number }[],
  day: string | undefined,
  seller: boolean,
): Typed<string> {
  // The seller starts from the requested quantities, the buyer from blank ones. Quantities are
  // keyed by line id in the same object as the fixed fields, as termsOf expects.
  return {
    on: day ? formatDateInput(day) : "",
    surcharge: "0",
    note: "",
    ...Object.fromEntries(lines.map(({ id, suggested }) => [id, seller ? withComma(suggested) : ""])),
  };
}

/** The day and the quantities as typed; the format refuses what can't be read. */
const termsOf = (typed: Typed<string>, lines: readonly { id: string }[]) => ({
  on: parseDateInput(typed.on ?? ""),
  lines: lines.flatMap(({ id }) => {
    // A blank quantity reads as null and leaves the line out.
    const quantity = readNumber(typed[id] ?? "");
    return quantity === null ? [] : { quoteLineId: id, quantity };
  }),
});

/**
 * Tells only which fields are blank, the day first and then the quantities, where one filled line
 * is enough. Whether the values are valid is left to the schemas.
 */
export const termsLack = (typed: Typed<string>, lines: readonly { id: string }[]) => [
  !typed.on?.trim() && "дата",
  !lines.some(({ id }) => typed[id]?.trim()) && "количество",
];

/**
 * safeParse doesn't throw; its data is undefined when the terms don't fit.
 */
export const requestBody = (
  typed: Typed<string>,
  lines: readonly { id: string }[],
  offerUpdatedAt: string,
): BuyerExpedite | undefined =>
  buyerExpediteSchema.safeParse({ action: "REQUEST", offerUpdatedAt, ...termsOf(typed, lines) }).data;

export function proposalBody(
  typed: Typed<string>,
  lines: readonly { id: string }[],
  revision: string,
): SellerExpedite | undefined {
  // A blank surcharge means 0, and a blank note is left out rather than sent as an empty text.
  const surcharge = readNumber(typed.surcharge ?? "", { empty: 0 });
  const note = typed.note?.trim();
  const terms = { ...termsOf(typed, lines), surcharge, ...(note && { note }) };
  return sellerExpediteSchema.safeParse({ action: "PROPOSE", revision, ...terms }).data;
}

/**
 * The note goes in untrimmed; the schema trims it and refuses one that is too short.
 */
export const unavailableBody = ({ note }: Typed<string>, revision: string): SellerExpedite | undefined =>
  sellerExpediteSchema.safeParse({ action: "UNAVAILABLE", revision, note }).data;

/**
 * The Record type makes the compiler ask for an entry whenever an action is added.
 */
const LEADS_TO: Record<(BuyerExpedite | SellerExpedite)["action"], OfferExpedite["status"]> = {
  REQUEST: "REQUESTED",
  PROPOSE: "PROPOSED",
  UNAVAILABLE: "UNAVAILABLE",
  ACCEPT: "ACCEPTED",
  DECLINE: "DECLINED",
};

type Expedited = Pick<PartOffer, "expedite"> | null | undefined;

/** Whether a step shows in the offer: there is a new state, and it is the step's. */
export function hasStepped(
  { action, ...sent }: BuyerExpedite | SellerExpedite,
  now: Expedited,
  before: Expedited,
): true | undefined {
  const expedite = now?.expedite;
  // An unchanged revision means that nothing has happened since. Without an earlier expedite any
  // revision is new.
  if (!expedite || expedite.revision === before?.expedite?.revision) return undefined;
  const { requested, proposal } = expedite;
  // The sent terms show up in different places: a request in `requested`, a proposal in
  // `proposal`, and the note of a refusal on the expedite itself.
  const kept = action === "REQUEST" ? requested : action === "PROPOSE" ? proposal : expedite;
  // These two name the state that the step was sent against, which the new state no longer
  // carries, so they must not take part in the comparison.
  const terms = { ...sent, revision: undefined, offerUpdatedAt: undefined };
  // Both the status and the terms must fit, as the other side or a colleague may have moved the
  // offer on. A false becomes undefined to fit the return type.
  return (expedite.status === LEADS_TO[action] && hasKept(kept, terms)) || undefined;
}
