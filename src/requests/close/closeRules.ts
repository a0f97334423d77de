import { computeTotals, laborRateForTotal, type Totals, toKopecks, type VatRate } from "@/model/money/money";
import type { RequestDetail, RequestPart } from "@/model/requests/requestDetail";
import type { PricingPayload } from "@/model/requests/reviewBodies";
import { readNumber } from "@/model/text/decimals";

/** The typed prices. */
export interface ClosePriceForm {
  /** Per unit, by the part's id. */
  prices: Readonly<Record<string, string>>;
  /** Per norm hour. Empty: labour is not charged. */
  laborRate: string;
}

/** A line that the act gets beside the request's own parts, as typed. */
export interface AddedPartLine {
  key: string;
  name: string;
  article: string;
  quantity: string;
  unit: string;
  price: string;
  /** None for a line that is not from the catalog. */
  partId?: string;
}

/** The typed works. */
export interface CloseWorkForm {
  hours: string;
  report: string;
  /** By the part's id. */
  quantities: Readonly<Record<string, string>>;
  /** The ids of the parts taken out of the act. */
  removed: readonly string[];
  added: readonly AddedPartLine[];
}

type Part = Pick<RequestPart, "id" | "name" | "article" | "quantity" | "unit">;

/**
 * Reads a price, a quantity or hours: null for an empty text, not-a-number for one that can't be read. A third
 * decimal can't: the amount would no longer be the one that was typed.
 */
export function parsePrice(text: string): number | null {
  const price = readNumber(text, { form: /^\d+(\.\d{1,2})?$/ });
  return price === undefined ? Number.NaN : price;
}

/** Nothing also for a text that can't be read. */
function amountOf(text = ""): number | null {
  const amount = parsePrice(text);
  return Number.isNaN(amount) ? null : amount;
}

/** Without a readable quantity the part keeps its own. */
const quantityOf = (part: Part, work?: CloseWorkForm) => amountOf(work?.quantities[part.id]) || part.quantity;

function keptParts<P extends Part>(parts: readonly P[], work?: CloseWorkForm): P[] {
  return parts.filter(({ id }) => !work?.removed.includes(id));
}

/** The new lines that have a name and a quantity. */
function newLines(work?: CloseWorkForm) {
  return (work?.added ?? []).flatMap(({ name, article, quantity, unit, price, partId }) => {
    const amount = amountOf(quantity);
    if (!name.trim() || !amount) return [];
    const line = {
      name: name.trim(),
      article: article.trim() || null,
      quantity: amount,
      unit: unit.trim() || "шт",
      unitPrice: amountOf(price),
    };
    return [partId ? { ...line, partId } : line];
  });
}

/** The lines and the hours that the act is made of. Without the works: those of the request. */
export function closeInputs(
  parts: readonly Part[],
  hours: number,
  { prices }: ClosePriceForm,
  work?: CloseWorkForm,
) {
  const lines = keptParts(parts, work).map((part) => ({
    name: part.name,
    article: part.article,
    quantity: quantityOf(part, work),
    unit: part.unit,
    unitPrice: amountOf(prices[part.id]),
  }));
  return { parts: [...lines, ...newLines(work)], hours: amountOf(work?.hours) ?? hours };
}

export function closeTotals(
  parts: readonly Part[],
  hours: number,
  prices: ClosePriceForm,
  vatRate: VatRate,
  work?: CloseWorkForm,
): Totals {
  return computeTotals({
    ...closeInputs(parts, hours, prices, work),
    laborRate: amountOf(prices.laborRate),
    vatRate,
  });
}

type OwnReport = Pick<RequestDetail, "engineerHours" | "engineerReport">;

/** What is sent before closing: beside the rates only what differs from the request. */
export function buildPricingPayload(
  parts: readonly Part[],
  prices: ClosePriceForm,
  vatRate: VatRate,
  work?: CloseWorkForm,
  own: OwnReport = { engineerHours: null, engineerReport: null },
): PricingPayload {
  const hours = amountOf(work?.hours);
  const report = work?.report.trim();
  const removed = parts.filter(({ id }) => work?.removed.includes(id));
  return {
    laborRate: amountOf(prices.laborRate),
    vatRate,
    ...(hours && hours !== own.engineerHours && { engineerHours: hours }),
    ...(report !== undefined && report !== (own.engineerReport ?? "").trim() && { engineerReport: report }),
    parts: [
      ...removed.map(({ id }) => ({ id, remove: true as const })),
      ...keptParts(parts, work).map((part) => {
        const quantity = quantityOf(part, work);
        const line = { id: part.id, unitPrice: amountOf(prices.prices[part.id]) };
        return quantity === part.quantity ? line : { ...line, quantity };
      }),
      ...newLines(work),
    ],
  };
}

/** The labour rate that comes closest to an agreed total. The platform's rule: the app does not offer it. */
export function fitRateToPrice(
  total: number,
  parts: readonly Part[],
  requestHours: number,
  prices: ClosePriceForm,
  vatRate: VatRate,
  work?: CloseWorkForm,
): { rate: number; hours: number; diffKopecks: number } | null {
  const inputs = closeInputs(parts, requestHours, prices, work);
  const rate = laborRateForTotal({ total, ...inputs, vatRate });
  if (rate === null) return null;
  const fitted = computeTotals({ ...inputs, laborRate: rate, vatRate });
  return { rate, hours: inputs.hours, diffKopecks: fitted.total - toKopecks(total) };
}
