/*
 * Checks how a refused step leaves the phone: what happens to its report, photos and queue entry,
 * and which ways out are offered. Drafts and photos live in an in-memory disk, and the
 * confirmation dialog is mocked, so each test decides the user's answer. The last test covers
 * turning a queued completion back into a form draft.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { ask } from "@/device/dialogs";
import { disk, files } from "@/device/disk.memory";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { ActionQueue } from "@/sync/actionQueue";
import type { QueuedAction } from "@/sync/queuedAction";
import { draftFromCompletePayload } from "../complete/refusedReport";
import { loadDraft, saveDraft } from "../complete/reportDraft";
import { dismissStep, hasReportForm, refusedStepWays } from "./dismissStep";

// Without a prepared answer the mock returns undefined, which dismissStep takes as a no.
vi.mock("@/device/dialogs", () => ({ ask: vi.fn() }));

/**
 * A refused completion; other kinds of step are made by spreading it and overriding the code.
 */
const completion = (report: string): QueuedAction => ({
  id: "act-1",
  userId: "anna",
  requestId: "r1",
  requestNumber: "KV-1",
  code: "COMPLETE",
  body: { engineerReport: report, engineerHours: 2.5 },
  queuedAt: "2026-05-01T10:00:00Z",
  status: "failed",
  attempts: 1,
});
/**
 * Stands for the whole queue, as dismissStep calls nothing else on it.
 */
const remove = vi.fn();
const storedReport = async () => (await loadDraft("anna", "r1"))?.report;

// The tests share the remove mock and the disk. Leftover calls would spoil the counts, and a
// leftover draft would bring up the question about replacing it.
beforeEach(() => {
  vi.restoreAllMocks();
  vi.clearAllMocks();
  files.clear();
});

test("a refused report becomes the draft, and an existing draft gives way only when the user says so", async () => {
  await dismissStep(completion("Первый"), { remove });
  expect(ask).not.toHaveBeenCalled();
  expect(await storedReport()).toBe("Первый");

  // The answers are used up in order: no for the next dismissal, yes for the one after.
  vi.mocked(ask).mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  await dismissStep(completion("Второй"), { remove });
  // The count of 1 comes from the first dismissal; a no leaves both the old draft and the queued
  // step in place.
  expect([await storedReport(), remove.mock.calls.length]).toEqual(["Первый", 1]);
  await dismissStep(completion("Второй"), { remove });
  expect([await storedReport(), remove.mock.calls.length]).toEqual(["Второй", 2]);
});

// The draft is saved before the step is removed, so a failed write rejects while the queue still
// holds the report.
test("a report that could not be stored stays in the queue", async () => {
  vi.spyOn(disk, "writeText").mockRejectedValue(new Error("Нет места"));
  await expect(dismissStep(completion("Отчёт"), { remove })).rejects.toThrow();
  expect(remove).not.toHaveBeenCalled();
});

test("any other step goes at once, together with its photos", async () => {
  const photo = "file:///documents/pending-photos/need-1-p0.jpg";
  files.set(photo, new Blob(["1"]));
  await dismissStep({ ...completion(""), code: "PART_NEED", files: [photo] }, { remove });
  expect(remove).toHaveBeenCalledWith("act-1");
  expect([...files.keys()]).toEqual([]);
});

// The last column is the title of the question attached to the final way out. It is undefined for
// a report going back to its form, because dismissStep asks by itself if a draft is in the way.
// With a report conflict there is no plain resend, as the choice is made on the card.
test.each<[QueuedAction["code"], more: object, hasForm: boolean, ways: string[], asked: string | undefined]>([
  ["ACCEPT", {}, true, ["Отправить снова", "Понятно, убрать"], undefined],
  ["ADDITION_SIGN", {}, true, ["Отправить снова", "Понятно, убрать"], "Удалить с телефона?"],
  ["PART_NEED", {}, false, ["Отправить снова", "Понятно, убрать"], "Удалить с телефона?"],
  ["COMPLETE", {}, true, ["Отправить снова", "Понятно, вернуть отчёт в форму"], undefined],
  ["COMPLETE", { reportConflict: {} }, true, ["Понятно, вернуть отчёт в форму"], undefined],
  ["COMPLETE", {}, false, ["Отправить снова", "Удалить отчёт"], "Удалить отчёт?"],
])("the ways out of a refused %s with %j", (code, more, hasForm, texts, asked) => {
  // An empty queue is enough, since no way out is pressed here.
  const ways = refusedStepWays({ ...completion(""), ...more, code }, {} as ActionQueue, hasForm);
  expect(ways.map(({ text }) => text)).toEqual(texts);
  expect(ways.at(-1)?.ask?.title).toBe(asked);
});

// An unassigned request still has a form; a gone one has none even though it still names the user.
test.each([
  [{ status: "ON_OBJECT", assignedTo: { id: "anna" } }, true],
  [{ status: "ON_OBJECT", assignedTo: null }, true],
  [{ status: "ON_OBJECT", assignedTo: { id: "boris" } }, false],
  [{ status: "ON_OBJECT", assignedTo: { id: "anna" }, gone: true }, false],
  [{ status: "CLOSED", assignedTo: { id: "anna" } }, false],
  [{ status: "CANCELLED", assignedTo: { id: "anna" } }, false],
])("the form for a report of the request %j: %s", (request, has) => {
  expect(hasReportForm(request as RequestDetail, "anna")).toBe(has);
});

const workTypeId = "6a1f6c2e-6f0e-4a53-9f0e-0d1c2b3a4f5e";

test("a queued completion turns back into what its form held", async () => {
  // The numbers become text with a decimal comma, so 2.5 gives "2,5". The part without a name is
  // dropped, and the other gets the unit "шт" because it has none. Nulls become empty strings.
  const draft = draftFromCompletePayload(
    {
      engineerReport: "Заменил насос",
      engineerHours: 2.5,
      equipmentHoursAtWork: 1250,
      parts: [{ article: "без названия" }, { name: "Фильтр", article: null, quantity: 1.5, lotId: "l1" }],
      controlResults: [{ workTypeId, step: "Давление", measurementBefore: "180" }],
      customerSignature: { signerName: "Ким В. А.", path: {} },
      failedUnit: "Насос",
      failureCause: null,
    },
    "2026-05-01T10:00:00Z",
  );
  expect(draft).toEqual({
    savedAt: "2026-05-01T10:00:00Z",
    report: "Заменил насос",
    hours: "2,5",
    equipmentHours: "1250",
    signerName: "Ким В. А.",
    parts: [{ key: "restored-1", name: "Фильтр", article: "", quantity: "1,5", unit: "шт", lotId: "l1" }],
    pickedWorks: [],
    controlDraft: { [JSON.stringify([workTypeId, "Давление"])]: { measurementBefore: "180" } },
    failure: { failedUnit: "Насос", failureCause: "" },
  });
  await saveDraft("anna", "r1", draft!);
  expect(await loadDraft("anna", "r1")).toEqual(draft);
  // A body with nothing to restore gives null, and dismissStep then removes the step without
  // saving or asking.
  for (const empty of [null, "текст", {}, { engineerReport: " ", engineerHours: 0, failedUnit: null }]) {
    expect(draftFromCompletePayload(empty, "")).toBeNull();
  }
});
