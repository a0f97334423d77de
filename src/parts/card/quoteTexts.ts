/*
 * Turns a price request, its invitations and its offers into the Russian texts and rows that a
 * screen shows. Nothing here fetches or changes data: each function takes a record, picks the
 * fields it needs and returns a string, a list of rows or a label with a value. Optional parts are
 * written as conditions, so a part that doesn't apply stays in its place as a falsy entry in
 * dots() or in the row list. Codes become words through the label tables of the model.
 */
import {
  CUSTOMER_APPROVAL_LABELS,
  PART_DELIVERY_COST_LABELS,
  PART_DELIVERY_LABELS,
  PART_OFFER_STATUS_LABELS,
  PART_QUOTE_STATUS_LABELS,
} from "@/model/parts/quoteCodes";
import type {
  PartOffer,
  PartOfferLine,
  PartQuote,
  PartQuoteLine,
  QuoteInvite,
} from "@/model/parts/quoteRecords";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import type { Line } from "@/ui/Lines";
import { machineText } from "../machineText";
import { amountText } from "../offerRules";
import {
  responseSpeedText,
  similarDeliveryQualityText,
  supplierDeliveryQualityText,
} from "../supplierFigures";

// What the buyer reads of a price request and its offers.

function deliveryText({ kind, address, pickupBy, receiver }: PartQuote["delivery"]): string {
  // With PICKUP, any pickupBy other than CUSTOMER, a missing one included, reads as the service
  // collecting the parts.
  return dots(
    PART_DELIVERY_LABELS[kind] + (address ? `: ${address}` : ""),
    kind === "PICKUP" && `забирает ${pickupBy === "CUSTOMER" ? "заказчик" : "сервис"}`,
    receiver && `примет ${receiver.fullName}`,
  );
}

/**
 * Keyed by the approval code, so a new code needs a tone here too. The const assertion keeps the
 * tones as literals rather than plain strings, as a row's tone expects.
 */
const APPROVAL_TONES = { PENDING: "warn", APPROVED: "safe", REJECTED: "crit" } as const;

export function headLines(quote: PartQuote): Line[] {
  const { status, city, request, target, toAll, delivery, customer } = quote;
  return [
    dots(
      PART_QUOTE_STATUS_LABELS[status],
      `доставка в ${city}`,
      request && `заявка ${request.number}`,
      target && `адресно: ${target.name}`,
      toAll && "поставщиков марки нет — запрос видят все поставщики города",
    ),
    { text: deliveryText(delivery), kind: "secondary" },
    customer && {
      text: dots(
        CUSTOMER_APPROVAL_LABELS[customer.approval],
        customer.name,
        customer.rejectReason && `«${customer.rejectReason}»`,
      ),
      tone: APPROVAL_TONES[customer.approval],
    },
  ];
}

/** Whether an own supplier has answered, and whether his invitation reached him. */
export function inviteText({ answered, email, emailedAt, emailError }: QuoteInvite): string {
  // The order of the checks matters: a letter that went out wins over a recorded error, and an
  // error wins over a missing address. With an address but neither a letter nor an error, the
  // second part is false and only the answer is told.
  return dots(
    answered ? "ответил — предложение ниже" : "ещё не ответил",
    emailedAt ? `письмо ушло на ${email}` : emailError ? "письмо не ушло" : !email && "без почты",
  );
}

/** Sent to an own supplier, who answers on the web site. */
export const invitationText = (quote: PartQuote, link: string): string =>
  `Запрос цен ${quote.number}: ${machineText(quote)}, ${quote.lines.length} поз. Ответить ценой и сроком: ${link}`;

/**
 * The caller has to rule out a missing deadline first. Any source but REPAIR is told as the day
 * the parts are needed.
 */
export function deadlineText({ on, source }: NonNullable<PartQuote["offerDeadline"]>): string {
  return `${source === "REPAIR" ? "Ремонт" : "Запчасти нужны"} к ${formatIsoDate(on)}`;
}

/** How the supplier has answered and delivered so far. */
export function supplierLines({ viaLink, supplierStats, deliveryQuality }: PartOffer): Line[] {
  // Each figure may be missing; the map below passes a falsy text on as it is instead of wrapping
  // it in a row.
  const figures = [
    responseSpeedText(supplierStats),
    deliveryQuality && supplierDeliveryQualityText(deliveryQuality),
    similarDeliveryQualityText(deliveryQuality),
  ];
  return [
    viaLink && { text: "Мой поставщик, по ссылке", kind: "secondary" },
    ...figures.map((text): Line => text && { text, kind: "caption" }),
  ];
}

export function termLines({ status, deliveryDays, deliveryPrice, deliveryFit }: PartOffer): Line[] {
  // Only a null or undefined delivery price reads as included in the price; 0 is shown as an
  // amount.
  return [
    {
      text: dots(
        PART_OFFER_STATUS_LABELS[status],
        `срок ${deliveryDays} дн.`,
        `доставка ${deliveryPrice == null ? "в цене" : amountText(deliveryPrice)}`,
      ),
      kind: "secondary",
    },
    deliveryFit && {
      text: dots(
        deliveryFit.fits ? "Успевает к сроку" : "Позже нужной даты",
        `${formatIsoDate(deliveryFit.estimatedOn)} при заказе сегодня`,
      ),
      kind: "secondary",
      tone: deliveryFit.fits ? "safe" : "warn",
    },
  ];
}

/** A part as the supplier offers it, and its price. */
export function offeredPart({ article, unit }: PartQuoteLine, offered: PartOfferLine | undefined) {
  // A line that the supplier left out arrives as undefined; the empty object then makes every
  // field undefined, so the value reads "нет" and the label is the asked article alone. A price of
  // 0 still counts as a price.
  const { price, analogArticle, analogCompatibility } = offered ?? {};
  // The text begins with a space because it is glued to the article: "A1" with the analog "B2"
  // gives "A1 → аналог B2". Compatibility is told only together with an analog.
  const analog = analogArticle && dots(` → аналог ${analogArticle}`, analogCompatibility);
  return {
    label: article + (analog ?? ""),
    value: price == null ? "нет" : `${amountText(price)} / ${unit}`,
  };
}

export function sumLines(offer: PartOffer, asked: number): Line[] {
  const { total, priced, deliveryCostMode, comment } = offer;
  // Here `asked` is the number of lines requested: 3 priced of 5 adds "не все позиции: 3 из 5",
  // while 5 of 5 adds nothing.
  return [
    dots(`Итого ${amountText(total)}`, priced < asked && `не все позиции: ${priced} из ${asked}`),
    deliveryCostMode && { text: PART_DELIVERY_COST_LABELS[deliveryCostMode], kind: "secondary" },
    comment,
  ];
}
