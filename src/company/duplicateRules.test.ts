/*
 * Checks when typed numbers become a question and to which question matches and a confirmation
 * belong. Questions are compared as JSON text, so trimming and the order of keys matter.
 */
import { expect, test } from "vitest";
import { duplicateQuestion, duplicateView } from "./duplicateRules";

test.each([
  [{ kind: "clients", inn: " 7701234567 " }, '{"kind":"clients","inn":"7701234567"}'],
  [{ kind: "clients", inn: "77012345678" }, null],
  [{ kind: "clients", inn: "770123456a" }, null],
  [{ kind: "equipment", serialNumber: " ", plateNumber: "" }, null],
  [
    { kind: "equipment", serialNumber: "", plateNumber: "А1 " },
    '{"kind":"equipment","serialNumber":"","plateNumber":"А1"}',
  ],
] as const)("%j is asked as %s", (input, question) => {
  expect(duplicateQuestion(input)).toBe(question);
});

// One state answers for "a" but not for "b". The last case guards against null equalling null:
// nothing asked must not pass as confirmed.
test("matches and the confirmation belong to one number", () => {
  const matches = [{ id: "1", name: "Ковш" }];
  const state = { last: { asked: "a", matches }, confirmed: "a" };
  expect(duplicateView(state, "a")).toEqual({ matches, checked: true });
  expect(duplicateView(state, "b")).toEqual({ matches: [], checked: false });
  expect(duplicateView({ ...state, confirmed: null }, null)).toEqual({ matches: [], checked: false });
});
