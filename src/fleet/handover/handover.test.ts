/*
 * Runs each text through both readers of minutes: the bounds 5 and 240 hold in both, while a space
 * or "30.0" passes only the second.
 */
import { expect, test } from "vitest";
import { readAckMinutes, readNewAckMinutes } from "./handoverRules";

test.each([
  ["5", 5, 5],
  ["005", 5, 5],
  ["240", 240, 240],
  ["4", null, null],
  ["241", null, null],
  ["", null, null],
  [" 30", null, 30],
  ["30.0", null, 30],
  ["30.5", null, null],
])("%j minutes to confirm a handover", (text, sent, replaced) => {
  expect([readAckMinutes(text), readNewAckMinutes(text)]).toEqual([sent, replaced]);
});
