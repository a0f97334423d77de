/*
 * Checks the request body for a nearly empty report and for a full one. Both calls start from the
 * same base form, and the second expectation extends the first, so it spells out only what
 * differs.
 */
import { expect, test } from "vitest";
import { buildCompletePayload, type CompleteForm } from "./buildCompletePayload";
import { emptyPart } from "./partRows";

const form: CompleteForm = {
  report: "Заменён гидроцилиндр",
  hours: "4,5",
  equipmentHours: "",
  parts: [],
};
/**
 * Starts from a blank part, so a test row names only the fields it is about; row({}) stays
 * untouched and must vanish from the body.
 */
const row = (fields: object) => ({ ...emptyPart("p"), ...fields });
const claim = {
  failedUnit: "Насос",
  failureCause: "",
  failedPartSerial: " 12 ",
  failedPartBatch: " ",
  failedPartNumber: "",
};
/**
 * One move followed by eight line segments.
 */
const path = `M1 1${" L2 2".repeat(8)}`;

test("the body holds what was entered, trimmed, and leaves out what was not", () => {
  const bare = {
    engineerReport: "Заменён гидроцилиндр",
    failedUnit: null,
    failureCause: null,
    engineerHours: 4.5,
    equipmentHoursAtWork: null,
    parts: [],
  };
  // Two letters, one short of SHORTEST_NAME, so the signature is left out although its path is
  // drawn.
  const signed = { signerName: "Ки", path };
  // The unit is only a blank, so the cause must go too: both are expected as null.
  const failure = { failedUnit: " ", failureCause: "NORMAL_WEAR" };
  expect(buildCompletePayload({ ...form, signature: signed, workTypeIds: [], claim, failure })).toEqual(bare);
  expect(
    buildCompletePayload({
      ...form,
      equipmentHours: "1300",
      signature: { signerName: " Ким ", path },
      workTypeIds: ["w"],
      claim: { ...claim, failureCause: "UNDETERMINED" },
      failure: { failedUnit: " Насос ", failureCause: "" },
      parts: [
        row({}),
        row({ name: " Насос ", quantity: "1,5", plannedPartId: "r", warehouseId: "w", lotId: "l" }),
        row({ name: "Фильтр", article: " 1R ", partId: "p" }),
        row({ name: "Фильтр", partId: "p", warehouseId: "w", lotId: "l" }),
      ],
    }),
  ).toEqual({
    ...bare,
    failedUnit: "Насос",
    equipmentHoursAtWork: 1300,
    workTypeIds: ["w"],
    customerSignature: { signerName: "Ким", path },
    claim: {
      failedUnit: "Насос",
      failureCause: "UNDETERMINED",
      failedPartSerial: "12",
      failedPartBatch: null,
      failedPartNumber: null,
    },
    parts: [
      { plannedPartId: "r", name: "Насос", article: null, quantity: 1.5, unit: "шт" },
      { name: "Фильтр", article: "1R", quantity: 1, unit: "шт", partId: "p" },
      { name: "Фильтр", article: null, quantity: 1, unit: "шт", partId: "p", warehouseId: "w", lotId: "l" },
    ],
  });
});
