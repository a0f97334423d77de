/*
 * Checks the body schemas of buyers and sellers through `outcome`, which gives either the parsed
 * body or a list of "path: message" texts. Each table starts from a small valid body, and a row
 * changes only the fields that it is about. The refusals are compared as whole lists, so a second,
 * unexpected refusal fails the row too.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import {
  decideSupplierResolutionSchema,
  engineerPartReceiptSchema,
  partQuoteRepeatSchema,
  partQuoteSchema,
  partQuoteSplitSchema,
  partReceiptDiscrepanciesForm,
} from "./quoteBodies";
import { partOfferSchema, partShipSchema, supplierContactSchema } from "./sellerBodies";

const A = "11111111-1111-4111-8111-111111111111";
const B = "22222222-2222-4222-8222-222222222222";

/**
 * The quantity is text, as a form sends it; the schema makes it the number 2.
 */
const asked = { article: "ФМ-1", name: "Фильтр", quantity: "2" };
const quote = { brand: "CAT", city: "Томск", lines: [asked] };

test("a price request of texts as typed", () => {
  // 2027-02-31 does not exist but stays, because `neededBy` is checked for its form alone. The
  // blank model becomes null, and the fields left out get their defaults.
  expect(outcome(partQuoteSchema, { ...quote, model: " ", neededBy: "2027-02-31" })).toMatchObject({
    model: null,
    neededBy: "2027-02-31",
    deliveryKind: "WAREHOUSE",
    contactIds: [],
    lines: [{ unit: "шт", quantity: 2, partId: null }],
  });
});

/**
 * Refused on `deliveryKind` even when the cause is `requestId`. The SITE row has an address so
 * that the address rule adds no second refusal.
 */
const SHARED = ["deliveryKind: Общий запрос по ремонтам принимают на склад"];
const shared = { lines: [{ ...asked, workRequestId: A }] };

test.each([
  [shared, null],
  [{ ...shared, requestId: B }, SHARED],
  [{ ...shared, deliveryKind: "SITE", deliveryAddress: "Карьер" }, SHARED],
  [{ deliveryKind: "SITE", deliveryAddress: " " }, ["deliveryAddress: Укажите адрес объекта"]],
  [{ neededBy: "31.12.2027" }, ["neededBy: Дата в формате ГГГГ-ММ-ДД"]],
  [{ lines: [] }, ["lines: Добавьте хотя бы одну позицию"]],
  [{ lines: [{ ...asked, quantity: "" }] }, ["lines.0.quantity: Количество больше нуля"]],
])("a price request with %j", (change, refused) => {
  expect(outcome(partQuoteSchema, { ...quote, ...change })).toEqual(refused ?? expect.any(Object));
});

/**
 * A line without an origin; the rows add one to show that ANALOG needs an analog article and
 * ORIGINAL refuses one.
 */
const offered = { quoteLineId: A, price: 100 };
const offer = { deliveryDays: "3", lines: [offered] };
/**
 * Comes even for a price of 0: with INCLUDED, a number is refused whatever its size.
 */
const NO_DELIVERY = ["deliveryPrice: Для выбранного условия отдельная цена доставки не нужна"];

// Here 2027-02-31 is refused as `validUntil`, unlike the same text as `neededBy` in a price
// request.
test.each([
  [{ lines: [{ ...offered, price: null }] }, ["lines: Укажите цену хотя бы одной позиции"]],
  [{ lines: [offered, { quoteLineId: B, price: null, origin: "ANALOG" }] }, null],
  [{ lines: [{ ...offered, origin: "ANALOG" }] }, ["lines.0.analogArticle: Укажите артикул аналога"]],
  [
    { lines: [{ ...offered, origin: "ORIGINAL", analogArticle: "X" }] },
    ["lines.0.origin: Выберите «Аналог» или уберите артикул аналога"],
  ],
  [{ deliveryCostMode: "INCLUDED", deliveryPrice: 0 }, NO_DELIVERY],
  [{ deliveryCostMode: "INCLUDED", deliveryPrice: null }, null],
  [{ deliveryCostMode: "SEPARATE" }, ["deliveryPrice: Укажите стоимость доставки"]],
  [{ deliveryDays: 2.5 }, ["deliveryDays: Целое число дней"]],
  [{ validUntil: "2027-02-31" }, [expect.stringContaining("validUntil")]],
])("an offer with %j", (change, refused) => {
  expect(outcome(partOfferSchema, { ...offer, ...change })).toEqual(refused ?? expect.any(Object));
});

