/*
 * Checks the way from typed texts to the act, with plain objects and without screen or network.
 * `firstTexts` fills the form and `closeForms` reads it back; the error rules and `missingInAct`
 * say what holds closing up. `hasPrices` and `afterSaving` cover prices that went out before the
 * request was closed, while `actFigures`, `closeQuestion` and `assertAgreed` cover the sum and the
 * customer's consent. The fixtures are partial records cast to their types, so a test spreads its
 * own fields over them.
 */
import { expect, test } from "vitest";
import type { RequestDetail, RequestPart } from "@/model/requests/requestDetail";
import { actFigures, assertAgreed, closeQuestion, waitsForAddition } from "./actFigures";
import {
  afterSaving,
  changedParts,
  closeForms,
  firstTexts,
  hasPrices,
  hoursError,
  missingInAct,
  type NewLine,
  newLineTexts,
  newParts,
  type PartEdits,
  partTexts,
  quantityError,
  reportError,
  textName,
  withLots,
} from "./closeForm";

const part = { id: "a", quantity: 1.5, unitPrice: null, suggestedPrice: 4200.5 } as RequestPart;
/**
 * Zero is a stored price, unlike the null above, and must not give way to the suggested one.
 */
const priced = { ...part, id: "b", unitPrice: 0 };
const request = {
  engineerReport: null,
  engineerHours: 2.5,
  parts: [part, priced],
  source: null,
  additions: [],
} as unknown as RequestDetail;
const NO_EDITS: PartEdits = { removed: [], added: [] };

test("the form starts with the stored prices, else with the suggested ones", () => {
  const { prices, work } = closeForms(firstTexts(request, null), request.parts, NO_EDITS);
  // Part a has no stored price and takes 4200.5 as "4200,5"; b keeps its "0". A null rate becomes
  // an empty text.
  expect(prices).toEqual({ prices: { a: "4200,5", b: "0" }, laborRate: "" });
  expect(work).toMatchObject({ hours: "2,5", report: "", quantities: { a: "1,5", b: "1,5" } });
});

test("parts that others add join the form; what they change in it is noticed", () => {
  const texts = firstTexts({ ...request, parts: [part] }, null);
  // The texts know only part a, so b counts as new and not as a change.
  expect(newParts(texts, request.parts)).toEqual([priced]);
  expect(changedParts(texts, request.parts)).toBe("");
  expect(changedParts(texts, [{ ...part, unitPrice: 10 }])).not.toBe("");
  // Once b has texts of its own it is compared too: 1.5 turned into 2 is noticed.
  const joined = { ...texts, ...partTexts([priced]) };
  expect(changedParts(joined, [part, { ...priced, quantity: 2 }])).not.toBe("");
});

test("saved prices go on as the request's own, with all that was typed", () => {
  const added = ["n1", "n2", "n3", "n4", "n5"].map((key) => ({ key, article: "", unit: "шт" }));
  // Lines n1 to n4 were in the form when the prices went out; n5 was added afterwards.
  const sent: PartEdits = { removed: ["b"], added: added.slice(0, 4) };
  const texts = {
    ...firstTexts(request, 3000),
    ...newLineTexts("n1", "Хомут"),
    ...newLineTexts("n2"),
    ...newLineTexts("n3", "Болт"),
    ...newLineTexts("n4", "Гайка"),
    [textName.price("a")]: "",
    laborRate: "",
  };
  // Since they went out a price has been typed, a line renamed and another one taken out.
  const now = { ...texts, [textName.price("n1")]: "70", [textName.name("n3")]: "Шпилька" };
  // The gap skips n4, the line taken out after sending.
  const [n1, n2, n3, , n5] = added as [NewLine, NewLine, NewLine, NewLine, NewLine];
  // Saved lines carry ids that the form has never seen; here the name serves as id. The last one
  // was not sent from this form.
  const joined = ["Хомут", "Болт", "Гайка", "Чужая"].map((name) => ({
    ...part,
    id: name,
    name,
    quantity: 1,
  }));
  // Part b is absent because its removal was sent and saved.
  const saved = [part, ...joined];
  const edits = { removed: ["b", "a"], added: [n1, n2, n3, n5] };
  const next = afterSaving({ texts: now, edits }, { texts, edits: sent }, saved);
  // n1 is now the saved "Хомут" and leaves the added lines. n3 was renamed and n4 taken out, so
  // their saved copies "Болт" and "Гайка" must be removed, with n3 staying as a new line. The
  // nameless n2 and the later n5 also stay. The removal of b is done and drops out, that of a is
  // still to be sent.
  expect(next.edits).toEqual({ removed: ["a", "Болт", "Гайка"], added: [n2, n3, n5] });
  const { prices, work } = closeForms(next.texts, saved, next.edits);
  // The price typed for n1 moves to the saved part. The emptied price of a and the emptied rate
  // stay empty instead of being filled again, while the unknown part starts with its suggested
  // price.
  expect(prices).toMatchObject({ prices: { a: "", Хомут: "70", Чужая: "4200,5" }, laborRate: "" });
  expect(work.quantities).toMatchObject({ a: "1,5", Хомут: "1" });
  // The form's own saved changes must not be reported as changes by others.
  expect(changedParts(next.texts, saved)).toBe("");
});

