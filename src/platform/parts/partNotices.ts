/*
 * Builds the Russian titles and bodies of notices about price requests, orders, pickup, payment
 * and parts shops. Each entry is a pure function from a few facts to a title and a body; it sends
 * nothing and keeps no state, so the caller picks the entry and the recipient. Optional facts
 * bring their own punctuation with them, so that a missing one leaves no stray comma, colon or
 * dash.
 */
import type { PartOrder } from "@/model/parts/quoteRecords";
import { russianNumber } from "@/model/text/russianNumber";
import { shipMethodText } from "@/parts/orderTexts";

// What the platform tells buyers, suppliers and customers about price requests and orders.

interface Notice {
  title: string;
  body: string;
}

/**
 * The builders take Pick or Omit of this shape, so a caller supplies no more than the text uses.
 */
interface Quote {
  number: string;
  brand: string;
  model: string | null;
  city: string;
  /** It went to every supplier of the city. */
  toAll: boolean;
  /** How many. */
  lines: number;
}

/**
 * Enough for notices that mention a price request or an order by nothing but its number.
 */
type Numbered = Pick<Quote, "number">;
type Shipment = Pick<PartOrder, "waybill" | "shipMethod" | "carrier" | "trackNumber">;

export const partQuoteTexts = {
  // `toAll` chooses the advice: when every supplier of the city was already asked, the buyer is
  // told to clarify the lines or to phone, otherwise to widen the request to the whole city.
  noOffers: ({ number, brand, city, toAll }: Omit<Quote, "lines" | "model">): Notice => ({
    title: `Нет предложений по ${number}`,
    body: toAll
      ? `Сутки без ответа: поставщики ${city} не прислали цену на ${brand}. Уточните позиции или запросите по телефону`
      : `Сутки без ответа поставщиков ${brand}. «Отправить всем поставщикам города» — в запросе`,
  }),
  // The model follows the brand after a space and disappears together with that space when it is
  // null or empty.
  newQuote: ({ number, brand, model, city, lines }: Omit<Quote, "toAll">): Notice => ({
    title: `Запрос цены ${number}: ${brand}${model ? ` ${model}` : ""}, ${city}`,
    body: `${lines} поз. — ответьте ценой и сроком в «Запчасти — продажи»`,
  }),
  // No-break spaces in the formatted number are replaced by ordinary ones, so the body holds plain
  // text that can be searched and compared as typed.
  newOffer: ({ number }: Numbered, supplier: string, total: number, days: number): Notice => ({
    title: `Предложение по ${number}: ${supplier}`,
    body: `${russianNumber(total, 3).replaceAll("\u00A0", " ")} ₽, срок ${days} дн.`,
  }),
  // Waybill and shipping method are both optional. Empty ones are filtered out before joining, so
  // no comma is left over. With neither, the join gives an empty string, not null, which is why
  // `||` and not `??` brings in the prompt to mark the receipt.
  shipped: ({ number }: Numbered, supplier: string, shipment: Shipment): Notice => ({
    title: `Заказ ${number} отгружен: ${supplier}`,
    body:
      [shipment.waybill && `накладная ${shipment.waybill}`, shipMethodText(shipment)]
        .filter(Boolean)
        .join(", ") || "Отметьте «Получено», когда придёт",
  }),
  /** To whoever receives the parts at the site. */
  toSite: ({ number }: Numbered, supplier: string, shipment: Omit<Shipment, "waybill">): Notice => {
    // Kept in a variable because it is both tested and printed: without a shipping text the dash
    // before it goes too.
    const shipped = shipMethodText(shipment);
    return {
      title: `Запчасти едут к вам на объект: ${supplier}`,
      body: `Заказ ${number}${shipped ? ` — ${shipped}` : ""}. Пришли — «Получил на объекте» в заявке`,
    };
  },
  // `partial` adds to the title that not everything came. The body stays the same either way,
  // apart from the request's number, which is left out when null.
  siteReceived: (
    { number }: Numbered,
    receiver: string,
    requestNumber: string | null,
    partial: boolean,
  ): Notice => ({
    title: `${receiver} принял заказ ${number} на объекте${partial ? " — не весь" : ""}`,
    body: `Позиции — в запчастях заявки${requestNumber ? ` ${requestNumber}` : ""}, без склада; цену в акт поставьте при закрытии`,
  }),
  // `partial` is false by default, so a caller that passes just the order announces a complete
  // receipt. The flag switches title and body together.
  received: ({ number }: Numbered, partial = false): Notice => ({
    title: `Заказ ${number} ${partial ? "получен частично" : "получен покупателем"}`,
    body: partial
      ? "Часть позиций оприходована; остальное покупатель ждёт"
      : "Позиции оприходованы на склад покупателя",
  }),
  // The caller words the body; only the title is fixed here.
  returned: ({ number }: Numbered, body: string): Notice => ({ title: `Возврат по заказу ${number}`, body }),
  cancelled: ({ number }: Numbered): Notice => ({
    title: `Заказ ${number} отменён покупателем`,
    body: "Отгружать не нужно",
  }),
  chosen: ({ number }: Numbered): Notice => ({
    title: `Выбрали ваше предложение по ${number}`,
    body: "Контакты покупателя — в карточке запроса. Свяжитесь, чтобы согласовать счёт и отгрузку",
  }),
};

