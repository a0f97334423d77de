/*
 * Checks how missing claim data turns into open points, then into a hint and at last a single
 * line. Two of the tests feed warrantyCloseIssues into warrantyCloseHint, because the hint knows
 * the claim's state only by the exact issue texts.
 */
import { expect, test } from "vitest";
import { warrantyCloseHint, warrantyCloseIssues, warrantyCloseText } from "./closeGate";

const READY = {
  failedUnit: "Насос",
  failureCause: "NORMAL_WEAR",
  verdict: "ACCEPTED",
  claimRequired: true,
  manufacturerClaimStatus: "ACCEPTED",
} as const;

// Each row changes READY, which itself has no open points. A rejected claim counts as decided, so
// only the unit is missing there; a null verdict under an accepted claim still reads as waiting
// for the maker.
test.each([
  [{}, [], null],
  [
    { claimRequired: false, manufacturerClaimStatus: null, verdict: null },
    ["Нет решения по рекламации"],
    null,
  ],
  [{ manufacturerClaimStatus: null }, ["Рекламация производителю не подана"], "create"],
  [{ manufacturerClaimStatus: "SENT" }, ["Нет решения производителя по рекламации"], "wait"],
  [{ verdict: null }, ["Нет решения производителя по рекламации"], "wait"],
  [{ manufacturerClaimStatus: "REJECTED", failedUnit: "" }, ["Не указан отказавший узел"], null],
])("%j keeps a warranty request open", (change, issues, claim) => {
  const found = warrantyCloseIssues({ ...READY, ...change });
  expect(found).toEqual(issues);
  expect(warrantyCloseHint(found).claim).toBe(claim);
});

test("the hint sets the claim apart from the rest", () => {
  // The verdict stays ACCEPTED, yet without a claim status it doesn't count, so the hint asks to
  // create the claim.
  const open = { ...READY, failureCause: null, manufacturerClaimStatus: null };
  expect(warrantyCloseHint(warrantyCloseIssues(open))).toEqual({
    lead: "Гарантийную заявку закрывают после рекламации производителю",
    claim: "create",
    rest: ["Не указана причина отказа"],
  });
});

test.each([
  ["create", "Lead (не указан отказавший узел; не указана причина отказа)"],
  [
    "wait",
    "Lead (не указан отказавший узел; не указана причина отказа) — статус в блоке «Рекламация производителю»",
  ],
  [null, "Lead (не указан отказавший узел; не указана причина отказа) — заполните блок «Рекламация»"],
] as const)("the notice of claim state %s tells where to go on", (claim, expected) => {
  const rest = ["Не указан отказавший узел", "Не указана причина отказа"];
  expect(warrantyCloseText({ lead: "Lead", claim, rest })).toBe(expected);
});
