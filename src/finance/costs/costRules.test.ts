/*
 * Checks how typed costs become request bodies and how costs and margins are put into words. The
 * amounts go through the real schemas, so their limits are tested along with the parsing. Records
 * are cut down to the fields that the tested functions read.
 */
import { expect, test } from "vitest";
import { EMPTY_REPAIR_COST_INPUT } from "@/model/finance/repairCosts";
import type { RepairCostsRecord } from "../repairCosts";
import type { MarginRepair, RepairMarginReport } from "./costRecords";
import { baselineLines, costBody, costLines, costTexts, rateBody, shownRepairs } from "./costRules";

// Null is an empty field and goes out as such, while undefined means that the schema refused the
// text and there is no body at all.
test.each([
  ["", null],
  ["0", 0],
  ["12,5", 12.5],
  ["999999999.99", 999_999_999.99],
  ["1000000000", undefined],
  ["1 500", 1500],
  ["12.345", undefined],
  ["-1", undefined],
])("a rate typed as %j goes out as %s", (hourlyRate, sent) => {
  expect(rateBody({ hourlyRate })?.hourlyRate).toBe(sent);
});

// The planned zero matters here: it has to come back as 0 and not as the null of an empty field.
test("what is stored goes out unchanged", () => {
  const inputs = { ...EMPTY_REPAIR_COST_INPUT, trip: 1500.5, plannedTrip: 0 };
  expect(costBody(costTexts(inputs))).toEqual(inputs);
});

/**
 * Lines are strings or objects, so they are searched as one JSON text, with non-breaking spaces
 * made ordinary.
 */
const texts = (lines: readonly unknown[]) => JSON.stringify(lines).replace(/\u00A0/g, " ");

test("deviations carry their sign, and what is not known a dash", () => {
  const line = { kind: "TRIP", planned: null, actual: 200, difference: 200 } as const;
  const record = {
    lines: [line, { ...line, difference: -200 }, { ...line, difference: null }],
    marginBaseline: { approvedAt: "2026-03-01T09:00:00Z", difference: null, lines: [] },
  } as unknown as RepairCostsRecord;
  const shown = texts(record.lines.flatMap(costLines));
  expect(shown).toMatch("План — · факт 200 ₽ · отклонение +200 ₽");
  expect(shown).toMatch("отклонение -200 ₽");
  // The closing quote proves that the text ends after the actual cost, with no deviation behind
  // it.
  expect(shown).toMatch('План — · факт 200 ₽"');
  expect(texts(baselineLines(record))).toMatch("изменение Нет данных");
});

test("a group keeps its repairs, and those without a margin stand apart", () => {
  const repair = { clientKey: "a", workType: "REPAIR", margin: 1 } as MarginRepair;
  const repairs = [repair, { ...repair, clientKey: "b" }, { ...repair, margin: null }];
  const counts = (...of: [Parameters<typeof shownRepairs>[1], string | null]) => {
    const { completed, preliminary } = shownRepairs({ repairs } as RepairMarginReport, ...of);
    return [completed.length, preliminary.length];
  };
  // Group "a" holds one repair with a margin and one without; the third belongs to "b", but all
  // three share a work type.
  expect([counts("clients", null), counts("clients", "a"), counts("workTypes", "REPAIR")]).toEqual([
    [2, 1],
    [1, 1],
    [2, 1],
  ]);
});
