import type { Question } from "@/device/dialogType";
import { round2 } from "@/model/money/rounding";
import { PART_OFFER_AVAILABILITY_LABELS, PART_OFFER_ORIGIN_LABELS } from "@/model/parts/quoteCodes";
import type { PartOffer, PartOfferLine, PartOrder, PartQuoteLine } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots, plural } from "@/model/text/texts";

/** Amounts on the cards of price requests: "12 500.5 ₽". */
export const amountText = (roubles: number | null | undefined): string =>
  roubles == null ? "—" : `${formatNumber(round2(roubles))} ₽`;

type PricedLine = Pick<PartOfferLine, "quoteLineId" | "price">;

/** The sum of what has a price, with the delivery, and how many lines that is. */
export function offerTotal(
  offerLines: readonly PricedLine[],
  quoteLines: readonly Pick<PartQuoteLine, "id" | "quantity">[],
  deliveryPrice: number | null | undefined,
): { total: number; priced: number } {
  let total = deliveryPrice ?? 0;
  let priced = 0;
  for (const { quoteLineId, price } of offerLines) {
    const asked = quoteLines.find(({ id }) => id === quoteLineId);
    if (price == null || !asked) continue;
    total += price * asked.quantity;
    priced += 1;
  }
  return { total: round2(total), priced };
}

interface OfferComparison {
  /** How many offers have everything. */
  full: number;
  average: number;
  /** Against the average; below 0 the order is dearer. */
  saved: number;
  /** Where there is a cheaper one. */
  cheapest: { name: string; total: number } | null;
}

/** The order against the offers that have everything. */
export function offerComparison(quote: {
  lines: readonly unknown[];
  offers: readonly Pick<PartOffer, "status" | "expired" | "priced" | "total" | "supplier">[];
  order?: Pick<PartOrder, "total"> | null;
}): OfferComparison | null {
  const { lines, offers, order } = quote;
  const chosen = offers.find(({ status }) => status === "ACCEPTED");
  if (!chosen || order?.total == null) return null;
  const full = offers.filter(
    ({ status, expired, priced }) =>
      status !== "WITHDRAWN" && (status === "ACCEPTED" || !expired) && priced === lines.length,
  );
  if (full.length < 2 || !full.includes(chosen)) return null;
  const mean = full.reduce((sum, { total }) => sum + total, 0) / full.length;
  const { supplier, total } = full.reduce((best, offer) => (offer.total < best.total ? offer : best));
  return {
    full: full.length,
    average: Math.round(mean),
    saved: Math.round(mean - order.total),
    cheapest: total < order.total ? { name: supplier.name, total } : null,
  };
}

export function offerComparisonText(
  { full, saved, cheapest }: OfferComparison,
  rub: (amount: number) => string,
): string {
  const against =
    saved === 0
      ? "По средней цене"
      : `${saved > 0 ? "Дешевле" : "Дороже"} средней цены на ${rub(Math.abs(saved))}`;
  const offers = plural(full, "полного предложения", "полных предложений", "полных предложений");
  return dots(
    `${against} (из ${full} ${offers})`,
    cheapest ? `самое дешёвое полное — ${cheapest.name}, ${rub(cheapest.total)}` : "выбрано самое дешёвое",
  );
}

export type OfferTerms = Pick<PartOffer, "total" | "deliveryDays" | "previousTerms"> & {
  /** Some readers of an offer don't get it; theirs shows no change of it. */
  deliveryPrice?: number | null;
  lines: readonly Pick<PartOfferLine, "quoteLineId" | "price" | "analogArticle">[];
};

/** What a supplier changed in his offer. */
export function partOfferTermChanges(
  offer: OfferTerms,
  quoteLines: readonly Pick<PartQuoteLine, "id" | "article">[],
): string[] {
  const { previousTerms: previous, total, deliveryDays, deliveryPrice } = offer;
  if (!previous) return [];
  const changes: string[] = [];
  const compare = (what: string, before: number, after: number, unit: string) => {
    if (before !== after) changes.push(`${what} ${formatNumber(before)} → ${formatNumber(after)} ${unit}`);
  };
  compare("Сумма", previous.total, total, "₽");
  compare("Поставка", previous.deliveryDays, deliveryDays, "дн.");
  if (deliveryPrice !== undefined) compare("Доставка", previous.deliveryPrice ?? 0, deliveryPrice ?? 0, "₽");
  for (const { id, article } of quoteLines) {
    const [before, after] = [previous.lines, offer.lines].map((lines) =>
      offeredText(lines.find(({ quoteLineId }) => quoteLineId === id)),
    );
    if (before !== after) changes.push(`${article} · ${before} → ${after}`);
  }
  return changes;
}

function offeredText(line: Pick<PartOfferLine, "price" | "analogArticle"> | undefined): string {
  const price = line?.price == null ? "нет в наличии" : `${formatNumber(line.price)} ₽`;
  return line?.analogArticle ? `${price}, ${line.analogArticle}` : price;
}

export const partOfferLineTerms = ({
  availability,
  origin,
}: Pick<PartOfferLine, "availability" | "origin">): string =>
  dots(
    availability && PART_OFFER_AVAILABILITY_LABELS[availability],
    origin && PART_OFFER_ORIGIN_LABELS[origin],
  );

type Replaceable = Pick<PartQuoteLine, "id" | "article" | "workRequest">;
type Replacing = Pick<PartOfferLine, "quoteLineId" | "price" | "analogArticle" | "analogCompatibility">;

/** One replacement that the buyer agrees to when he takes an offer. */
export const replacementText = (
  { article, workRequest }: Replaceable,
  { analogArticle, analogCompatibility }: Replacing,
): string => dots(workRequest?.number, `${article} → ${analogArticle}`, analogCompatibility);

/** The parts that an offer replaces by analogs. */
export function offeredReplacements(
  offer: { lines: readonly Replacing[] },
  quoteLines: readonly Replaceable[],
): string[] {
  return offer.lines.flatMap((line) => {
    const asked = quoteLines.find(({ id }) => id === line.quoteLineId);
    return asked && line.price != null && line.analogArticle ? replacementText(asked, line) : [];
  });
}

/** Asked before an offer with analogs is taken; nothing to ask without them. */
export const replacementQuestion = (replacements: readonly string[]): Question | false =>
  replacements.length > 0 && {
    title: "Согласовать замену запчастей",
    text: replacements.join("\n"),
    yes: "Согласовать",
  };

/** The parts that an offer leaves out; empty when it has them all. */
export function missingParts(
  offer: { lines: readonly PricedLine[] },
  quoteLines: readonly Pick<PartQuoteLine, "id" | "name">[],
): string {
  const missing = quoteLines.filter(
    ({ id }) => offer.lines.find(({ quoteLineId }) => quoteLineId === id)?.price == null,
  );
  const names = missing.map(({ name }) => name).join(", ");
  return names && `Нет в предложении: ${names}. Их нужно заказать отдельно`;
}

/** Asked before an offer is taken that is not all that was asked for. */
export function choiceQuestion(
  offer: { lines: readonly Replacing[] },
  quoteLines: readonly (Replaceable & Pick<PartQuoteLine, "name">)[],
): Question | false {
  const missing = missingParts(offer, quoteLines);
  const replacements = offeredReplacements(offer, quoteLines);
  if (replacements.length > 0)
    return replacementQuestion(missing ? [...replacements, missing] : replacements);
  return !!missing && { title: "Выбрать не всё?", text: missing, yes: "Выбрать" };
}
