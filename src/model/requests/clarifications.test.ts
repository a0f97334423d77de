/*
 * Checks how a question's wording decides the kind of text answer, and that the suggested
 * questions fit the schema for asking.
 */
import { expect, test } from "vitest";
import { requestClarificationCreateSchema } from "./clarificationBodies";
import { CLARIFICATION_TEMPLATES, clarificationTextAnswer } from "./clarifications";

// The second question has exactly 20 characters between "ошибка" and "код", the most the pattern
// allows; the fourth has more. "Моточасы и шильдик" gives null because the photo pattern is tried
// first.
test.each([
  ["Какой код ошибки отображается?", "ERROR_CODE"],
  ["Какая ошибка горит, назовите её код", "ERROR_CODE"],
  ["Коды неисправностей на панели", "ERROR_CODE"],
  ["Ошибка пропадает, когда машину заглушить: какой код", null],
  ["Укажите текущие моточасы", "HOURS"],
  ["Когда и на каких моточасах провели последнее ТО?", "HOURS"],
  ["Сколько мото · часов?", "HOURS"],
  ["Моточасы и шильдик", null],
  ["Приложите фото дефекта", null],
  ["Где стоит машина и как к ней подъехать?", null],
])("%s → %s", (question, kind) => {
  expect(clarificationTextAnswer(question)).toBe(kind);
});

test("suggested questions can be asked as they are, and a single one without a list", () => {
  const accepts = (body: object) => requestClarificationCreateSchema.safeParse(body).success;
  for (const questions of Object.values(CLARIFICATION_TEMPLATES)) expect(accepts({ questions })).toBe(true);
  expect(accepts({ question: "Где машина?", photoRequired: false, dueAt: null })).toBe(true);
  // "Где" is long enough with three letters, so the stray questions key is what fails it.
  expect(accepts({ question: "Где", questions: [] })).toBe(false);
  expect(accepts({ questions: [] })).toBe(false);
});
