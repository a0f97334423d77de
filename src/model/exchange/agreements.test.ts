/*
 * Checks agreements from body to ranking: which bodies the schemas refuse and with what message,
 * which requests an agreement covers, and how a contractor's figures become a score, a list of
 * weak points and a line of reasons. The tables start from a valid base and change a few fields,
 * so each row shows the effect of those alone.
 */
import { expect, test } from "vitest";
import { agreementSchema, externalStepSchema, updateAgreementSchema } from "./agreementBodies";
import {
  agreementFits,
  type ContractorStats,
  contractorScore,
  contractorScoreReason,
  contractorScoreWeak,
  rankAgreements,
} from "./agreements";

const outside = { externalName: "Корнев", externalPhone: "8 900 555-02-09" };

// An empty list of refusals means that the agreement is taken. With a contractor's id the blank
// name is no fault, as name and phone are required only without one.
test.each<[object, [field: string, message: string][]]>([
  [outside, []],
  [{ contractorCompanyId: "6c1f3f0e-6c39-4a52-9c3a-2f60f6a1a0d1", externalName: " " }, []],
  [
    { externalPhone: "900 555-02" },
    [
      ["externalName", "Назовите подрядчика"],
      ["externalPhone", "Телефон — не меньше 10 цифр"],
    ],
  ],
  [
    { ...outside, signedAt: "2026-05-02", validUntil: "2026-05-01" },
    [["validUntil", "Действует до — не раньше подписания"]],
  ],
  [{ ...outside, signedAt: "02.05.2026" }, [["signedAt", "Дата в формате ГГГГ-ММ-ДД"]]],
  [{ ...outside, laborRate: "две тысячи" }, [["laborRate", "Ставка — числом"]]],
  [{ ...outside, responseHours: "1.5" }, [["responseHours", "Целое число часов"]]],
  [{ ...outside, responseHours: 0 }, [["responseHours", "Не меньше часа"]]],
])("agreement %#", (agreement, refusals) => {
  const { error } = agreementSchema.safeParse(agreement);
  expect((error?.issues ?? []).map(({ path, message }) => [path[0], message])).toEqual(refusals);
});

test("an emptied field is cleared, and one left out stays", () => {
  expect(updateAgreementSchema.parse({})).toEqual({});
  const cleared = { budgetLimit: null, repairHours: null, laborRate: null, number: null };
  expect(
    updateAgreementSchema.parse({ budgetLimit: " ", repairHours: null, laborRate: "", number: "  " }),
  ).toEqual(cleared);
  expect(updateAgreementSchema.parse({ budgetLimit: "500000.5", laborRate: "2600" })).toEqual({
    budgetLimit: 500_000.5,
    laborRate: 2600,
  });
});

// The texts fail on their form: three decimals, a sign, an exponent. The numbers fail on the
// limits, the last by one rouble.
test.each(["0.001", "-5", "1e3", -1, 100_000_000_001])("%j is no limit of a budget", (budgetLimit) => {
  expect(updateAgreementSchema.safeParse({ budgetLimit }).success).toBe(false);
});

test("a contractor's step lies in the past, as far as clocks agree", () => {
  const messageFor = (minutes: number) =>
    externalStepSchema.safeParse({
      step: "ARRIVE",
      at: new Date(Date.now() + minutes * 60_000).toISOString(),
    }).error?.issues[0]?.message;
  // Four and six minutes stand on either side of the five that clocks may differ by.
  expect([messageFor(4), messageFor(6)]).toEqual([undefined, "Не позже текущего момента"]);
  const unreadable = externalStepSchema.safeParse({ step: "ARRIVE", at: "вчера" }).error;
  expect(unreadable?.issues.map(({ message }) => message)).toEqual(["Дата и время в формате ISO"]);
});

/**
 * Empty lists cover every brand and site, so these terms fit until a row narrows them.
 */
const terms = { isActive: true, expired: false, brands: [], siteIds: [] };
test.each([
  [{}, true],
  [{ isActive: false }, false],
  [{ expired: true }, false],
  [{ brands: ["горан"] }, true],
  [{ brands: ["Тайгар"] }, false],
  [{ siteIds: ["south"] }, true],
  [{ siteIds: ["north"] }, false],
])("an agreement with %o takes the request: %s", (more, fits) => {
  expect(agreementFits({ ...terms, ...more }, { manufacturer: "Горан", siteId: "south" })).toBe(fits);
});

/**
 * Two requests are the fewest that earn a score; the zeros and nulls leave every part of it out.
 */
const stats = (more: Partial<ContractorStats>): ContractorStats => ({
  requests: 2,
  arrived: 0,
  onTime: 0,
  overrunPercent: null,
  closed: 0,
  returns: 0,
  avgRepairHours: null,
  ...more,
});

// The row scored 44 uses all four parts: 40 × 0.25 + 25 × (1 − 12.5 / 30) + 20 × (1 − 0.4) + 15 ×
// 0.5 is about 44.08 of 100. Where parts are unknown, the weights of the rest are the whole: 4 of
// 5 on time alone gives 80, and isn't weak, as only less than 0.8 is. A single request gives no
// score but still has its reason.
test.each<[Partial<ContractorStats>, number | null, string[], string]>([
  [{}, null, [], ""],
  [{ requests: 1, arrived: 1, onTime: 1 }, null, [], "выезд в срок 1 из 1"],
  [{ arrived: 5, onTime: 4 }, 80, [], "выезд в срок 4 из 5"],
  [{ overrunPercent: -5 }, 100, [], "смета → акт −5 %"],
  [
    { arrived: 4, onTime: 1, overrunPercent: 12.5, closed: 5, returns: 1, avgRepairHours: 36 },
    44,
    [
      "выезд в срок 1 из 4",
      "по акту дороже сметы в среднем на 12,5 %",
      "возвратов на доработку 1 из 5",
      "ремонт в среднем 36 ч",
    ],
    "выезд в срок 1 из 4 · смета → акт +12,5 % · возвратов 1 из 5 · ремонт в среднем 36 ч",
  ],
  [{ overrunPercent: 0, closed: 3 }, 100, [], "смета → акт 0 % · возвратов нет"],
])("a contractor with %o", (more, score, weak, reason) => {
  const known = stats(more);
  expect([contractorScore(known), contractorScoreWeak(known), contractorScoreReason(known)]).toEqual([
    score,
    weak,
    reason,
  ]);
});

// "late" scores 0 and still stands above the two without a score, which rank as −1. Those two tie,
// and the stable sort leaves them as they came.
test("the best contractor stands first, and those without a score keep their order", () => {
  const all = [
    { name: "new", stats: stats({ requests: 0 }) },
    { name: "newer", stats: stats({ requests: 1 }) },
    { name: "late", stats: stats({ arrived: 2, onTime: 0 }) },
    { name: "good", stats: stats({ arrived: 2, onTime: 2 }) },
  ];
  expect(rankAgreements(all).map(({ name }) => name)).toEqual(["good", "late", "new", "newer"]);
});
