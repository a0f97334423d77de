/*
 * Fixes how a report form is filled from three sources: the request, a kept draft, and the stock
 * that the engineer still holds. The first fill joins them, and reading the parts again must then
 * change nothing. The same fill serves later as the yardstick for clearing the form and for
 * deciding whether it is worth keeping as a draft. Most tables set rows against planned parts and
 * name the rows that have to remain.
 */
import { expect, test } from "vitest";
import type { StockCustodyRow } from "@/model/parts/requestStockBodies";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { partsFromRequest } from "./partRows";
import {
  clearedReport,
  emptyReport,
  firstFill,
  isWorthKeeping,
  type ReportSource,
  requestFill,
  withPartsNow,
  withWork,
} from "./typedReport";

const service = { id: "w1", name: "ТО-500", hours: 2.5, checklist: ["Масло", "Фильтр"] };
const request: ReportSource = {
  parts: [],
  workTypes: [service, { ...service, id: "w2", name: "Насос", checklist: [] }],
  equipment: { engineHours: 1200 },
  returnReason: null,
  engineerReport: null,
  engineerHours: null,
  equipmentHoursAtWork: null,
  claim: null,
  failure: null,
};
/**
 * Its checklist line is out of date on purpose: a fill has to replace it, not keep it or add a
 * second one.
 */
const draft = {
  savedAt: "",
  report: "Чек-лист: 0 из 2\nЗаменил масло",
  hours: "3",
  equipmentHours: "",
  signerName: "Ким",
  parts: [],
  pickedWorks: [],
};
const line = "Чек-лист: 1 из 2, не выполнено: Фильтр";

test("a new form begins with the planned works, a draft with its own text and today's checklist", () => {
  // Two works of 2.5 hours make "5". The second work has an empty checklist, so the count stays at
  // two items, one of them done.
  const filled = firstFill(request, null, ["Масло"]);
  expect([filled.report, filled.hours, filled.pickedWorks.length]).toEqual([
    `ТО-500 — 2,5 ч\nНасос — 2,5 ч\n${line}`,
    "5",
    2,
  ]);
  // The draft's text and hours win over the planned works, which are not added again. Its old
  // checklist line goes and the current one is put at the end.
  expect(firstFill(request, draft, ["Масло"])).toEqual({
    ...emptyReport([]),
    seenParts: undefined,
    report: `Заменил масло\n${line}`,
    hours: "3",
    signerName: "Ким",
  });
});

/**
 * Planned parts have a quantity of 2 and typed rows 1, so the number in an expected row tells
 * where it came from.
 */
const part = (id: string, name: string, more = {}) =>
  ({
    id,
    name,
    article: null,
    quantity: 2,
    unit: "шт",
    warehouseName: null,
    ...more,
  }) as RequestDetail["parts"][number];
const typed = (name: string, more = {}) => ({
  key: name,
  name,
  article: "",
  quantity: "1",
  unit: "шт",
  ...more,
});
const linked = (name: string, plannedPartId: string) => typed(name, { plannedPartId });

// A part joins when the draft has not seen it, so one that was seen and has no row was taken out
// and stays out. "рукав " matches "Рукав" despite case and space, keeps its own text and quantity,
// and gains the link. A row whose planned part is gone passes to the same part under its new id.
// Without seenParts nothing can be told apart, and no part is added.
test.each<[name: string, rows: object[], seen: string[] | undefined, parts: object[], shown: string[]]>([
  [
    "a part that has come",
    [linked("Фильтр", "a")],
    ["a"],
    [part("a", "Фильтр"), part("b", "Рукав")],
    ["Фильтр 1 a", "Рукав 2 b"],
  ],
  ["one that was taken out", [], ["a"], [part("a", "Фильтр")], []],
  ["one that was typed before", [typed("рукав ")], [], [part("b", "Рукав")], ["рукав  1 b"]],
  [
    "a second one of the kind",
    [linked("Рукав", "a")],
    ["a"],
    [part("a", "Рукав"), part("b", "Рукав")],
    ["Рукав 1 a", "Рукав 2 b"],
  ],
  ["one that was numbered anew", [linked("Рукав", "a")], ["a"], [part("b", "Рукав")], ["Рукав 1 b"]],
  [
    "a draft of an earlier version",
    [typed("Фильтр")],
    undefined,
    [part("b", "Рукав")],
    ["Фильтр 1 undefined"],
  ],
])("parts join a draft: %s", (_, rows, seenParts, parts, shown) => {
  const all = { ...request, parts: parts as RequestDetail["parts"] };
  const { parts: filled } = firstFill(all, { ...draft, parts: rows as never, seenParts }, []);
  expect(filled.map(({ name, quantity, plannedPartId }) => `${name} ${quantity} ${plannedPartId}`)).toEqual(
    shown,
  );
});

