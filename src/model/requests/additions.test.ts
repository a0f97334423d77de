/*
 * Checks single fields of the addition schema through its shape, so that no complete addition has
 * to be built.
 */
import { expect, test } from "vitest";
import { additionDtoSchema } from "./additions";

const { lines, installationApprovedAt } = additionDtoSchema.shape;
const WORK = { kind: "WORK", name: "Сварка", hours: 2, rate: null, total: null };
const PART = { kind: "PART", name: "Фильтр", quantity: 1, unit: "шт", price: 100, total: 100 };

// An article is refused on WORK because each kind is strict. On PART the optional fields may be
// null or absent, but a partId that is given must be a UUID.
test.each([
  [WORK, true],
  [{ ...WORK, article: "A-1" }, false],
  [PART, true],
  [{ ...PART, partId: null, article: null, suggestedPrice: 90 }, true],
  [{ ...PART, partId: "123" }, false],
  [{ ...PART, kind: "TRAVEL" }, false],
])("line %j", (line, valid) => {
  expect(lines.safeParse([line]).success).toBe(valid);
});

test("the permission to install may come without seconds, but in UTC", () => {
  expect(installationApprovedAt.safeParse("2026-05-01T10:00Z").success).toBe(true);
  expect(installationApprovedAt.safeParse("2026-05-01T10:00:00+03:00").success).toBe(false);
});
