/*
 * Serves the seller's side of the price requests and orders that buyers keep in
 * world.partQuotes.list; this subsystem's own state is just the map of shop applications. Access
 * narrows in steps: sellerOf checks the right to sell, quotesFor keeps the quotes within the
 * seller's reach, quoteOf picks one of them, and soldQuote also demands that its order is his.
 * Changes are made to the shared record itself, so the buyer sees them at once, and shown then
 * answers with the view for this seller.
 */
import type { Context } from "hono";
import { sellerExpediteSchema } from "@/model/parts/expedites";
import type {
  MarketMonthSummary,
  MarketPriceListStatus,
  MarketQuoteItem,
  PartsShopApplication,
} from "@/model/parts/marketRecords";
import { decideSupplierResolutionSchema, supplierPromiseActionSchema } from "@/model/parts/quoteBodies";
import {
  partOfferSchema,
  partShipSchema,
  partsMarketQuerySchema,
  partsShopSchema,
} from "@/model/parts/sellerBodies";
import { isPriceListStale } from "@/parts/priceListAge";
import { sharePercent } from "@/parts/supplierFigures";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import { COMPANIES, type CompanyKey } from "./companies";
import { confirmPayment, decideResolution, discrepancyOf, followPromise, ship } from "./quoteOrder";
import { expedite, offer, offerOf, type QuoteRecord, type Supplier } from "./quoteRecord";
import { marketQuoteFor } from "./quoteViews";
import { assertMay } from "./requestRules";
import { priceListOf } from "./suppliers";

/**
 * The id takes hexadecimal digits and hyphens only. That keeps price-list and summary out of this
 * pattern, although their routes are added after it.
 */
const QUOTE = "/parts-market/:id{[0-9a-f-]+}";
const DISCREPANCY = `${QUOTE}/receipt-discrepancies/:discrepancyId`;

/**
 * One shared object that answers for every company without an application, so it must not be
 * changed in place.
 */
const NO_SHOP: PartsShopApplication = { status: null, brands: [], cities: [] };

/** The parts shops, by company. */
const sample = () =>
  new Map<CompanyKey, PartsShopApplication>([
    [
      "solo",
      { status: "REJECTED", rejectReason: "Нет адреса склада", brands: ["Тайгар"], cities: ["Самара"] },
    ],
  ]);

