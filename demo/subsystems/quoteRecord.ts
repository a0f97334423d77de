import { randomUUID } from "node:crypto";
import type { z } from "zod";
import { round2 } from "@/model/money/rounding";
import type { BuyerExpedite, SellerExpedite } from "@/model/parts/expedites";
import type { PartQuoteChoice, PartQuoteSplit, partQuoteSchema } from "@/model/parts/quoteBodies";
import type {
  PartOffer,
  PartOrder,
  PartOrderLine,
  PartQuote,
  PartQuoteLine,
  QuoteInvite,
  ReceiptDiscrepancy,
} from "@/model/parts/quoteRecords";
import type { partOfferSchema } from "@/model/parts/sellerBodies";
import { AppError } from "@/model/server/errors";
import { offeredReplacements, offerTotal } from "@/parts/offerRules";
import { notFound } from "../http";
import type { CompanyKey } from "./companies";

// A price request as the server keeps it. Whoever's call it is, only the functions here and in `quoteOrder.ts` change it.

/** A company on the platform, or an own supplier of the buyer, who was asked by link. */
export interface Supplier {
  name: string;
  company: CompanyKey | null;
  contactId: string | null;
}

type Worked = "total" | "priced" | "expired" | "deliveryFit" | "supplier" | "viaLink";
export interface OfferRecord extends Omit<PartOffer, Worked> {
  supplier: Supplier;
}

interface OrderLine extends PartOrderLine {
  price: number;
}

/** Parts that came into a warehouse at one time. */
export interface Arrival {
  receivedAt: string;
  lines: { quoteLineId: string; quantity: number }[];
  /** By the engineer who waits for them. */
  confirmedAt: string | null;
  photoId: string | null;
}

type Kept = "base" | "expeditedReceipt" | "lines" | "total" | "receiptDiscrepancies";
export interface OrderRecord extends Omit<PartOrder, Kept> {
  offer: OfferRecord;
  orderedAt: string;
  /** With what the supplier gets for coming earlier. */
  deliveryPrice: number | null;
  total: number;
  lines: OrderLine[];
  arrivals: Arrival[];
  receiptDiscrepancies: ReceiptDiscrepancy[];
  /** The delivery date as the supplier has confirmed it since. */
  revised: { on: string; reason: string } | null;
}

type Asked = z.output<typeof partQuoteSchema>;

export interface QuoteRecord
  extends Pick<PartQuote, "id" | "number" | "status" | "brand" | "city" | "createdAt" | "toAll" | "customer">,
    Pick<
      Asked,
      "requestId" | "model" | "neededBy" | "comment" | "deliveryKind" | "deliveryAddress" | "pickupBy"
    > {
  company: CompanyKey;
  /** The user who sent it. */
  authorId: string;
  /** The one supplier that was asked. */
  target: Supplier | null;
  invites: (QuoteInvite & { contactId: string })[];
  lines: (PartQuoteLine & { workRequestId?: string })[];
  offers: OfferRecord[];
  order: OrderRecord | null;
  /** Of a price request that was made as one of several orders from this one. */
  splitFrom: string | null;
  /** The price request for what this order lacked. */
  shortageFollowUp: { id: string; number: string } | null;
  /** The offer that a contractor advises his customer to take. */
  recommendedOfferId: string | null;
}

export const now = () => new Date().toISOString();
export const today = () => now().slice(0, 10);

/** Later than the last version in any case. */
const versionAfter = (last: string) => new Date(Math.max(Date.now(), Date.parse(last) + 1)).toISOString();

export const refuse = (message: string) => new AppError("INVALID_TRANSITION", message);

export function newQuote(
  quote: Pick<QuoteRecord, "number" | "company" | "authorId" | "brand" | "city" | "lines"> &
    Partial<QuoteRecord>,
): QuoteRecord {
  return {
    id: randomUUID(),
    status: "OPEN",
    createdAt: now(),
    toAll: false,
    customer: null,
    requestId: null,
    model: null,
    neededBy: null,
    comment: null,
    deliveryKind: "WAREHOUSE",
    deliveryAddress: null,
    pickupBy: null,
    target: null,
    invites: [],
    offers: [],
    order: null,
    splitFrom: null,
    shortageFollowUp: null,
    recommendedOfferId: null,
    ...quote,
  };
}

