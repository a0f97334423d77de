/*
 * Checks in whole kopecks how bonuses are limited and how a claim's refund is spread over paid
 * invoices.
 */
import { expect, test } from "vitest";
import { bonusAccrualKopecks, bonusRefundSplit, bonusSpendKopecks } from "./bonuses";
import { claimSplit } from "./claimSplit";

test("bonuses are earned, spent and given back", () => {
  expect([bonusAccrualKopecks(123_456, 5000), bonusAccrualKopecks(123_456, 1000)]).toEqual([1852, 1000]);
  // Both results are half the second argument, rounded down: 4999.5 gives 4999 and 0.5 gives 0.
  expect([bonusSpendKopecks(5000, 9999), bonusSpendKopecks(5000, 1)]).toEqual([4999, 0]);
  expect(bonusRefundSplit({ refundKop: 5000, moneyLeftKop: 3000, bonusLeftKop: 1000 })).toEqual({
    moneyKop: 3000,
    bonusKop: 1000,
  });
});

test("a partial refund is taken from the invoices in their order", () => {
  const invoices = [60_000, 30_000].map((paidKop, index) => ({ id: `${index}`, paidKop, refundedKop: 0 }));
  const split = (refundKop: number) => claimSplit({ invoices, refundKop, feePercent: 7 });
  // The first invoice is used up by 60,000, so 10,000 falls on the second; of its remaining 20,000
  // the fee takes 7 %, 1400.
  expect(split(70_000).invoices).toEqual([
    { id: "0", refundKop: 60_000, payoutKop: 0, feeKop: 0 },
    { id: "1", refundKop: 10_000, payoutKop: 18_600, feeKop: 1400 },
  ]);
  expect(split(0).error).toMatch("больше нуля");
  // 90,000 is all that was paid, and that is refused too.
  expect(split(90_000).error).toMatch("Возврат не меньше поступившего");
});
