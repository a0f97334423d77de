/*
 * Checks that label, suggested type and warranty offer agree on when a warranty ends, around the
 * last second of its final day.
 */
import { expect, test } from "vitest";
import { equipmentWarrantyLabel, offerWarrantyType, suggestRequestType } from "./warranty";

/**
 * One second apart, on either side of midnight at UTC+3: a warranty until 17 December holds
 * through that whole local day.
 */
const lastSecond = new Date("2026-12-17T20:59:59Z");
const over = new Date("2026-12-17T21:00:00Z");

test.each([
  ["2026-12-17", lastSecond, "На гарантии", "WARRANTY"],
  ["2026-12-17", over, "Гарантия истекла", "REPAIR"],
  ["2026-12-18T00:00:00.000Z", over, "На гарантии", "WARRANTY"],
  ["", over, "Гарантия не указана", "REPAIR"],
  [null, over, "Гарантия не указана", "REPAIR"],
])("a warranty until %s at %s", (until, now, label, type) => {
  expect(equipmentWarrantyLabel(until, now)).toBe(label);
  expect(suggestRequestType("WARRANTY", until, now)).toBe(type);
  expect(suggestRequestType("REPAIR", until, now)).toBe(type);
  // Maintenance keeps its type whether or not the warranty still holds.
  expect(suggestRequestType("MAINTENANCE", until, now)).toBe("MAINTENANCE");
  expect(offerWarrantyType("BREAKDOWN", until, now)).toBe(type === "WARRANTY");
  expect(offerWarrantyType("MAINTENANCE", until, now)).toBe(false);
});
