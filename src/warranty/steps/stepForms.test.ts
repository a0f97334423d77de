/*
 * Checks the pure rules behind the step forms: which replies, maker's letters and shipments give a
 * body, which give null, and how units and withdrawals are read. The cases share a claim and a
 * prefilled letter, and each overrides only what it is about.
 */
import { expect, test } from "vitest";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { answerFields, answerTexts } from "./answerRules";
import { unitFrom, withdrawalLines, withdrawnText } from "./claimStep";
import { hoursError, questionOf, replyFields, rowTitle } from "./replyRules";
import { photosLeft, shipmentFields, shipmentTexts } from "./shipmentRules";

const event = (id: string, kind: string, more = {}) => ({ id, kind, text: null, ...more });
/**
 * Holds only what these rules read, hence the cast. Both requests are in the history, but there
 * are no commercial decisions, so `questionOf` takes the last one, q2.
 */
const claim = {
  status: "INFO_REQUESTED",
  manufacturer: { name: "Завод", email: null, inKalvor: true },
  events: [event("q1", "INFO_REQUESTED"), event("q2", "INFO_REQUESTED", { commercialRowId: "r2" })],
  commercialWork: { rows: [{ id: "r2", title: "Замена насоса" }] },
  fields: { equipment: { serialNumber: "ЛФ-1" }, engineHours: 12 },
} as unknown as ManufacturerClaim;

const blank = { questionId: "", text: "", serialNumber: "", engineHours: "" };

// The last column is the part of the body that must match, or null for a refused reply. Hours
// typed as "0012" equal the known 12 and so are no change: alone they are refused, but next to a
// long enough text they are sent as typed.
test.each([
  ["a short text alone", claim, { text: "Нет" }, 0, null],
  ["a text", claim, { text: "Шильдик снят заново" }, 0, { questionId: "q2", serialNumber: null }],
  ["a photo", claim, {}, 1, { text: "" }],
  ["a corrected number", claim, { serialNumber: " ЛФ-2 " }, 0, { serialNumber: "ЛФ-2" }],
  ["the hours that are known", claim, { engineHours: "0012" }, 0, null],
  [
    "the hours that are known, with a text",
    claim,
    { text: "Шильдик снят заново", engineHours: "0012" },
    0,
    {
      engineHours: "0012",
    },
  ],
  ["hours that are no number", claim, { text: "Шильдик снят заново", engineHours: "12,5" }, 0, null],
  [
    "a maker who gets letters",
    { ...claim, manufacturer: { ...claim.manufacturer, inKalvor: false } },
    {
      text: "Отправлено письмом",
      serialNumber: "ЛФ-2",
    },
    0,
    { serialNumber: null },
  ],
  [
    "a question that is answered already",
    { ...claim, status: "SENT" as const },
    { text: "Шильдик снят заново" },
    0,
    null,
  ],
])("an answer with %s", (_, asked, typed, files, sent) => {
  const fields = replyFields(asked, { ...blank, ...typed }, files);
  if (sent) expect(fields).toMatchObject(sent);
  else expect(fields).toBeNull();
});

test("an open question about a line of the repair is answered before the others", () => {
  const asked = (status: "INFO_REQUESTED" | "INFO_PROVIDED", questionId: string) => ({
    rowId: questionId,
    status,
    note: "",
    questionId,
  });
  // q1 is the older request, so it can only win here through its open decision; the fallback would
  // give q2.
  const perRow = { ...claim, commercialDecisions: [asked("INFO_REQUESTED", "q1")] };
  expect(questionOf(perRow, "")?.id).toBe("q1");
  const oneAnswered = [asked("INFO_PROVIDED", "q1"), asked("INFO_REQUESTED", "q2")];
  // An answered decision no longer makes its question open, which leaves q2.
  expect(questionOf({ ...claim, commercialDecisions: oneAnswered }, "")?.id).toBe("q2");
  expect(rowTitle(claim, questionOf(claim, ""))).toBe("Замена насоса");
  // One above the highest number of hours allowed.
  expect(hoursError({ engineHours: "1000001" })).toBeDefined();
});

/**
 * A demand for compensation prefills the kind MONEY and the amount "900", which the cases below
 * inherit unless they override it.
 */
const letter = {
  ...answerTexts({ demand: "COMPENSATION", demandAmount: 900 }, "2026-10-05"),
  text: "Признан дефект",
};

// Only the numbers of the chosen kind are read: unreadable hours don't matter for PART, and LABOR
// leaves the inherited 900 out as null. A rejected letter grants nothing, so even an unreadable
// amount passes and the list is empty.
test.each([
  [{}, [{ kind: "MONEY", description: "Возмещение по рекламации", amount: 900, hours: null, rate: null }]],
  [{ amount: "" }, [{ kind: "MONEY", amount: null }]],
  [{ kind: "PART", quantity: "1,5", hours: "много" }, [{ kind: "PART", quantity: 1.5, amount: 900 }]],
  [{ kind: "LABOR", hours: "4", rate: "2 500" }, [{ kind: "LABOR", hours: 4, rate: 2500, amount: null }]],
  [{ amount: "много" }, null],
  [{ letterDate: "" }, null],
  [{ decision: "REJECTED", amount: "много" }, []],
])("the maker's letter with %j", (typed, granted) => {
  const fields = answerFields({ ...letter, ...typed });
  // An empty list is truthy and is compared too. If the body were null, parsing the empty string
  // would throw and fail the case.
  if (granted) expect(JSON.parse(fields?.compensations ?? "")).toMatchObject(granted);
  else expect(fields).toBeNull();
});

test("a shipment holds five photos, the unit's nameplate among them", () => {
  const full = { photoIds: ["1", "2", "3", "4", "5"] };
  expect(photosLeft(full, null)).toBe(0);
  // 5 - 5 - 1 = -1: the nameplate no longer fits, which the form tells apart from a shipment that
  // is just full.
  expect(photosLeft(full, { hasPhoto: true })).toBe(-1);
  const typed = shipmentTexts(null, "2026-10-06");
  // The day is prefilled from today, so the missing carrier alone causes the null.
  expect(shipmentFields(typed)).toBeNull();
  expect(shipmentFields({ ...typed, carrier: "СДЭК", waybill: " " })).toEqual({
    shippedAt: "2026-10-06",
    carrier: "СДЭК",
    waybill: null,
    trackNumber: null,
  });
});

test("a unit is shipped only with its place and version", () => {
  const params = {
    unitIndex: "0",
    unitVersion: "2026-10-06T00:00:00.000Z",
    unitLabel: "Насос",
    unitPhoto: "1",
  };
  // The index "0" is a valid place, as only an undefined index is refused.
  expect(unitFrom("ship", params)).toMatchObject({ index: "0", hasPhoto: true });
  // An empty version counts as missing.
  expect(unitFrom("ship", { ...params, unitVersion: "" })).toBeNull();
  // Complete parameters still give no unit for any step but "ship".
  expect(unitFrom("reply", params)).toBeNull();
});

test("without its claim, only a warranty repair becomes one that the client pays for", () => {
  const warranty = { commercialWork: null };
  expect(withdrawalLines(warranty)).toMatchObject([{ text: expect.stringMatching(/^Заявка станет/) }]);
  expect(withdrawnText(warranty)).toBe("Заявка стала коммерческим ремонтом");
  // The warning's place in the list stays, filled with false, when the work is commercial already.
  expect(withdrawalLines(claim)).toEqual([false]);
  expect(withdrawnText(claim)).toBe("Рекламация отозвана");
});
