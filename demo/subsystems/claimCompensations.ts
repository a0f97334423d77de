/*
 * Records how granted compensations arrive and lets both companies match their reports. The
 * filer's routes add receipts, due dates, escalations and replies to shipments; the recipient's
 * route adds the shipments to reply to. Each route first finds the claim through the access check
 * for its side, then the compensation within that claim, and changes the kept record in place.
 * Received parts are also booked into a warehouse, after the receipt itself was accepted.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { round2 } from "@/model/money/rounding";
import { claimPartReceiptSchema } from "@/model/parts/stockBodies";
import { AppError } from "@/model/server/errors";
import type { ClaimCompensation, CompensationFulfilment } from "@/model/warranty/claimRecords";
import {
  claimFulfilmentSchema,
  compensationReplyInputSchema,
  compensationShipmentInputSchema,
} from "@/model/warranty/compensationBodies";
import { bodyOf, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import { type ClaimRecord, filedClaim, incomingClaim, readableClaim, shownClaim } from "./claimRecords";
import { assertMay } from "./requestRules";
import { book, cataloguedPart, knownPart, knownWarehouse } from "./stock";

const now = () => new Date().toISOString();

/**
 * Searches only the claim already checked for the caller, so the id of a compensation from another
 * claim is not found.
 */
function compensationOf({ compensations }: ClaimRecord, c: Context<Env>): ClaimCompensation {
  const known = compensations.find(({ id }) => id === c.req.param("itemId"));
  if (!known) throw notFound("Возмещение не найдено");
  return known;
}

function followed({ fulfilment }: ClaimCompensation): CompensationFulfilment {
  if (!fulfilment) throw notFound("Возмещение не отслеживают");
  return fulfilment;
}

/**
 * One arrival. The expectedReceived is the total the caller saw before it, not the quantity he
 * awaits.
 */
interface Receipt {
  quantity: number;
  receivedOn?: string | undefined;
  reference?: string | undefined;
  expectedReceived?: number | undefined;
}

/**
 * Adds an arrival and derives the rest from the new total. With 10 agreed and 4 received, 3 more
 * make 7 and leave 3; another 5 make 12, which leaves 0 rather than -2 and completes it.
 */
function receive(fulfilment: CompensationFulfilment, receipt: Receipt): void {
  const { quantity, receivedOn = now().slice(0, 10), reference, expectedReceived } = receipt;
  // Comes before the push, so a refused call leaves no record behind. A caller who omits
  // expectedReceived skips this comparison.
  if (expectedReceived !== undefined && expectedReceived !== fulfilment.received)
    throw new AppError("STALE_VERSION", "Возмещение изменили, пока вы его смотрели. Обновите экран");
  fulfilment.records.push({ id: randomUUID(), on: receivedOn, quantity, reference: reference || null });
  fulfilment.received = round2(fulfilment.received + quantity);
  // Without an agreed quantity there is nothing to measure against, so only the records and the
  // total change.
  if (fulfilment.agreed === null) return;
  fulfilment.remaining = Math.max(0, round2(fulfilment.agreed - fulfilment.received));
  fulfilment.complete = fulfilment.remaining === 0;
  // Can only clear the flag on completion; a receipt never makes a compensation overdue.
  fulfilment.overdue &&= !fulfilment.complete;
}

/** What the maker granted arrives, and both sides compare their records of it. */
export const claimCompensations = subsystem(
  () => ({}),
  (routes, world) => {
    const own = "/manufacturer-claims/:id/compensations/:itemId";

    routes.post(`${own}/fulfilment`, async (c) => {
      const claim = filedClaim(world, c);
      const fulfilment = followed(compensationOf(claim, c));
      const step = await bodyOf(c, claimFulfilmentSchema);
      if (step.action === "ESCALATE") Object.assign(fulfilment, { escalatedAt: now(), canEscalate: false });
      else if (step.action === "RECEIVE") receive(fulfilment, step);
      else {
        const { dueOn, expectedDueOn, reason } = step;
        // An omitted expectedDueOn counts as null, so it fits only a compensation that has no date
        // yet.
        if ((expectedDueOn ?? null) !== fulfilment.dueOn)
          throw new AppError("STALE_VERSION", "Срок изменили, пока вы его смотрели. Обновите экран");
        const author = c.var.user.fullName;
        // The old date has to be noted before the assignment below replaces it. Where there is no
        // list of promises, the date still moves, without history.
        fulfilment.promises?.push({
          from: fulfilment.dueOn,
          to: dueOn,
          reason: reason || null,
          author,
          at: now(),
        });
        // Both dates are compared as text in year-month-day order, so a promise for today is not
        // overdue; today is taken in UTC.
        Object.assign(fulfilment, { dueOn, overdue: dueOn !== null && dueOn < now().slice(0, 10) });
      }
      return c.json(shownClaim(claim));
    });

    // Asks for stock:write and the right to read the claim, not to write it, so whoever keeps the
    // stock can take the part in.
    routes.post(`${own}/receive`, async (c) => {
      assertMay(c.var.user, "stock:write");
      const claim = readableClaim(world, c);
      const item = compensationOf(claim, c);
      const { warehouseId, article, name, unit, ...receipt } = await bodyOf(c, claimPartReceiptSchema);
      const warehouse = knownWarehouse(world, warehouseId);
      // Has to precede receive, or a body without an article would count as an arrival with
      // nothing booked.
      if (!article) throw new AppError("VALIDATION_ERROR", "Укажите артикул");
      // Runs before the catalogue and the stock are touched: a stale expectedReceived throws here,
      // and the same delivery is not booked twice.
      receive(followed(item), receipt);
      const partId = cataloguedPart(world, c.var.user.company, {
        article,
        name: name ?? item.description,
        unit: unit ?? "шт",
      });
      book(world, { warehouseId, partId }, { quantity: receipt.quantity });
      const part = knownPart(world, partId);
      item.received = {
        warehouse: { id: warehouse.id, name: warehouse.name },
        part: { article: part.article, unit: part.unit },
      };
      return c.json(shownClaim(claim));
    });

    routes.post(`${own}/reconciliation`, async (c) => {
      const claim = filedClaim(world, c);
      const reply = await bodyOf(c, compensationReplyInputSchema);
      const shipment = compensationOf(claim, c).shipments?.find(({ id }) => id === reply.shipmentId);
      // A confirmed shipment is final, while a disputed one may still be answered again, for
      // example confirmed once the receipt turns up.
      if (!shipment || shipment.status === "CONFIRMED") throw notFound("Отправка уже сверена");
      const { status, ...more } =
        reply.action === "CONFIRM"
          ? ({ status: "CONFIRMED", receiptId: reply.receiptId } as const)
          : ({ status: "DISPUTED", note: reply.note } as const);
      Object.assign(shipment, { status, responseAt: now(), ...more });
      return c.json(shownClaim(claim));
    });

    routes.post("/incoming-claims/:id/compensations/:itemId/reconciliation", async (c) => {
      const claim = incomingClaim(world, c);
      const report = await bodyOf(c, compensationShipmentInputSchema);
      const item = compensationOf(claim, c);
      // The status follows the spread report, so each new shipment starts as SENT and waits for
      // the filer's reply.
      item.shipments = [
        ...(item.shipments ?? []),
        { id: randomUUID(), ...report, sentAt: now(), status: "SENT" },
      ];
      return c.json(shownClaim(claim));
    });
  },
);
