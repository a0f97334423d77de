/*
 * Checks the stored draft of a report from three sides: what parsing saves of a damaged value,
 * when a form counts as filled in, and what a clear does to a write still running.
 */
import { expect, test } from "vitest";
import { clearDraft, draftHasContent, loadDraft, parseDraft, saveDraft } from "./reportDraft";

const empty = {
  savedAt: "2026-05-01T10:00:00Z",
  report: "",
  hours: "",
  equipmentHours: "",
  signerName: "",
  parts: [],
  pickedWorks: [],
};
const row = { key: "r-0", name: "Фильтр", article: "", quantity: "1", unit: "шт" };

test("a damaged draft loses only its damaged entries", () => {
  // The second row falls out for its numeric quantity, the work for its missing hours, step a for
  // being plain text. Inside b and claim a field of the wrong type costs just itself: reason
  // becomes undefined, which toEqual ignores, and failedPartSerial becomes "".
  const stored = {
    ...empty,
    parts: [row, { ...row, quantity: 1 }, null],
    pickedWorks: [{ id: "1", name: "ТО" }],
    controlDraft: { a: "текст", b: { measurementBefore: "180", reason: 5 } },
    claim: { failedUnit: "Насос", failedPartSerial: 7 },
  };
  expect(parseDraft(stored)).toEqual({
    ...empty,
    parts: [row],
    controlDraft: { b: { measurementBefore: "180" } },
    claim: {
      failedUnit: "Насос",
      failureCause: "",
      failedPartSerial: "",
      failedPartBatch: "",
      failedPartNumber: "",
    },
  });
  expect(parseDraft({ ...empty, controlDraft: { a: "текст" } })).toEqual(empty);
  // Neither hours nor parts has a fallback for a wrong type, so here the whole draft is given up.
  for (const unreadable of [null, [], { ...empty, hours: 2 }, { ...empty, parts: {} }]) {
    expect(parseDraft(unreadable)).toBeNull();
  }
});

test.each([
  ["blank texts", { report: " " }, false],
  ["a signer", { signerName: "Ким" }, true],
  ["a measurement before the repair", { controlDraft: { a: { measurementBefore: "180" } } }, true],
  ["an empty control step", { controlDraft: { a: {} } }, false],
  ["a row as it was, a field set back to unset", { parts: [{ ...row, lotId: undefined }] }, false],
  ["a changed row", { parts: [{ ...row, quantity: "2" }] }, true],
  ["a removed row", { parts: [] }, true],
])("a draft with %s", (_, change, expected) => {
  expect(draftHasContent({ ...empty, parts: [row], ...change }, [row])).toBe(expected);
});

test("a cleared draft is not brought back by a write that was still under way", async () => {
  // Not awaited yet, so that the clear starts while the write runs.
  const written = saveDraft("anna", "r1", { ...empty, report: "Заменил насос" });
  await clearDraft("anna", "r1");
  await written;
  expect(await loadDraft("anna", "r1")).toBeNull();
});
