/*
 * Checks which messages the password rule gives and in what order. One parse collects the message
 * of each failing check, so "12345" fails for both its length and the lack of a letter.
 */
import { expect, test } from "vitest";
import { passwordSchema } from "./password";

const SHORT = "Пароль должен содержать не менее 10 символов";
const NO_LETTER = "Пароль должен содержать хотя бы одну букву";
const NO_DIGIT = "Пароль должен содержать хотя бы одну цифру";

// The last row is 2 + 199 = 201 characters, one over the limit. Spaces count towards the length.
test.each([
  ["spaces 123", []],
  ["Яблоко2026", []],
  ["abcdefgh1", [SHORT]],
  ["12345", [SHORT, NO_LETTER]],
  ["ёЁ12345678", [NO_LETTER]],
  ["abcdefghij", [NO_DIGIT]],
  [`a1${" ".repeat(199)}`, ["Пароль — не длиннее 200 символов"]],
])("password %j", (password, messages) => {
  const { error } = passwordSchema.safeParse(password);
  expect(error?.issues.map(({ message }) => message) ?? []).toEqual(messages);
});
