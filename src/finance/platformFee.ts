import { formatMoneyWithCurrency, toKopecks, toRubles } from "@/model/money/money";
import { russianNumber } from "@/model/text/russianNumber";

/** Goes through roubles for their rounding: 0.7% of 55 roubles is half a kopeck less in floating point. */
export function feeKopecks(amountKopecks: number, percent: number): number {
  return toKopecks((toRubles(amountKopecks) * percent) / 100);
}

/** The VAT that an amount contains. */
export function vatIncludedKopecks(amountKopecks: number, vatRate: number | null): number {
  const rate = vatRate ?? 0;
  return Math.round((amountKopecks * rate) / (100 + rate));
}

/** Tells a contractor what is left of the price after the platform's fee. */
export function contractorPayoutText(priceRoubles: number | null, feePercent: number): string {
  const fee = `Комиссия КАЛВОР ${russianNumber(feePercent)} %`;
  if (priceRoubles === null || !Number.isFinite(priceRoubles) || priceRoubles <= 0) {
    return `${fee} от цены — удерживается при выплате после приёмки работ`;
  }
  const price = toKopecks(priceRoubles);
  const full = formatMoneyWithCurrency(price);
  if (feePercent === 0) return `${fee} — к выплате вся сумма ${full} после приёмки работ`;
  const payout = formatMoneyWithCurrency(price - feeKopecks(price, feePercent));
  return `${fee} — к выплате ${payout} из ${full} после приёмки работ`;
}
