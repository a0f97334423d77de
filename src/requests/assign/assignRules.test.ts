/*
 * Checks the rules of the assignment form as plain functions, with no rendering and no server.
 * Tables of cases run through one assertion each, and the later ones spread small changes over
 * shared fixtures. The visit, the prefilled text and `old` all stand for the same moment, so
 * changing one of them means changing the others and the expected bodies.
 */
import { expect, test } from "vitest";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { WarrantyVisit } from "@/warranty/warrantyVisit";
import {
  assignBody,
  assignFactsLine,
  engineerOptions,
  isAssigned,
  isBestSuggestion,
  mergedPermits,
  NOTHING_TYPED,
  overlapText,
  permitsOf,
  standingVisit,
  visitLine,
} from "./assignRules";
import type { AssignSuggestion } from "./suggestions";

/**
 * `more` is spread last, so a test names only what matters to it and the rest stays neutral: no
 * absence, no warnings, no permits.
 */
const suggestion = (
  userId: string,
  score: number,
  more: Partial<AssignSuggestion> = {},
): AssignSuggestion => ({
  userId,
  fullName: userId,
  score,
  reasons: ["Открытых заявок нет"],
  knowsBrand: false,
  attested: false,
  closedOnBrand: 0,
  closedTotal: 0,
  openNow: 0,
  experienceYears: null,
  warnings: [],
  absence: null,
  permitChecks: [],
  ...more,
});
const absence = { kind: "SICK" as const, endsOn: "2026-03-09", label: "На больничном до 09.03" };

// A score has to be above the lowest one: with 50, 50, 40 both leaders pass, with 40, 40 nobody
// does, and a lone engineer has nobody to beat. In the last case 47 is above 10, but its position,
// 3, is past the limit.
test.each([
  ["ties for the top", [50, 50, 40], [true, true, false]],
  ["all alike", [40, 40], [false, false]],
  ["alone", [40], [false]],
  ["beyond the third", [50, 49, 48, 47, 10], [true, true, true, false, false]],
])("the best of the suggested: %s", (_case, scores, best) => {
  const all = scores.map((score) => suggestion("e", score));
  expect(all.map((one, position) => isBestSuggestion(one, position, all))).toEqual(best);
});

test("an absent engineer is never the best, nor does he make others better", () => {
  // The absent engineer's 10 is left out of the comparison, so a single score remains and 50 does
  // not stand out either.
  const all = [suggestion("a", 50), suggestion("b", 10, { absence })];
  expect(all.map((one, position) => isBestSuggestion(one, position, all))).toEqual([false, false]);
});

test("what is known of an engineer stands on one line", () => {
  // `attested` stays false here; if it were true, its label would take the place of the one for
  // knowing the brand.
  const known = { knowsBrand: true, closedOnBrand: 4, openNow: 2, experienceYears: 21 };
  expect(assignFactsLine(suggestion("e", 0, known))).toBe(
    "знает марку · этой марки за год: 4 · в работе: 2 · стаж 21 год",
  );
});

test("the suggested engineers come first, with their permits; the others keep their order and show phones", () => {
  // `old` and `new` are not suggested, so both get place 3, behind places 0 to 2, and the stable
  // sort keeps them in this order.
  const staff = ["old", "new", "current", "second", "best"].map((id) => ({
    id,
    fullName: id,
    phone: id === "new" ? null : `+7 ${id}`,
  }));
  const checks = [
    { title: "Высота", state: "VALID" as const },
    { title: "НАКС", state: "MISSING" as const },
  ];
  // The lowest score is the current engineer's 5, so 10 stands out as well as 50. He counts in the
  // comparison although his own row shows neither reasons nor permits.
  const options = engineerOptions(
    staff,
    [
      suggestion("best", 50, { permitChecks: checks, warnings: ["Занят"] }),
      suggestion("second", 10),
      suggestion("current", 5),
    ],
    "current",
  );
  expect(options.map(({ id, subtitle, warnings }) => [id, subtitle, warnings])).toEqual([
    [
      "best",
      "подходит лучше · Открытых заявок нет\nДопуск «Высота» действует",
      ["Занят", "Нет допуска «НАКС»"],
    ],
    ["second", "подходит лучше · Открытых заявок нет", []],
    ["current", "назначен сейчас", []],
    ["old", "+7 old", []],
    ["new", "", []],
  ]);
});

// The columns are the permits now, the typed ones, the lists seen, and the result. In the second
// case X stays because no seen list has it, and C is added because it is missing both now and from
// the seen list. In the last case A returns after B X: it was typed, and the seen list B lacks it.
test.each([
  ["nothing: the list goes out as typed", "A B", "C B A", ["A B"], "C B A"],
  ["another permit: both stay", "A B X", "A B C", ["A B"], "A B X C"],
  ["another permit, while one is removed", "A B X", "B", ["A B"], "B X"],
  ["a removal: it does not come back", "B", "A B C", ["A B"], "B C"],
  ["the same permit: it stands there once", "A C", "A C", ["A"], "A C"],
  // The first press arrived without an answer.
  ["nothing, and what was sent is taken back", "A C", "A", ["A", "A C"], "A"],
  ["another permit, and what was sent is taken back", "A C X", "A", ["A", "A C"], "A X"],
  ["another permit, and a removal that was sent is taken back", "B X", "A B", ["A B", "B"], "B X A"],
])("a colleague has added or removed %s", (_what, now, typed, seen, merged) => {
  const lists = seen.map((list) => list.split(" "));
  expect(mergedPermits(now.split(" "), typed.split(" "), lists).join(" ")).toBe(merged);
});

