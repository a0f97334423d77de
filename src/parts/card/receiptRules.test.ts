/*
 * Checks how the typed receipt form becomes a body to send, and how a later state of the order
 * proves that the receipt was booked. The cases share one order with three lines, of which two
 * still await parts, and helpers that build form values under the names given by receiptFields. An
 * expected null means that the form can't be sent yet.
 */
import { expect, test } from "vitest";
import type { PickedPhoto } from "@/media/takePhoto";
import type { PartOrder, PartOrderLine, PartQuote } from "@/model/parts/quoteRecords";
import { cameAs, hasArrived, notesLack, presetCame, receiptFields, returnBody } from "./receiptRules";

const line = (quoteLineId: string, ordered: number, received = 0): PartOrderLine => ({
  quoteLineId,
  article: quoteLineId,
  name: quoteLineId,
  unit: "шт",
  ordered,
  received,
  returned: 0,
});
/**
 * The cast lets the fixture carry just the order fields that these rules need.
 */
const orderOf = (...lines: PartOrderLine[]) =>
  ({ lines, closedShort: false, status: "SHIPPED" }) as unknown as PartOrder;
/**
 * Still to come: 3 of "a", 1.1 of "b" and nothing of "c", so "c" must not turn up in a receipt.
 */
const order = orderOf(line("a", 3), line("b", 1.3, 0.2), line("c", 2, 2));

const [a, b, c] = ["a", "b", "c"].map(receiptFields) as [Fields, Fields, Fields];
type Fields = ReturnType<typeof receiptFields>;
const noted = (fields: Fields, quantity = "1", reason = "Трещина") => ({
  [fields.kind]: "DEFECT",
  [fields.quantity]: quantity,
  [fields.reason]: reason,
});
const photo: PickedPhoto = { uri: "file:///1.jpg", mimeType: "image/jpeg", takenAt: "" };

// The expected objects are partial, though their arrays must match in length. In the case of one
// broken part, the untouched quantity of "a" drops from 3 to 2, and "b" keeps its 1.1. A receipt
// with no good parts is still valid when it has a discrepancy, but not when it has neither.
test.each<[string, Record<string, string>, object | null]>([
  [
    "all that is left to come",
    {},
    {
      lines: [
        { quoteLineId: "a", quantity: 3 },
        { quoteLineId: "b", quantity: 1.1 },
      ],
      discrepancies: [],
    },
  ],
  [
    "less, with a lot",
    { [a.came]: "1 000,5", [a.lotCode]: " П-1 ", [b.came]: "" },
    { lines: [{ quoteLineId: "a", quantity: 1000.5, lotCode: "П-1" }] },
  ],
  ["nothing", { [a.came]: "", [b.came]: "0" }, null],
  ["nothing but a broken one", { ...noted(a), [a.came]: "", [b.came]: "0" }, { lines: [] }],
  [
    "a broken one less than was to come",
    noted(a),
    { lines: [{ quantity: 2 }, {}], discrepancies: [{ quoteLineId: "a", photoIndex: 0 }] },
  ],
  ["no number", { [a.came]: "три" }, null],
  ["no number of broken ones", noted(a, ""), null],
  ["no reason", noted(a, "1", " a "), null],
  ["a note about parts that a colleague has taken in since", noted(c), { discrepancies: [] }],
])("what came: %s", (_, typed, came) => {
  const given = cameAs(order, typed, { a: photo });
  if (came) expect(given).toMatchObject(came);
  else expect(given).toBeNull();
});

test("only an untouched quantity follows the discrepancy", () => {
  const [first] = order.lines as [PartOrderLine];
  // Five broken of three awaited stops at zero, and an unreadable number takes nothing off.
  expect(presetCame(first, noted(a, "5"))).toBe("0");
  expect(presetCame(first, noted(a, "x"))).toBe("3");
  // A quantity typed by hand stays 3 although one piece is noted as broken.
  expect(cameAs(order, { ...noted(a), [a.came]: "3" }, {})?.lines[0]).toMatchObject({ quantity: 3 });
});

test("a noted defect needs a number and a reason", () => {
  expect(notesLack(order, {})).toEqual([false, false]);
  expect(notesLack(order, noted(a, "", ""))).toEqual(["количество расхождения", "причина расхождения"]);
});

test("eleven discrepancies are too many for one receipt", () => {
  const lines = Array.from({ length: 11 }, (_, index) => line(`l${index}`, 1));
  // Each line orders one piece and notes it as broken, so no good pieces remain and only the limit
  // on discrepancies decides.
  const typed = Object.assign({}, ...lines.map(({ quoteLineId }) => noted(receiptFields(quoteLineId))));
  expect(cameAs(orderOf(...lines), typed, {})).toBeNull();
  expect(cameAs(orderOf(...lines.slice(1)), typed, {})?.discrepancies).toHaveLength(10);
});

test("a receipt whose answer was lost is told by what has come since", () => {
  // This receipt holds two good pieces of "a" and one broken; the blank "b" counts as none.
  const came = cameAs(order, { ...noted(a), [b.came]: "" }, {})!;
  const quote = (received: number, discrepancies: object[]) =>
    ({
      order: { ...orderOf(line("a", 3, received)), receiptDiscrepancies: discrepancies },
    }) as unknown as PartQuote;
  const defect = { id: "1", quoteLineId: "a", kind: "DEFECT", quantity: 1, reason: "Трещина" };
  expect(hasArrived(came, quote(2, [defect]), quote(0, []))).toBe(true);
  // Another receipt than this one, or the same before.
  expect(hasArrived(came, quote(1, [defect]), quote(0, []))).toBe(false);
  // Three pieces more is not the two that were sent, so the receipt can't be taken for this one.
  expect(hasArrived(came, quote(3, [defect]), quote(0, []))).toBe(false);
  expect(hasArrived(came, quote(2, [{ ...defect, quantity: 2 }]), quote(0, []))).toBe(false);
  // The row was already there before, so nothing fresh answers the note that was sent.
  expect(hasArrived(came, quote(2, [defect]), quote(0, [defect]))).toBe(false);
});

test("parts go back from the chosen lot", () => {
  const received = orderOf(line("a", 3, 3), line("b", 2));
  const place = { id: "w", lots: { a: "l" } };
  // Nothing of "b" has been received, so the quantity typed for it is left out.
  expect(returnBody(received, { a: "1,5", b: "1", reason: "Брак" }, place)).toEqual({
    warehouseId: "w",
    reason: "Брак",
    lines: [{ quoteLineId: "a", quantity: 1.5, lotId: "l" }],
  });
  expect(returnBody(received, { a: "один" }, place)).toBeNull();
});
