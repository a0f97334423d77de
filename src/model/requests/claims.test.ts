/*
 * Feeds plain bodies to the two claim input schemas and compares the parsed output strictly, so a
 * missing key, a null and an undefined value count as three different results.
 */
import { expect, test } from "vitest";
import { claimUpdateSchema, failureClaimSchema } from "./claims";

const CLAIM = { failedUnit: " Насос ", failureCause: "NORMAL_WEAR" };

test("absent markings are stored as none, but for the part number", () => {
  const stored = { failedUnit: "Насос", failureCause: "NORMAL_WEAR" };
  // failedPartNumber is optional without a default, so its key must be missing here.
  expect(failureClaimSchema.parse(CLAIM)).toStrictEqual({
    ...stored,
    failedPartSerial: null,
    failedPartBatch: null,
  });
  expect(
    failureClaimSchema.parse({
      ...CLAIM,
      failedPartSerial: null,
      failedPartBatch: " 7 ",
      failedPartNumber: " ",
    }),
  ).toStrictEqual({ ...stored, failedPartSerial: null, failedPartBatch: "7", failedPartNumber: null });
});

test("an update leaves alone what it does not name", () => {
  expect(claimUpdateSchema.parse({})).toStrictEqual({});
  expect(claimUpdateSchema.parse({ claimVerdict: null, claimComment: "" })).toStrictEqual({
    claimVerdict: null,
    claimComment: null,
  });
});

test("what a completion still lacks is said", () => {
  // The blank unit trims to nothing and fails min(1); the missing cause is still reported beside
  // it.
  const { error } = failureClaimSchema.safeParse({ failedUnit: " " });
  expect(error?.issues.map(({ message }) => message)).toEqual([
    "Укажите отказавший узел",
    "Укажите причину отказа",
  ]);
});
