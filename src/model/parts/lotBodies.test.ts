/*
 * Feeds typed lot codes, quantities and whole request bodies to the stock lot and supplier return
 * schemas. The tables cover single fields first, then bodies spoiled in one place, and the last
 * test shows what valid bodies turn into.
 */
import { expect, test } from "vitest";
import { stockLotBlockSchema } from "./lotBodies";
import { stockLotCodeSchema } from "./stockFields";
import {
  stockReturnShipmentSchema,
  supplierReturnDisputeSchema,
  supplierReturnDocumentQuerySchema,
  supplierSettlementInputSchema,
} from "./supplierReturnBodies";

const ID = "5b0c4f6e-0000-4000-8000-000000000001";
const VERSION = "2026-05-12T08:30:00.000Z";

// Codes lose their spaces, become upper case and have full-width signs folded to plain ones.
// Length is not judged by typed signs alone: seven ligatures grow to 105 signs and are refused.
test.each([
  [" ab 12-c ", "AB12-C"],
  ["ＡＢ１２", "AB12"],
  ["   ", undefined],
  [`${"a".repeat(60)}${" ".repeat(10)}${"b".repeat(31)}`, undefined],
  // One sign whose normal form has fifteen.
  ["ﷺ".repeat(7), undefined],
])("lot code %j", (typed, code) => {
  // A failed parse has no data, so undefined in the table means refused.
  expect(stockLotCodeSchema.safeParse(typed).data).toBe(code);
});

// A decimal comma is read as a point. A third decimal, an exponent and a minus are refused, while
// zero is a valid accepted quantity.
test.each([
  ["0", 0],
  [" 12,5 ", 12.5],
  ["12.345", undefined],
  ["1e3", undefined],
  ["-1", undefined],
  ["", undefined],
])("a supplier accepted %j", (accepted, read) => {
  const { data } = stockReturnShipmentSchema.safeParse({ shipmentNumber: "7", accepted });
  expect(data?.accepted).toBe(read);
});

const dispute = {
  action: "OPEN",
  quantity: "2,5",
  reason: "Не хватает",
  dueOn: "2026-05-20",
  previousVersion: VERSION,
};
const plan = { action: "PLAN", ownerId: ID, dueOn: "2026-05-20", step: "DECIDE" };

// Rows name the path of the one expected issue. 2026-02-30 has the form of a date but is no day of
// the calendar. An unknown field is reported on the body itself, whose path is empty and joins to
// "".
test.each([
  ["a disputed quantity of nothing", supplierReturnDisputeSchema, { ...dispute, quantity: "0" }, "quantity"],
  [
    "a dispute without a version",
    supplierReturnDisputeSchema,
    { ...dispute, previousVersion: undefined },
    "previousVersion",
  ],
  [
    "a confirmation's id for a dispute",
    supplierReturnDocumentQuerySchema,
    { kind: "dispute", installmentId: ID },
    "installmentId",
  ],
  ["a confirmation's id alone", supplierReturnDocumentQuerySchema, { installmentId: ID }, "installmentId"],
  ["a plan without an owner", stockLotBlockSchema, { ...plan, ownerId: undefined }, "ownerId"],
  ["a plan for a day that is none", stockLotBlockSchema, { ...plan, dueOn: "2026-02-30" }, "dueOn"],
  ["a reason of two letters", stockLotBlockSchema, { action: "WRITE_OFF", reason: " аб " }, "reason"],
  [
    "a quantity in thousandths",
    stockLotBlockSchema,
    { action: "WRITE_OFF", reason: "Трещина", quantity: 0.005 },
    "quantity",
  ],
  [
    "an unknown field",
    supplierSettlementInputSchema,
    { action: "ESCALATE", reason: "Молчат", previousVersion: VERSION, by: ID },
    "",
  ],
])("%s is refused", (_, schema, body, field) => {
  expect(schema.safeParse(body).error?.issues.map(({ path }) => path.join("."))).toEqual([field]);
});

// The dispute's "2,5" becomes the number 2.5. UNBLOCK has no reason in its shape, so the extra key
// is dropped silently, unlike the unknown field refused above.
test("bodies are read as the platform keeps them", () => {
  expect(supplierReturnDisputeSchema.parse(dispute)).toEqual({ ...dispute, quantity: 2.5 });
  expect(stockLotBlockSchema.parse({ action: "UNBLOCK", reason: "Проверили" })).toEqual({
    action: "UNBLOCK",
  });
  // A quantity this large must still pass the check for hundredths and come back unchanged.
  const decision = { action: "WRITE_OFF", reason: "Трещина", quantity: 1_234_567_890.12 };
  expect(stockLotBlockSchema.parse(decision)).toEqual(decision);
});
