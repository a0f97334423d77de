/*
 * Turns stored price requests into the shapes that buyers, sellers and the repair request screens
 * receive. What depends on the current day, such as expiry, delivery fit and overdue promises, is
 * worked out at each read and not written back. The buyer's and the seller's views share the offer
 * and order conversions, and the seller's view then narrows the result further. companyQuote and
 * changeableQuote work the other way: they find the stored record itself for a call, so changes
 * made to their result change the world.
 */
import type { Context } from "hono";
import type { MarketQuote } from "@/model/parts/marketRecords";
import type { PartsWait } from "@/model/parts/partsWait";
import type { PartOffer, PartOrder, PartQuote, ReceiptDiscrepancy } from "@/model/parts/quoteRecords";
import { addDaysIso } from "@/model/time/days";
import { orderBase, originalPartDeliveryDate } from "@/parts/orderRules";
import { partsWaitFrom } from "@/platform/parts/partsWaitFrom";
import { type Env, notFound } from "../http";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import {
  isExpired,
  type OfferRecord,
  type OrderRecord,
  offerOf,
  payableTotal,
  type QuoteRecord,
  today,
} from "./quoteRecord";
import { assertMay } from "./requestRules";
import { marketHints, suggestionFor } from "./suppliers";

// A price request as its readers get it.

const requestOf = ({ requests }: World, { requestId }: QuoteRecord) =>
  requests.find(({ id }) => id === requestId) ?? null;

/** The day on which the parts are needed. */
function deadlineOf(world: World, quote: QuoteRecord): PartQuote["offerDeadline"] {
  // A day set on the quote wins over the planned day of the repair. The first ten characters of
  // the ISO time are its date; with neither source there is no deadline.
  if (quote.neededBy) return { on: quote.neededBy, source: "REQUEST" };
  const plannedAt = requestOf(world, quote)?.plannedAt;
  return plannedAt ? { on: plannedAt.slice(0, 10), source: "REPAIR" } : null;
}

/**
 * Takes the supplier out of the record and puts back only the name, so the company key and contact
 * id do not reach the reader. A supplier without a company is shown as having answered by link.
 */
export function offerFor(world: World, quote: QuoteRecord, offer: OfferRecord): PartOffer {
  const { supplier, ...record } = offer;
  const deadline = deadlineOf(world, quote);
  // Counts from today and not from the day of the offer, so the estimate moves on as the offer
  // waits. ISO dates compare correctly as text, and arrival on the deadline itself still fits: 3
  // days from the 10th meets a deadline of the 13th. Without a deadline, deliveryFit is null.
  const estimatedOn = addDaysIso(today(), offer.deliveryDays);
  return {
    ...record,
    ...payableTotal(offer, quote.lines),
    supplier: { name: supplier.name },
    viaLink: supplier.company === null,
    expired: isExpired(offer),
    deliveryFit: deadline && { fits: estimatedOn <= deadline.on, estimatedOn },
  };
}

/**
 * Yields null unless a proposal to speed up delivery was ACCEPTED.
 */
function expeditedReceipt({ offer, lines, closedShort }: OrderRecord): PartOrder["expeditedReceipt"] {
  const agreed = offer.expedite?.status === "ACCEPTED" && offer.expedite.proposal;
  if (!agreed) return null;
  // The due day itself still counts as WAITING; only a later day makes it OVERDUE.
  const late = agreed.on < today() ? "OVERDUE" : "WAITING";
  const promised = agreed.lines.flatMap(({ quoteLineId, quantity }) => {
    const line = lines.find((known) => known.quoteLineId === quoteLineId);
    // A promised line that the order does not contain is dropped from the list.
    if (!line) return [];
    const { article, name, unit } = line;
    // Capped at the promise, so remaining cannot fall below zero. With 5 promised and 7 received
    // it shows 5 received, 0 remaining and RECEIVED; with 2 received it shows 3 remaining, and
    // SHORT if the order was closed short, otherwise the WAITING or OVERDUE found above.
    const received = Math.min(line.received, quantity);
    const status = received === quantity ? "RECEIVED" : closedShort ? "SHORT" : late;
    const figures = { promised: quantity, received, remaining: quantity - received };
    return { quoteLineId, article, name, unit, status, ...figures } as const;
  });
  return { dueOn: agreed.on, lines: promised };
}

