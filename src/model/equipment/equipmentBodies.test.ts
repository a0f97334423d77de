/*
 * Checks what the equipment schemas make of a body: values trimmed, upper-cased or turned from
 * text to numbers, blanks that clear a field, and refusals in the order of the schema's fields.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { createEquipmentSchema, updateEquipmentSchema } from "./equipmentBodies";

/**
 * Its serial number alone satisfies the rule that a machine needs one of three numbers. The row
 * that blanks it breaks the rule, and the refusal is put on `inventoryNumber`.
 */
const MACHINE = { manufacturer: "Марка", model: "М-1", kind: "Каток", serialNumber: " 17 " };
const STORED = { ...MACHINE, serialNumber: "17", engineHours: 0 };

test.each<[object, unknown]>([
  [{}, STORED],
  [
    { plateNumber: " а123вс ", year: "2020" },
    { ...STORED, plateNumber: "А123ВС", year: 2020 },
  ],
  [
    { plateNumber: " ", branchName: " ", warrantyUntil: "", downtimeCostPerDay: "", permitCategory: "" },
    {
      ...STORED,
      plateNumber: null,
      branchName: null,
      warrantyUntil: null,
      downtimeCostPerDay: null,
      permitCategory: null,
    },
  ],
  [{ serialNumber: " " }, ["inventoryNumber: Укажите инвентарный номер, госномер или заводской номер"]],
  [
    {
      plateNumber: "1".repeat(21),
      serviceIntervalHours: 9,
      warrantyUntil: "31.12.2027",
      downtimeCostPerDay: "много",
      permitCategory: "G",
    },
    [
      "plateNumber: Госномер — не более 20 знаков",
      "serviceIntervalHours: Интервал ТО — не меньше 10 моточасов",
      "warrantyUntil: Дата в формате ГГГГ-ММ-ДД",
      "downtimeCostPerDay: Введите сумму",
      "permitCategory: Категория — буква от A до F",
    ],
  ],
  [{ downtimeCostPerDay: -1 }, ["downtimeCostPerDay: Не меньше нуля"]],
  [{ downtimeCostPerDay: 10_000_001 }, ["downtimeCostPerDay: Не больше 10 000 000 ₽"]],
])("a new machine with %j", (fields, expected) => {
  expect(outcome(createEquipmentSchema, { ...MACHINE, ...fields })).toStrictEqual(expected);
});

// `updateEquipmentSchema` is built from the fields before the default of 0 is added, so a change
// without engine hours yields no such key.
test("a change needs no number and resets no engine hours", () => {
  expect(outcome(updateEquipmentSchema, { isActive: false })).toStrictEqual({ isActive: false });
});