test.each<[name: string, record: object, expected: boolean]>([
  ["all of them", {}, true],
  ["another rate", { laborRate: 1 }, false],
  ["without the new line", { parts: [{ ...part, unitPrice: 5 }] }, false],
  ["with the part that was taken out", { parts: [priced] }, false],
])("prices without an answer are found in the request: %s", (_, record, expected) => {
  // The sent line has no id, so this part can be recognised only by its content and by being
  // absent from the earlier parts.
  const clamp = { ...part, id: "c", name: "Хомут", quantity: 1, unitPrice: 50 };
  const saved = { laborRate: 3000, parts: [{ ...part, unitPrice: 5 }, clamp], ...record };
  const lines = [
    { id: "b", remove: true as const },
    { id: "a", unitPrice: 5 },
  ];
  const added = { name: "Хомут", quantity: 1, unitPrice: 50 };
  expect(hasPrices(saved, { laborRate: 3000, parts: [...lines, added] }, request.parts)).toBe(expected);
});

// Each expected text runs on to "После", which proves that nothing else stands in between. 1.5 ×
// 100 gives 150,00, and the clamp typed as "0" counts as priced. With both left blank they are
// named, but the customer's own oil is not. Beside an exchange price, parts without a price don't
// matter.
test.each<[name: string, prices: string[], source: object | null, text: string]>([
  ["all lines priced", ["100", "0"], null, "К оплате 150,00 ₽. После"],
  ["lines without a price", ["", ""], null, "К оплате 0,00 ₽. Без цены: Рукав, Хомут. После"],
  [
    "a price from the exchange",
    ["", ""],
    { price: 500 },
    "К оплате 500,00 ₽. Без цены: дополнение № 2. После",
  ],
])("before the act is made its sum is told: %s", (_, [hose = "", clamp = ""], source, text) => {
  const parts = [
    { ...part, name: "Рукав" },
    { ...part, id: "own", name: "Масло заказчика", source: "CUSTOMER", suggestedPrice: null },
  ] as RequestPart[];
  const edits = { removed: [], added: [{ key: "n1", article: "", unit: "шт" }] };
  const texts = {
    ...firstTexts({ ...request, parts }, null),
    ...newLineTexts("n1", "Хомут"),
    [textName.price("a")]: hose,
    [textName.price("n1")]: clamp,
  };
  // Only number 2 is to be named: 1 has a price, 3 has moved to another request and 4 was
  // rejected.
  const additions = [
    { seq: 1, status: "APPROVED", priced: true },
    { seq: 2, status: "APPROVED", priced: false },
    { seq: 3, status: "APPROVED", priced: false, movedTo: { id: "next" } },
    { seq: 4, status: "REJECTED", priced: false },
  ];
  const act = { ...request, parts, source, additions } as unknown as RequestDetail;
  expect(closeQuestion(act, closeForms(texts, parts, edits), null).text).toContain(text);
});

const change = { price: 96_000, previousPrice: 90_000, plannedAt: null, status: "PENDING" };
// Only a pending change that carries a price is told; a new day alone leaves the sum as it is.
test.each([
  ["a sum that the customer has not decided on", change, true],
  ["one that he has agreed to", { ...change, status: "ACCEPTED" }, false],
  ["another day", { ...change, price: null, plannedAt: "2026-06-01T09:00:00Z" }, false],
])("before the act is made its contractor hears of new terms: %s", (_, proposed, isTold) => {
  const act = { ...request, parts: [], source: { price: 90_000, changes: [proposed] } };
  const { text } = closeQuestion(act as unknown as RequestDetail, closeForms({}, [], NO_EDITS), null);
  const told = "Заказчик ещё не согласовал новые условия: 90 000 ₽ → 96 000 ₽. После";
  // Formatted sums contain non-breaking spaces, which are replaced so that the expected text can
  // use plain ones.
  expect((text ?? "").replace(/\u00A0/g, " ").includes(told)).toBe(isTold);
});

