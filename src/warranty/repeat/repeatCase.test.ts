/*
 * Exercises the text, material, conclusion and work plan rules with plain objects, without
 * rendering or network. The fixtures build on each other: a returned file goes into a case that
 * waits for materials, and a second case differs only in its response. Tests spread these objects
 * and override single fields, so a change to a shared fixture reaches several tests at once.
 */
import { expect, test } from "vitest";
import type { StaffUser } from "@/model/staff/userBodies";
import type {
  RepeatWarrantyCase,
  WarrantyCase,
  WarrantyMaterialFile,
  WarrantyWorkPlan,
} from "@/model/warranty/repeatRecords";
import { responseLines } from "./caseTexts";
import { conclusionLines, historyLines } from "./conclusionRules";
import { asksMaterials, fileLine, fitsUpload, materialsLack, showsMaterials } from "./materialRules";
import {
  bookingLines,
  candidates,
  firstWindows,
  offeredWindows,
  planBody,
  showsStep,
  worksError,
} from "./workPlanRules";

/**
 * Serves as both the assignee's and the task's id in the plan below.
 */
const ID = "11111111-1111-4111-8111-111111111111";
const at = "2026-06-10T09:00:00Z";
/**
 * Gives a window of one hour. The hour goes into the text unpadded, so it has to have two digits,
 * from 10 to 22, for both times to be valid.
 */
const window = (hour: number) => ({
  startsAt: `2026-06-10T${hour}:00:00Z`,
  endsAt: `2026-06-10T${hour + 1}:00:00Z`,
});
/**
 * The name follows from the id, so file b is b.jpg; the tests of arrived materials rely on that.
 */
const file = (id: string, more: Partial<WarrantyMaterialFile> = {}): WarrantyMaterialFile => ({
  id,
  name: `${id}.jpg`,
  mimeType: "image/jpeg",
  createdAt: at,
  ...more,
});
const returned = file("a", { review: { status: "RETURNED", note: "Не видно шильдика", at } });
const response = { status: "WAITING_MATERIALS", note: "Фото", dueOn: null, updatedAt: at } as const;
/**
 * The cast lets the fixture leave out fields of the record that these tests don't set.
 */
const record = {
  response,
  conclusion: null,
  conclusionHistory: [],
  materials: [returned],
  canProvideMaterials: true,
} as unknown as RepeatWarrantyCase;
/**
 * Requires a photo while the returned file is still among the materials.
 */
const provided = {
  ...record,
  response: { ...response, status: "MATERIALS_PROVIDED" as const, requiredMaterials: ["PHOTO" as const] },
};

test("a file tells what has become of it", () => {
  expect(fileLine(returned, [returned])).toBe("Нужна замена · Не видно шильдика");
  // Once file b names a as the one it replaces, a no longer asks for a replacement, though its
  // review is unchanged.
  expect(fileLine(returned, [returned, file("b", { replacesId: "a" })])).toMatch(/^Замена получена/);
  expect(fileLine(file("b"), [])).toBe("На проверке");
});

test("the customer is asked for materials while some are missing, or while he replaces one", () => {
  expect(asksMaterials(record, null)).toBe(true);
  expect(asksMaterials({ ...record, canProvideMaterials: false }, "a")).toBe(false);
  // Materials were provided and the required photo is not missing from the checklist, so the form
  // goes away. It comes back when a replacement is begun or when the list of materials is empty.
  expect(asksMaterials(provided, null)).toBe(false);
  expect(asksMaterials(provided, "a")).toBe(true);
  expect(asksMaterials({ ...provided, materials: [] }, null)).toBe(true);
});

/**
 * The rows stand on both sides of each limit: exactly 20 MiB passes and one byte more fails, three
 * files pass and four fail, and a replacement takes one file, not two.
 */
const MIB = 1024 * 1024;
test.each([
  [[20 * MIB, 1, 1], false, true],
  [[1, 1, 1, 1], false, false],
  [[20 * MIB + 1], false, false],
  [[1, 1], true, false],
])("%s bytes, as a replacement %s: %s", (sizes, isReplacement, fits) => {
  expect(fitsUpload(sizes, isReplacement)).toBe(fits);
});

/**
 * Matches file b by name, which is how sent files are found among the new ones.
 */
const part = { uri: "file:///b", name: "b.jpg", type: "image/jpeg" };
// Each row gives the case, the note, the number of files, the id being replaced and the expected
// lack, where false means nothing is lacking.
test.each<[string, RepeatWarrantyCase, string, number, string | null, string | false]>([
  ["words answer a request", record, "Нет", 0, null, false],
  ["not with two letters", record, "Да", 0, null, "файлы или пояснение (от 3 знаков)"],
  ["and no other case", provided, "Нет фото", 0, null, "файлы"],
  ["a file is enough", provided, "", 1, null, false],
  ["a returned file takes one", record, "Нет фото", 0, "a", "один файл на замену"],
  ["and no more", record, "", 2, "a", "один файл на замену"],
])("materials: %s", (_name, now, note, count, replacesId, lack) => {
  expect(materialsLack({ note, files: Array(count).fill(part), replacesId }, now)).toBe(lack);
});

