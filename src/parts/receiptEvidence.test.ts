/*
 * Checks that photo indexes count only the drafts that have a photo: the third draft gets index 1,
 * because the second has none.
 */
import { expect, test } from "vitest";
import { receiptEvidence } from "./receiptEvidence";

test("each discrepancy names its own photo", () => {
  const draft = { kind: "DEFECT" as const, quantity: " 1,5 ", reason: " Трещина " };
  const { discrepancies, files } = receiptEvidence({
    a: { ...draft, photo: "first" },
    b: draft,
    c: { ...draft, photo: "second" },
  });
  expect(files).toEqual(["first", "second"]);
  expect(discrepancies).toMatchObject([
    { quantity: 1.5, reason: "Трещина", photoIndex: 0 },
    {},
    { photoIndex: 1 },
  ]);
  // Needed separately, since the empty object above matches anything.
  expect(discrepancies[1]).not.toHaveProperty("photoIndex");
});
