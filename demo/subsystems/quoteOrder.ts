import { randomUUID } from "node:crypto";
import type { z } from "zod";
import { round2 } from "@/model/money/rounding";
import type { partReceiptDiscrepanciesSchema, SupplierPromiseAction } from "@/model/parts/quoteBodies";
import { isInTransit } from "@/model/parts/quoteCodes";
import type { DiscrepancyResolution, ReceiptDiscrepancy } from "@/model/parts/quoteRecords";
import type { partShipSchema } from "@/model/parts/sellerBodies";
import { AppError } from "@/model/server/errors";
import { held, outstanding } from "@/parts/orderRules";
import { notFound } from "../http";
import { now, type OrderRecord, type QuoteRecord, refuse, today } from "./quoteRecord";

// What becomes of the order of a price request.

export function orderOf({ order }: QuoteRecord): OrderRecord {
  if (!order) throw refuse("Заказа ещё нет");
  return order;
}

/** The order, while its parts are still coming. */
function comingOrder(quote: QuoteRecord): OrderRecord {
  const order = orderOf(quote);
  if (!isInTransit(order.status)) throw refuse("Заказ уже получен или отменён");
  return order;
}

export function ship(quote: QuoteRecord, shipment: z.output<typeof partShipSchema>): void {
  const order = orderOf(quote);
  if (order.status !== "ORDERED") throw refuse("Отгрузка уже отмечена");
  const { method: shipMethod, comment: shipComment, ...how } = shipment;
  Object.assign(order, { ...how, shipMethod, shipComment, status: "SHIPPED", shippedAt: now() });
}

export function markPaid(quote: QuoteRecord, paidBy: string): void {
  const order = orderOf(quote);
  if (order.paidAt || order.paymentConfirmedAt) throw refuse("Оплата уже отмечена");
  Object.assign(order, { paidAt: now(), paidBy });
}

export function confirmPayment(quote: QuoteRecord): void {
  orderOf(quote).paymentConfirmedAt = now();
}

type Quantity = { quoteLineId: string; quantity: number };

/** Adds what came, or what went back, to the lines of the order. */
function count(order: OrderRecord, figure: "received" | "returned", lines: readonly Quantity[]): void {
  const limitOf = figure === "received" ? outstanding : held;
  const known = lines.map(({ quoteLineId, quantity }) => {
    const line = order.lines.find((one) => one.quoteLineId === quoteLineId);
    if (!line || quantity > limitOf(line))
      throw new AppError("VALIDATION_ERROR", "Количество больше, чем в заказе");
    return { line, quantity };
  });
  for (const { line, quantity } of known) line[figure] = round2(line[figure] + quantity);
}

/** Parts came: what is left to come, when nobody says how much. Gives what came. */
export function receive(
  quote: QuoteRecord,
  came: readonly Quantity[] | undefined,
  place: Pick<OrderRecord, "warehouse" | "siteReceivedBy">,
): Quantity[] {
  const order = comingOrder(quote);
  const rest = order.lines.map((line) => ({ quoteLineId: line.quoteLineId, quantity: outstanding(line) }));
  const lines = (came ?? rest).filter(({ quantity }) => quantity > 0);
  count(order, "received", lines);
  const receivedAt = now();
  const isWhole = order.lines.every((line) => outstanding(line) === 0);
  Object.assign(order, { ...place, receivedAt, status: isWhole ? "RECEIVED" : "PARTIAL" });
  if (place.warehouse && lines.length > 0)
    order.arrivals.push({
      receivedAt,
      lines: lines.map(({ quoteLineId, quantity }) => ({ quoteLineId, quantity })),
      confirmedAt: null,
      photoId: null,
    });
  return lines;
}

/** The engineer has them. */
export function confirmArrival(quote: QuoteRecord, receivedAt: string, photoId: string): void {
  const arrival = orderOf(quote).arrivals.find((known) => known.receivedAt === receivedAt);
  if (!arrival) throw notFound("Приход не найден");
  if (arrival.confirmedAt) throw refuse("Получение уже подтверждено");
  Object.assign(arrival, { confirmedAt: now(), photoId });
}

