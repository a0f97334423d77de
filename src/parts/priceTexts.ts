import { toKopecks } from "@/model/money/money";
import { formatRub } from "@/model/money/roubles";
import type { ArticlePriceHint, OwnPriceHint, PriceHistoryEntry } from "@/model/parts/priceRecords";
import { russianNumber } from "@/model/text/russianNumber";
import { dots, plural } from "@/model/text/texts";

/** What the market asks for an article. */
export function priceHintText({ minPrice, suppliers, inStock, minDeliveryDays }: ArticlePriceHint): string {
  const hint = dots(
    `от ${formatRub(minPrice)}`,
    `у ${suppliers} ${plural(suppliers, "поставщика", "поставщиков", "поставщиков")}`,
    inStock > 0 && `в наличии у ${inStock}`,
    minDeliveryDays > 0 ? `срок от ${minDeliveryDays} дн.` : "со склада",
  );
  return `В прайсах: ${hint}`;
}

/** What an own supplier asks for it. */
export function ownPriceHintText({ name, price, stockQty, deliveryDays }: OwnPriceHint): string {
  return dots(
    `${name}: ${russianNumber(price, 3)} ₽`,
    stockQty != null && (stockQty > 0 ? `есть ${russianNumber(stockQty, 3)}` : "нет в наличии"),
    deliveryDays != null && (deliveryDays === 0 ? "со склада" : `${deliveryDays} дн.`),
  );
}

type DayMonth = (instant: string) => string;

/** What was paid for it before. */
export function priceHistoryText(entries: readonly PriceHistoryEntry[], dayMonth: DayMonth): string {
  const purchases = entries.map(({ orderedAt, supplier, price, unit, analogArticle, quoteNumber }) => {
    const analog = analogArticle ? `, аналог ${analogArticle}` : "";
    const bought = `${supplier}, ${russianNumber(price, 3)} ₽/${unit}${analog}`;
    return `${dayMonth(orderedAt)} — ${bought} (${quoteNumber})`;
  });
  return `Покупали: ${dots(...purchases)}`;
}

/** How a price compares with that of the last purchase; nothing when they are the same. */
export function priceVsLast(
  price: number,
  history: readonly Pick<PriceHistoryEntry, "price" | "orderedAt">[] | null | undefined,
  dayMonth: DayMonth,
): { percent: number; text: string } | null {
  const last = history?.[0];
  if (!last || last.price <= 0) return null;
  // In whole kopecks: in roubles 995 after 1000 is a little more than half a percent less.
  const before = toKopecks(last.price);
  const percent = Math.round(((toKopecks(price) - before) * 100) / before);
  if (percent === 0) return null;
  const sign = percent > 0 ? "+" : "−";
  return { percent, text: `${sign}${Math.abs(percent)} % к покупке ${dayMonth(last.orderedAt)}` };
}
