/*
 * Tests the order and filters of offers and the lines that describe a contractor. Five small
 * offers with equal prices, days and brand marks make the tie-breakers visible, and the expected
 * order is spelled as a string of their ids.
 */
import { expect, test } from "vitest";
import type { CustomerOffer } from "./listings";
import { contractorSpecializationLines, contractorTrustLine, ratingLabel, sortOffers } from "./offers";

interface Traits {
  average?: number;
  profile?: object;
  complete?: boolean;
}

/**
 * Holds just the fields that sorting and filtering read; the cast hides the rest, so a new sort
 * key needs its field added here.
 */
function offer(id: string, price: number, day: number, { average, profile, complete }: Traits = {}) {
  return {
    id,
    price,
    startAt: `2026-05-0${day}T10:00:00Z`,
    contractor: {
      requisitesComplete: complete ?? false,
      rating: { average: average ?? null },
      profile: profile ?? {},
    },
  } as CustomerOffer;
}

const OFFERS = [
  offer("a", 300, 2),
  offer("b", 200, 3, { profile: { knowsBrand: true } }),
  offer("c", 200, 1, { average: 3, complete: true }),
  offer("d", 400, 1, { profile: { confirmedForBrand: true } }),
  offer("e", 200, 3),
];

// By price, b, c and e tie at 200: c starts first, while b and e tie fully and keep their input
// order. By brand, d is confirmed, b merely names the brand, and the rest fall back to rating and
// then price.
test.each([
  ["price", "cbead"],
  ["rating", "cbead"],
  ["start", "cdabe"],
  ["brand", "dbcea"],
] as const)("offers by %s", (sort, order) => {
  expect(sortOffers(OFFERS, sort).map(({ id }) => id)).toEqual([...order]);
});

test("offers of contractors with papers, or with the brand", () => {
  expect(sortOffers(OFFERS, "price", true).map(({ id }) => id)).toEqual(["c"]);
  // Offer b only claims the brand in its profile, which does not pass this filter.
  expect(sortOffers(OFFERS, "price", false, true).map(({ id }) => id)).toEqual(["d"]);
});

test("what speaks for a contractor", () => {
  // Half an hour before March in UTC: a month taken in a zone further east would be 03.
  const contractor = { inn: null, requisitesComplete: true, since: "2024-02-29T23:30:00Z", closedJobs: 0 };
  expect(contractorTrustLine(contractor)).toBe(
    "ИНН не указан · реквизиты заполнены · на платформе с 02.2024 · по бирже ещё не работал",
  );
  expect(contractorTrustLine({ ...contractor, closedJobs: 3 }, false)).toBe(
    "реквизиты заполнены · на платформе с 02.2024 · по бирже закрыто: 3",
  );
  expect(ratingLabel({ average: 4.45, count: 12 })).toBe("★ 4,5 · 12 отзывов");
  expect(ratingLabel({ average: 5, count: 0 })).toBe("отзывов пока нет");
});

test("only what a contractor filled in makes a line", () => {
  const specialization = {
    about: "",
    foundedYear: 2009,
    brands: ["Komatsu", "JCB"],
    equipmentKinds: [],
    workKinds: ["Шины"],
    cities: [],
  };
  expect(contractorSpecializationLines(specialization)).toEqual([
    "На рынке с 2009 года",
    "Марки: Komatsu, JCB",
    "Работы: Шины",
  ]);
});
