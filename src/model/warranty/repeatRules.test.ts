/*
 * Runs request bodies through the schemas of repeatBodies, and files, deadlines and conclusions
 * through the functions of repeatRules. The tables hold one input and its expected result per row,
 * while the named tests also check the exact words that a user reads. Many bodies are a valid
 * fixture with one field spread over it, so a refusal can be traced to that field. Nothing is
 * changed between tests; the fixtures are shared and only copied.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import {
  repeatWarrantyInputSchema,
  storedRepeatWarrantySchema,
  warrantyConclusionInputSchema,
  warrantyFileReviewSchema,
  warrantyMaterialsUploadSchema,
  warrantyResponseInputSchema,
  warrantyWorkPlanInputSchema,
} from "./repeatBodies";
import type { WarrantyConclusionEntry, WarrantyMaterialFile } from "./repeatRecords";
import {
  warrantyChecklist,
  warrantyConclusionChanges,
  warrantyDeadlineLabel,
  warrantyWorkLines,
} from "./repeatRules";

const ID = "11111111-1111-4111-8111-111111111111";
const at = "2026-10-03T10:00:00Z";
const window = { startsAt: at, endsAt: "2026-10-03T12:00:00Z" };
const plan = { action: "PLAN", assigneeId: ID, scheduledOn: "2026-10-03", tasks: ["Заменить сальник"] };
/**
 * One filled side of the work is enough: coveredWork is empty here and the body still passes.
 * Blanking paidWork as well is what breaks it further down.
 */
const send = { action: "SEND", coveredWork: "", paidWork: "Мойка", reason: "Износ" };
const decision = { coveredWork: "Насос", paidWork: "", reason: "Акт" };

// Several rows stand just past a limit: 4 windows against 3, 26 works against 25. " Да " is four
// characters as typed but only two letters, and is refused as a reason. A stored record passes
// with originalId alone, yet not with a lone coveredWork beside it.
test.each([
  [warrantyResponseInputSchema, { action: "TAKE", note: "" }, false],
  [warrantyResponseInputSchema, { action: "TAKE", note: "", dueOn: "2026-10-03" }, true],
  [
    warrantyResponseInputSchema,
    { action: "REQUEST_MATERIALS", note: "Фото", requiredMaterials: Array(4).fill("PHOTO") },
    false,
  ],
  [warrantyWorkPlanInputSchema, plan, true],
  [warrantyWorkPlanInputSchema, { ...plan, tasks: Array(26).fill("Работа") }, false],
  [warrantyWorkPlanInputSchema, { ...plan, tasks: ["ТО"] }, false],
  [warrantyWorkPlanInputSchema, { ...plan, tasks: ["я".repeat(251)] }, false],
  [warrantyWorkPlanInputSchema, { ...plan, windows: Array(4).fill(window) }, false],
  [warrantyConclusionInputSchema, send, true],
  [warrantyConclusionInputSchema, { ...send, reason: " Да " }, false],
  [warrantyConclusionInputSchema, { action: "ACCEPT", question: "Почему?" }, false],
  [warrantyFileReviewSchema, { status: "ACCEPTED", note: "" }, true],
  [repeatWarrantyInputSchema, { ...decision, reason: "я".repeat(701) }, false],
  [warrantyMaterialsUploadSchema, { replacesId: "1" }, false],
  [storedRepeatWarrantySchema, { originalId: ID }, true],
  [storedRepeatWarrantySchema, { originalId: ID, coveredWork: "" }, false],
])("%# %j", (format, body, expected) => {
  // safeParse returns a refusal instead of throwing it. Only success is compared, so a row doesn't
  // tell which rule refused the body.
  expect(format.safeParse(body).success).toBe(expected);
});

