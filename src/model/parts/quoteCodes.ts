/*
 * Defines the codes of the parts market together with their Russian texts. `codes` takes a map
 * from code to text, and its parts are exported under separate names: the code lists feed `z.enum`
 * in the schemas, the labels give the texts, and some sets also offer choices. Narrower groups are
 * written out as tuples of their own, so a change to a full set does not reach them by itself.
 * Renaming a code here changes what the schemas accept.
 */
import { type CodeOf, codes } from "../text/codes";

// The words of the parts market: price requests, suppliers' offers, orders and what becomes of them.

const quoteStatuses = codes({
  OPEN: "Ждёт предложений",
  CHOSEN: "Поставщик выбран",
  CANCELLED: "Отменён",
});
export const PART_QUOTE_STATUSES = quoteStatuses.codes;
export const PART_QUOTE_STATUS_LABELS = quoteStatuses.labels;
export type PartQuoteStatus = CodeOf<typeof PART_QUOTE_STATUSES>;

const offerStatuses = codes({
  ACTIVE: "Предложение отправлено",
  WITHDRAWN: "Отозвано",
  ACCEPTED: "Выбрано покупателем",
  REJECTED: "Выбран другой поставщик",
});
export const PART_OFFER_STATUSES = offerStatuses.codes;
export const PART_OFFER_STATUS_LABELS = offerStatuses.labels;

/**
 * An order closed with parts missing has no code of its own; the order record says so in
 * `closedShort`, beside the status.
 */
const orderStatuses = codes({
  ORDERED: "Заказано",
  SHIPPED: "Отгружено",
  PARTIAL: "Получено частично",
  RECEIVED: "Получено",
  CANCELLED: "Заказ отменён",
});
export const PART_ORDER_STATUSES = orderStatuses.codes;
export const PART_ORDER_STATUS_LABELS = orderStatuses.labels;
type PartOrderStatus = CodeOf<typeof PART_ORDER_STATUSES>;

/** Parts of these orders are still coming. */
export const PART_ORDER_IN_TRANSIT = ["ORDERED", "SHIPPED", "PARTIAL"] as const;

/**
 * Compares with `some` because `includes` on this tuple would take only its three codes as an
 * argument, not any order status. PARTIAL gives true, since the rest is still expected; RECEIVED
 * and CANCELLED give false. The caller's status is narrowed accordingly.
 */
export const isInTransit = (status: PartOrderStatus): status is CodeOf<typeof PART_ORDER_IN_TRANSIT> =>
  PART_ORDER_IN_TRANSIT.some((known) => known === status);

/**
 * A price request gets WAREHOUSE by default, and one that gathers parts for several repairs may
 * have no other. SITE needs an address.
 */
const deliveries = codes({ WAREHOUSE: "На склад", SITE: "На объект", PICKUP: "Самовывоз" });
export const PART_DELIVERIES = deliveries.codes;
export const PART_DELIVERY_LABELS = deliveries.labels;
export const PART_DELIVERY_CHOICES = deliveries.choices;
export type PartDelivery = CodeOf<typeof PART_DELIVERIES>;

/** Who collects parts that the supplier does not deliver. */
export const PART_COLLECTORS = ["SERVICE", "CUSTOMER"] as const;

/**
 * How the supplier hands the parts over, as against the delivery that the buyer asked for. PICKUP
 * is in both sets, with different texts.
 */
const shipMethods = codes({
  COURIER: "Курьер поставщика",
  CARRIER: "Транспортная компания",
  PICKUP: "Готово к самовывозу",
});
export const PART_SHIP_METHODS = shipMethods.codes;
export const PART_SHIP_METHOD_LABELS = shipMethods.labels;

/**
 * Either side can end it: UNAVAILABLE is the supplier's answer, DECLINED the buyer's.
 */
const expediteStatuses = codes({
  REQUESTED: "Ждём ответа поставщика",
  PROPOSED: "Условия ускорения предложены",
  UNAVAILABLE: "Поставщик не может ускорить",
  ACCEPTED: "Ускорение согласовано",
  DECLINED: "Покупатель отклонил ускорение",
});
export const EXPEDITE_STATUSES = expediteStatuses.codes;
export const EXPEDITE_LABELS = expediteStatuses.labels;

/**
 * Kept for a line, not for the order, so one early delivery can have lines in different states.
 */
const expeditedReceipts = codes({
  WAITING: "Ожидается",
  OVERDUE: "Просрочено",
  RECEIVED: "Получено",
  SHORT: "Недопоставка",
});
export const EXPEDITED_RECEIPTS = expeditedReceipts.codes;
export const EXPEDITED_RECEIPT_LABELS = expeditedReceipts.labels;

/**
 * A receipt takes one discrepancy per quote line, whatever its kind: a line with both a shortage
 * and a defect cannot report the two together.
 */
