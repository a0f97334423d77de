/*
 * Runs `keepDraft` on a mock clock with a form of one text, and checks which values get written
 * and when.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { keepDraft } from "./keepDraft";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test("a form is written once it rests, and at once when its time is up", () => {
  let text = "";
  let changed = () => {};
  const written: string[] = [];
  const type = (typed: string) => {
    text = typed;
    changed();
  };
  const draft = keepDraft(
    {
      get: () => text,
      subscribe: (listener) => {
        changed = listener;
        return () => {
          changed = () => {};
        };
      },
    },
    (values) => written.push(values),
  );
  type("а");
  vi.advanceTimersByTime(700);
  type("аб");
  vi.advanceTimersByTime(700);
  // The second change restarted the 800 ms pause: 1400 ms after the first, only 700 have passed
  // since the last.
  expect(written).toEqual([]);
  vi.advanceTimersByTime(100);
  draft.now();
  expect(written).toEqual(["аб"]);
  type("абв");
  draft.now();
  type("абвг");
  draft.end();
  // `end` has unsubscribed, so this change starts no timer.
  type("абвгд");
  vi.runAllTimers();
  expect(written).toEqual(["аб", "абв", "абвг"]);
});
