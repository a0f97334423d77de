/*
 * Pins down the clarification rules without rendering: the thread's title, a question's state
 * lines, the body built for new questions, when an answer may be sent, and how a step is
 * recognised by comparing two threads. Small partial items stand for the server's data.
 */
import { expect, test } from "vitest";
import type { ClarificationThread, RequestClarification } from "@/model/requests/clarifications";
import {
  answerIsReady,
  askBody,
  questionLines,
  questionsLack,
  showsStep,
  threadTitle,
} from "./clarificationRules";

/**
 * The cast hides the fields that are not given, so a rule that reads one of them sees undefined.
 */
const item = (change: Partial<RequestClarification>) =>
  ({ question: "Где машина?", waiting: false, ...change }) as RequestClarification;
const answered = { answeredAt: "2026-05-01T10:00:00Z" };

// A reviewed answer is not counted as awaiting review even with canReview set. In the second row
// two questions wait, but the one the user can answer takes the place of the waiting count, so the
// title says 1.
test.each<[string, Partial<RequestClarification>[]]>([
  ["Уточнения по заявке", [{ ...answered, reviewedAt: "2026-05-01T11:00:00Z", canReview: true }]],
  ["Уточнения по заявке · нужно ответить: 1", [{ waiting: true, canAnswer: true }, { waiting: true }]],
  [
    "Уточнения по заявке · ждём ответа: 2 · на проверке: 1",
    [{ waiting: true }, { waiting: true }, { ...answered, canReview: true }],
  ],
])("%s", (title, items) => {
  expect(threadTitle(items.map(item))).toBe(title);
});

test("a question says where it stands", () => {
  // Only the state lines are objects with a text; the question is a plain string, and lines that
  // don't apply are falsy, so both drop out.
  const state = (change: Partial<RequestClarification>) =>
    questionLines(item(change)).flatMap((line) => (typeof line === "object" && line ? [line.text] : []));
  expect(state({ waiting: true, photoRequired: true })).toEqual(["Нужно фото"]);
  expect(state({ waiting: true, returnReason: "Не видно номера" })).toEqual([
    "Замечание диспетчера: Не видно номера",
    "Ожидает ответа",
  ]);
  expect(state({})).toEqual(["Вопрос закрыт"]);
  expect(state({ ...answered, reviewedAt: "2026-05-01T11:00:00Z" })).toEqual(["Ответ принят"]);
});

test("questions go with one due date, and not while one of them is too short", () => {
  const drafts = [
    { name: "a", photoRequired: true },
    { name: "b", photoRequired: false },
  ];
  const typed = { a: " Фото таблички ", b: "Где?", due: "01.03.2025" };
  const dueAt = "2025-03-01T15:00:00.000Z";
  expect(askBody(typed, drafts, true)).toEqual({
    questions: [
      { question: "Фото таблички", photoRequired: true, dueAt },
      { question: "Где?", photoRequired: false, dueAt },
    ],
  });
  // A question outside a template is sent bare, not in a `questions` list, and an empty due date
  // becomes null.
  expect(askBody({ a: "Где?", due: "" }, drafts.slice(0, 1), false)).toMatchObject({ dueAt: null });
  // " Г " trims to one character, and one such question holds back the whole batch.
  expect(askBody({ ...typed, b: " Г " }, drafts, true)).toBeNull();
  // February has no 31st, so readDue gives undefined and no body is built.
  expect(askBody({ ...typed, due: "31.02.2025" }, drafts, true)).toBeNull();
  expect(askBody(typed, [], true)).toBeNull();
  // The first truthy entry is taken: with drafts it is the length hint for b, without drafts the
  // missing question itself.
  const lacks = [drafts, []].map((asked) => questionsLack({ ...typed, b: " Г " }, asked).find(Boolean));
  expect(lacks).toEqual(["вопрос (от 3 знаков)", "вопрос"]);
});

test("a required photo can't be replaced by a text", () => {
  expect(answerIsReady(item({ photoRequired: true }), "Вот", false)).toBe(false);
  // A photo is enough even when the text is blank.
  expect(answerIsReady(item({}), " ", true)).toBe(true);
  expect(answerIsReady(item({}), " ", false)).toBe(false);
});

const reasoned = { reason: "Снимите ближе" };
// Each row gives the step, what was sent, the question before and after, and the verdict. A return
// with a different remark or an answer with a different text is not taken for the user's own step.
// An empty text sent with a photo matches a stored answer of null.
test.each<[string, object, Partial<RequestClarification>, Partial<RequestClarification>, boolean]>([
  ["return", reasoned, answered, { answeredAt: null, returnReason: "Снимите ближе" }, true],
  ["return", reasoned, answered, { answeredAt: null, returnReason: "Не тот шильдик" }, false],
  ["answer", { answer: " Слева " }, {}, { ...answered, answer: "Слева" }, true],
  ["answer", { answer: "Слева" }, {}, { ...answered, answer: "Справа" }, false],
  ["answer", { answer: "", photo: {} }, {}, { ...answered, answer: null, hasPhoto: true }, true],
  ["deadline", { dueAt: null }, { dueAt: "2026-05-01T10:00:00Z" }, { dueAt: null }, true],
])("the step %s with %j, from %j to %j, is there: %s", (step, sent, before, now, expected) => {
  // The single question has the id q, which is the one that `to` names below.
  const thread = (change: object) => ({ items: [item({ id: "q", ...change })] }) as ClarificationThread;
  expect(showsStep(thread(now), thread(before), { to: ["q", step], body: { ...sent } })).toBe(expected);
});
