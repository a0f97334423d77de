/*
 * Carries orders from payment to receipt, return and settling of discrepancies with the supplier.
 * The routes read the body, find the quote, leave the change of the order to the functions of
 * quoteOrder, and mostly answer with the whole quote from quoteFor. What is kept here is the link
 * to the rest of the world: receipts and returns also book warehouse stock, and parts received on
 * site go into the request. The receipt with photos runs through once under its own receiptKey, so
 * a retry books nothing again.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import {
  decideSupplierResolutionSchema,
  openSupplierResolutionSchema,
  partDeliveryDateSchema,
  partReceiptDiscrepanciesForm,
  partReceiveSchema,
  partReturnSchema,
  partSiteReceiveSchema,
  supplierPromiseActionSchema,
} from "@/model/parts/quoteBodies";
import { RECEIPT_DISCREPANCY_LIMIT } from "@/model/parts/quoteCodes";
import type { SupplierPromise } from "@/model/parts/quoteRecords";
import { AppError } from "@/model/server/errors";
import { bodyOf, checked, type Env } from "../http";
import { once } from "../once";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { QUOTE } from "./partQuotes";
import {
  cancelOrder,
  closeShort,
  decideResolution,
  discrepancyOf,
  followPromise,
  giveBack,
  markPaid,
  moveDelivery,
  noteDiscrepancies,
  openResolution,
  receive,
  returnDiscrepancy,
} from "./quoteOrder";
import type { QuoteRecord } from "./quoteRecord";
import { changeableQuote, companyQuote, discrepancyFor, quoteFor } from "./quoteViews";
import { newPart } from "./requestRecords";
import { assertMay, changed, may } from "./requestRules";
import { takeIn } from "./requestStock";
import { assertFree, book, cataloguedPart, knownWarehouse } from "./stock";

/**
 * The common start of the four routes by which the buyer settles one discrepancy.
 */
const DISCREPANCY = `${QUOTE}/receipt-discrepancies/:discrepancyId`;

/**
 * Empty files and other formats are refused, and there may be no more pictures than there may be
 * rows of discrepancies.
 */
const photos = z
  .array(z.file().min(1).max(RECEIPT_DISCREPANCY_LIMIT.PHOTO_BYTES).mime(["image/jpeg", "image/png"]))
  .max(RECEIPT_DISCREPANCY_LIMIT.ROWS);