test("materials whose answer was lost are known by what is new", () => {
  const sent = { note: "", files: [part], replacesId: null };
  const now: WarrantyCase = { ...record, materials: [returned, file("b")] };
  expect(showsMaterials(now, sent, record)).toBe(true);
  // Here the earlier case already holds b, so nothing is new and a file of the same name proves
  // nothing.
  expect(showsMaterials(now, sent, now)).toBe(false);
  // File b arrived but doesn't name a as replaced, so it can't stand for the replacement.
  expect(showsMaterials(now, { ...sent, replacesId: "a" }, record)).toBe(false);
  // With neither files nor a note, the status alone decides.
  expect(showsMaterials(provided, { ...sent, files: [] }, record)).toBe(true);
});

test("a conclusion tells its last version, and the history what has changed", () => {
  const first = {
    status: "SENT" as const,
    coveredWork: "Насос",
    paidWork: "",
    reason: "Брак",
    updatedAt: at,
    version: 1,
  };
  // Only the reason differs from the first version, so the history should name the reason as
  // changed.
  const next = { ...first, reason: "Экспертиза", version: 2 };
  expect(conclusionLines(next, [first, next])).toContain("Ждёт подтверждения заказчика · версия 2");
  expect(historyLines(next, first)).toContain("Изменилось · Обоснование");
  expect(historyLines(first)).toContain("Платные работы · —");
  const deadline = { nextActor: "SERVICE", waitingDays: 1, overdue: false } as const;
  // Serialising the lines lets one text search cover plain strings and objects with a tone alike.
  const said = (status: "SENT" | "ACCEPTED") =>
    JSON.stringify(responseLines({ response: null, conclusion: { ...first, status } }, deadline));
  expect(said("SENT")).toContain("дней ожидания");
  // An accepted conclusion drops the deadline line, although the deadline passed in is the same.
  expect(said("ACCEPTED")).not.toContain("дней ожидания");
});

const plan: WarrantyWorkPlan = {
  assigneeId: ID,
  assigneeName: "Орлов Игорь",
  scheduledOn: "2026-06-10",
  updatedAt: at,
  windows: [window(12)],
  tasks: [{ id: ID, title: "Заменить насос" }],
};

test("a plan goes out with its windows, or without", () => {
  // The blank line between the two works must not become a task of its own.
  const typed = { assigneeId: ID, date: "10.06.2026", works: "Снять насос\n\nЗаменить сальник", reason: "" };
  const body = {
    action: "PLAN",
    assigneeId: ID,
    scheduledOn: "2026-06-10",
    tasks: ["Снять насос", "Заменить сальник"],
  };
  expect(planBody(typed, [])).toEqual(body);
  expect(planBody(typed, [window(12)])).toEqual({ ...body, windows: [window(12)] });
  // Four windows are more than the schema takes, so there is no body to send; a thirteenth month
  // gives none either.
  expect(planBody(typed, [10, 11, 12, 13].map(window))).toBeNull();
  expect(planBody({ ...typed, date: "31.13.2026" }, [])).toBeNull();
  const many = { ...typed, works: Array(26).fill("Работа").join("\n") };
  // One work above the limit of 25 both blocks the body and yields the message for the field.
  expect([planBody(many, []), worksError(many)]).toEqual([null, "Не больше 25 позиций"]);
  expect(worksError({ works: "я".repeat(251) })).toBe("Укажите от 3 до 250 знаков на позицию");
});

test("who can do the works, and in which windows", () => {
  const user = { id: "me", fullName: "Белова Анна" };
  const staff = [
    { id: "me", fullName: "Белова Анна", isActive: true },
    { id: "gone", fullName: "Зуев Максим", isActive: false },
    { id: "2", fullName: "Ким Виктор", isActive: true },
  ] as StaffUser[];
  // The user is in the staff list too but appears once, the inactive engineer is left out, and the
  // plan's assignee is added at the end because nobody listed has that id.
  expect(candidates(user, staff, plan).map(({ value }) => value)).toEqual(["me", "2", ID]);
  expect(candidates(user, staff, { ...plan, assigneeId: "2" })).toHaveLength(2);
  expect(firstWindows({ ...plan, dateResponse: { status: "RESCHEDULE", at, reason: "Дождь" } })).toEqual([]);
  // The chosen 13:00 window is no longer among the found ones but stays, ahead of them; the booked
  // 12:00 window is removed.
  expect(offeredWindows([window(12), window(14)], [window(13)], window(12))).toEqual([
    window(13),
    window(14),
  ]);
  // The move is the second entry; the first belongs to the booking, which this plan lacks.
  expect(bookingLines({ ...plan, move: { reason: "Дождь" } })[1]).toMatch(/^Запрошен перенос · Дождь\. /);
});

test("a step whose answer was lost is not taken for a colleague's", () => {
  const now: WarrantyCase = {
    ...record,
    workPlan: {
      ...plan,
      booking: window(12),
      dateResponse: { status: "CONFIRMED", at },
      tasks: [{ id: ID, title: "Заменить насос", completedAt: at, result: "Заменён" }],
    },
  };
  // The plan is booked for 12:00, so a confirmation of 14:00 must not pass as this one, although
  // the date is confirmed.
  const confirms = (hour: number) =>
    showsStep(now, { action: "CONFIRM_DATE", startsAt: window(hour).startsAt });
  // The work is done in both cases; only the result tells whose mark it is.
  const marks = (result: string) => showsStep(now, { action: "DONE", taskId: ID, result });
  expect([confirms(12), confirms(14)]).toEqual([true, false]);
  expect([marks("Заменён"), marks("Заменён, течи нет")]).toEqual([true, false]);
});
