/*
 * Converts tariffs between the numbers of the company record and the texts of a form, and words
 * the errors and VAT options. `tariffTexts` and `tariffBody` are the two directions, and null,
 * meaning no rate, travels as an empty text.
 */
import { type VatRate, vatChoices, vatLabel } from "@/model/money/money";
import { readNumber, withComma } from "@/model/text/decimals";

export interface Tariffs {
  laborRate: number | null;
  partsMarkupPercent: number | null;
  vatRate: VatRate;
}
type TariffTexts = Readonly<Record<keyof Tariffs, string>>;

/**
 * Zero is kept as a text of its own; only null and undefined become empty.
 */
const textOf = (value: number | null | undefined) => (value == null ? "" : withComma(value));

export const tariffTexts = (stored: { readonly [K in keyof Tariffs]?: number | null }): TariffTexts => ({
  laborRate: textOf(stored.laborRate),
  partsMarkupPercent: textOf(stored.partsMarkupPercent),
  vatRate: textOf(stored.vatRate),
});

/** Nothing while a text is no number. What the server does not take it says itself. */
export function tariffBody(texts: TariffTexts): Tariffs | undefined {
  const [laborRate, partsMarkupPercent] = [readNumber(texts.laborRate), readNumber(texts.partsMarkupPercent)];
  // Compared with undefined alone, since null is what an emptied field sends: "" gives null and
  // passes, "две" gives undefined and stops the whole body.
  if (laborRate === undefined || partsMarkupPercent === undefined) return undefined;
  // An empty VAT text becomes null here and never holds back the body.
  return { laborRate, partsMarkupPercent, vatRate: (readNumber(texts.vatRate) ?? null) as VatRate };
}

export const tariffError = (text: string, example: number): string | undefined =>
  readNumber(text) === undefined ? `Только число, например ${example}` : undefined;

/** 20 % is offered only to a company that still has it. */
export const vatOptions = (stored: number | null | undefined) =>
  vatChoices(stored ?? null).map((rate) => ({ value: textOf(rate), label: vatLabel(rate) }));