/** About parts that a contractor picked for a customer's request. */
export const customerPartTexts = {
  // Two numbers meet here: `requestNumber` is the customer's service request and goes into the
  // title, `number` is the price request and stands in brackets in the body. `offers` is a count.
  toCustomer: ({ number }: Numbered, contractor: string, requestNumber: string, offers: number): Notice => ({
    title: `Запчасти на утверждение: заявка ${requestNumber}`,
    body: `${contractor} подобрал запчасти (${number}), предложений: ${offers}. Утвердите — оплата поставщику напрямую по его счёту`,
  }),
  approved: ({ number }: Numbered, customer: string, supplier: string): Notice => ({
    title: `${customer} утвердил запчасти по ${number}`,
    body: `Заказ у ${supplier}, счёт — заказчику. Когда привезут — «Получено» в запросе, позиции встанут в заявку как запчасти заказчика`,
  }),
  // The reason goes in as it was typed, and the template adds the full stop after it.
  rejected: ({ number }: Numbered, customer: string, reason: string): Notice => ({
    title: `${customer} отклонил запчасти по ${number}`,
    body: `Причина: ${reason}. Можно отправить снова или заказать самим`,
  }),
};

export const partPickupTexts = {
  // Supplier and address may each be null and then vanish with their colon or dash. The payment
  // sentence is present in both cases, and for an unpaid order it asks to check with the supplier
  // before the handover.
  ready: ({ number }: Numbered, supplier: string | null, address: string | null, paid: boolean): Notice => ({
    title: `Запчасти готовы к самовывозу${supplier ? `: ${supplier}` : ""}`,
    body: `Заказ ${number}${address ? ` — забрать: ${address}` : ""}. ${paid ? "Оплачено" : "Не оплачено — уточните у поставщика перед выдачей"}`,
  }),
  // Reports the buyer's word alone, so the seller is asked to check that the money came and to
  // confirm it; `confirmed` below is the text for that second step.
  paid: ({ number }: Numbered, buyer: string): Notice => ({
    title: `Заказ ${number}: покупатель отметил оплату`,
    body: `${buyer} сообщил об оплате. Проверьте поступление и нажмите «Оплата получена».`,
  }),
  confirmed: ({ number }: Numbered, supplier: string): Notice => ({
    title: `Заказ ${number}: ${supplier} получил оплату`,
    body: "Оплата подтверждена поставщиком",
  }),
};

/** To a seller who asked to be a parts shop. */
export const partsShopTexts = {
  confirmed: (): Notice => ({
    title: "Магазин запчастей подтверждён",
    body: "Запросы цен по вашим маркам в ваших городах теперь приходят в «Запчасти — продажи»",
  }),
  // As with a rejected set of parts, the reason is put in unchanged and followed by the way to try
  // again.
  rejected: (reason: string): Notice => ({
    title: "Магазин запчастей не подтверждён",
    body: `Причина: ${reason}. Исправьте и отправьте снова в «Запчасти — продажи»`,
  }),
};
