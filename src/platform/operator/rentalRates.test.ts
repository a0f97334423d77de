/*
 * Runs pickRentalRate over one fixed list of rates while the day moves across the bounds of their
 * validity.
 */
import { expect, test } from "vitest";
import { pickRentalRate } from "./rentalRates";

const rate = (id: string, equipmentId: string | null, kind: string | null, from: string, to?: string) => ({
  id,
  equipmentId,
  kind,
  validFrom: from,
  validTo: to ?? null,
});
const forAll = rate("all", null, null, "2026-01-01");
const forKind = rate("kind", null, "экскаватор", "2026-06-01");
const forMachine = rate("machine", "m", null, "2026-02-01", "2026-07-01");

// 2026-07-01 is the last day of the machine's rate, so it still beats both rates for the kind. A
// day later these two tie on closeness and the later start, 2026-06-15, decides. On 2025-12-31
// nothing is in force, and the null reads as undefined through `?.id`.
test.each([
  ["2026-07-01", "machine"],
  ["2026-07-02", "newer kind"],
  ["2026-01-31", "all"],
  ["2025-12-31", undefined],
])("the rate on %s", (day, id) => {
  const rates = [
    forAll,
    forKind,
    rate("newer kind", null, "ЭКСКАВАТОР", "2026-06-15"),
    forMachine,
    rate("another machine", "x", null, "2026-01-01"),
    rate("another kind", null, "Кран", "2026-01-01"),
  ];
  expect(pickRentalRate(rates, { id: "m", kind: "Экскаватор" }, day)?.id).toBe(id);
});
