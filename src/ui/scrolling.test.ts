/*
 * Checks where a scroll view is sent after presses, growth and links, using fake measurements and
 * a mocked scrollTo. A shared helper attaches the view, sets the content height and then presses,
 * in that order. The tests resize the section and run the timers out, so the offset last asked for
 * is what gets compared.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Place } from "./inSight";
import { scrolling } from "./scrolling";

// The fake clock moves Date.now too, which decides whether a press is still recent.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A scroll view from 100 to 800 on the window, with a button's place in a section, pressed at a height. */
function pressedAt(y: number) {
  let height = 200;
  const scrollTo = vi.fn();
  const measured = (top: number, tall: () => number) => ({
    measureInWindow: (tell: (x: number, y: number, width: number, height: number) => void) =>
      tell(0, top, 390, tall()),
  });
  const scroll = scrolling(() => {});
  scroll.attach({ ...measured(100, () => 700), scrollTo } as never);
  scroll.resized(2000);
  // The section goes first because a later press is put in front, leaving the button innermost;
  // touch 1 joins both into one press.
  for (const tall of [() => height, () => 50]) {
    scroll.pressed({ current: measured(y - 100, tall) } as unknown as Place, y, 1);
  }
  return {
    scroll,
    /** How far the view has moved once the section has grown by this. */
    grown: (by: number) => {
      height += by;
      scroll.resized(2000 + height - 200);
      vi.runAllTimers();
      return scrollTo.mock.lastCall?.[0].y ?? 0;
    },
  };
}

// At 700 with 200 more, the move is 700 + 52 + 200 - 800 = 152; with 3000 more, the cap of 700 -
// 52 - 100 = 548 wins.
test.each([
  ["in sight already", 300, 400, 0],
  ["partly hidden", 700, 200, 152],
  ["taller than the screen: what was pressed stays", 700, 3000, 548],
])("what a press has opened comes into sight: %s", (_case, y, by, moved) => {
  expect(pressedAt(y).grown(by)).toBe(moved);
});

test("what appears long after a press without being its answer, or after the user has scrolled on, moves nothing", () => {
  const late = pressedAt(700);
  vi.advanceTimersByTime(5000);
  expect(late.grown(300)).toBe(0);
  const answered = pressedAt(700);
  vi.advanceTimersByTime(5000);
  answered.scroll.answered();
  expect(answered.grown(300)).toBe(252);
  const dragged = pressedAt(700);
  dragged.scroll.dragged();
  expect(dragged.grown(300)).toBe(0);
});

test("what a deed shows stays in sight though the press has opened something as well", () => {
  const { scroll, grown } = pressedAt(700);
  scroll.moved(1000);
  const news = { measureInWindow: (tell: (...at: number[]) => void) => tell(0, -500, 390, 50) };
  scroll.show({ current: news } as unknown as Place);
  // Showing runs first and clears the press; otherwise the growth would ask for 1000 + 252 last.
  expect(grown(300)).toBe(1000 - 500 - 100 - 16);
});

test("a form that folds up leaves the beginning of its section in sight, not only its button", () => {
  const { scroll, grown } = pressedAt(700);
  scroll.moved(1000);
  expect(grown(-150)).toBe(0);
  const far = pressedAt(150);
  far.scroll.moved(1000);
  expect(far.grown(-150)).toBe(1000 + 50 - 100 - 16);
});

test("what a link has led to stays at the top while sections still appear above it, until the user takes over", () => {
  const { scroll, grown } = pressedAt(300);
  let y = 900;
  const part = { measureInWindow: (tell: (...at: number[]) => void) => tell(0, y, 390, 200) };
  scroll.hold({ current: part } as unknown as Place);
  vi.runAllTimers();
  scroll.moved(800);
  y = 100 + 250;
  expect(grown(250)).toBe(1050);
  scroll.moved(1050);
  scroll.dragged();
  y = 100 + 400;
  // Nothing new is asked for, so the last request is still 1050; a part still held would give 1050
  // + 500 - 100 = 1450.
  expect(grown(400)).toBe(1050);
});