const discrepancies = codes({ SHORTAGE: "Недостача", DEFECT: "Брак", WRONG_ITEM: "Пересорт" });
export const RECEIPT_DISCREPANCY_KINDS = discrepancies.codes;
export const RECEIPT_DISCREPANCY_LABELS = discrepancies.labels;
export const RECEIPT_DISCREPANCY_CHOICES = discrepancies.choices;
export type ReceiptDiscrepancyKind = CodeOf<typeof RECEIPT_DISCREPANCY_KINDS>;

/** Of one receipt, and of one photo. */
export const RECEIPT_DISCREPANCY_LIMIT = { ROWS: 10, PHOTO_BYTES: 5_242_880 } as const;

/**
 * DECLINED is an answer only; a buyer cannot ask for it. It needs a written response, while the
 * other two need a promised day.
 */
const resolutions = codes({ REPLACEMENT: "Замена", REFUND: "Возврат денег", DECLINED: "Отказ" });
/** What a supplier may decide. */
export const SUPPLIER_RESOLUTION_OUTCOMES = resolutions.codes;
export const SUPPLIER_RESOLUTION_LABELS = resolutions.labels;
export type SupplierResolutionOutcome = CodeOf<typeof SUPPLIER_RESOLUTION_OUTCOMES>;
/** What a buyer may ask for. */
export const SUPPLIER_RESOLUTION_CHOICES = ["REPLACEMENT", "REFUND"] as const;
export type SupplierResolutionChoice = CodeOf<typeof SUPPLIER_RESOLUTION_CHOICES>;

/**
 * The first three depend on the promised day, the last two on the buyer's confirmation.
 */
const promises = codes({
  UPCOMING: "Ожидаем выполнения",
  DUE: "Срок сегодня",
  OVERDUE: "Срок прошёл",
  VERIFY: "Ждём подтверждения покупателя",
  CLOSED: "Выполнение подтверждено",
});
export const SUPPLIER_PROMISES = promises.codes;
export const SUPPLIER_PROMISE_LABELS = promises.labels;

/**
 * IN_TRANSIT is narrower than PART_ORDER_IN_TRANSIT, which also counts orders that are not shipped
 * yet; here those are ORDERED.
 */
const purchases = codes({
  SELECTING: "Подбирают поставщика",
  ORDERED: "Ожидает отгрузки",
  IN_TRANSIT: "В пути",
  RECEIVED: "Получено",
  SHORT: "Не будет поставлено",
  CANCELLED: "Заказ отменён",
});
/** A purchased line as the repair sees it. */
export const REPAIR_PURCHASE_STATUSES = purchases.codes;
/**
 * These are the labels, despite the name; the codes are in REPAIR_PURCHASE_STATUSES.
 */
export const REPAIR_PURCHASE_STATES = purchases.labels;

/**
 * Decides whether an offer may have a delivery price: SEPARATE requires one, INCLUDED refuses even
 * 0.
 */
const deliveryCosts = codes({
  INCLUDED: "Цена с учётом доставки",
  BUYER: "Доставка за счёт покупателя",
  SEPARATE: "Доставка отдельной строкой",
});
export const PART_DELIVERY_COSTS = deliveryCosts.codes;
export const PART_DELIVERY_COST_LABELS = deliveryCosts.labels;
export const PART_DELIVERY_COST_CHOICES = deliveryCosts.choices;

const availabilities = codes({ STOCK: "Со склада", ORDER: "Под заказ" });
export const PART_OFFER_AVAILABILITIES = availabilities.codes;
export const PART_OFFER_AVAILABILITY_LABELS = availabilities.labels;
export const PART_OFFER_AVAILABILITY_CHOICES = availabilities.choices;

/**
 * Must agree with the offer line's analog article: ANALOG without one is refused, and so is
 * ORIGINAL with one.
 */
const origins = codes({ ORIGINAL: "Оригинал", ANALOG: "Аналог" });
export const PART_OFFER_ORIGINS = origins.codes;
export const PART_OFFER_ORIGIN_LABELS = origins.labels;
export const PART_OFFER_ORIGIN_CHOICES = origins.choices;

/**
 * APPROVED stands for consent and payment together; no code here means approval alone.
 */
const approvals = codes({
  PENDING: "Ждёт решения заказчика",
  APPROVED: "Заказчик утвердил и оплачивает",
  REJECTED: "Заказчик отклонил",
});
export const CUSTOMER_APPROVALS = approvals.codes;
export const CUSTOMER_APPROVAL_LABELS = approvals.labels;

/**
 * PENDING and REJECTED are also codes of a customer's approval, with other texts, so labels must
 * come from the matching set.
 */
const shopStatuses = codes({
  PENDING: "На проверке у КАЛВОР",
  CONFIRMED: "Подтверждён — запросы цен по вашим маркам приходят",
  REJECTED: "Отклонён",
});
export const PARTS_SHOP_STATUSES = shopStatuses.codes;
export const PARTS_SHOP_STATUS_LABELS = shopStatuses.labels;

/** The days that an own supplier's figures cover. */
export const SUPPLIER_CONTACT_STATS_DAYS = 90;
/** How many past purchases of an article are remembered. */
export const PRICE_HISTORY_LIMIT = 5;
