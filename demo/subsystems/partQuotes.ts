/*
 * Serves the buyer's side of price requests for parts out of one list in memory,
 * world.partQuotes.list, which the seller's routes read and change too. A handler usually takes
 * its input, gets the record through changeableQuote, lets a function of quoteRecord change it in
 * place and answers with the view that quoteFor builds. New requests go in at the front of the
 * list, and their numbers follow from its length. A repeat and a shortage order both become new
 * requests through askAgain and add. Two further routes only read: what was paid for an article
 * before, and which needs could be bought.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import { buyerExpediteSchema } from "@/model/parts/expedites";
import type { ByArticle, PriceHistoryEntry } from "@/model/parts/priceRecords";
import {
  partQuoteChooseSchema,
  partQuoteRepeatSchema,
  partQuoteSchema,
  partQuoteSplitSchema,
  partQuotesQuerySchema,
} from "@/model/parts/quoteBodies";
import { isInTransit, PRICE_HISTORY_LIMIT } from "@/model/parts/quoteCodes";
import type { PurchaseCandidate } from "@/model/parts/quoteRecords";
import { partOfferSchema } from "@/model/parts/sellerBodies";
import { hasBrand } from "@/model/text/tags";
import { normalizeArticle } from "@/parts/articles";
import { shortageLines } from "@/parts/orderRules";
import { supplierLinkPath } from "@/platform/parts/partLinks";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { orderOf } from "./quoteOrder";
import {
  askToConfirm,
  choose,
  chooseLines,
  expedite,
  knownOffer,
  newQuote,
  offer,
  type QuoteRecord,
  unsplitLines,
  widen,
} from "./quoteRecord";
import { sampleQuotes } from "./quoteSample";
import { changeableQuote, companyQuote, quoteFor } from "./quoteViews";
import { assertMay } from "./requestRules";
import { openNeeds } from "./requestStock";
import { knownPart } from "./stock";
import { articlesOf } from "./suppliers";

// An id, so that the calls about prices pass by.
export const QUOTE = "/part-quotes/:id{[0-9a-f-]+}";

const sample = (world: World) => ({
  list: sampleQuotes(world),
  /** Of discrepancies and receipts, by their ids. */
  photos: new Map<string, File>(),
});

