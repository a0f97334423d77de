/*
 * Checks the pure rules behind the compensation forms: which typed texts become a body, which
 * bookings can match a report, and how the maker's summary line adds up. No component is rendered
 * and nothing is sent.
 */
import { expect, test } from "vitest";
import type { CompensationShipment } from "@/model/warranty/claimRecords";
import {
  dueBody,
  type FollowedCompensation,
  partReceiptBody,
  receiptTexts,
  receiveBody,
} from "./fulfilmentRules";
import { matchingReceipts, reportBody, sentLine } from "./reconciliationRules";

const record = (id: string, quantity: number) => ({ id, on: "2026-10-06", quantity, reference: null });
/**
 * The cast allows a partial item holding just what these rules read. As received is null,
 * receiptTexts suggests no article, and the next constant has to supply one.
 */
const item = {
  kind: "PART",
  description: "Гидронасос",
  received: null,
  fulfilment: { remaining: 2.5, records: [record("r1", 10), record("r2", 10), record("r3", 5)] },
} as unknown as FollowedCompensation;
const typed = { ...receiptTexts(item, "2026-10-06"), article: "ГН-310" };

// "1,234" fails for its third decimal, as money and hours allow hundredths at most.
test.each([
  ["12,5", 12.5],
  ["0", null],
  ["-3", null],
  ["1,234", null],
  ["много", null],
])("a receipt of %s", (quantity, sent) => {
  // A refused body is null, so the optional chain yields undefined; the fallback turns that into
  // the null of the table.
  expect(receiveBody({ ...typed, quantity })?.quantity ?? null).toBe(sent);
});

test("a part needs an article and a warehouse", () => {
  expect(typed.quantity).toBe("2,5");
  expect(partReceiptBody(typed, item, "w")).toMatchObject({ name: "Гидронасос", quantity: 2.5 });
  expect(partReceiptBody({ ...typed, article: " " }, item, "w")).toBeNull();
  expect(partReceiptBody(typed, item, undefined)).toBeNull();
});

// The last column tells two outcomes apart: undefined means that no body was made, null that a
// body withdraws the day.
test.each([
  ["a first day", { dueOn: "2026-10-20", reason: "" }, null, "2026-10-20"],
  ["another day without a reason", { dueOn: "2026-10-20", reason: "" }, "2026-10-10", undefined],
  ["no day any more", { dueOn: "", reason: "Завод молчит" }, "2026-10-10", null],
  ["a day that does not exist", { dueOn: "2026-13-45", reason: "" }, null, undefined],
])("%s", (_, due, expected, sent) => {
  expect(dueBody(due, expected)?.dueOn).toBe(sent);
});

test("a booking answers for one report alone, and only for the same quantity", () => {
  const shipments = [{ receiptId: "r1" }] as CompensationShipment[];
  // r1 is taken by a shipment and r3 has the quantity 5, which leaves r2.
  const found = matchingReceipts({ ...item, shipments }, { quantity: 10 });
  expect(found.map(({ id }) => id)).toEqual(["r2"]);
  expect(reportBody({ quantity: "1 012,5", reference: "ПП-7" })).toEqual({
    quantity: 1012.5,
    reference: "ПП-7",
  });
});

test.each([
  [50_000, "Согласовано 50 000 ₽ · отправлено 20 000 ₽ · осталось 30 000 ₽"],
  [null, "Согласовано по решению производителя · отправлено 20 000 ₽"],
])("of %s agreed roubles the maker sees what he has sent", (amount, text) => {
  // The disputed report counts as sent too: 15,000 + 5,000 = 20,000, and 50,000 − 20,000 leaves
  // 30,000. Without an agreed amount the remainder is left out.
  const shipments = [{ quantity: 15_000 }, { quantity: 5000, status: "DISPUTED" }] as CompensationShipment[];
  const line = sentLine({ kind: "MONEY", amount, hours: null, quantity: null, shipments });
  // Each whitespace character becomes a plain space, so the comparison does not depend on which
  // one the number format uses.
  expect(line.replace(/\s/g, " ")).toBe(text);
});
