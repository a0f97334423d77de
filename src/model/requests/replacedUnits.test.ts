/*
 * Checks how replaced units are normalised, how a typed serial number becomes a search key, and
 * which transfer marks a viewer gets.
 */
import { expect, test } from "vitest";
import {
  replacedUnitSchema,
  replacementSearchQuery,
  unitInstallationQuery,
  visibleUnitTransfers,
} from "./replacedUnits";

test("a unit without numbers and photo", () => {
  expect(replacedUnitSchema.parse({ removed: " Насос ", installed: "Насос" })).toEqual({
    removed: "Насос",
    removedSerial: "",
    installed: "Насос",
    installedSerial: "",
    photoId: null,
  });
  // Trimming leaves one letter, below the minimum of two.
  expect(replacedUnitSchema.safeParse({ removed: " Н ", installed: "Насос" }).success).toBe(false);
});

// The minimum length applies to the key, the maximum of 100 to the typed text. So 99 dashes with
// two letters fail at 101 characters, although their key would be short.
test.each([
  // typed, key for the search across machines, key for one request
  [" ab-1\t", "AB1", "AB1"],
  ["a", undefined, "A"],
  [" - ", undefined, undefined],
  [`${"-".repeat(99)}ab`, undefined, undefined],
])("serial number %j", (serial, search, installation) => {
  expect(replacementSearchQuery.safeParse({ serial }).data?.serial).toBe(search);
  expect(unitInstallationQuery.safeParse({ serial }).data?.serial).toBe(installation);
});

// Branches match regardless of case, and a mark without a branch shows only when the viewer has
// none.
test.each([
  ["Север", false, ["transferFrom"]],
  ["", false, ["transferFrom", "transferTo"]],
  [undefined, true, []],
])("transfer marks for branch %j, hidden: %j", (branch, hide, visible) => {
  const unit = {
    ...replacedUnitSchema.parse({ removed: "Насос", installed: "Насос" }),
    transferFrom: { number: "1", branch: "СЕВЕР", at: "2026-05-01T10:00Z" },
    transferTo: { number: "2", branch: null, at: "2026-05-01T10:00Z" },
  };
  const shown = visibleUnitTransfers(unit, branch, hide);
  expect(Object.keys(shown).filter((key) => key.startsWith("transfer"))).toEqual(visible);
});
