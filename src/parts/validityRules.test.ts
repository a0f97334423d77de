/*
 * Checks which lines an offer shows about its validity and when the supplier may be asked to
 * confirm it, both from the same changed offer.
 */
import { expect, test } from "vitest";
import { canAskToConfirm, validityLines } from "./validityRules";

/**
 * The total equals that of `previousTerms`, so those terms count as confirmed until a case lowers
 * the old total to 90.
 */
const offer = { total: 100, deliveryDays: 2, lines: [], expired: false, validUntil: "2027-03-10" };
const previousTerms = { total: 100, deliveryDays: 2, deliveryPrice: null, validUntil: null, lines: [] };
const asked = { expired: true, reconfirmRequestedAt: "2027-03-11T10:00:00.000Z" };

test.each([
  [{}, ["Цена и наличие до · 2027-03-10"], false],
  [{ expired: true }, ["Срок истёк · 2027-03-10"], true],
  [{ expired: true, validUntil: null }, [], true],
  [{ ...asked, validUntil: null }, ["Ждём подтверждения поставщика"], false],
  [{ validUntil: null, previousTerms }, ["Цена и наличие подтверждены"], false],
  [
    { validUntil: null, previousTerms: { ...previousTerms, total: 90 } },
    ["Условия обновлены", "Сумма 90 → 100 ₽"],
    false,
  ],
])("an offer with %j", (change, texts, mayAsk) => {
  const changed = { ...offer, ...change };
  // `validityLines` leaves empty entries where a line does not apply; they are dropped here before
  // comparing.
  const lines = validityLines(changed, []).flatMap((line) =>
    line && typeof line === "object" ? line.text : [],
  );
  expect(lines).toEqual(texts);
  expect(canAskToConfirm(changed)).toBe(mayAsk);
});
