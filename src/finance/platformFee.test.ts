/*
 * Pins the rounding of fees and VAT in kopecks, and the payout sentence.
 */
import { expect, test } from "vitest";
import { contractorPayoutText, feeKopecks, vatIncludedKopecks } from "./platformFee";

// 7% of 1050 is 73.5, hence 74; 0.7% of 5500 is 38.5, hence 39. VAT is taken out of the amount: 10
// 000 × 22 / 122 ≈ 1803.28.
test("halves of a kopeck go up", () => {
  expect(feeKopecks(1050, 7)).toBe(74);
  expect(feeKopecks(5500, 0.7)).toBe(39);
  expect(vatIncludedKopecks(10_000, 22)).toBe(1803);
  expect(vatIncludedKopecks(12_000, null)).toBe(0);
});

// Null, NaN and 0 are no usable price, so only the percentage is named.
test.each([
  [100_000, 7, "Комиссия КАЛВОР 7 % — к выплате 93 000,00 ₽ из 100 000,00 ₽ после приёмки работ"],
  [1500, 0, "Комиссия КАЛВОР 0 % — к выплате вся сумма 1 500,00 ₽ после приёмки работ"],
  [null, 5.5, "Комиссия КАЛВОР 5,5 % от цены — удерживается при выплате после приёмки работ"],
  [Number.NaN, 7, "Комиссия КАЛВОР 7 % от цены — удерживается при выплате после приёмки работ"],
  [0, 7, "Комиссия КАЛВОР 7 % от цены — удерживается при выплате после приёмки работ"],
])("the payout of %s roubles at %s%%", (price, percent, text) => {
  expect(contractorPayoutText(price, percent).replaceAll("\u00A0", " ")).toBe(text);
});
