import { expect, test } from "vitest";
import { tooShort } from "./tooShort";

test.each([
  [undefined, 3, "причина"],
  ["  ", 3, "причина"],
  [" да ", 3, "причина (от 3 знаков)"],
  ["лёд", 3, false],
  ["лёд", 5, "причина (от 5 знаков)"],
])("of %j at least %i letters are asked for: %s", (text, min, lack) => {
  expect(tooShort(text, min, "причина")).toBe(lack);
});
