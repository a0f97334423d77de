/*
 * Checks the settings a company may change: first what accepted values turn into and the messages
 * for refused ones, then values that are refused whatever the message. An empty body stays empty,
 * so saving one setting leaves the others alone.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { companySettingsSchema } from "./companyBodies";

// The refused prefix is in Cyrillic letters that only look Latin. The long account has 21 digits
// once its spaces are gone, one over the limit.
test.each<[object, unknown]>([
  [{}, {}],
  [
    { requestPrefix: " abc ", inn: " ", kpp: null },
    { requestPrefix: "ABC", inn: null, kpp: null },
  ],
  [
    { ogrn: "1 0277 0000 0019", bik: " " },
    { ogrn: "1027700000019", bik: null },
  ],
  [
    { phone: "89000000001", assignNudgeMinutes: "480" },
    { phone: "+7 900 000-00-01", assignNudgeMinutes: 480 },
  ],
  [{ pilotBaseline: { hoursToAssign: "6" } }, { pilotBaseline: { hoursToAssign: 6 } }],
  [
    {
      requestPrefix: "АВС",
      name: " я ",
      inn: "1".repeat(13),
      bankAccount: `${"1 ".repeat(21)}`,
      timeZone: "UTC",
    },
    [
      "requestPrefix: Префикс — от 2 до 6 латинских букв",
      "name: Укажите название",
      "inn: Не более 12 символов",
      "bankAccount: Не более 20 цифр",
      "timeZone: Выберите часовой пояс из списка",
    ],
  ],
  [{ assignNudgeMinutes: 14 }, ["assignNudgeMinutes: Не меньше 15 минут"]],
  [
    { laborRate: -1, partsMarkupPercent: -1, assignNudgeMinutes: 30.5, estimateApprovalLimit: "много" },
    [
      "laborRate: Ставка не может быть отрицательной",
      "partsMarkupPercent: Наценка не может быть отрицательной",
      "assignNudgeMinutes: Целое число минут",
      "estimateApprovalLimit: Сумма — числом",
    ],
  ],
])("company settings %j", (body, expected) => {
  expect(outcome(companySettingsSchema, body)).toStrictEqual(expected);
});

// A time zone may be left out but not cleared, so null is refused here, while null is accepted for
// `kpp` above.
test.each([
  { vatRate: 18 },
  { timeZone: null },
  { operatorUnpaidDowntime: Array(9).fill("OTHER") },
  { pilotBaseline: { hoursToAssign: 0 } },
  { pilotBaseline: { requestsPerMonth: 2.5 } },
])("company settings %j are refused", (body) => {
  expect(companySettingsSchema.safeParse(body).success).toBe(false);
});
