/*
 * Pins down that the trimmed text is what counts: "  " gets the bare name as if nothing were
 * typed, while " да " has two letters and so is told the minimum of three.
 */
import { expect, test } from "vitest";
import { refusalLacks, tooShort } from "./tooShort";

test.each([
  [undefined, 3, "причина"],
  ["  ", 3, "причина"],
  [" да ", 3, "причина (от 3 знаков)"],
  ["лёд", 3, false],
  ["лёд", 5, "причина (от 5 знаков)"],
])("of %j at least %i letters are asked for: %s", (text, min, lack) => {
  expect(tooShort(text, min, "причина")).toBe(lack);
});

test.each([
  ["", 5, "Чтобы отказать, напишите комментарий"],
  ["нет", 5, "Чтобы отказать, напишите комментарий (от 5 знаков)"],
  ["нет", 1, false],
])("beside a refusal, %j of at least %i letters: %s", (text, min, lack) => {
  expect(refusalLacks(text, min)).toBe(lack);
});