/** What buyers ask of suppliers, and which offers they take. */
export const partQuotes = subsystem(sample, (routes, world) => {
  // The filter gives a new array, so a caller may sort the result without changing the order of
  // the shared list.
  const ownQuotes = (c: Context<Env>) =>
    world.partQuotes.list.filter(({ company }) => company === c.var.user.company);
  // Counts the list as it is at the moment of the call: with 12 records the next number is ЗЦ-212.
  // It has to be called before the new record goes in, and numbers stay distinct only while
  // nothing is taken out of the list.
  const nextNumber = () => `ЗЦ-${200 + world.partQuotes.list.length}`;

  // The type leaves out number, company and author, so a caller can't choose them: they come from
  // the list and the signed-in user.
  const add = (
    c: Context<Env>,
    quote: Omit<Parameters<typeof newQuote>[0], "number" | "company" | "authorId">,
  ) => {
    const { company, id: authorId } = c.var.user;
    // The fresh id stands after the spread and so wins over an id that might come along in the
    // quote.
    const added = newQuote({ ...quote, id: randomUUID(), number: nextNumber(), company, authorId });
    // Newest first. The list route only filters and maps, so this is also the order in which the
    // buyer gets his requests.
    world.partQuotes.list.unshift(added);
    return added;
  };

  routes.get("/part-quotes", (c) => {
    assertMay(c.var.user, "stock:read");
    const { status } = queryOf(c, partQuotesQuerySchema);
    // The inner status is the quote's own and hides the one from the query. A quote with an order
    // still counts as open while the order is in transit or was closed short, because the buyer
    // may still have something to do there.
    const isOpen = ({ status, order }: QuoteRecord) =>
      status === "OPEN" || (order && (isInTransit(order.status) || order.closedShort));
    const found = ownQuotes(c).filter((quote) => status === "ALL" || isOpen(quote));
    return c.json(found.map((quote) => quoteFor(world, quote)));
  });

  routes.get(QUOTE, (c) => c.json(quoteFor(world, companyQuote(world, c))));

  routes.post("/part-quotes", async (c) => {
    // The two renamed fields are taken out only so that they don't travel on in asked, which is
    // spread into the new record below.
    const {
      contactIds,
      targetCompanyId: _,
      receiverId: _receiver,
      ...asked
    } = await bodyOf(c, partQuoteSchema);
    assertMay(c.var.user, "stock:write");
    const makers = new Set(world.equipment.map(({ manufacturer }) => manufacturer));
    // Ids that match no contact drop out silently, and the invites follow the order of the stored
    // contacts, not that of contactIds.
    const contacts = world.suppliers.contacts.filter(({ id }) => contactIds.includes(id));
    // Each line gets its own id here, which offers, orders and repeats later use to refer to it. A
    // line without a known work request keeps workRequest undefined.
    const lines = asked.lines.map(({ workRequestId, ...line }) => {
      const repair = world.requests.find(({ id }) => id === workRequestId);
      return { ...line, id: randomUUID(), workRequestId, workRequest: repair && { number: repair.number } };
    });
    // Each contact gets a link of his own. Nothing is mailed here: emailedAt just notes the time,
    // and stays null for a contact without an address.
    const invites = contacts.map(({ id: contactId, name, email }) => ({
      id: randomUUID(),
      contactId,
      name,
      email,
      emailedAt: email ? new Date().toISOString() : null,
      answered: false,
      path: supplierLinkPath(randomUUID()),
    }));
    // The brand is compared with the manufacturers of the equipment in the demo, and toAll is set
    // when hasBrand doesn't find it among them.
    const quote = add(c, { ...asked, lines, invites, toAll: !hasBrand([...makers], asked.brand) });
    return c.json(quoteFor(world, quote), 201);
  });

  routes.post(`${QUOTE}/widen`, (c) => {
    const quote = changeableQuote(world, c);
    widen(quote);
    return c.json(quoteFor(world, quote));
  });

  // What the web page sends on which an own supplier answers. Any signed-in user of the demo can play him.
  routes.post(`${QUOTE}/invites/:inviteId/offer`, async (c) => {
    const terms = await bodyOf(c, partOfferSchema);
    // Searches the whole list, not just one company's quotes, since the one who answers by a link
    // belongs to no buyer. An unknown quote and an unknown invite end in the same error, and the
    // answer holds no more than the number.
    const quote = world.partQuotes.list.find(({ id }) => id === c.req.param("id"));
    const invite = quote?.invites.find(({ id }) => id === c.req.param("inviteId"));
    if (!quote || !invite) throw notFound("Ссылка устарела");
    // An invited supplier is known by his contactId and has no company; a seller from the parts
    // market is the reverse, with a company and a null contactId.
    offer(quote, { name: invite.name, company: null, contactId: invite.contactId }, terms);
    return c.json({ number: quote.number });
  });

  routes.post(`${QUOTE}/offers/:offerId/reconfirm`, (c) => {
    askToConfirm(changeableQuote(world, c), c.req.param("offerId"));
    return c.body(null, 204);
  });

  routes.put(`${QUOTE}/offers/:offerId/expedite`, async (c) => {
    // The body is awaited before the quote is looked up. From the lookup to the answer nothing
    // waits, so no other call can change the quote between its check and its change. The other
    // handlers here that take a body keep this order too.
    const step = await bodyOf(c, buyerExpediteSchema);
    const quote = changeableQuote(world, c);
    expedite(quote, knownOffer(quote, c.req.param("offerId")), step);
    return c.json(quoteFor(world, quote));
  });

  routes.post(`${QUOTE}/choose`, async (c) => {
    const choice = await bodyOf(c, partQuoteChooseSchema);
    const quote = changeableQuote(world, c);
    choose(quote, choice);
    return c.json(quoteFor(world, quote));
  });

  routes.post(`${QUOTE}/choose-lines`, async (c) => {
    const { lines } = await bodyOf(c, partQuoteSplitSchema);
    const quote = changeableQuote(world, c);
    // chooseLines runs once, and its orders are then stored one by one. nextNumber is worked out
    // before each unshift, so on a list of 10 two orders become ЗЦ-210 and ЗЦ-211.
    for (const order of chooseLines(quote, lines))
      world.partQuotes.list.unshift({ ...order, number: nextNumber() });
    // Has to come after the loop, because unsplitLines looks at the list with the new orders in
    // it. While lines are left over, the request keeps its status and they can still be ordered.
    if (unsplitLines(world.partQuotes.list, quote).length === 0) quote.status = "CHOSEN";
    return c.json(quoteFor(world, quote));
  });

  /** Asks the supplier of an order once more. */
  const askAgain = (
    c: Context<Env>,
    quote: QuoteRecord,
    lines: QuoteRecord["lines"],
    target: QuoteRecord["target"],
  ) => {
    // Only the machine, the place and the delivery terms carry over; offers, invites and the order
    // stay with the old quote.
    const { brand, model, city, requestId, deliveryKind, deliveryAddress, pickupBy } = quote;
    const place = { requestId, deliveryKind, deliveryAddress, pickupBy };
    // Copies with new ids, so the lines of the old quote remain untouched and the two sets can't
    // be confused.
    const copies = lines.map((line) => ({ ...line, id: randomUUID() }));
    return add(c, { brand, model, city, ...place, target, lines: copies });
  };

  routes.post(`${QUOTE}/repeat`, async (c) => {
    const { lines } = await bodyOf(c, partQuoteRepeatSchema);
    const quote = changeableQuote(world, c);
    // Keeps the lines that the body names with a quantity above zero. Of lines A and B, a body
    // with 5 pieces of A gives a request for 5 of A alone.
    const again = quote.lines.flatMap((line) => {
      const quantity = lines.find(({ quoteLineId }) => quoteLineId === line.id)?.quantity;
      return quantity ? { ...line, quantity } : [];
    });
    // The supplier of the old order becomes the target, and the parts market then shows the open
    // request to no other seller.
    return c.json(quoteFor(world, askAgain(c, quote, again, orderOf(quote).offer.supplier)), 201);
  });

  routes.post(`${QUOTE}/order-shortage`, (c) => {
    const quote = changeableQuote(world, c);
    const missing = shortageLines(orderOf(quote));
    // The follow-up noted on the quote makes this a one-time step: a second call ends here, even
    // though the old order still lacks the same parts.
    if (missing.length === 0 || quote.shortageFollowUp) throw notFound("Дозаказывать нечего");
    // Asks just for what is lacking: of 10 ordered with 4 missing, the new line has a quantity of
    // 4.
    const lines = quote.lines.flatMap((line) => {
      const lacked = missing.find(({ quoteLineId }) => quoteLineId === line.id);
      return lacked ? { ...line, quantity: lacked.quantity } : [];
    });
    // The null target opens the request to other sellers, as the first one has failed to deliver
    // in full.
    const followUp = askAgain(c, quote, lines, null);
    quote.shortageFollowUp = { id: followUp.id, number: followUp.number };
    return c.json(quoteFor(world, followUp), 201);
  });

  routes.get("/part-quotes/price-history", (c) => {
    const { exceptQuoteId } = queryOf(c, z.object({ exceptQuoteId: z.string().optional() }));
    // Quotes without an order are filtered out first, which is what makes the later order! hold.
    // The newest order comes first.
    const orders = ownQuotes(c)
      .filter(({ id, order }) => id !== exceptQuoteId && order && order.status !== "CANCELLED")
      .sort((a, b) => b.order!.orderedAt.localeCompare(a.order!.orderedAt));
    const entries = articlesOf(c).map((key): [string, PriceHistoryEntry[]] => {
      const bought = orders.flatMap(({ number: quoteNumber, order }) => {
        const { orderedAt, offer, lines } = order!;
        // Article numbers are brought to one spelling before they are compared with the key. Price
        // and unit come from the order's line, while the analog that was delivered instead is
        // found in the offer by the same line id.
        return lines
          .filter(({ article }) => normalizeArticle(article) === key)
          .map(({ quoteLineId, price, unit }) => {
            const answer = offer.lines.find((line) => line.quoteLineId === quoteLineId);
            const analogArticle = answer?.analogArticle;
            return { orderedAt, supplier: offer.supplier.name, price, unit, analogArticle, quoteNumber };
          });
      });
      // The cut keeps the latest purchases because the orders are already sorted. It counts lines,
      // not orders, and an article that was never bought gets an empty list.
      return [key, bought.slice(0, PRICE_HISTORY_LIMIT)];
    });
    return c.json(Object.fromEntries(entries) satisfies ByArticle<PriceHistoryEntry[]>);
  });

  routes.get("/part-quotes/purchase-candidates", (c) => {
    assertMay(c.var.user, "stock:write");
    const candidates = openNeeds(world, c.var.user).map(
      ({ id, request, partId, quantity }): PurchaseCandidate => {
        // The need itself knows only the part's id, so article, name and unit are fetched from the
        // stock's part.
        const { article, name, unit } = knownPart(world, partId);
        const { id: requestId, number: requestNumber } = request;
        return { id, requestId, requestNumber, partId, article, name, quantity, unit };
      },
    );
    return c.json(candidates);
  });
});