const hose = (id: string, quantity: number) => part(id, "Рукав", { quantity, partId: "p", warehouseId: "w" });
/**
 * One stock line stands for all hoses, since they share part and warehouse. custody(3, 1) means
 * three issued and one on its way back, which leaves two.
 */
const custody = (issued: number, requestedReturn: number, reserved = issued) => {
  const figures = { reserved, issued, received: issued, requestedReturn };
  return [{ partId: "p", warehouseId: "w", lotId: null, ...figures }] as StockCustodyRow[];
};
const filled = (quantity: string) => ({ ...linked("Рукав", "a"), key: "r-a", quantity, filledWith: "3" });
/**
 * Takes the field away altogether, as in a draft that was written before it existed.
 */
const before = ({ filledWith: _, ...row }: ReturnType<typeof filled>) => row;

// With 3 planned and custody(3, 1) the row shows 2. Two lines of 3 and 1 with one returned show 2
// and 1. A quantity is adjusted while it still equals the one filled in: "2,5" and "0" were typed
// and stay. So does a row with another name or warehouse, since the return does not concern it.
// Without filledWith the key decides: "r-a" and "restored-0" follow the request while they show
// its 3, but "p-1-0" is the engineer's own.
test.each<[name: string, kept: object[] | null, hoses: number[], held: StockCustodyRow[], shown: string[]]>([
  ["nothing given back", null, [3], custody(2, 0), ["3"]],
  ["one given back", null, [3], custody(3, 1), ["2"]],
  ["one given back, two of them reported", null, [2], custody(3, 1), ["2"]],
  ["all given back", null, [3], custody(3, 3), []],
  ["all given back, and another planned", null, [3, 1], custody(4, 3), ["1"]],
  ["two lines", null, [3, 1], custody(4, 1), ["2", "1"]],
  ["a draft", [filled("3")], [3], custody(3, 1), ["2"]],
  ["a draft, all given back", [filled("3")], [3], custody(3, 3), []],
  ["a typed quantity", [filled("2,5")], [3], custody(3, 1), ["2,5"]],
  ["a typed 0", [filled("0")], [3], custody(3, 3), ["0"]],
  ["another in its place", [{ ...filled("3"), name: "Шланг", article: "Ш-1" }], [3], custody(3, 3), ["3"]],
  ["one from the van", [{ ...filled("3"), warehouseId: "van" }], [3], custody(3, 3), ["3"]],
  ["a draft of an earlier version", [before(filled("3"))], [3], custody(3, 1), ["2"]],
  ["its typed quantity", [before(filled("1"))], [3], custody(3, 1), ["1"]],
  ["a refused report", [{ ...before(filled("3")), key: "restored-0" }], [3], custody(3, 1), ["2"]],
  ["a row of his own", [{ ...before(filled("3")), key: "p-1-0" }], [3], custody(3, 1), ["3"]],
])("the report holds what the engineer still has: %s", (_, rows, hoses, held, shown) => {
  const parts = hoses.map((quantity, place) => hose("ab"[place]!, quantity));
  // No rows means a new form; otherwise the draft has already seen part a.
  const kept = rows && { ...draft, parts: rows as never, seenParts: ["a"] };
  const form = firstFill({ ...request, parts }, kept, [], held);
  expect(form.parts.map(({ quantity }) => quantity)).toEqual(shown);
  // Parts that got no row are listed as seen too, or the next read would bring them back as new.
  expect(form.seenParts).toEqual(parts.map(({ id }) => id));
  // Read once more, nothing comes back.
  expect(withPartsNow(form, parts, held)).toEqual(form);
});

