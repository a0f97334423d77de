/*
 * Checks form drafts against a disk kept in memory: which file a draft goes to, what is accepted
 * when it is read back, and what counts as a change. The last test works one level lower, on the
 * store beneath the forms, and moves fake time forward to see how it deals with failed writes.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { dropDraft, readDraft, storeDraft } from "@/core/drafts";
import { disk, files } from "@/device/disk.memory";
import { clearFormDraft, formChanged, loadFormDraft, parseFormDraft, saveFormDraft } from "./formDrafts";

const FIELDS = ["description", "down"] as const;
const savedAt = "2026-05-01T10:00:00Z";
const values = { description: "Течёт", down: "yes" };

beforeEach(() => {
  vi.restoreAllMocks();
  files.clear();
});

test("a draft belongs to its form, its user and its subject", async () => {
  await saveFormDraft("report", "anna", "m1", { values, savedAt });
  expect(await loadFormDraft("report", "anna", "m1", FIELDS)).toEqual({ values, savedAt });
  // The user is part of the file name, so Boris's draft would be in draft-report-boris-m1.json,
  // which doesn't exist.
  expect(await loadFormDraft("report", "boris", "m1", FIELDS)).toBeNull();
  await clearFormDraft("report", "anna", "m1");
  expect([...files.keys()]).toEqual([]);
});

// One field of the wrong type voids the whole draft, while an unknown field is just dropped. A
// bare text or null has no savedAt and so gives null instead of throwing.
test.each([
  [
    { savedAt, values: { ...values, other: "x" } },
    { savedAt, values },
  ],
  [{ savedAt, values: { ...values, down: 1 } }, null],
  [{ values }, null],
  [{ savedAt, values: null }, null],
  ["текст", null],
  [null, null],
])("%j reads as %j", (raw, draft) => {
  expect(parseFormDraft(raw, FIELDS)).toEqual(draft);
});

test("blanks are no change", () => {
  const initial = { description: "", down: "yes" };
  expect(formChanged({ description: "  ", down: "yes" }, initial)).toBe(false);
  expect(formChanged({ description: "", down: "no" }, initial)).toBe(true);
});

test("a draft that a full phone did not take is there all the same, and written once there is room", async () => {
  vi.useFakeTimers();
  const write = vi.spyOn(disk, "writeText").mockRejectedValue(new Error("ENOSPC"));
  storeDraft("draft.json", { text: "а" });
  storeDraft("draft.json", { text: "аб" });
  await vi.advanceTimersByTimeAsync(25_000);
  // The newer text is read back although the disk holds no file.
  expect([await readDraft("draft.json"), files.size]).toEqual([{ text: "аб" }, 0]);
  write.mockRestore();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await files.get("file:///documents/draft.json")?.text()).toBe('{"text":"аб"}');

  // One that was given up does not come back.
  vi.spyOn(disk, "writeText")
    .mockRejectedValueOnce(new Error("ENOSPC"))
    .mockRejectedValueOnce(new Error("ENOSPC"));
  // Just two writes fail, so a third would succeed and bring the draft back if dropping it left a
  // retry running.
  storeDraft("draft.json", { text: "абв" });
  await dropDraft("draft.json");
  await vi.advanceTimersByTimeAsync(25_000);
  expect(await readDraft("draft.json")).toBeNull();
  vi.useRealTimers();
});