/** Price requests and orders, for those who sell parts. */
export const partsMarket = subsystem(sample, (routes, world) => {
  // The permission check sits here, so whatever asks for the seller, directly or through
  // quotesFor, quoteOf, soldQuote or shopOf, is checked as well.
  const sellerOf = (c: Context<Env>): Supplier & { company: CompanyKey } => {
    assertMay(c.var.user, "parts:sell");
    const { company } = c.var.user;
    return { name: COMPANIES[company].name, company, contactId: null };
  };

  /** An order that was made line by line stands beside the price request that it came from. */
  const reaches = (quote: QuoteRecord, seller: Supplier) =>
    quote.company !== seller.company &&
    (offerOf(quote, seller) !== undefined ||
      (quote.status === "OPEN" && (!quote.target || quote.target.company === seller.company)));

  const quotesFor = (c: Context<Env>) => {
    const seller = sellerOf(c);
    return world.partQuotes.list.filter((quote) => reaches(quote, seller));
  };
  // A quote out of the seller's reach gives the same error as one that doesn't exist, so he learns
  // nothing about it.
  const quoteOf = (c: Context<Env>): QuoteRecord => {
    const quote = quotesFor(c).find(({ id }) => id === c.req.param("id"));
    if (!quote) throw notFound("Запрос не найден");
    return quote;
  };
  /** The price request whose order is the seller's. */
  const soldQuote = (c: Context<Env>): QuoteRecord => {
    // Without an order the optional chain yields undefined, which equals no company, so that case
    // ends in the same error as an order won by somebody else.
    const quote = quoteOf(c);
    if (quote.order?.offer.supplier.company !== c.var.user.company) throw notFound("Заказ не у вас");
    return quote;
  };
  const shown = (c: Context<Env>, quote: QuoteRecord) =>
    c.json(marketQuoteFor(world, quote, c.var.user.company));

  routes.get("/parts-market", (c) => {
    const { scope } = queryOf(c, partsMarketQuerySchema);
    // The seller's view is built once per quote and serves both the filter and the list item. The
    // filter needs it because status and myOffer are those that this seller sees.
    const answers = quotesFor(c).map((quote) => ({
      quote,
      answer: marketQuoteFor(world, quote, c.var.user.company),
    }));
    // Any scope other than open lists the quotes on which he has made an offer, whatever has
    // become of them.
    const wanted = answers.filter(({ answer }) =>
      scope === "open" ? answer.status === "OPEN" : answer.myOffer,
    );
    return c.json(
      wanted.map(({ quote, answer }): MarketQuoteItem => {
        // The list item is cut down from the full view: the price suggestion shrinks to a count of
        // lines, the offer to status and total, the order to its status.
        const { id, number, brand, model, city, addressed, toAll, lines, myOffer, order, priceSuggestion } =
          answer;
        const asked = { id, number, brand, model, city, addressed, toAll, lines };
        return {
          ...asked,
          createdAt: quote.createdAt,
          priceMatches: priceSuggestion?.lines.length ?? 0,
          myOffer: myOffer && { status: myOffer.status, total: myOffer.total },
          order: order && { status: order.status },
        };
      }),
    );
  });

  routes.get(QUOTE, (c) => shown(c, quoteOf(c)));

  routes.put(`${QUOTE}/offer`, async (c) => {
    const terms = await bodyOf(c, partOfferSchema);
    const quote = quoteOf(c);
    // Once made, the offer itself keeps the quote in reach, even after the request is no longer
    // open.
    offer(quote, sellerOf(c), terms);
    return shown(c, quote);
  });

  routes.put(`${QUOTE}/offer/expedite`, async (c) => {
    const step = await bodyOf(c, sellerExpediteSchema);
    const quote = quoteOf(c);
    // The seller names no offer id, unlike the buyer; his offer is found by who he is, and there
    // has to be one before it can be expedited.
    const own = offerOf(quote, sellerOf(c));
    if (!own) throw notFound("Предложения ещё нет");
    expedite(quote, own, step);
    return shown(c, quote);
  });

  routes.post(`${QUOTE}/payment-received`, (c) => {
    const quote = soldQuote(c);
    confirmPayment(quote);
    return shown(c, quote);
  });

  routes.post(`${QUOTE}/ship`, async (c) => {
    const shipment = await bodyOf(c, partShipSchema);
    const quote = soldQuote(c);
    ship(quote, shipment);
    return shown(c, quote);
  });

  routes.patch(`${DISCREPANCY}/resolution`, async (c) => {
    const decision = await bodyOf(c, decideSupplierResolutionSchema);
    const quote = soldQuote(c);
    // The discrepancy is looked for inside the order that soldQuote has let through, so an id from
    // another quote doesn't lead anywhere else.
    decideResolution(discrepancyOf(quote, c.req.param("discrepancyId")), decision);
    return shown(c, quote);
  });

  routes.post(`${DISCREPANCY}/promise`, async (c) => {
    const action = await bodyOf(c, supplierPromiseActionSchema);
    const quote = soldQuote(c);
    followPromise(discrepancyOf(quote, c.req.param("discrepancyId")), action);
    return shown(c, quote);
  });

  routes.get("/parts-market/price-list", (c) => {
    const list = priceListOf(world, c.var.user.company);
    // A company without a price list gets a count of 0 and a null date, and the same null goes
    // into the check for staleness.
    const updatedAt = list?.updatedAt ?? null;
    const status = { count: list?.items.length ?? 0, stale: isPriceListStale(updatedAt), updatedAt };
    return c.json(status satisfies MarketPriceListStatus);
  });

  routes.get("/parts-market/summary", (c) => {
    const seller = sellerOf(c);
    const quotes = quotesFor(c);
    // Counts against all quotes in reach: with 8 of them and offers on 2, the share is worked out
    // from 2 and 8.
    const answered = quotes.filter((quote) => offerOf(quote, seller)).length;
    // Returning the order itself or an empty array filters and unwraps in one go. An offer that
    // wasn't chosen therefore adds nothing to the turnover.
    const orders = quotes.flatMap(({ order }) =>
      order?.offer.supplier.company === seller.company ? order : [],
    );
    // The median is a fixed figure, not a measured one, and appears from the third answer on; with
    // fewer it is null.
    return c.json({
      quotes: quotes.length,
      answered,
      answeredPercent: sharePercent(answered, quotes.length),
      chosen: orders.length,
      turnover: orders.reduce((sum, { total }) => sum + total, 0),
      medianHours: answered > 2 ? 3.5 : null,
    } satisfies MarketMonthSummary);
  });

  const shopOf = (c: Context<Env>) => world.partsMarket.get(sellerOf(c).company) ?? NO_SHOP;

  routes.get("/parts-shop", (c) => c.json(shopOf(c)));
  routes.put("/parts-shop", async (c) => {
    const { brands } = await bodyOf(c, partsShopSchema);
    // The new entry is put together before it replaces the old one, so the cities can still be
    // read from there. Status goes back to PENDING and a former reject reason falls away: the
    // rejected sample shop keeps Самара and waits again.
    world.partsMarket.set(sellerOf(c).company, { status: "PENDING", brands, cities: shopOf(c).cities });
    return c.json(shopOf(c));
  });
  routes.delete("/parts-shop", (c) => {
    // From then on shopOf falls back to NO_SHOP, so the company looks as if it had never applied.
    world.partsMarket.delete(sellerOf(c).company);
    return c.body(null, 204);
  });
});