/**
 * The fields renamed with an underscore are taken out so that they do not travel with the rest. A
 * field added to OrderRecord later passes through to readers unless it is listed here too. Line
 * prices are removed in the same way.
 */
export function orderFor(order: OrderRecord): PartOrder {
  const {
    offer,
    orderedAt: _,
    deliveryPrice: _price,
    arrivals: _arrivals,
    revised: _revised,
    ...record
  } = order;
  return {
    ...record,
    lines: order.lines.map(({ price: _, ...line }) => line),
    base: orderBase(order),
    expeditedReceipt: expeditedReceipt(order),
    receiptDiscrepancies: order.receiptDiscrepancies.map(discrepancyFor),
  };
}

/** A promise is due or late as the days pass. */
export function discrepancyFor(discrepancy: ReceiptDiscrepancy): ReceiptDiscrepancy {
  const { resolution } = discrepancy;
  // Only an UPCOMING promise is looked at again, so other statuses stay as stored. One for today
  // becomes DUE, one for yesterday OVERDUE, and a future one returns the same object. The change
  // goes into a copy, leaving the stored status UPCOMING.
  const promiseOn = resolution?.promiseStatus === "UPCOMING" && resolution.promiseOn;
  if (!promiseOn || promiseOn > today()) return discrepancy;
  const promiseStatus = promiseOn < today() ? "OVERDUE" : "DUE";
  return { ...discrepancy, resolution: { ...resolution, promiseStatus } };
}

/** The price request that the call names, of the user's own company. */
export function companyQuote({ partQuotes }: World, c: Context<Env>): QuoteRecord {
  const quote = partQuotes.list.find(({ id }) => id === c.req.param("id"));
  // An unknown id and another company's quote end in the same error, so the caller cannot tell
  // that the latter exists.
  if (quote?.company !== c.var.user.company) throw notFound("Запрос не найден");
  return quote;
}

/** The same, for who buys parts. */
export function changeableQuote(world: World, c: Context<Env>): QuoteRecord {
  // The right is checked before the search, so a user without it gets the same refusal whatever
  // the id.
  assertMay(c.var.user, "stock:write");
  return companyQuote(world, c);
}

/** As its buyer sees it. */
export function quoteFor(world: World, quote: QuoteRecord): PartQuote {
  const { id, number, status, brand, model, city, createdAt, toAll, customer, order, target } = quote;
  const request = requestOf(world, quote);
  // Goods sent to a warehouse have no personal receiver; otherwise it is whoever the repair is
  // assigned to, if anyone.
  const receiver = quote.deliveryKind === "WAREHOUSE" ? null : request?.assignedTo;
  const all = world.partQuotes.list;
  const source = all.find((known) => known.id === quote.splitFrom);
  // Finds the quotes split off from this one. Those without an order are left out, and the line
  // ids tell which lines each order covers.
  const orders = all.flatMap((known) => {
    if (known.splitFrom !== id || !known.order) return [];
    const lineIds = known.lines.map((line) => line.id);
    const { status, offer } = known.order;
    return { id: known.id, number: known.number, supplier: offer.supplier.name, status, lineIds };
  });
  // Prepared once per quote, then asked for each article.
  const hints = marketHints(world, quote.company);
  return {
    id,
    number,
    status,
    brand,
    model,
    city,
    createdAt,
    toAll,
    customer,
    request: request && { number: request.number, status: request.status },
    target: target && { name: target.name },
    delivery: {
      kind: quote.deliveryKind,
      address: quote.deliveryAddress,
      pickupBy: quote.pickupBy,
      receiver: receiver ? { fullName: receiver.fullName } : null,
    },
    invites: quote.invites.map(({ contactId: _, ...invite }) => invite),
    lines: quote.lines.map(({ workRequestId: _, ...line }) => line),
    offers: quote.offers.map((offer) => offerFor(world, quote, offer)),
    order: order && orderFor(order),
    priceHints: Object.fromEntries(
      quote.lines.flatMap((line) => {
        const hint = hints(line.article);
        // A line without a hint gets no key at all, so a reader must expect gaps in priceHints.
        return hint ? [[line.id, hint]] : [];
      }),
    ),
    offerDeadline: deadlineOf(world, quote),
    split:
      source || orders.length > 0
        ? { source: source && { id: source.id, number: source.number }, orders }
        : null,
    shortageFollowUp: quote.shortageFollowUp,
    deliveryDate: order && {
      originalOn: originalPartDeliveryDate(order.orderedAt, order.offer.deliveryDays),
      revisedOn: order.revised?.on ?? null,
      reason: order.revised?.reason ?? null,
    },
  };
}

