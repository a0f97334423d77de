/*
 * Checks how terms are worded, what a typed proposal sends, and when each side may act. Requests
 * and changes are reduced to the fields that the rules read and cast to the full types, so a rule
 * that starts reading another field needs it added here.
 */
import { expect, test } from "vitest";
import type { ContractChange } from "@/model/exchange/exchangeDeals";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { parseDateTimeInput } from "@/model/time/dateInput";
import { contractTerms, mayAgreeTerms, mayProposeTerms, proposalBody, proposalTexts } from "./termsRules";

const change = (fields: Partial<ContractChange>) =>
  ({
    price: null,
    previousPrice: null,
    plannedAt: null,
    previousPlannedAt: null,
    ...fields,
  }) as ContractChange;

const day = parseDateTimeInput("04.10.2026 18:00")!;

// A part whose new value is null is left out, and a missing earlier value shows as a dash.
test.each([
  [{ price: 58_000, previousPrice: 52_000 }, "52 000 ₽ → 58 000 ₽"],
  [{ plannedAt: day }, "срок — → 04.10.2026, 18:00"],
  [
    { price: 900.5, plannedAt: day, previousPlannedAt: day },
    "— → 900,50 ₽ · срок 04.10.2026, 18:00 → 04.10.2026, 18:00",
  ],
])("the terms of %o", (fields, text) => {
  expect(contractTerms(change(fields)).replace(/\u00A0/g, " ")).toBe(text);
});

/**
 * The agreed moment has seconds that the form's text doesn't show. An untouched field must still
 * count as unchanged, though its text reads back as 18:00 sharp.
 */
const agreed = { source: { price: 52_000 }, plannedAt: day.replace("00.000Z", "42.517Z") } as RequestDetail;
const comment = "  Износ шестерни ";

// Null inside a body means that the term stays. Null in place of the body means that nothing can
// be sent.
test.each([
  ["nothing touched", {}, { price: null, plannedAt: null }],
  ["the same sum in another form", { price: "52 000,00" }, { price: null, plannedAt: null }],
  ["another sum", { price: "58 000,5" }, { price: 58_000.5, plannedAt: null }],
  [
    "another day, whose time is the evening",
    { plannedAt: "05.10.2026" },
    { price: null, plannedAt: parseDateTimeInput("05.10.2026 18:00") },
  ],
  ["emptied fields", { price: " ", plannedAt: "" }, { price: null, plannedAt: null }],
  ["an unreadable sum", { price: "60 тысяч" }, null],
  ["an unreadable day", { plannedAt: "31.02.2026" }, null],
  ["nine symbols of explanation", { comment: " 123456789 " }, null],
])("a proposal with %s", (_case, typed, sent) => {
  // The case's texts come last, so they override both the agreed terms and the common comment,
  // whose outer spaces must be gone from the body.
  const body = proposalBody({ ...proposalTexts(agreed), comment, ...typed }, agreed);
  expect(body).toEqual(sent && { ...sent, comment: "Износ шестерни" });
});

// A refused change doesn't bar a new proposal, a pending one does. The last case puts the changes
// under `contractor`, which is how the customer sees the deal.
test.each([
  [true, "ON_OBJECT", ["REJECTED"], "source"],
  [false, "ON_OBJECT", ["REJECTED", "PENDING"], "source"],
  [false, "COMPLETED_BY_ENGINEER", [], "source"],
  [false, "ASSIGNED", [], "contractor"],
])("other terms may be proposed: %s, %s after %o by the side with %s", (may, status, statuses, side) => {
  const deal = { [side]: { changes: statuses.map((one) => ({ status: one })) }, status };
  expect(mayProposeTerms(deal as unknown as RequestDetail)).toBe(may);
});

test("the customer agrees to other terms until the contractor's act is there", () => {
  const deal = (request: object | null) => ({ contractor: { request } }) as unknown as RequestDetail;
  // A missing request and a request without an act both leave agreement open.
  expect(
    [null, { act: null }, { act: { number: "7" } }].map((request) => mayAgreeTerms(deal(request))),
  ).toEqual([true, true, false]);
});
