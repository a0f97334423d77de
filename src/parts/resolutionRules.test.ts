/*
 * Follows a claim to a supplier through its stages and checks which steps each side gets, how the
 * stages are worded and which typed answers can be sent. The sample records build on one another,
 * from waiting to promised to reported.
 */
import { expect, test } from "vitest";
import type { DiscrepancyResolution } from "@/model/parts/quoteRecords";
import { decisionBody, promiseLines, resolutionLines, resolutionSteps } from "./resolutionRules";

const waiting: DiscrepancyResolution = { requested: "REFUND", external: false, canRemind: false };
const promised: DiscrepancyResolution = {
  ...waiting,
  outcome: "REPLACEMENT",
  decidedAt: "2027-03-01T10:00:00.000Z",
  promiseOn: "2027-03-10",
  promiseStatus: "OVERDUE",
  canRemind: true,
};
/**
 * The fulfilment date and "VERIFY" go together: the date ends the seller's reporting, and the
 * status lets the buyer confirm.
 */
const reported: DiscrepancyResolution = {
  ...promised,
  fulfilledAt: "2027-03-09T10:00:00.000Z",
  promiseStatus: "VERIFY",
  canRemind: false,
};

// The last two columns are the steps open to the buyer and to the seller. In the rows outside the
// platform, the buyer also gets the seller's steps.
test.each([
  ["nothing yet", null, "mayClaim", ""],
  ["a claim", waiting, "", "mayDecide"],
  ["a claim outside the platform", { ...waiting, external: true }, "mayDecide", "mayDecide"],
  ["a promise", promised, "mayRemind", "mayReport mayRemind"],
  [
    "a promise outside the platform",
    { ...promised, external: true },
    "mayReport mayRemind",
    "mayReport mayRemind",
  ],
  ["a kept promise", reported, "mayConfirm", ""],
  ["a refusal", { ...promised, outcome: "DECLINED", promiseStatus: null, canRemind: false }, "", ""],
] as const)("%s", (_, resolution, buyer, seller) => {
  // Joins the names of the true flags in the order the returned object lists them, so reordering
  // its keys would break the expected strings.
  const steps = (viewer: { seller: boolean; editable: boolean }) =>
    Object.entries(resolutionSteps(resolution, viewer))
      .flatMap(([name, is]) => (is ? name : []))
      .join(" ");
  expect(steps({ seller: false, editable: true })).toBe(buyer);
  expect(steps({ seller: true, editable: true })).toBe(seller);
  expect(steps({ seller: false, editable: false })).toBe("");
});

test("claim, answer and promise are told", () => {
  expect(resolutionLines({ ...waiting, note: "Срочно" })).toMatchObject([
    "Обращение к поставщику · Возврат денег",
    { text: "Срочно" },
    "Ожидаем ответ поставщика",
    undefined,
  ]);
  expect(resolutionLines(promised)[2]).toBe("Решение · Замена · до 10.03.2027");
  expect(promiseLines({ ...promised, remindedOn: "2027-03-11" })).toMatchObject([
    { text: "Срок прошёл", tone: "warn" },
    undefined,
    "Напомнили 11.03.2027",
  ]);
});

// A refusal with a blank response is not sendable, and neither is 31 February. A refusal with a
// reason drops the typed day; a refund keeps it in ISO form.
test.each([
  [{ outcome: "DECLINED" }, null],
  [{ outcome: "DECLINED", response: "Целое" }, { promiseOn: null }],
  [{ outcome: "REFUND", promiseOn: "31.02.2027" }, null],
  [{ outcome: "REFUND" }, { promiseOn: "2027-03-10" }],
])("the answer %j", (typed, body) => {
  const sent = decisionBody({ promiseOn: "10.03.2027", response: " ", ...typed });
  if (body) expect(sent).toMatchObject(body);
  else expect(sent).toBeNull();
});