type Discrepancies = z.output<typeof partReceiptDiscrepanciesSchema>["discrepancies"];

export function noteDiscrepancies(
  quote: QuoteRecord,
  discrepancies: Discrepancies,
  photoUrls: readonly string[],
): void {
  orderOf(quote).receiptDiscrepancies.push(
    ...discrepancies.map(({ photoIndex, ...discrepancy }) => ({
      ...discrepancy,
      id: randomUUID(),
      photoUrl: photoIndex === undefined ? null : (photoUrls[photoIndex] ?? null),
      returnedAt: null,
      resolution: null,
    })),
  );
}

export function closeShort(quote: QuoteRecord): void {
  const order = orderOf(quote);
  if (order.status !== "PARTIAL") throw refuse("Закрыть можно заказ, полученный частично");
  Object.assign(order, { status: "RECEIVED", closedShort: true });
}

export function cancelOrder(quote: QuoteRecord): void {
  const order = orderOf(quote);
  if (order.status !== "ORDERED") throw refuse("Заказ уже отгружен");
  order.status = "CANCELLED";
}

export function giveBack(quote: QuoteRecord, lines: readonly Quantity[]): void {
  const order = orderOf(quote);
  count(order, "returned", lines);
  order.returnedAt = now();
}

export function moveDelivery(
  quote: QuoteRecord,
  on: string,
  reason: string,
  previousDate: string | null,
): void {
  const order = comingOrder(quote);
  if ((order.revised?.on ?? null) !== previousDate)
    throw new AppError("STALE_VERSION", "Срок уже изменили. Проверьте его и повторите");
  order.revised = { on, reason };
}

export function discrepancyOf(quote: QuoteRecord, id: string): ReceiptDiscrepancy {
  const known = orderOf(quote).receiptDiscrepancies.find((discrepancy) => discrepancy.id === id);
  if (!known) throw notFound("Расхождение не найдено");
  return known;
}

export function returnDiscrepancy(discrepancy: ReceiptDiscrepancy): void {
  if (discrepancy.returnedAt) throw refuse("Возврат уже отмечен");
  discrepancy.returnedAt = now();
}

/** The buyer turns to the supplier about a discrepancy. */
export function openResolution(
  quote: QuoteRecord,
  discrepancy: ReceiptDiscrepancy,
  claim: Pick<DiscrepancyResolution, "requested" | "note">,
): void {
  if (discrepancy.resolution) throw refuse("К поставщику уже обратились");
  const external = orderOf(quote).offer.supplier.company === null;
  discrepancy.resolution = { ...claim, external, canRemind: false };
}

export function decideResolution(
  discrepancy: ReceiptDiscrepancy,
  decision: Pick<DiscrepancyResolution, "outcome" | "promiseOn" | "response">,
): void {
  const { resolution } = discrepancy;
  if (!resolution || resolution.decidedAt) throw refuse("Решение уже записано");
  const isPromise = decision.outcome !== "DECLINED";
  Object.assign(resolution, decision, {
    decidedAt: now(),
    promiseOn: isPromise ? decision.promiseOn : null,
    promiseStatus: isPromise ? "UPCOMING" : null,
    canRemind: isPromise,
  });
}

export function followPromise(discrepancy: ReceiptDiscrepancy, step: SupplierPromiseAction): void {
  const { resolution } = discrepancy;
  if (!resolution?.promiseStatus) throw refuse("Обещания ещё нет");
  if (step.action === "REMIND") {
    if (!resolution.canRemind) throw refuse("Сегодня уже напоминали");
    Object.assign(resolution, { remindedOn: today(), canRemind: false });
  } else if (step.action === "REPORT") {
    const report = {
      fulfillmentNote: step.note,
      fulfilledAt: now(),
      promiseStatus: "VERIFY",
      canRemind: false,
    };
    Object.assign(resolution, report);
  } else {
    if (resolution.promiseStatus !== "VERIFY") throw refuse("Выполнение ещё не отметили");
    resolution.promiseStatus = "CLOSED";
  }
}
