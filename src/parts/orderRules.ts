/*
 * Works out the dates, quantities, shortages and commission of a parts order from the values
 * passed in, with no state and no reading of the clock. Lateness and the delivery date both rest
 * on one due instant, which is the order instant plus whole days. The shortage list builds on the
 * outstanding quantity of each line. The money functions stand apart: one finds the amount that an
 * order's commission is charged on, the other turns an amount into a rate, a commission and a
 * bonus.
 */
import { round2 } from "@/model/money/rounding";
import type { PartOrder, PartOrderLine } from "@/model/parts/quoteRecords";
import { dayMonth } from "@/model/time/days";
import type { Instant } from "@/model/time/timeZones";

const DAY = 86_400_000;

export const partOrderDueAt = (orderedAt: Instant, deliveryDays: number): Date =>
  new Date(new Date(orderedAt).getTime() + deliveryDays * DAY);

/**
 * The comparison is strict, so an order is not yet late at the very instant it falls due.
 */
export const partOrderOverdue = (orderedAt: Instant, deliveryDays: number, now: Instant): boolean =>
  partOrderDueAt(orderedAt, deliveryDays) < new Date(now);

/** The first promised day of delivery. */
export const originalPartDeliveryDate = (orderedAt: Instant, deliveryDays: number): string =>
  partOrderDueAt(orderedAt, deliveryDays).toISOString().slice(0, 10);

/** What an overdue order's buyer is told. */
export function partOrderOverdueText(order: {
  number: string;
  supplier: string;
  due: string;
  shippedAt: string | null;
}): { title: string; body: string } {
  const { number, supplier, shippedAt } = order;
  const due = dayMonth(order.due);
  if (!shippedAt) {
    return {
      title: `Заказ ${number} просрочен`,
      body: `${supplier} обещал поставку к ${due}, отгрузка не отмечена. Уточните у поставщика — контакты в запросе.`,
    };
  }
  return {
    title: `Заказ ${number}: срок поставки прошёл`,
    body: `${supplier} отгрузил ${dayMonth(shippedAt)}, обещал к ${due}. Пришло — отметьте «Получено» в запросе; нет — уточните у поставщика.`,
  };
}

type Quantities = Pick<PartOrderLine, "ordered" | "received" | "returned">;

/**
 * Negative when more came than was ordered: 5 ordered and 6 received give -1. Callers that want
 * only shortages have to filter, as shortageLines does.
 */
export const outstanding = ({ ordered, received }: Omit<Quantities, "returned">): number =>
  round2(ordered - received);

/** Received, and not given back. */
export const held = ({ received, returned }: Omit<Quantities, "ordered">): number =>
  round2(received - returned);

/** What is missing of an order whose rest will not come. */
export function shortageLines<L extends Omit<Quantities, "returned">>(order: {
  closedShort: boolean;
  lines: readonly L[];
}): (L & { quantity: number })[] {
  if (!order.closedShort) return [];
  return order.lines
    .map((line) => ({ ...line, quantity: outstanding(line) }))
    .filter(({ quantity }) => quantity > 0);
}

/** Of an order, in percent; the rate of its tier applies to the whole amount. */
export const PARTS_COMMISSION = {
  tiers: [
    { upTo: 50_000, rate: 7 },
    { upTo: 300_000, rate: 5 },
    { upTo: Number.POSITIVE_INFINITY, rate: 3 },
  ],
  bonusRate: 1.5,
} as const;

export function commissionFor(amount: number) {
  const { tiers, bonusRate } = PARTS_COMMISSION;
  // Tiers must stay in ascending order, since the first bound that is not exceeded wins. Bounds
  // are inclusive: 50 000 is charged 7 %, which is 3 500, but 50 001 is charged 5 %, about 2 500.
  const { rate } = tiers.find(({ upTo }) => amount <= upTo) ?? tiers[2];
  const commission = round2((amount * rate) / 100);
  const bonus = round2((amount * bonusRate) / 100);
  return { rate, commission, bonus, net: round2(commission - bonus) };
}

/** What the commission is charged on: once parts arrive, those that the buyer has kept. */
export function orderBase(order: {
  status: PartOrder["status"];
  total: number;
  deliveryPrice: number | null;
  lines: readonly (Omit<Quantities, "ordered"> & { price: number })[];
}): number {
  const { status, total, deliveryPrice, lines } = order;
  if (status === "CANCELLED") return 0;
  if (status === "ORDERED" || status === "SHIPPED") return total;
  // Clamped line by line, so that a line with more returned than received cannot lower the value
  // of the others.
  const goods = lines.reduce((sum, line) => sum + line.price * Math.max(0, line.received - line.returned), 0);
  // Delivery counts only while something is kept: two parts at 100 with delivery at 50 give 250,
  // and a full return gives 0.
  return goods > 0 ? round2(goods + (deliveryPrice ?? 0)) : 0;
}
