/*
 * Builds the texts for the seller's overview: a row per price request, the state of the shop
 * application and the month's tiles. Each function maps a record to plain display data, and the
 * components only draw it. Optional facts are passed to dots as false or empty values, so a
 * missing one leaves no gap or stray separator.
 */
import { formatRub } from "@/model/money/roubles";
import type { MarketMonthSummary, MarketQuoteItem, PartsShopApplication } from "@/model/parts/marketRecords";
import {
  PART_OFFER_STATUS_LABELS,
  PART_ORDER_STATUS_LABELS,
  PARTS_SHOP_STATUS_LABELS,
} from "@/model/parts/quoteCodes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import { machineText } from "../machineText";
import type { QuoteRowTexts } from "../QuoteRow";
import { responseHoursText } from "../supplierFigures";

/** What a price request shows in the seller's list. */
export function marketRow(quote: MarketQuoteItem): QuoteRowTexts {
  // The order speaks before the offer, and the offer before "не отвечали": an ACCEPTED offer with
  // a SHIPPED order reads as shipped. The tone looks at the offer alone, so it warns just while
  // the seller has not answered.
  const { number, createdAt, city, lines, addressed, toAll, priceMatches, myOffer, order } = quote;
  // The matches are compared with 0 so that the value passed on is false and not the number 0. The
  // offer's total is rounded to whole roubles, 99.5 to 100.
  return {
    title: machineText(quote),
    state: order
      ? PART_ORDER_STATUS_LABELS[order.status]
      : myOffer
        ? PART_OFFER_STATUS_LABELS[myOffer.status]
        : "не отвечали",
    tone: myOffer ? "safe" : "warn",
    facts: dots(
      number,
      formatDate(createdAt),
      city,
      `${lines.length} поз.`,
      addressed && "адресно вам",
      toAll && "не ваша марка",
      priceMatches > 0 && `есть в прайсе: ${priceMatches} поз.`,
      myOffer && `${formatNumber(Math.round(myOffer.total))} ₽`,
    ),
    isMarked: addressed,
  };
}

/**
 * Its keys have to cover the statuses an application can have, since shopLines looks the tone up
 * directly.
 */
const SHOP_TONES = { CONFIRMED: "safe", REJECTED: "crit", PENDING: "warn" } as const;

/** Where the company's application to sell parts stands. */
export function shopLines({ status, rejectReason, brands, cities, decidedAt }: PartsShopApplication): Line[] {
  // The dash belongs to the reason, so a status without one ends cleanly. The reason is used only
  // together with a status.
  const reason = rejectReason ? ` — ${rejectReason}` : "";
  // Joining an empty list gives an empty text, which is why no brands reads as "любые" and no
  // cities as "везде".
  return [
    status
      ? { text: PARTS_SHOP_STATUS_LABELS[status] + reason, tone: SHOP_TONES[status] }
      : "Продаёте запчасти, но не дилер марки? После проверки КАЛВОР запросы цен по вашим маркам будут приходить сюда.",
    {
      text: dots(
        `Марки: ${brands.join(", ") || "любые"}`,
        `города: ${cities.join(", ") || "везде"} (в профиле исполнителя)`,
        decidedAt && formatDate(decidedAt),
      ),
      kind: "caption",
    },
  ];
}

/** The month's figures, each over what it counts. */
export function monthTiles(summary: MarketMonthSummary): { value: string; label: string }[] {
  // A share of 0 is still shown, as only null and undefined are left out: 3 answers at 60 give "3
  // · 60 %", and without a share just "3".
  const { quotes, answered, answeredPercent, chosen, turnover, medianHours } = summary;
  const tiles = [
    { value: formatNumber(quotes), label: "запросов пришло" },
    {
      value: dots(formatNumber(answered), answeredPercent != null && `${answeredPercent} %`),
      label: "ответили",
    },
    { value: formatNumber(chosen), label: "выбрали вас" },
    { value: formatRub(turnover), label: "оборот с НДС" },
  ];
  // Added last and only if there is a median, so the summary has four tiles or five. A median of 0
  // hours still gets its tile.
  if (medianHours != null) tiles.push({ value: responseHoursText(medianHours), label: "ответ обычно через" });
  return tiles;
}
