/*
 * Checks how a machine submitted by a client becomes a title and a form, and how the client's
 * maintenance plan is worded.
 */
import { expect, it } from "vitest";
import { equipmentDraft, portalPlan, submissionTitle } from "./clientPortal";

it("makes of a submitted machine a title and a form", () => {
  // The number serves twice, as the end of the title and as the inventory number.
  const machine = { manufacturer: "ЧТЗ", model: "Б11", number: "77" };
  expect(submissionTitle({ kind: "EQUIPMENT", ...machine })).toBe("ЧТЗ Б11 · 77");
  expect(equipmentDraft(machine)).toMatchObject({
    inventoryNumber: "77",
    kind: "",
    year: null,
    engineHours: 0,
  });
});

// The date is withheld in one case: hours still remain and the rate is an estimate. From zero down
// it shows even then, and -8 reads as 8 hours over.
it.each([
  [120, "ESTIMATE", "через ~120 мото·ч", null],
  [120, "READINGS", "через ~120 мото·ч", "2027-03-14"],
  [0, "ESTIMATE", "пора", "2027-03-14"],
  [-8, "ESTIMATE", "перепробег 8 мото·ч", "2027-03-14"],
])("tells a client of maintenance due in %i hours by %s", (remaining, rateSource, hint, dueDate) => {
  const maintenance = { dueAt: 1500, remaining };
  const row = {
    equipment: { id: "1" },
    dueDate: "2027-03-14",
    maintenance,
    rateSource,
    openMaintenance: null,
  };
  expect(portalPlan([row])).toEqual([
    { equipmentId: "1", title: "ТО на 1\u00A0500 мото·ч", hint, dueDate, request: null },
  ]);
});
