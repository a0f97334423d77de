/*
 * Turns the dashboard's records into what is shown: tiles for the totals, and pairs of label and
 * value for the blocks. The functions are pure, and the order they return is the order on the
 * screen. Null and 0 are kept apart: null is an unknown value, which becomes a dash or drops out
 * of its text, while 0 is a real figure that a rule may print or use to leave a row out.
 */
import { averageText } from "@/model/exchange/ratings";
import { formatRub } from "@/model/money/roubles";
import { formatHours, formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { Palette } from "@/ui/palettes";
import type { DashboardMetrics, DashboardParts, RatingsSummary } from "./dashboardRecords";

/** What a figure is, and the figure. */
export type Figure = readonly [label: string, value: string];

/**
 * A count of 1 with 50 gives "1 · 50 %", and with null just "1". The comparison is with null
 * because a share of 0 must still be printed.
 */
const share = (count: number, percent: number | null) =>
  dots(String(count), percent !== null && `${percent} %`);

interface DashboardTile {
  label: string;
  value: number | string;
  /**
   * A key of the palette instead of a colour, so the rules need no theme; the screen looks the
   * colour up.
   */
  accent: keyof Palette;
}

/**
 * In percent; the bound itself counts as good.
 */
const GOOD_ON_TIME = 80;

/**
 * The order matters: the screen pairs the tiles by position.
 */
export function dashboardTiles({ totals, onTimePercent: onTime }: DashboardMetrics): DashboardTile[] {
  return [
    { label: "Создано", value: totals.created, accent: "blaze" },
    { label: "Закрыто", value: totals.closed, accent: "safe" },
    { label: "Сейчас в работе", value: totals.active, accent: "blaze" },
    {
      label: "Закрыто в срок",
      value: onTime === null ? "—" : `${onTime} %`,
      accent: onTime === null || onTime >= GOOD_ON_TIME ? "safe" : "warn",
    },
  ];
}

/**
 * Statuses with no requests are dropped. If none is left the result is empty, and the screen puts
 * a sentence in place of the rows.
 */
export const statusFigures = ({ byStatus }: DashboardMetrics): Figure[] =>
  byStatus.filter(({ count }) => count > 0).map(({ label, count }) => [label, String(count)]);

/** The company's requests on the exchange, then its work for others. */
export function exchangeFigures(exchange: NonNullable<DashboardMetrics["exchange"]>): Figure[] {
  const { published, awarded, avgHoursToAward, contractTotal, returned } = exchange;
  const { offersSent, offersWon, wonTotal } = exchange;
  const given: Figure[] = [
    ["Передано / отдано", `${published} / ${awarded}`],
    ["Исполнитель найден за", formatHours(avgHoursToAward)],
    ["По договорённостям", formatRub(contractTotal)],
    ["Возвращали на доработку", String(returned)],
  ];
  const taken: Figure[] = [
    ["Откликов / выбрали нас", `${offersSent} / ${offersWon}`],
    ["Взяли работ на", formatRub(wonTotal)],
  ];
  // Each side depends on its own first step, published requests or sent offers. A company that has
  // only sent offers gets two rows, one that has done both gets six, and one that has done neither
  // gets none.
  return [...(published > 0 ? given : []), ...(offersSent > 0 ? taken : [])];
}

export function partsFigures(parts: DashboardParts): Figure[] {
  const { quotes, ordered, firstOfferMedianHours: firstOffer, savings, needs, needsResolved } = parts;
  // Figures that have nothing to tell stand as false until the end, which keeps the order readable
  // in one place. The savings and the needs don't depend on there being quotes. The median is
  // compared with null, so 0 hours would still be shown.
  const figures: (Figure | false)[] = [
    ...(quotes > 0
      ? [
          ["Запросов цен", String(quotes)] as const,
          ["С предложениями", share(parts.withOffers, parts.withOffersPercent)] as const,
          firstOffer !== null && (["Первое предложение обычно через", formatHours(firstOffer)] as const),
          ["Заказано", share(ordered, parts.orderedPercent)] as const,
          ordered > 0 && (["На сумму с НДС", formatRub(parts.orderedTotal)] as const),
          ...parts.suppliers.map(
            ({ name, orders, total }) => [name, dots(`${orders} зак.`, formatRub(total))] as const,
          ),
        ]
      : []),
    savings.orders > 0 && [
      `Экономия на выборе (${savings.orders} заказ.)`,
      `${formatNumber(savings.total)} ₽`,
    ],
    needs > 0 && ["Инженеры просили / решено", `${needs} / ${needsResolved}`],
  ];
  // Comparing with false also narrows the element type to Figure, so no cast is needed.
  return figures.filter((figure) => figure !== false);
}

/**
 * Caps only the low ratings; the engineers are listed in full.
 */
const SHOWN_LOW_RATINGS = 3;

/**
 * Nothing is sorted here: the low ratings shown are the first three in the order the record gives
 * them.
 */
export function ratingFigures(ratings: RatingsSummary): Figure[] {
  const { closed, rated, average, ratedShare, engineers, recentLow } = ratings;
  return [
    ["Средняя из 5", average === null ? "—" : averageText(average)],
    ["Оценили из закрытых", dots(`${rated} из ${closed}`, ratedShare !== null && `${ratedShare} %`)],
    ...engineers.map(
      (engineer): Figure => [engineer.fullName, dots(averageText(engineer.average), `${engineer.rated} оц.`)],
    ),
    ...recentLow
      .slice(0, SHOWN_LOW_RATINGS)
      .map(({ number, comment, score }): Figure => [dots(number, comment), `${score} из 5`]),
  ];
}