/** What becomes of the orders that buyers have made. */
export const partOrders = subsystem(
  () => ({}),
  (routes, world) => {
    /** A press that carries nothing. */
    const step = (name: string, deed: (quote: QuoteRecord, c: Context<Env>) => void) =>
      routes.post(`${QUOTE}/${name}`, (c) => {
        // The deed changes the stored quote in place, so the answer built after it shows the new
        // state.
        const quote = changeableQuote(world, c);
        deed(quote, c);
        return c.json(quoteFor(world, quote));
      });
    step("paid", (quote, c) => markPaid(quote, c.var.user.fullName));
    step("cancel", cancelOrder);
    step("close-order", closeShort);

    routes.put(`${QUOTE}/delivery-date`, async (c) => {
      const { date, reason, previousDate } = await bodyOf(c, partDeliveryDateSchema);
      // The quote comes through companyQuote here, and the right asked for is request:update, not
      // stock:write as for a receipt on site.
      assertMay(c.var.user, "request:update");
      moveDelivery(companyQuote(world, c), date, reason, previousDate);
      return c.body(null, 204);
    });

    /** Takes what came into a warehouse, and into the reserve of the request that waits for it. */
    const intoStock = (
      quote: QuoteRecord,
      { warehouseId, toRequest, lines }: z.output<typeof partReceiveSchema>,
    ) => {
      // Looked up before the receipt, because the order notes the warehouse by both id and name.
      const warehouse = knownWarehouse(world, warehouseId);
      const came = receive(quote, lines, { warehouse: { id: warehouse.id, name: warehouse.name } });
      // Stock follows what receive returns as having come, not the lines of the body, so the order
      // and the warehouse count the same quantities.
      for (const { quoteLineId, quantity } of came) {
        const line = quote.lines.find(({ id }) => id === quoteLineId)!;
        const place = { warehouseId, partId: cataloguedPart(world, quote.company, line) };
        // One quote can serve several requests: a line with its own workRequestId goes to that
        // one, and a line without it to the request of the whole quote.
        const request = world.requests.find(({ id }) => id === (line.workRequestId ?? quote.requestId));
        // Booked in before takeIn, so the warehouse already holds the quantity when the request
        // claims it. Without toRequest, or with no request found, the parts stay as plain stock.
        book(world, place, { quantity });
        if (toRequest && request) takeIn(world, request, place, quantity);
      }
    };

    routes.post(`${QUOTE}/receive`, async (c) => {
      const body = await bodyOf(c, partReceiveSchema);
      const quote = changeableQuote(world, c);
      intoStock(quote, body);
      return c.json(quoteFor(world, quote));
    });

    routes.post(`${QUOTE}/receipt-discrepancies`, async (c) => {
      // With the all option a field sent several times comes as an array, but a single file still
      // comes alone and no file leaves the default.
      const { receipt: text, files = [] } = await c.req.parseBody({ all: true });
      // The receipt is JSON text inside the form, since its lines are sent together with files.
      // The schema turns it into an object.
      const { receipt } = checked(partReceiptDiscrepanciesForm, { receipt: text });
      // Wrapping and flattening makes a list of the three shapes: one file gives [file], two give
      // [a, b], none gives [].
      const pictures = checked(photos, [files].flat());
      // The form is checked before once. The stock, the pictures and the discrepancies are handled
      // inside, so a repeated key can't book the same delivery twice.
      return once(world, c, receipt.receiptKey, async () => {
        const quote = changeableQuote(world, c);
        intoStock(quote, receipt);
        // Keeps the order of the uploads, so the place of an address in urls is that of its
        // picture in the form.
        const urls = pictures.map((picture) => {
          const id = randomUUID();
          world.partQuotes.photos.set(id, picture);
          return `/api/v1/part-photos/${id}`;
        });
        noteDiscrepancies(quote, receipt.discrepancies, urls);
        return c.json(quoteFor(world, quote));
      });
    });

    routes.get("/part-photos/:id", (c) => {
      // An id without an uploaded picture gets the sample one instead of an error.
      const photo = world.partQuotes.photos.get(c.req.param("id")) ?? SAMPLE_PICTURE;
      return new Response(photo, { headers: { "Content-Type": photo.type } });
    });

    // Past the stock, into the request's parts. The engineer at the site may do so too.
    routes.post(`${QUOTE}/receive-on-site`, async (c) => {
      const { lines } = await bodyOf(c, partSiteReceiveSchema);
      const { user } = c.var;
      const quote = companyQuote(world, c);
      const request = world.requests.find(({ id }) => id === quote.requestId);
      if (!request) throw new AppError("VALIDATION_ERROR", "Запрос цен не связан с заявкой");
      // The engineer assigned to the request passes without a right to the stock, and others need
      // it. The request must therefore be found before this check.
      if (request.assignedTo?.id !== user.id) assertMay(user, "stock:write");
      // Parts from a quote that the customer has approved count as the customer's, and the rest as
      // the supplier's.
      const source = quote.customer?.approval === "APPROVED" ? "CUSTOMER" : "SUPPLIER";
      // No warehouse is passed and nothing is booked, so these parts don't show up in stock. The
      // name of the receiver is noted instead.
      const came = receive(quote, lines, { siteReceivedBy: { fullName: user.fullName } });
      const parts = came.map(({ quoteLineId, quantity }) => {
        const { article, name, unit } = quote.lines.find(({ id }) => id === quoteLineId)!;
        return newPart({ article, name, unit, quantity, source });
      });
      changed(request, { parts: [...request.parts, ...parts] });
      return c.json(quoteFor(world, quote));
    });

    routes.post(`${QUOTE}/return`, async (c) => {
      const { warehouseId, lines } = await bodyOf(c, partReturnSchema);
      const quote = changeableQuote(world, c);
      // Works out the place of each line beforehand, for the check and the booking to use alike.
      // Ids that match no line of the quote are left out.
      const leaving = lines.flatMap(({ quoteLineId, quantity }) => {
        const line = quote.lines.find(({ id }) => id === quoteLineId);
        return line
          ? { place: { warehouseId, partId: cataloguedPart(world, quote.company, line) }, quantity }
          : [];
      });
      // All lines are checked before anything changes. If the second of two is reserved, the first
      // must not have left the stock or count as returned.
      for (const { place, quantity } of leaving) assertFree(world, place, quantity);
      giveBack(quote, lines);
      // A return is booked as a negative quantity: sending back 2 adds -2 at that place.
      for (const { place, quantity } of leaving) book(world, place, { quantity: -quantity });
      return c.json(quoteFor(world, quote));
    });

    const changedDiscrepancy = (c: Context<Env>) => {
      const quote = changeableQuote(world, c);
      // A context typed without its path may lack the parameter, so the empty string keeps the
      // types right.
      return { quote, discrepancy: discrepancyOf(quote, c.req.param("discrepancyId") ?? "") };
    };

    routes.post(`${DISCREPANCY}/return`, (c) => {
      returnDiscrepancy(changedDiscrepancy(c).discrepancy);
      return c.body(null, 204);
    });

    routes.post(`${DISCREPANCY}/resolution`, async (c) => {
      const claim = await bodyOf(c, openSupplierResolutionSchema);
      // Opening a claim needs the quote as well as the discrepancy, unlike the other steps, which
      // take the discrepancy alone.
      const { quote, discrepancy } = changedDiscrepancy(c);
      openResolution(quote, discrepancy, claim);
      return c.body(null, 204);
    });

    routes.patch(`${DISCREPANCY}/resolution`, async (c) => {
      const decision = await bodyOf(c, decideSupplierResolutionSchema);
      decideResolution(changedDiscrepancy(c).discrepancy, decision);
      return c.body(null, 204);
    });

    routes.post(`${DISCREPANCY}/promise`, async (c) => {
      const action = await bodyOf(c, supplierPromiseActionSchema);
      followPromise(changedDiscrepancy(c).discrepancy, action);
      return c.body(null, 204);
    });

    routes.get("/part-quotes/promises", (c) => c.json(promisesFor(world, c)));
  },
);

