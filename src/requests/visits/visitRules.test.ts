/*
 * Checks what a visit shows about its deadline and answer, and how a written report is matched to
 * the visit's checklist. The display tests vary one small visit and pass the current time in, so
 * they don't depend on the clock. The report tests go through checksFor, which decides which
 * answers still count before a body is built or compared with the saved report.
 */
import { expect, test } from "vitest";
import type { VisitCheck } from "@/model/requests/followUpBodies";
import type { FollowUpVisit } from "@/model/requests/followUpVisits";
import type { Line } from "@/ui/Lines";
import { checklistOf, checksFor, isSaved, reportBody } from "./reportRules";
import { replyLine, visitLines } from "./visitRules";

/**
 * A line may be plain text, an object with a text, or empty; empty ones become undefined so that
 * they compare simply.
 */
const textOf = (line: Line) => (typeof line === "object" ? line?.text : line || undefined);
const visit = {
  number: "KV-7",
  purpose: "Поставить рукав",
  startsAt: "2027-05-03T06:00:00Z",
  replyDueAt: "2027-05-01T15:00:00Z",
} as FollowUpVisit;
const at = "2027-04-30T10:00:00Z";

// A missing reply and a null one differ: without the key no answer is expected, with null it is
// awaited. Both show the deadline, but a cancelled or reported visit drops it even while the reply
// is null.
test.each<[string, Partial<FollowUpVisit>, boolean, string | undefined]>([
  ["no answer expected", {}, true, undefined],
  ["awaited", { reply: null }, true, "Ждём подтверждения инженера"],
  ["confirmed", { reply: { action: "CONFIRMED", at } }, false, "Инженер подтвердил выезд"],
  [
    "blocked",
    { reply: { action: "BLOCKED", reason: "Нет пропуска", at } },
    false,
    "Препятствие к выезду · Нет пропуска",
  ],
  ["cancelled", { reply: null, cancelledAt: at }, false, undefined],
  ["reported", { reply: null, report: "Готово" }, false, undefined],
])("the deadline and the answer of a visit: %s", (_state, change, hasDeadline, answer) => {
  const shown = { ...visit, ...change };
  expect(visitLines(shown, new Date(at)).some((line) => textOf(line)?.startsWith("Подтвердить до"))).toBe(
    hasDeadline,
  );
  expect(textOf(replyLine(shown))).toBe(answer);
});

test("the deadline is red once it has passed", () => {
  // The deadline is picked by its place, the third line, so a line added before it breaks this
  // test. The two times lie a minute either side of 15:00.
  const toneOn = (day: string) => visitLines({ ...visit, reply: null }, new Date(day))[2];
  expect(toneOn("2027-05-01T14:59:00Z")).toMatchObject({ tone: undefined });
  expect(toneOn("2027-05-01T15:01:00Z")).toMatchObject({ tone: "crit" });
});

test("an earlier window keeps the answer that was given to it", () => {
  const reply = { action: "BLOCKED", reason: "Болен", at } as const;
  const change = {
    action: "MOVE",
    startsAt: at,
    endsAt: at,
    engineer: null,
    reason: "Замена",
    at,
    reply,
  } as const;
  expect(textOf(visitLines({ ...visit, changes: [change] }, new Date(at)).at(-1))).toMatch(
    /^Прежнее окно · .+ · Замена · Есть препятствие к выезду · Болен$/,
  );
});

test("a report without a checklist is its text alone; answers to no checklist do not count", () => {
  const draft = { report: " Готово ", checks: { 0: { skipped: false, note: "Сухо" } }, checksOf: "" };
  expect(reportBody(draft, visit)).toEqual({ body: { report: "Готово" }, files: [] });
  const handover = { photoIds: [], photos: [], checklist: [{ label: "Течь", kind: "RESULT" as const }] };
  const asked = { ...visit, handover, reportRevision: 5 };
  // The note for item 0 is there, but the empty checksOf ties it to no checklist, so the item
  // counts as unanswered and nothing is sent. With checksOf filled in below, the same note counts.
  expect(reportBody(draft, asked)).toBeNull();
  const answered = { ...draft, checksOf: JSON.stringify(checklistOf(asked)) };
  expect(reportBody(answered, asked)?.body).toEqual({
    report: "Готово",
    revision: 5,
    results: [{ status: "DONE", note: "Сухо" }],
  });
});

const leak = { label: "Течь", kind: "RESULT" } as const;
const plate = { label: "Шильдик", kind: "PHOTO" } as const;
const play = { label: "Люфт", kind: "MEASUREMENT" } as const;

// The notes are the places in the old checklist: leak, plate, leak. An item matches by label and
// kind, and a matched answer is used up, so the first leak takes "0" and the next one "2". A
// changed kind loses its answer.
test.each<[name: string, now: VisitCheck[], answers: (string | undefined)[]]>([
  ["as it was", [leak, plate, leak], ["0", "1", "2"]],
  ["one added in front", [play, leak, plate, leak], [undefined, "0", "1", "2"]],
  ["one taken out, one added", [plate, play, leak], ["1", undefined, "0"]],
  ["another kind of answer asked", [leak, { ...plate, kind: "RESULT" }], ["0", undefined]],
])("an answer stays with its item of the checklist: %s", (_name, now, answers) => {
  const checks = Object.fromEntries(["0", "1", "2"].map((note) => [note, { skipped: false, note }]));
  const kept = checksFor({ report: "", checks, checksOf: JSON.stringify([leak, plate, leak]) }, now);
  expect(now.map((_item, place) => kept[place]?.note)).toEqual(answers);
});

// Without a checklist only the text is compared, after the draft's spaces are trimmed.
test.each([
  ["the same report", { report: "Готово" }, true],
  ["another report", { report: "Не успел" }, false],
  ["no report", {}, false],
])("a draft over %s of the visit", (_case, change, isHeld) => {
  const draft = { report: " Готово ", checks: {}, checksOf: "" };
  expect(isSaved(draft, { ...visit, ...change })).toBe(isHeld);
});