export const isExpired = ({ validUntil }: Pick<PartOffer, "validUntil">): boolean =>
  !!validUntil && validUntil < today();

/** What the supplier gets for coming earlier, once the buyer has agreed to it. */
const surchargeOf = ({ expedite }: OfferRecord): number =>
  expedite?.status === "ACCEPTED" ? (expedite.proposal?.surcharge ?? 0) : 0;

/** All that the buyer would pay for these lines, and how many of them have a price. */
export const payableTotal = (offer: OfferRecord, lines: readonly PartQuoteLine[]) =>
  offerTotal(offer.lines, lines, (offer.deliveryPrice ?? 0) + surchargeOf(offer));

const isSame = (a: Supplier, b: Supplier) => a.company === b.company && a.contactId === b.contactId;

export const offerOf = ({ offers }: QuoteRecord, supplier: Supplier): OfferRecord | undefined =>
  offers.find((offer) => isSame(offer.supplier, supplier));

/** A supplier's offer, or its update. */
export function offer(
  quote: QuoteRecord,
  supplier: Supplier,
  terms: z.output<typeof partOfferSchema>,
): OfferRecord {
  if (quote.status !== "OPEN") throw refuse("Покупатель уже выбрал поставщика");
  const { pickupAddress: _, validUntil = null, ...given } = terms;
  const known = offerOf(quote, supplier);
  const previousTerms = known && {
    validUntil: known.validUntil ?? null,
    deliveryDays: known.deliveryDays,
    deliveryPrice: known.deliveryPrice ?? null,
    total: payableTotal(known, quote.lines).total,
    lines: known.lines.map(({ quoteLineId, price = null, analogArticle = null }) => {
      return { quoteLineId, price, analogArticle };
    }),
  };
  const updated: OfferRecord = {
    id: randomUUID(),
    supplier,
    expedite: null,
    ...known,
    ...given,
    validUntil,
    status: "ACTIVE",
    previousTerms,
    reconfirmRequestedAt: null,
    updatedAt: versionAfter(known?.updatedAt ?? now()),
  };
  quote.offers = known
    ? quote.offers.map((other) => (other === known ? updated : other))
    : [...quote.offers, updated];
  const invite = quote.invites.find(({ contactId }) => contactId === supplier.contactId);
  if (invite) invite.answered = true;
  return updated;
}

export function widen(quote: QuoteRecord): void {
  quote.toAll = true;
}

export const knownOffer = ({ offers }: QuoteRecord, offerId: string): OfferRecord => {
  const known = offers.find(({ id }) => id === offerId);
  if (!known) throw notFound("Предложение отозвано");
  return known;
};

export function askToConfirm(quote: QuoteRecord, offerId: string): void {
  knownOffer(quote, offerId).reconfirmRequestedAt = now();
}

/** The buyer asks for some parts earlier, the seller answers, the buyer decides. */
export function expedite(quote: QuoteRecord, from: OfferRecord, step: BuyerExpedite | SellerExpedite): void {
  const known = from.expedite;
  const stale = () => new AppError("STALE_VERSION", "Условия изменились. Проверьте их и повторите");
  if (quote.status !== "OPEN" || from.status !== "ACTIVE") throw refuse("Предложение больше не обсуждают");
  const revision = randomUUID();
  if (step.action === "REQUEST") {
    if (step.offerUpdatedAt !== from.updatedAt) throw stale();
    from.expedite = { revision, requested: { on: step.on, lines: step.lines }, status: "REQUESTED" };
    return;
  }
  if (!known || step.revision !== known.revision) throw stale();
  if (step.action === "PROPOSE") {
    const { on, lines, surcharge, note } = step;
    const proposal = { on, lines, surcharge, ...(note && { note }) };
    from.expedite = { ...known, revision, proposal, status: "PROPOSED" };
  } else if (step.action === "UNAVAILABLE") {
    from.expedite = { ...known, revision, note: step.note, status: "UNAVAILABLE" };
  } else {
    from.expedite = { ...known, revision, status: step.action === "ACCEPT" ? "ACCEPTED" : "DECLINED" };
  }
}

