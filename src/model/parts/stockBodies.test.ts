/*
 * Pins what the request bodies and queries of the stock accept, what they turn input into and
 * which messages they refuse it with. As the expectations show, outcome gives the parsed value on
 * success and a list of "path: message" strings on failure, so a changed message or path breaks a
 * test just as a changed rule does. Where only acceptance matters, safeParse is called directly.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { plannedPartsSchema, stockCustodyInputSchema } from "./requestStockBodies";
import {
  catalogPartSchema,
  refillFulfilSchema,
  refillSchema,
  stock1cQuerySchema,
  stockQuerySchema,
  transferSchema,
} from "./stockBodies";

/**
 * Zod's z.uuid checks the version and variant digits, so the 4 and the 8 in these ids must stay.
 */
const A = "11111111-1111-4111-8111-111111111111";
const B = "22222222-2222-4222-8222-222222222222";

test("the query of the stock", () => {
  expect(outcome(stockQuerySchema, { low: "true", partIds: `${A},${B}` })).toEqual({
    low: true,
    partIds: [A, B],
  });
  // The flag is false rather than absent, because its transform also runs when nothing was sent.
  expect(outcome(stockQuerySchema, {})).toEqual({ low: false });
  // Fifty ids of 36 characters and 49 commas make 1849 characters, exactly the longest text
  // allowed; 51 ids make 1886.
  expect(stockQuerySchema.safeParse({ partIds: Array(50).fill(A).join(",") }).success).toBe(true);
  for (const refused of [{ partIds: Array(51).fill(A).join(",") }, { partIds: "" }, { low: "0" }])
    expect(stockQuerySchema.safeParse(refused).success).toBe(false);
});

/**
 * The quantity is text on purpose, as forms may send it; the refill test expects the number 2 from
 * it.
 */
const line = { partId: A, quantity: "2" };

test.each([
  [{ parts: [] }, { parts: [] }],
  [{ parts: [line, line] }, ["parts: Позиция на складе повторяется"]],
  [{ parts: [{ ...line, quantity: "" }] }, ["parts.0.quantity: Количество больше нуля"]],
  [{ parts: [{ ...line, partId: "" }] }, ["parts.0.partId: Выберите позицию"]],
])("planned parts %j", (body, result) => {
  expect(outcome(plannedPartsSchema, body)).toEqual(result);
});

// The warehouse is part of the key that must not repeat, so these two lines differ. A lot may be
// left out, but null is refused.
test("one part from two warehouses is planned twice", () => {
  const parts = [
    { ...line, warehouseId: A },
    { ...line, warehouseId: B },
  ];
  expect(plannedPartsSchema.safeParse({ parts }).success).toBe(true);
  expect(plannedPartsSchema.safeParse({ parts: [{ ...line, lotId: null }] }).success).toBe(false);
});

test("refills", () => {
  const refill = { warehouseId: A, note: "  ", lines: [line] };
  expect(outcome(refillSchema, refill)).toMatchObject({ note: null, lines: [{ quantity: 2 }] });
  expect(outcome(refillSchema, { ...refill, lines: [] })).toEqual(["lines: Укажите, что пополнить"]);
  expect(outcome(refillSchema, { ...refill, lines: [line, line] })).toEqual(["lines: Позиция повторяется"]);
  // A zero line is accepted next to one that moves something, and refused when no line does.
  const none = { ...line, quantity: 0 };
  expect(refillFulfilSchema.safeParse({ fromId: A, lines: [none, line] }).success).toBe(true);
  // Both messages come from one parse because the rule about zeros sits on the list itself, so a
  // bad fromId does not hide it.
  expect(outcome(refillFulfilSchema, { fromId: "", lines: [none] })).toEqual([
    "fromId: Выберите склад",
    "lines: Нечего перемещать: все количества — ноль",
  ]);
  expect(outcome(transferSchema, { fromId: A, toId: A, lines: [line] })).toEqual(["toId: Склады совпадают"]);
});

// Both ends count: 2023-01-01 to 2024-01-01 is 366 days and just fits, one day more is refused. 30
// February has the right shape but is no real day.
test.each([
  [{}, {}],
  [{ dateFrom: "2023-01-01" }, ["dateTo: Укажите обе даты периода или ни одной"]],
  [{ dateFrom: "2023-02-30", dateTo: "2023-03-01" }, ["dateFrom: Дата начала — ГГГГ-ММ-ДД"]],
  [{ dateFrom: "2023-01-02", dateTo: "2023-01-01" }, ["dateFrom: Начало периода позже его окончания"]],
  [{ dateFrom: "2023-01-01", dateTo: "2024-01-02" }, ["dateTo: Период — не больше года"]],
  [
    { dateFrom: "2023-01-01", dateTo: "2024-01-01" },
    { dateFrom: "2023-01-01", dateTo: "2024-01-01" },
  ],
])("the period of an export %j", (query, result) => {
  expect(outcome(stock1cQuerySchema, query)).toEqual(result);
});

test("a catalog part", () => {
  const part = { article: "Ф-1", name: "Фильтр" };
  expect(outcome(catalogPartSchema, { ...part, analogs: ["A", "B", "A"] })).toMatchObject({
    analogs: ["A", "B"],
    unit: "шт",
    minQuantity: null,
  });
  // Thirty-one equal articles would shrink to one, yet they are refused because the limit applies
  // to the list as sent.
  expect(catalogPartSchema.safeParse({ ...part, analogs: Array(31).fill("A") }).success).toBe(false);
  expect(outcome(catalogPartSchema, { ...part, salePrice: "abc" })).toEqual(["salePrice: Цена — числом"]);
});

const inspection = { damaged: 1, reason: "Трещина", photoId: A };
const discrepancy = { kind: "SHORTAGE", note: "Нет двух" };
const VISIT = "discrepancy: Укажите выезд и фактически полученное количество";
const CORRECTION = "resolves: Укажите расхождение по этому выезду";

// Null in the second column means that the body must come back unchanged. A received quantity of 0
// passes only together with a discrepancy, and a correction needs a visit and the discrepancy it
// resolves, but no quantity.
test.each([
  [{ action: "ACCEPT_RETURN", inspection }, null],
  [{ action: "RECEIVE", inspection }, ["inspection: Осмотр указывают при приёмке возврата"]],
  [{ action: "RECEIVE", visitId: B, quantity: 0, discrepancy }, null],
  [{ action: "RECEIVE", visitId: B, discrepancy }, [VISIT]],
  [{ action: "RECEIVE", quantity: 1, discrepancy }, [VISIT]],
  [{ action: "ISSUE", quantity: 0 }, ["quantity: Укажите количество больше нуля"]],
  [{ action: "ISSUE", resolves: A }, [CORRECTION]],
  [{ action: "CORRECT_ISSUE", visitId: B, resolves: A }, null],
  [{ action: "CORRECT_ISSUE", visitId: B }, [CORRECTION]],
  [{ action: "CORRECT_ISSUE", visitId: B, resolves: A, quantity: 1 }, [CORRECTION]],
])("custody %j", (change, issues) => {
  const body = { partId: A, warehouseId: B, lotId: null, ...change };
  expect(outcome(stockCustodyInputSchema, body)).toEqual(issues ?? body);
});