test("a line from the catalog is one until it is renamed", () => {
  const catalog = { id: "part", name: "Рукав" };
  const added = [{ key: "n1", article: "R-1", unit: "м", catalog }];
  const line = (name: string) =>
    closeForms(newLineTexts("n1", name), [], { removed: [], added }).work.added[0];
  expect(line("Рукав")).toMatchObject({ name: "Рукав", quantity: "1", price: "", partId: "part" });
  // Under another name the line is no longer that catalog part, so the link has to go.
  expect(line("Рукав б/у")?.partId).toBeUndefined();
  // All texts share one flat record; equal keys would let a price overwrite a name.
  expect(textName.name("n1")).not.toBe(textName.price("n1"));
});

// An empty field leaves the engineer's hours in force. Three decimals pass when they repeat his
// 1,333, but 1,334 is refused.
test.each([
  ["", undefined],
  ["2,5", undefined],
  ["0", "Укажите нормо-часы"],
  ["0,00", "Укажите нормо-часы"],
  ["два", "Укажите нормо-часы"],
  ["1,333", undefined],
  ["1,334", "Укажите нормо-часы"],
])("hours typed as %j over the engineer's 1,333: %s", (text, error) => {
  expect(hoursError(text, 1.333)).toBe(error);
});

// Empty is accepted only where the part has a quantity to fall back on. As with hours, 1,333
// passes as the part's own figure and 2,125 does not.
test.each([
  ["", 1.333, undefined],
  ["1,333", 1.333, undefined],
  ["2,5", 1.333, undefined],
  ["0", 1.333, "Количество должно быть больше нуля"],
  ["2 шт", 1.333, "Например 2 или 2,5"],
  ["2,125", 1.333, "Например 2 или 2,5"],
  ["", undefined, "Количество должно быть больше нуля"],
])("a quantity typed as %j over %s: %s", (text, own, error) => {
  expect(quantityError(text, own)).toBe(error);
});

test("blanks make no report", () => {
  // The text is 27 characters long, but only the 7 after the blanks count.
  expect(reportError(`${" ".repeat(20)}Заменил`)).toBe("Не короче 20 символов");
  expect(reportError("Заменил рукав, проверил")).toBeUndefined();
});

test("what can't be read keeps the request open, unless its part is out of the act", () => {
  // A full report and a rate make the starting form complete, so what is listed below comes from
  // the change alone.
  const texts = { ...firstTexts({ ...request, engineerReport: "Заменил рукав, проверил" }, 3000) };
  const missing = (change: object, removed: string[] = []) =>
    missingInAct({ ...texts, ...change }, request, { removed, added: [] });
  expect(missing({})).toEqual([]);
  expect(missing({ [textName.price("a")]: "1,234" })).toEqual(["цена запчасти"]);
  expect(missing({ [textName.price("a")]: "1,234" }, ["a"])).toEqual([]);
  // An empty report and one that is too short are worded differently, and an empty rate would be
  // no obstacle, only an unreadable one.
  expect(missing({ laborRate: "3000 руб", report: "" })).toEqual(["отчёт для акта", "ставка нормо-часа"]);
  expect(missing({ report: "Заменил" })).toEqual(["отчёт для акта (от 20 знаков)"]);
  expect(missing({ [textName.quantity("a")]: "0" })).toEqual(["количество запчасти"]);
  expect(missing({ [textName.quantity("a")]: "0" }, ["a"])).toEqual([]);
});

// A new line starts with quantity "1". Left so, or emptied, it counts as blank and is no obstacle;
// a price or another quantity makes a name necessary. A name without a price is enough.
test.each([
  [{}, []],
  [{ quantity: "" }, []],
  [{ name: "Хомут" }, []],
  [{ price: "100" }, ["наименование запчасти"]],
  [{ quantity: "2" }, ["наименование запчасти"]],
  [{ name: "Хомут", quantity: "2 шт", price: "1,234" }, ["количество запчасти", "цена запчасти"]],
])("a new line with %j typed lacks %j", (typed, missing) => {
  const texts = { ...firstTexts({ ...request, engineerReport: "Заменил рукав, проверил" }, 3000) };
  const line = { name: textName.name("n1"), quantity: textName.quantity("n1"), price: textName.price("n1") };
  // Turns the short field names of the table into the form's keys for line n1.
  const change = Object.fromEntries(
    Object.entries(typed).map(([field, text]) => [line[field as keyof typeof line], text]),
  );
  const added = [{ key: "n1", article: "", unit: "шт" }];
  expect(
    missingInAct({ ...texts, ...newLineTexts("n1"), ...change }, request, { removed: [], added }),
  ).toEqual(missing);
});

