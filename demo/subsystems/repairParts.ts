/*
 * Serves the parts side of a service request from the quote records in `world.partQuotes`.
 * Engineers list and confirm arrivals, a purchases route flattens the quotes into lines, and
 * customers see and decide on the quotes of their contractor. The request routes reach quotes
 * through `visibleRequest`; customer decisions go through `decidedQuote`, which checks the right
 * and the company first. The changes themselves are made by helpers from `quoteOrder` and
 * `quoteRecord` acting on the record these lookups return.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import type { CustomerPartApproval, EngineerPartReceipt, RepairPurchase } from "@/model/parts/marketRecords";
import {
  customerPartApproveSchema,
  customerPartRejectSchema,
  engineerPartReceiptSchema,
} from "@/model/parts/quoteBodies";
import { AppError } from "@/model/server/errors";
import { outstanding } from "@/parts/orderRules";
import { bodyOf, checked, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import { COMPANIES } from "./companies";
import { confirmArrival, markPaid } from "./quoteOrder";
import { askToConfirm, choose, type QuoteRecord, rejectParts, unsplitLines } from "./quoteRecord";
import { expectedOn, offerFor } from "./quoteViews";
import type { RequestRecord } from "./requestRecords";
import { assertMay, visibleRequest } from "./requestRules";

/**
 * The id accepts lower-case hex digits and hyphens, so a word such as `warranty-inbox` in that
 * place does not match these routes.
 */
const REQUEST = "/requests/:id{[0-9a-f-]+}";
const QUOTE = "/customer-part-quotes/:id";

/**
 * The photo is required with a confirmation: at least one byte, with a JPEG or PNG type.
 */
const receiptForm = engineerPartReceiptSchema.extend({
  file: z.file().min(1).mime(["image/jpeg", "image/png"]),
});

