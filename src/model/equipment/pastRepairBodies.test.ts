/*
 * Checks which dates `pastRepairSchema` takes, with the rest of the body valid throughout and the
 * clock held still.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { pastRepairSchema } from "./pastRepairBodies";

// The limit is a day on, 08:00 UTC on the 24th. The 23rd is read as 09:00 UTC that day and passes;
// the 24th is an hour over.
beforeEach(() => void vi.useFakeTimers({ now: new Date("2026-12-23T08:00:00Z") }));
afterEach(() => void vi.useRealTimers());

it.each([
  ["2026-12-23", true],
  ["2026-12-24", false],
  ["1990-01-01", true],
  ["1989-12-31", false],
  ["2022-02-31", false],
])("takes a repair of %s: %s", (date, taken) => {
  const repair = {
    date,
    type: "REPAIR",
    report: "Заменён насос",
    siteId: crypto.randomUUID(),
    engineHours: "12",
  };
  expect(pastRepairSchema.safeParse(repair).success).toBe(taken);
});