/** What suppliers have promised to make good, until the buyer has confirmed it. */
function promisesFor(world: World, c: Context<Env>): SupplierPromise[] {
  const { user } = c.var;
  // A user who may not see the stock gets an empty list, not a refusal.
  if (!may(user, "stock:read")) return [];
  // Quotes of other companies and those without an order or discrepancies give an empty array,
  // which flatMap removes.
  return world.partQuotes.list.flatMap(({ company, id: quoteId, number, lines, order }) =>
    (company === user.company ? (order?.receiptDiscrepancies ?? []) : []).flatMap((discrepancy) => {
      // The status is read from the view that discrepancyFor makes, as on the quote's own screen,
      // so both show the same one.
      const { id, quoteLineId, resolution } = discrepancyFor(discrepancy);
      const { outcome, promiseOn, promiseStatus: status } = resolution ?? {};
      // Keeps a promise with an accepted outcome, a date and a status that is not CLOSED. One that
      // the supplier has reported as kept stays listed until the buyer's confirmation closes it.
      if (!outcome || outcome === "DECLINED" || !promiseOn || !status || status === "CLOSED") return [];
      const part = lines.find((line) => line.id === quoteLineId)!.name;
      return { id, quoteId, number, part, outcome, promiseOn, status };
    }),
  );
}