/** The bought parts of a service request: its engineer confirms them, its customer approves them. */
export const repairParts = subsystem(
  () => ({}),
  (routes, world) => {
    // A request may have several quotes; one without any gives an empty list, which the callers
    // below pass on as an empty answer.
    const quotesOf = ({ id }: RequestRecord) =>
      world.partQuotes.list.filter(({ requestId }) => requestId === id);

    // Gives one entry per arrival, not per quote: an order delivered in two parts yields two
    // entries with the same `orderId`, which is the id of the quote. Quotes without an order or
    // arrivals add nothing. `canConfirm` depends on who asks, so the list is built anew for the
    // current user.
    const receiptsOf = (c: Context<Env>): EngineerPartReceipt[] => {
      const request = visibleRequest(world, c);
      return quotesOf(request).flatMap(({ id: orderId, number, order }) =>
        (order?.arrivals ?? []).map(({ receivedAt, lines, confirmedAt, photoId }) => ({
          orderId,
          number,
          receivedAt,
          parts: lines.map(({ quoteLineId, quantity }) => {
            // Arrival lines hold just an id and a quantity; name and unit come from the order. An
            // arrival line must therefore name a line of its own order, or the destructuring
            // throws.
            const { name, unit } = order!.lines.find((line) => line.quoteLineId === quoteLineId)!;
            return { name, quantity, unit };
          }),
          confirmedAt,
          photoUrl: photoId && `/api/v1/part-photos/${photoId}`,
          canConfirm: !confirmedAt && request.assignedTo?.id === c.var.user.id,
        })),
      );
    };

    routes.get(`${REQUEST}/engineer-part-receipts`, (c) => c.json(receiptsOf(c)));

    routes.post(`${REQUEST}/engineer-part-receipts/:orderId`, async (c) => {
      const { receivedAt, file } = checked(receiptForm, await c.req.parseBody());
      const request = visibleRequest(world, c);
      // Seeing the request is not enough to confirm. With no engineer assigned the left side is
      // undefined, so the confirmation is refused then too.
      if (request.assignedTo?.id !== c.var.user.id)
        throw new AppError("NOT_ASSIGNEE", "Получение подтверждает назначенный инженер");
      // The search stays within this request's quotes, so an order id that belongs to another
      // request ends as not found.
      const quote = quotesOf(request).find(({ id }) => id === c.req.param("orderId"));
      if (!quote) throw notFound("Заказ не найден");
      const photoId = randomUUID();
      // The arrival is confirmed before the photo is stored: if the confirmation throws, no photo
      // is left behind without an arrival that refers to it.
      confirmArrival(quote, receivedAt, photoId);
      world.partQuotes.photos.set(photoId, file);
      return c.json(receiptsOf(c));
    });

    // The lines go in separately because `purchasesOf` reports the result of `unsplitLines`, which
    // needs the whole list of quotes, rather than the quote's own `lines`.
    routes.get(`${REQUEST}/part-purchases`, (c) =>
      c.json(
        quotesOf(visibleRequest(world, c)).flatMap((quote) =>
          purchasesOf(quote, unsplitLines(world.partQuotes.list, quote)),
        ),
      ),
    );

    /** The contractor's price requests for a customer's request. */
    const pickedFor = ({ number }: RequestRecord) => {
      // A contractor's request points back to the customer's by number in `source`. The first
      // match counts; without one the customer has nothing to approve and gets an empty list.
      const contractors = world.requests.find(({ source }) => source?.number === number);
      return contractors ? quotesOf(contractors).filter(({ splitFrom }) => !splitFrom) : [];
    };

    // `approvalFor` is defined further down, which works because the handler runs after the whole
    // setup has finished.
    routes.get(`${REQUEST}/part-approvals`, (c) =>
      c.json(pickedFor(visibleRequest(world, c)).map(approvalFor)),
    );

    // Picks the fields the customer gets one by one, so a field added to the quote record stays
    // out of this answer until it is named here. `approval` is null until the quote has its
    // `customer` part.
    const approvalFor = (quote: QuoteRecord): CustomerPartApproval => {
      const { id, number, customer, order, lines, recommendedOfferId } = quote;
      return {
        id,
        number,
        contractor: COMPANIES[quote.company].name,
        approval: customer?.approval ?? null,
        rejectReason: customer?.rejectReason,
        delivery: { kind: quote.deliveryKind, pickupBy: quote.pickupBy, address: quote.deliveryAddress },
        order: order && {
          status: order.status,
          pickupAddress: order.pickupAddress,
          paidAt: order.paidAt,
          paidBy: order.paidBy,
          paymentConfirmedAt: order.paymentConfirmedAt,
          payment: null,
        },
        lines: lines.map(({ partId: _, workRequestId: _id, ...line }) => line),
        offers: quote.offers.map((offer) => {
          // These names shadow the quote's own `id` and `lines` inside the callback.
          const { id, supplier, lines, total, deliveryDays, priced, status, ...more } = offerFor(
            world,
            quote,
            offer,
          );
          // Whatever else `offerFor` returns stays in `more` and is not sent, so a new offer field
          // must be added here to reach the customer.
          const { expired, updatedAt, validUntil, previousTerms, reconfirmRequestedAt } = more;
          const facts = { id, supplier, lines, total, deliveryDays, priced, status };
          return { ...facts, expired, updatedAt, validUntil, previousTerms, reconfirmRequestedAt };
        }),
        recommendedOfferId,
      };
    };

    /** What the customer decides about. */
    const decidedQuote = (c: Context<Env>): QuoteRecord => {
      // The right is checked before the lookup, so a user without it learns nothing about whether
      // the quote exists.
      assertMay(c.var.user, "estimate:approve");
      const own = world.requests.filter(({ company }) => company === c.var.user.company);
      // Searching from the company's own requests, not the full quote list, is what keeps one
      // customer from deciding on another's quote.
      const quote = own.flatMap(pickedFor).find(({ id }) => id === c.req.param("id"));
      // A quote without its `customer` part is not open for a decision and answers as if it did
      // not exist, although the approvals list shows it.
      if (!quote?.customer) throw notFound("Запрос не найден");
      return quote;
    };

    routes.post(`${QUOTE}/approve`, async (c) => {
      // The body is checked before the quote is looked up, so a malformed choice is reported
      // first.
      const choice = await bodyOf(c, customerPartApproveSchema);
      choose(decidedQuote(c), choice);
      return c.body(null, 204);
    });
    routes.post(`${QUOTE}/reject`, async (c) => {
      const { reason } = await bodyOf(c, customerPartRejectSchema);
      rejectParts(decidedQuote(c), reason);
      return c.body(null, 204);
    });
    routes.post(`${QUOTE}/paid`, (c) => {
      markPaid(decidedQuote(c), c.var.user.fullName);
      return c.body(null, 204);
    });
    routes.post(`${QUOTE}/offers/:offerId/reconfirm`, (c) => {
      askToConfirm(decidedQuote(c), c.req.param("offerId"));
      return c.body(null, 204);
    });
  },
);

/**
 * Translates an order's status for a line that still lacks something; `purchasesOf` deals with
 * complete lines before it looks here. That is why RECEIVED becomes SHORT: if an order is closed
 * as received and a line still has 2 outstanding, those 2 are short.
 */
const STATES = {
  ORDERED: "ORDERED",
  SHIPPED: "IN_TRANSIT",
  PARTIAL: "IN_TRANSIT",
  RECEIVED: "SHORT",
  CANCELLED: "CANCELLED",
} as const;

/**
 * Reports each given line with what was bought of it. Without an order the status is SELECTING;
 * with nothing remaining it is RECEIVED, whatever the order's status; otherwise STATES decides.
 */
function purchasesOf(
  { id: quoteId, number, status, order }: QuoteRecord,
  lines: QuoteRecord["lines"],
): RepairPurchase[] {
  // A cancelled quote drops out entirely, while a cancelled order under a live quote still shows
  // its lines.
  if (status === "CANCELLED") return [];
  return lines.map(({ id, article, name, unit, quantity }) => {
    const line = order?.lines.find(({ quoteLineId }) => quoteLineId === id);
    // A line that is not in the order counts as wholly missing: for a quantity of 4 it shows 0
    // received and 4 remaining.
    const remaining = line ? outstanding(line) : quantity;
    return {
      id,
      quoteId,
      number,
      article,
      name,
      unit,
      ordered: quantity,
      received: line?.received ?? 0,
      remaining,
      status: !order ? "SELECTING" : remaining === 0 ? "RECEIVED" : STATES[order.status],
      expectedOn: order && expectedOn(order),
    };
  });
}