test("a chosen lot is sent with where the part is taken from", () => {
  const place = { source: "STOCK", warehouseId: "w", partId: "p" } as const;
  const parts = [{ ...part, ...place }, priced];
  const lines = [{ id: "a", unitPrice: 1 }, { id: "b", unitPrice: 2 }, { name: "Хомут" }];
  // Null for a is a choice and is sent as `lotId: null` along with the part's place. Nothing was
  // chosen for b, and the new line has no id to look a choice up by, so both stay as they were.
  expect(withLots({ parts: lines }, parts, { a: null }).parts).toEqual([
    { id: "a", unitPrice: 1, ...place, lotId: null },
    ...lines.slice(1),
  ]);
  // A removal gets no lot even if one was chosen earlier.
  const removal = { id: "a", remove: true } as const;
  expect(withLots({ parts: [removal] }, parts, { a: "lot" }).parts).toEqual([removal]);
});

test("works from the exchange cost what was agreed, whatever is typed", () => {
  const forms = closeForms(firstTexts(request, 3000), request.parts, NO_EDITS);
  const additions = [
    { status: "APPROVED", net: 1000.5 },
    { status: "PENDING", net: 700 },
  ] as RequestDetail["additions"];
  const source = { price: 12_200 } as RequestDetail["source"];
  // The agreed 12 200 contains both VAT and the approved addition: 1 220 000 kopecks less 220 000
  // VAT leave 1 000 000, of which 100 050 are the addition and 899 950 the base. The pending 700
  // is not counted.
  expect(actFigures({ ...request, additions, source }, forms, 22)).toEqual({
    rows: [
      { label: "Основные работы по заявке с биржи", amount: 899_950 },
      { label: "Согласованные дополнения", amount: 100_050 },
      { label: "НДС 22%", amount: 220_000 },
    ],
    total: 1_220_000,
  });
  expect(waitsForAddition({ source, additions })).toBe(true);
  expect(waitsForAddition({ source: null, additions })).toBe(false);
});

test("a contractor outside the platform is paid what his act says, beside the company's own parts", () => {
  const parts = [{ ...part, quantity: 1, unitPrice: 100 }];
  const figures = (change: object) => {
    const act = { ...request, parts, externalPrice: 49_910.5, ...change } as RequestDetail;
    return actFigures(act, closeForms(firstTexts(act, null), parts, NO_EDITS), 22);
  };
  const agreement = { external: true, name: "ИП Ершов" };
  const outside = figures({ agreement, assignedTo: null });
  // The first two rows, parts and works, are skipped. The contractor's 49 910.5 is added after
  // VAT: 10 000 + 2 200 + 4 991 050 = 5 003 250 kopecks.
  expect(outside.rows.slice(2)).toEqual([
    { label: "НДС 22%", amount: 2200 },
    { label: "Акт подрядчика", amount: 4_991_050 },
  ]);
  expect(outside.total).toBe(5_003_250);
  // With somebody of the company assigned, or without an outside price, only the part and its VAT
  // remain.
  expect(figures({ agreement, assignedTo: { id: "own" } }).total).toBe(12_200);
  expect(figures({ agreement, assignedTo: null, externalPrice: null }).total).toBe(12_200);
});

const agreed = { id: "a", status: "APPROVED", total: 36_600 };
const CHANGED = "Согласованные дополнения изменились. Проверьте акт";
// Ids and sums of the approved additions are compared, in whatever order they come. One that has
// moved to another request no longer counts, so its going is a change; a refused one never
// counted.
test.each<[name: string, seen: object[], saved: object[], refusal: string | null]>([
  ["as on the screen", [agreed, { ...agreed, id: "b" }], [{ ...agreed, id: "b" }, agreed], null],
  ["one more", [], [agreed], CHANGED],
  ["another sum", [{ ...agreed, total: null }], [agreed], CHANGED],
  ["one that another request has taken over", [agreed], [{ ...agreed, movedTo: { id: "next" } }], CHANGED],
  ["one that the customer has refused", [], [{ ...agreed, status: "REJECTED" }], null],
])("an act is made only with the additions on the screen: %s", (_, seen, saved, refusal) => {
  // Without an exchange price no addition is waited for, so the comparison alone decides.
  const record = (additions: object[]) => ({ source: null, additions }) as unknown as RequestDetail;
  const close = () => assertAgreed(record(saved), record(seen));
  if (refusal) expect(close).toThrow(refusal);
  else expect(close).not.toThrow();
});