// "3 issued" is a planned line of three that has been handed out; a bare number has not. A return
// comes off the issued line, wherever it is listed, and spares what is still to come: of 3 issued
// and 2 planned with one given back, 2 and 2 remain. The third figure of custody is what is
// reserved, which can be more than was issued.
test.each<[name: string, lines: string[], StockCustodyRow[], shown: string[]]>([
  ["given back", ["1 issued", "1"], custody(1, 1, 2), ["1 b"]],
  ["taken back by the warehouse", ["1 issued", "1"], custody(1, 1), ["1 b"]],
  ["one of three given back", ["3 issued", "2"], custody(3, 1, 5), ["2 a", "2 b"]],
  ["one of two taken back by the warehouse", ["2 issued", "1"], custody(2, 1), ["1 a", "1 b"]],
  ["the new one partly issued", ["1 issued", "3"], custody(2, 1, 4), ["3 b"]],
  ["the new one listed first", ["1", "1 issued"], custody(1, 1, 2), ["1 a"]],
  ["the new one issued, too", ["1 issued", "1 issued"], custody(2, 1), ["1 b"]],
  ["not given back", ["1 issued", "1"], custody(1, 0, 2), ["1 a", "1 b"]],
  ["partly issued, and that given back", ["3"], custody(1, 1, 3), ["2 a"]],
])("a part is in the report before the engineer has it: %s", (_, lines, held, shown) => {
  const parts = lines.map((line, place) => ({
    ...hose("ab"[place]!, Number.parseInt(line, 10)),
    issuedAt: line.endsWith("issued") ? "2027-05-03T06:00:00Z" : null,
  }));
  const form = firstFill({ ...request, parts }, null, [], held);
  expect(form.parts.map(({ quantity, plannedPartId }) => `${quantity} ${plannedPartId}`)).toEqual(shown);
});

test("a cleared form does not ask again for what was given back", () => {
  const source = { ...request, parts: [hose("a", 3)] };
  // All three hoses are on their way back, so the fill has no row for them but still counts the
  // part as seen. Clearing has to carry that over.
  const fill = requestFill(source, [], custody(3, 3));
  expect(clearedReport(source, fill)).toMatchObject({ parts: [], seenParts: ["a"] });
});

/**
 * Its checklist line claims both items, while the tests pass one as done, so the line has to be
 * worked out anew.
 */
const returned: ReportSource = {
  ...request,
  parts: [part("a", "Насос")],
  returnReason: "Нет фото",
  engineerReport: `Заменил насос\nЧек-лист: 2 из 2, всё выполнено`,
  engineerHours: 3.5,
  equipmentHoursAtWork: 1200,
  failure: { unit: "Насос", cause: "NORMAL_WEAR" },
};

test("returned works open with the report that they had, and get it back when it is cleared", () => {
  const filled = firstFill(returned, null, ["Масло"]);
  expect(filled).toMatchObject({
    report: `Заменил насос\n${line}`,
    hours: "3,5",
    equipmentHours: "1200",
    signerName: "",
    failure: { failedUnit: "Насос", failureCause: "NORMAL_WEAR" },
    parts: [{ name: "Насос" }],
  });
  // The earlier engine hours of 1200 are offered while the equipment still stands at 1200. Once it
  // shows 1201 the field begins empty.
  expect(firstFill({ ...returned, equipment: { engineHours: 1201 } }, null, []).equipmentHours).toBe("");
  expect(firstFill(returned, draft, []).hours).toBe("3");
  // Returned works go back to the very object of the fill, while a request without a return is
  // cleared to an empty form, planned works included.
  expect(clearedReport(returned, filled)).toBe(filled);
  expect(clearedReport(request, firstFill(request, null, []))).toEqual(emptyReport([]));
});

// Two states are not worth a draft: the form as it was filled, and one with its texts emptied
// whose parts are still the request's. Removing a planned part or the filled-in hours alone is a
// change by the user.
test.each([
  ["as the request fills it in", request, {}, false],
  ["as it was returned", returned, {}, false],
  ["emptied", returned, { ...emptyReport([]), parts: partsFromRequest(returned.parts) }, false],
  ["with another word", returned, { report: "Заменил насос, приложил фото" }, true],
  ["without a planned part", returned, { parts: [] }, true],
  ["without its hours", request, { hours: "" }, true],
])("a form %s is a draft: %#", (_, source, change, expected) => {
  const fill = firstFill(source, null, ["Масло"]);
  expect(isWorthKeeping({ ...fill, ...change }, fill, "REPAIR")).toBe(expected);
});

test("a work picked twice counts twice and is listed once", () => {
  // withWork gives back just the fields that it changes, so the result is laid over a whole report
  // before it is used again.
  const once = { ...emptyReport([]), ...withWork(emptyReport([]), service) };
  // "2,5" is read with its comma and 2.5 is added, giving "5". The text gets a second line, but
  // the list of picked works keeps one entry.
  const twice = withWork({ ...once, hours: "2,5" }, service);
  expect(once.hours).toBe("2,5");
  expect([twice.hours, twice.report, twice.pickedWorks?.length]).toEqual([
    "5",
    "ТО-500 — 2,5 ч\nТО-500 — 2,5 ч",
    1,
  ]);
});
