/*
 * Compares the shipping text on its own with the body of the notice built from it.
 */
import { expect, test } from "vitest";
import { shipMethodText } from "@/parts/orderTexts";
import { partQuoteTexts } from "./partNotices";

// A carrier's name is ignored for a courier. The waybill shows up in the notice alone, and an
// empty shipment gives null as text but a prompt as the body.
test.each([
  [{}, null, "Отметьте «Получено», когда придёт"],
  [{ shipMethod: "PICKUP" }, "Готово к самовывозу", "Готово к самовывозу"],
  [{ shipMethod: "COURIER", carrier: "ПЭК" }, "Курьер поставщика", "Курьер поставщика"],
  [{ shipMethod: "CARRIER", carrier: "ПЭК", trackNumber: "123" }, "ПЭК, трек 123", "ПЭК, трек 123"],
  [
    { shipMethod: "CARRIER", trackNumber: "123", waybill: "7" },
    "Транспортная компания, трек 123",
    "накладная 7, Транспортная компания, трек 123",
  ],
] as const)("shipped %j", (shipment, text, notice) => {
  expect(shipMethodText(shipment)).toBe(text);
  expect(partQuoteTexts.shipped({ number: "ЗЦ-1" }, "Гидро", shipment).body).toBe(notice);
});
