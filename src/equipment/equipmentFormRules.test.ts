/*
 * Pins down how the machine form turns typed texts into a request body and back. The cases start
 * from one filled-in set of texts and change single fields, so each null can be traced to the
 * field that caused it. The remaining tests cover comparing a stored machine with what was sent,
 * the warranty wording and the suggestion chips.
 */
import { expect, test } from "vitest";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import {
  brandChips,
  equipmentBody,
  equipmentTexts,
  isSaved,
  kindChips,
  modelChips,
  warrantyError,
  warrantyHint,
} from "./equipmentFormRules";

/**
 * Has no number of any kind yet, so a case must add one before a body can come out. The space
 * after the brand is deliberate: the body keeps it.
 */
const typed = { ...equipmentTexts(undefined), kind: "Каток", manufacturer: "Марка ", model: "М-1" };
const body = { kind: "Каток", manufacturer: "Марка ", model: "М-1", inventoryNumber: "" };
const nothing = {
  branchName: null,
  plateNumber: null,
  serialNumber: null,
  engineHours: 0,
  warrantyUntil: null,
};

// A plate number alone is enough to identify a machine. An impossible day, a time after the date,
// a word for the hours or a fraction of an hour each hold the whole body back.
test.each([
  [{}, null],
  [{ plateNumber: " А1 " }, { ...body, ...nothing, plateNumber: "А1" }],
  [{ plateNumber: "А1", model: " " }, null],
  [{ inventoryNumber: "7", warrantyUntil: "31.02.2027" }, null],
  [{ inventoryNumber: "7", warrantyUntil: "30.09.2027 10:00" }, null],
  [
    { inventoryNumber: "7", warrantyUntil: "30.09.2027", engineHours: "12 340" },
    { ...body, ...nothing, inventoryNumber: "7", warrantyUntil: "2027-09-30", engineHours: 12340 },
  ],
  [{ inventoryNumber: "7", engineHours: "много" }, null],
  [{ inventoryNumber: "7", engineHours: "12 340,5" }, null],
])("a machine typed with %j", (texts, expected) => {
  expect(equipmentBody({ ...typed, ...texts })).toEqual(expected);
});

test("a machine without an inventory number of its own opens with an empty field", () => {
  const machine = {
    inventoryNumber: "SN-1",
    inventoryNumberIsFallback: true,
    engineHours: 12.4,
  } as Equipment;
  expect(equipmentTexts({ ...machine, warrantyUntil: "2027-09-30" })).toMatchObject({
    inventoryNumber: "",
    plateNumber: "",
    engineHours: "12",
    warrantyUntil: "30.09.2027",
  });
});

test("a machine is found as the server keeps it: trimmed, with large letters, by another number", () => {
  const sent = equipmentBody({ ...typed, plateNumber: "а123вс", engineHours: "12" })!;
  const fallback = { inventoryNumber: "А123ВС", inventoryNumberIsFallback: true };
  // The stored brand has lost its space and the plate its small letters, yet this still counts as
  // the same machine.
  const kept = { ...sent, ...fallback, manufacturer: "Марка", plateNumber: "А123ВС" } as Equipment;
  expect(isSaved(kept, sent)).toBe(true);
  expect(isSaved({ ...kept, engineHours: 13 }, sent)).toBe(false);
});

test("the warranty field says what kind of work a request will be", () => {
  // Still the 30th in UTC, already the 1st in Moscow.
  const now = new Date("2027-09-30T21:30:00Z");
  // The last day is still covered: at 00:30 on 1 October in Moscow, a warranty until 30.09 is over
  // and one until 01.10 holds.
  const hint = (warrantyUntil: string) => warrantyHint({ warrantyUntil }, now);
  expect(["", "30.09.2027", "01.10.2027"].map(hint)).toEqual([
    "Пусто — гарантии нет",
    "Гарантия закончилась — коммерческий ремонт",
    "На гарантии — заявка будет рекламацией",
  ]);
  expect(warrantyError({ warrantyUntil: " " })).toBeUndefined();
});

test("suggestions go away once the field says one of them", () => {
  expect(brandChips("Cat")).toEqual(["Caterpillar", "Bobcat"]);
  expect([
    brandChips(" "),
    brandChips("Caterpillar "),
    kindChips("Каток"),
    modelChips("Нет такой", ""),
  ]).toEqual([[], [], [], []]);
  expect(modelChips("Cat", "").slice(0, 2)).toEqual(["312 GC", "312"]);
  expect(modelChips("Cat", "320")).toEqual([]);
});