/**
 * 1.25 has the two decimals that are allowed; the row with 1.005 has a third and is refused.
 */
const discrepancy = (quoteLineId: string, quantity = 1.25) => ({
  quoteLineId,
  kind: "DEFECT",
  quantity,
  reason: "Трещина",
});
/**
 * Replaces the last two characters of A with 10, 11 and so on. Starting at 10 keeps the id's
 * length, and different ids keep the duplicate rule out of the test of the row limit.
 */
const rows = (count: number) =>
  Array.from({ length: count }, (_, index) => discrepancy(A.slice(0, -2) + String(index + 10)));
/**
 * The receipt travels as JSON text within a form field, so the paths of its refusals begin with
 * "receipt".
 */
const receipt = (discrepancies: unknown) =>
  JSON.stringify({ warehouseId: A, lines: [], receiptKey: "receipt-1", discrepancies });

// "{" fails while parsing, so its refusal is on `receipt` itself; the later rows get as far as the
// fields inside.
test.each([
  ["{", "receipt: Неверные данные приёмки"],
  [receipt(rows(10)), null],
  [receipt(rows(11)), expect.stringContaining("receipt.discrepancies")],
  [receipt([discrepancy(A), discrepancy(A)]), "receipt.discrepancies: Расхождение по позиции уже есть"],
  [receipt([discrepancy(A, 1.005)]), "receipt.discrepancies.0.quantity: До двух знаков после запятой"],
])("a receipt with discrepancies %#", (text, refused) => {
  expect(outcome(partReceiptDiscrepanciesForm, { receipt: text })).toEqual(
    refused ? [refused] : expect.any(Object),
  );
});

/**
 * Used twice in one split, it is refused because the key is the quote line alone; another offer
 * for the same line would not help.
 */
const pick = { quoteLineId: A, offerId: B, offerUpdatedAt: "2027-01-01T00:00:00+03:00" };

// The engineer's `receivedAt` refuses the same +03:00 text that `offerUpdatedAt` takes in `pick`.
// A blank email becomes null and is not refused as malformed.
test.each([
  [partQuoteSplitSchema, { lines: [pick, pick] }, ["lines: Позиция повторяется"]],
  [
    partQuoteRepeatSchema,
    { lines: [{ quoteLineId: A, quantity: 0 }] },
    ["lines: Укажите количество хотя бы у одной позиции"],
  ],
  [partShipSchema, { method: "CARRIER", carrier: " " }, ["carrier: Укажите транспортную компанию"]],
  [decideSupplierResolutionSchema, { outcome: "REFUND" }, ["promiseOn: Укажите срок"]],
  [decideSupplierResolutionSchema, { outcome: "DECLINED" }, ["response: Укажите причину отказа"]],
  [decideSupplierResolutionSchema, { outcome: "DECLINED", response: "Целое" }, expect.any(Object)],
  [engineerPartReceiptSchema, { receivedAt: "2027-01-01T00:00:00+03:00" }, [expect.any(String)]],
  [
    supplierContactSchema,
    { name: "Гидро", email: " Shop@Hydro.RU " },
    expect.objectContaining({ email: "shop@hydro.ru" }),
  ],
  [supplierContactSchema, { name: "Гидро", email: " " }, expect.objectContaining({ email: null })],
  [supplierContactSchema, { name: "Гидро", email: "hydro" }, ["email: Проверьте адрес почты"]],
])("other bodies %#", (schema, body, result) => {
  expect(outcome(schema, body)).toEqual(result);
});