test("permits are read one per line", () => {
  // Trimming also takes off the carriage return, and the blank line between the two is dropped.
  expect(permitsOf(" Высота \n\n НАКС\r\n")).toEqual(["Высота", "НАКС"]);
});

/**
 * An approved visit with an accepted claim and no outside crew, which visitState calls AGREED; the
 * cases below change one field or two to leave that state.
 */
const agreed = {
  startsAt: "2027-12-31T07:00:00Z",
  withdrawnAt: null,
  factoryDecision: "APPROVE",
  claimStatus: "ACCEPTED",
  crewRequestId: null,
} as WarrantyVisit;
/**
 * 10:00 in Moscow is 07:00 UTC, so this text reads back as `old`.
 */
const open = { prefilled: "31.12.2027 10:00", timeZone: "Europe/Moscow", visit: null, currentId: undefined };
const chosen = { ...NOTHING_TYPED, engineerId: "e" };
/**
 * The mark is set even for an empty text, which tells a cleared field from an untouched one.
 */
const typed = (planned: string) => ({ ...chosen, planned, plannedTyped: "yes" });
/**
 * Written with milliseconds, as toISOString gives it, because the bodies are compared as strings.
 */
const old = "2027-12-31T07:00:00.000Z";

// A null body means that nothing can be sent, `plannedAt: null` that the time is taken out, and a
// missing `plannedAt` that the time is not mentioned. Clearing the field gives null only when it
// is known that there is no visit; while `visit` is undefined, the time is left out. A day alone
// ends at 18:00 in Moscow, hence 15:00 UTC.
test.each<[string, object, object, object | null]>([
  ["nobody chosen", NOTHING_TYPED, {}, null],
  ["somebody who has got the request meanwhile", chosen, { currentId: "e" }, null],
  ["the time as it was", chosen, {}, { engineerId: "e", plannedAt: old }],
  ["a time taken out", typed(" "), {}, { engineerId: "e", plannedAt: null }],
  ["no time where none was", typed(""), { prefilled: "" }, { engineerId: "e" }],
  ["a time taken out where an agreed visit may stand", typed(""), { visit: undefined }, { engineerId: "e" }],
  [
    "a day alone ends at six",
    typed("01.12.2027"),
    {},
    { engineerId: "e", plannedAt: "2027-12-01T15:00:00.000Z" },
  ],
  ["a day that does not exist", typed("31.02.2027"), {}, null],
  ["a note for a first assignment", { ...chosen, note: "Насос" }, {}, { engineerId: "e", plannedAt: old }],
  [
    "a note for the next engineer",
    { ...chosen, note: " Насос " },
    { currentId: "other" },
    { engineerId: "e", plannedAt: old, handoverNote: "Насос" },
  ],
  ["an agreed visit keeps its time", chosen, { visit: agreed }, { engineerId: "e" }],
  [
    "an agreed visit gets another time",
    typed("31.12.2027 10:00"),
    { visit: agreed },
    { engineerId: "e", plannedAt: old },
  ],
  ["an agreed visit without a time", typed(""), { visit: agreed }, null],
  ["a visit that awaits consent", chosen, { visit: { ...agreed, factoryDecision: null } }, null],
  [
    "an outside crew's visit",
    typed("01.12.2027"),
    { visit: { ...agreed, crewRequestId: "r" } },
    { engineerId: "e" },
  ],
])("what is sent: %s", (_case, texts, context, body) => {
  expect(assignBody({ ...NOTHING_TYPED, ...texts }, { ...open, ...context })).toEqual(body);
});

// Times are compared as moments, so the same time with and without milliseconds matches. An
// undefined time was not sent and is not compared, whereas null asks for a request without a time.
test.each([
  [null, null, true],
  [old, null, false],
  [old, undefined, true],
  [old, "2027-12-31T07:00:00Z", true],
  [null, old, false],
])("planned for %s after %s was sent: assigned %s", (plannedAt, sent, is) => {
  const assignedTo = { id: "e" } as RequestDetail["assignedTo"];
  expect(isAssigned({ assignedTo, plannedAt }, { engineerId: "e", plannedAt: sent })).toBe(is);
});

// Standing is not the same as agreed: a claim still under way keeps its visit, though the time
// can't be used yet.
test.each([
  ["an agreed one", {}, true],
  ["one that the factory has yet to answer", { claimStatus: "SENT", factoryDecision: null }, true],
  ["one that was withdrawn", { withdrawnAt: old }, false],
  ["one whose claim the factory has refused", { claimStatus: "REJECTED", factoryDecision: null }, false],
])("a visit has a say in the assignment: %s", (_case, change, has) => {
  expect(standingVisit({ ...agreed, ...change } as WarrantyVisit) !== null).toBe(has);
});

test("a visit says who has a say in its time", () => {
  // The factory's approval is still there, but a claim that is only SENT is enough to make the
  // visit await consent.
  expect(visitLine({ ...agreed, claimStatus: "SENT" }, "Europe/Moscow")).toBe(
    "Время выезда · 31.12.2027, 10:00. Назначение доступно после согласия парка и завода.",
  );
});

test("other requests at the same time are named, the one being assigned is not", () => {
  const work = (id: string) =>
    ({ id, number: `З-${id}`, equipment: { inventoryNumber: "ЭКС-1" }, plannedAt: old }) as Parameters<
      typeof overlapText
    >[0][number];
  // With its own request left out nothing remains, and the result is null, not a sentence with an
  // empty list.
  expect(overlapText([work("own")], "own")).toBeNull();
  expect(overlapText([work("1"), work("own"), work("2")], "own")).toBe(
    "В это время у инженера уже З-1 (ЭКС-1, 31.12.2027, 10:00); З-2 (ЭКС-1, 31.12.2027, 10:00) — успеет ли? Назначить всё равно можно.",
  );
});
