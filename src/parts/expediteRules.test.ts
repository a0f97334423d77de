/*
 * Checks who may take which step towards an earlier delivery, what is told about it and which
 * typed terms can be sent. The fixtures share one expedite asked for 10 March 2027, and the steps
 * are judged as of 9 March, so that its day is still ahead. Bodies pass through the real schemas,
 * so undefined stands for terms that these refuse.
 */
import { expect, test } from "vitest";
import type { OfferExpedite } from "@/model/parts/expedites";
import {
  expeditedLines,
  expediteLines,
  expediteSteps,
  proposalBody,
  requestBody,
  unavailableBody,
} from "./expediteRules";

/**
 * Shaped like UUIDs and differing in the first digit only: lines A and B, and the revision.
 */
const [A, B, REVISION] = [1, 2, 3].map((digit) => `${digit}1111111-1111-4111-8111-111111111111`) as [
  string,
  string,
  string,
];
const asked = [
  { id: A, name: "Рукав", quantity: 4 },
  { id: B, name: "Фильтр", quantity: 1 },
];
const expedite: OfferExpedite = {
  revision: REVISION,
  requested: { on: "2027-03-10", lines: [{ quoteLineId: A, quantity: 2.5 }] },
  status: "REQUESTED",
};
const offer = { status: "ACTIVE", expired: false, viaLink: false } as const;
const state = (status: OfferExpedite["status"], more = {}) => ({
  expedite: { ...expedite, status, ...more },
});
/**
 * One day before the day of judgement, so a proposal for it has run out.
 */
const late = { ...expedite.requested, on: "2027-03-08", surcharge: 0 };

// Each row changes the open offer and lists the steps that are then allowed. A proposal that has
// run out can still be decided on, and a new request is allowed beside it. A proposed state
// without a proposal falls back to the requested day, 10 March, which has not passed.
test.each([
  ["buyer", {}, "mayRequest"],
  ["buyer", { expired: true }, ""],
  ["buyer", { viaLink: true }, ""],
  ["buyer", { status: "ACCEPTED" as const }, ""],
  ["buyer", state("REQUESTED"), ""],
  ["buyer", state("PROPOSED"), "mayDecide"],
  ["buyer", state("PROPOSED", { proposal: late }), "mayRequest mayDecide"],
  ["buyer", state("DECLINED"), "mayRequest"],
  ["buyer", state("ACCEPTED"), ""],
  ["seller", {}, ""],
  ["seller", state("REQUESTED"), "mayAnswer"],
  ["seller", state("PROPOSED"), ""],
])("a %s and an offer with %j: %s", (who, change, allowed) => {
  const viewer = { seller: who === "seller", editable: true };
  const steps = expediteSteps({ ...offer, ...change }, viewer, "2027-03-09");
  // Joins the names of the allowed steps in the order in which expediteSteps returns them, so the
  // expected texts depend on that order.
  const may = Object.entries(steps).flatMap(([name, is]) => (is ? name : []));
  expect(may.join(" ")).toBe(allowed);
  // Without the right to edit, no step may be open in any of these states.
  const locked = expediteSteps({ ...offer, ...change }, { ...viewer, editable: false }, "2027-03-09");
  expect(Object.values(locked)).not.toContain(true);
});

test("what was asked and proposed is told", () => {
  const proposal = { ...expedite.requested, surcharge: 1500, note: "Своей машиной" };
  // The closing false stands for the missing note of the expedite itself; the note of the proposal
  // belongs to its own row.
  expect(expediteLines({ ...expedite, proposal, status: "PROPOSED" }, asked)).toMatchObject([
    "Условия ускорения предложены",
    { text: "Запрос к 10.03.2027 · Рукав × 2.5" },
    { text: "Поставка к 10.03.2027 · Рукав × 2.5 · доплата 1\u00A0500\u00A0₽ · Своей машиной" },
    false,
  ]);
  // A line that is no longer among the asked ones gets a general name.
  expect(expediteLines(expedite, [])[1]).toMatchObject({ text: "Запрос к 10.03.2027 · Позиция × 2.5" });
});

test("the buyer asks for what is offered, the seller answers what was asked", () => {
  const offered = {
    lines: [
      { quoteLineId: B, price: 100 },
      { quoteLineId: A, price: null },
    ],
    expedite,
  };
  // The buyer sees only B, as A has no price, with its full quantity of 1. The seller sees only A,
  // with the 2.5 that was asked rather than the 4 of the line.
  expect(expeditedLines(offered, asked, false)).toMatchObject([{ id: B, suggested: 1 }]);
  expect(expeditedLines(offered, asked, true)).toMatchObject([{ id: A, suggested: 2.5 }]);
});

/**
 * Line ids serve as field names next to the fixed ones; B is blank and must not be sent.
 */
const typed = { on: "10.03.2027", [A]: "1,5", [B]: " ", surcharge: "1,5", note: " " };

test("typed terms are sent as numbers, without the blank lines", () => {
  const terms = { on: "2027-03-10", lines: [{ quoteLineId: A, quantity: 1.5 }] };
  const version = "2027-03-01T10:00:00.000Z";
  expect(requestBody(typed, asked, version)).toEqual({
    action: "REQUEST",
    offerUpdatedAt: version,
    ...terms,
  });
  const proposal = { action: "PROPOSE", revision: REVISION, ...terms };
  expect(proposalBody(typed, asked, REVISION)).toEqual({ ...proposal, surcharge: 1.5 });
  // A blank surcharge means none, so 0 is sent.
  expect(proposalBody({ ...typed, surcharge: "" }, asked, REVISION)).toEqual({ ...proposal, surcharge: 0 });
});

// Each change spoils one thing: a day that doesn't exist, no quantity at all as B is blank too,
// zero, a word, or too many decimals.
test.each([
  { on: "31.02.2027" },
  { [A]: "" },
  { [A]: "0" },
  { [A]: "два" },
  { [B]: "1,0001" },
  { surcharge: "1,555" },
])("terms with %j can't be sent", (change) => {
  expect(proposalBody({ ...typed, ...change }, asked, REVISION)).toBeUndefined();
});

test("that it can't be faster needs a reason", () => {
  // Two letters are too few once the space is trimmed.
  expect(unavailableBody({ note: " не" }, REVISION)).toBeUndefined();
  expect(unavailableBody({ note: " нет машины " }, REVISION)).toMatchObject({ note: "нет машины" });
});
