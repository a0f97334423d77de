/*
 * Checks that the first number that isn't blank wins, in the order inventory, plate, serial, and
 * comes back trimmed.
 */
import { expect, test } from "vitest";
import { equipmentNumber } from "./equipmentNumber";

test.each([
  [{ inventoryNumber: "  ", plateNumber: null, serialNumber: " SN-1 " }, "SN-1"],
  [{ inventoryNumber: "7", plateNumber: "А001АА", serialNumber: "SN-1" }, "7"],
  [{ inventoryNumber: "", plateNumber: " " }, null],
])("%o is known by %s", (machine, number) => {
  expect(equipmentNumber(machine)).toBe(number);
});