test("users read what is missing, and a kind asked for twice counts once", () => {
  // Nothing stands before the colon because the rule spans two fields and belongs to neither; a
  // fault of one field is led by its name, as with "note" below.
  expect(outcome(warrantyConclusionInputSchema, { ...send, paidWork: " " })).toEqual([
    ": Укажите условия работ",
  ]);
  expect(outcome(repeatWarrantyInputSchema, { ...decision, coveredWork: "" })).toEqual([
    ": Укажите согласованный объём работ",
  ]);
  // The note is needed only for a return: the table above accepts an ACCEPTED review with an empty
  // one.
  expect(outcome(warrantyFileReviewSchema, { status: "RETURNED", note: "Да" })).toEqual([
    "note: Укажите причину возврата файла",
  ]);
  expect(warrantyMaterialsUploadSchema.parse({})).toEqual({ note: "" });
  const asked = { action: "REQUEST_MATERIALS", note: "Фото", requiredMaterials: ["VIDEO", "VIDEO", "PHOTO"] };
  // The first mention sets the order: VIDEO, VIDEO, PHOTO becomes VIDEO, PHOTO.
  expect(warrantyResponseInputSchema.parse(asked)).toMatchObject({ requiredMaterials: ["VIDEO", "PHOTO"] });
});

/**
 * Without a status or a replacesId the key is left out altogether, since spreading undefined adds
 * nothing. A file without a review is one that the service hasn't looked at.
 */
const file = (
  id: string,
  mimeType: string,
  status?: "ACCEPTED" | "RETURNED",
  replacesId?: string,
): WarrantyMaterialFile => ({
  id,
  name: id,
  mimeType,
  createdAt: at,
  ...(status && { review: { status, note: "", at } }),
  ...(replacesId && { replacesId }),
});

// A QuickTime video has no kind, so it leaves the video missing. In the third row file 2 replaces
// the returned file 1, and only its own lack of a review counts. In the fourth nothing replaces
// the returned file, which outweighs the accepted one. In the last the unreviewed image is a photo
// and doesn't hold the video back.
test.each([
  ["MISSING", []],
  ["MISSING", [file("1", "video/quicktime")]],
  ["PENDING", [file("1", "video/mp4", "RETURNED"), file("2", "video/mp4", undefined, "1")]],
  ["RETURNED", [file("1", "video/mp4", "RETURNED"), file("2", "video/mp4", "ACCEPTED")]],
  ["ACCEPTED", [file("1", "video/mp4", "ACCEPTED"), file("2", "image/png")]],
])("a video is %s", (status, files) => {
  expect(warrantyChecklist(["VIDEO", "VIDEO"], files)).toEqual([{ kind: "VIDEO", status }]);
});

test("the next step, the changes of a conclusion and the works of a plan", () => {
  expect(warrantyDeadlineLabel({ nextActor: "SERVICE", waitingDays: 3, overdue: true })).toBe(
    "Следующий шаг за сервисом · дней ожидания: 3 · срок ответа просрочен",
  );
  // Zero days are still shown, but a deadline that isn't overdue adds no third part.
  expect(warrantyDeadlineLabel({ nextActor: "CUSTOMER", waitingDays: 0, overdue: false })).toBe(
    "Следующий шаг за заказчиком · дней ожидания: 0",
  );
  const first: WarrantyConclusionEntry = { ...decision, status: "SENT", updatedAt: at, version: 1 };
  const next = { ...first, reason: "Экспертиза", version: 2 };
  // The version differs too, but only the two works and the reason are compared.
  expect(warrantyConclusionChanges(next, first)).toEqual(["Обоснование"]);
  expect(warrantyConclusionChanges(next)).toEqual([]);
  // The reason still differs from the first, but an accepted entry is the customer's answer and
  // not a new conclusion, so no changes are listed.
  expect(warrantyConclusionChanges({ ...next, status: "ACCEPTED" }, first)).toEqual([]);
  expect(warrantyWorkLines("Снять насос\r\n\r\n  Заменить сальник ")).toEqual([
    "Снять насос",
    "Заменить сальник",
  ]);
});
