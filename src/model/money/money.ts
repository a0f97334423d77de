import { formatNumber } from "../text/numbers";
import { plural } from "../text/texts";

// Prices and rates are entered and sent in roubles; everything is computed in whole kopecks.

/** null is "no VAT", which is not the same as VAT at 0%. */
export const VAT_RATES = [22, 20, 10, 7, 5, 0, null] as const;
export type VatRate = (typeof VAT_RATES)[number];

/** Halves upward, also below zero. */
function roundHalfUp(value: number): number {
  return Math.floor(value + 0.5);
}

/** Four decimals first: 1.005 × 100 is 100.49999… in floating point, but half a kopeck on paper. */
function wholeKopecks(kopecks: number): number {
  return roundHalfUp(Number(kopecks.toFixed(4)));
}

export function toKopecks(roubles: number): number {
  return wholeKopecks(roubles * 100);
}

export function toRubles(kopecks: number): number {
  return kopecks / 100;
}

export function lineTotal(quantity: number, unitPrice: number): number {
  return wholeKopecks(quantity * unitPrice * 100);
}

export function laborTotal(hours: number, laborRate: number): number {
  return wholeKopecks(hours * laborRate * 100);
}

/** The VAT that comes on top of an amount. */
export function vatAmount(baseKopecks: number, vatRate: VatRate): number {
  return roundHalfUp((baseKopecks * (vatRate ?? 0)) / 100);
}

export interface PricedLine {
  quantity: number;
  /** In roubles; null for a part without a price. */
  unitPrice: number | null;
}

export interface TotalsInput {
  parts: readonly PricedLine[];
  hours: number;
  /** Roubles per hour; null when labour is not charged. */
  laborRate: number | null;
  vatRate: VatRate;
  /** Kopecks added before VAT. */
  extra?: number;
}

/** All amounts in kopecks. */
export interface Totals {
  materials: number;
  labor: number;
  subtotal: number;
  vat: number;
  total: number;
  /** Anything at all has a price. */
  hasPricing: boolean;
  unpricedParts: number;
}

export function computeTotals({ parts, hours, laborRate, vatRate, extra = 0 }: TotalsInput): Totals {
  let materials = 0;
  let unpricedParts = 0;
  for (const { quantity, unitPrice } of parts) {
    if (unitPrice == null) unpricedParts += 1;
    else materials += lineTotal(quantity, unitPrice);
  }
  const labor = laborRate == null ? 0 : laborTotal(hours, laborRate);
  const subtotal = materials + labor + extra;
  const vat = vatAmount(subtotal, vatRate);
  const hasPricing = materials > 0 || labor > 0 || extra > 0;
  return { materials, labor, subtotal, vat, total: subtotal + vat, hasPricing, unpricedParts };
}

/** All amounts in kopecks. */
export interface AgreedTotals {
  total: number;
  subtotal: number;
  vat: number;
  /** What the agreed price leaves without VAT and additions. */
  agreedBase: number;
  extra: number;
}

/** Splits an agreed price, which includes the VAT and the approved additions. */
export function agreedPriceTotals(
  priceRoubles: number,
  vatRate: VatRate,
  extraKopecks: number,
): AgreedTotals {
  const total = toKopecks(priceRoubles);
  const rate = vatRate ?? 0;
  const vat = roundHalfUp((total * rate) / (100 + rate));
  const subtotal = total - vat;
  return { total, subtotal, vat, agreedBase: subtotal - extraKopecks, extra: extraKopecks };
}

type MaybeNumber = number | null | undefined;

/** The first rate that is given; a rate of 0 counts. */
export function effectiveLaborRate(
  requestRate: MaybeNumber,
  clientRate: MaybeNumber,
  companyRate: MaybeNumber,
): number | null {
  return requestRate ?? clientRate ?? companyRate ?? null;
}

export function toVatRate(value: unknown): VatRate {
  return VAT_RATES.find((rate) => rate === value) ?? null;
}

/** The self-employed pay no VAT, whatever a request carries. */
export function effectiveVatRate(
  legalForm: string | null | undefined,
  requestRate: MaybeNumber,
  companyRate: MaybeNumber,
): VatRate {
  return legalForm === "SELF_EMPLOYED" ? null : toVatRate(requestRate ?? companyRate);
}

/** The rates to offer. 20% is out of use and stays only where it is already set. */
export function vatChoices(currentRate: MaybeNumber): VatRate[] {
  return VAT_RATES.filter((rate) => rate !== 20 || currentRate === 20);
}

export function vatLabel(rate: MaybeNumber): string {
  return rate == null ? "Без НДС" : `НДС ${rate}%`;
}

/** "−1 234,56" with a typographic minus and no-break spaces. */
export function formatMoney(kopecks: number): string {
  const amount = Math.abs(kopecks);
  const rest = String(amount % 100).padStart(2, "0");
  return `${kopecks < 0 ? "−" : ""}${formatNumber(Math.floor(amount / 100))},${rest}`;
}

export function formatMoneyWithCurrency(kopecks: number): string {
  return `${formatMoney(kopecks)} ₽`;
}

/** How far from the plain quotient a better rate is looked for, in kopecks per hour. */
const FIT_REACH = 50;

interface WantedTotal extends Pick<TotalsInput, "parts" | "hours" | "vatRate"> {
  /** In roubles, VAT included. */
  total: number;
}

/** The labour rate, in roubles per hour, that brings the total closest to the wanted one. */
export function laborRateForTotal({ total, parts, hours, vatRate }: WantedTotal): number | null {
  if (!(hours > 0)) return null;
  const target = toKopecks(total);
  const { materials } = computeTotals({ parts, hours: 0, laborRate: null, vatRate: null });
  const labor = roundHalfUp((target * 100) / (100 + (vatRate ?? 0))) - materials;
  if (labor <= 0) return null;

  const miss = (rate: number) =>
    Math.abs(computeTotals({ parts, hours, laborRate: toRubles(rate), vatRate }).total - target);
  const center = roundHalfUp(labor / hours);
  let best = center;
  for (let rate = Math.max(center - FIT_REACH, 1); rate <= center + FIT_REACH; rate += 1) {
    if (miss(rate) < miss(best)) best = rate;
  }
  return toRubles(best);
}

/** Tells by how many kopecks a fitted total misses the agreed price, and why. */
export function fitDifferenceNote(differenceKopecks: number, hours: number): string | null {
  if (differenceKopecks === 0) return null;
  const amount = Math.abs(differenceKopecks);
  const kopecks = plural(amount, "копейку", "копейки", "копеек");
  const direction = differenceKopecks < 0 ? "меньше" : "больше";
  const typedHours = String(hours).replace(".", ",");
  return `Итог на ${amount} ${kopecks} ${direction} договорной цены: при ${typedHours} ч ставка в копейках ровно не делится. Нужна ровная сумма — поправьте нормо-часы.`;
}