/** When the parts of an order are expected. */
export const expectedOn = ({ revised, orderedAt, offer }: OrderRecord): string =>
  revised?.on ?? originalPartDeliveryDate(orderedAt, offer.deliveryDays);

/** The seller is reminded, and reminds nobody. */
function soldOrder(order: OrderRecord): PartOrder {
  const { receiptDiscrepancies = [], ...shown } = orderFor(order);
  // Reminding is the buyer's action, so the flag is forced off in a copy of each resolution. A
  // discrepancy without a resolution keeps its empty value.
  const forSeller = receiptDiscrepancies.map(({ resolution, ...discrepancy }) => ({
    ...discrepancy,
    resolution: resolution && { ...resolution, canRemind: false },
  }));
  return { ...shown, receiptDiscrepancies: forSeller };
}

/** As a seller sees it: he learns who the buyer is when he has been chosen. */
export function marketQuoteFor(world: World, quote: QuoteRecord, seller: CompanyKey): MarketQuote {
  const { id, number, status, brand, model, city, toAll, comment, order } = quote;
  const own = offerOf(quote, { name: "", company: seller, contactId: null });
  const author = world.users.find((user) => user.id === quote.authorId)!;
  // Without an order the left side is undefined, which equals no seller, so both the buyer's
  // contacts and the order stay null. A seller who made an offer but was not chosen gets the same
  // nulls.
  const isChosen = order?.offer.supplier.company === seller;
  const buyer = {
    name: COMPANIES[quote.company].name,
    contactName: author.fullName,
    phone: author.phone,
    email: author.email,
  };
  // Lists its fields one by one instead of spreading the quote, so new quote fields stay hidden
  // from sellers until they are added here. Of the offers, only the seller's own is included.
  return {
    id,
    number,
    status,
    brand,
    model,
    city,
    toAll,
    comment,
    addressed: quote.target?.company === seller,
    lines: quote.lines.map(({ id, article, name, quantity, unit }) => ({
      id,
      article,
      name,
      quantity,
      unit,
    })),
    myOffer: own ? offerFor(world, quote, own) : null,
    priceSuggestion: suggestionFor(world, seller, quote.lines),
    buyer: isChosen ? buyer : null,
    order: isChosen ? soldOrder(order) : null,
  };
}

/** What a service request waits for. */
export function partsWaitOf(world: World, requestId: string): PartsWait | null {
  const quotes = world.partQuotes.list.filter((quote) => quote.requestId === requestId);
  return partsWaitFrom(
    quotes.map((quote) => {
      const { order } = quote;
      const receiver = requestOf(world, quote)?.assignedTo;
      // expectedDeliveryOn is filled only by a revised date. For an unrevised order it is null,
      // and the order time and delivery days go along beside it.
      return {
        ...quote,
        deliveryKind: quote.deliveryKind,
        receiverId: receiver?.id ?? null,
        chosenAt: order?.orderedAt ?? null,
        order: order && {
          ...order,
          expectedDeliveryOn: order.revised?.on ?? null,
          pickupAddress: order.pickupAddress ?? null,
          viaKalvor: false,
          offer: { deliveryDays: order.offer.deliveryDays, company: order.offer.supplier },
        },
      };
    }),
    today(),
  );
}