/** The offer, if it is still the one that the user saw. */
function chosenOffer(quote: QuoteRecord, offerId: string, seen: string | undefined): OfferRecord {
  if (quote.status !== "OPEN") throw refuse("Поставщик уже выбран");
  const chosen = knownOffer(quote, offerId);
  if (chosen.status !== "ACTIVE" || isExpired(chosen) || (seen && seen !== chosen.updatedAt))
    throw new AppError("STALE_VERSION", "Предложение изменилось. Проверьте условия и выберите снова");
  return chosen;
}

function orderFrom(chosen: OfferRecord, lines: readonly PartQuoteLine[]): OrderRecord {
  const ordered = lines.flatMap(({ id, article, name, unit, quantity }) => {
    const price = chosen.lines.find(({ quoteLineId }) => quoteLineId === id)?.price;
    return price == null
      ? []
      : { quoteLineId: id, article, name, unit, ordered: quantity, received: 0, returned: 0, price };
  });
  const surcharge = surchargeOf(chosen);
  const deliveryPrice = surcharge ? round2((chosen.deliveryPrice ?? 0) + surcharge) : chosen.deliveryPrice;
  return {
    status: "ORDERED",
    offer: chosen,
    orderedAt: now(),
    deliveryPrice: deliveryPrice ?? null,
    closedShort: false,
    total: payableTotal(chosen, lines).total,
    lines: ordered,
    arrivals: [],
    receiptDiscrepancies: [],
    revised: null,
  };
}

/** The buyer, or the customer who pays, takes one offer for everything. */
export function choose(
  quote: QuoteRecord,
  { offerId, offerUpdatedAt, analogOfferVersion }: PartQuoteChoice,
): void {
  const chosen = chosenOffer(quote, offerId, offerUpdatedAt);
  if (offeredReplacements(chosen, quote.lines).length > 0 && analogOfferVersion !== chosen.updatedAt)
    throw new AppError("VALIDATION_ERROR", "Согласуйте замену запчастей");
  for (const other of quote.offers) if (other.status === "ACTIVE") other.status = "REJECTED";
  chosen.status = "ACCEPTED";
  quote.status = "CHOSEN";
  quote.order = orderFrom(chosen, quote.lines);
  if (quote.customer) quote.customer.approval = "APPROVED";
}

/** Several offers at once, line by line: the new price requests, one for each order. */
export function chooseLines(quote: QuoteRecord, picks: PartQuoteSplit["lines"]): QuoteRecord[] {
  const chosen = picks.map((pick) => ({
    ...pick,
    offer: chosenOffer(quote, pick.offerId, pick.offerUpdatedAt),
  }));
  return [...new Set(chosen.map((pick) => pick.offer))].map((from) => {
    const lines = quote.lines.filter(({ id }) =>
      chosen.some((pick) => pick.quoteLineId === id && pick.offer === from),
    );
    const accepted: OfferRecord = {
      ...structuredClone(from),
      id: randomUUID(),
      status: "ACCEPTED",
      lines: from.lines.filter(({ quoteLineId }) => lines.some(({ id }) => id === quoteLineId)),
    };
    return newQuote({
      ...quote,
      id: randomUUID(),
      createdAt: now(),
      status: "CHOSEN",
      invites: [],
      lines,
      offers: [accepted],
      order: orderFrom(accepted, lines),
      splitFrom: quote.id,
    });
  });
}

/** What of a price request no order of its lines has taken. */
export const unsplitLines = (all: readonly QuoteRecord[], { id, lines }: QuoteRecord) =>
  lines.filter(
    (line) =>
      !all.some(
        ({ splitFrom, ...order }) => splitFrom === id && order.lines.some((own) => own.id === line.id),
      ),
  );

/** The customer sends the contractor's choice back. */
export function rejectParts(quote: QuoteRecord, rejectReason: string): void {
  if (quote.customer?.approval !== "PENDING") throw refuse("По запчастям уже решили");
  Object.assign(quote.customer, { approval: "REJECTED", rejectReason });
}
