import { createElement, useLayoutEffect } from "react";
import { expect, test, vi } from "vitest";
import { stage } from "@/testing/drawn";
import { useChosenInSight } from "./useChosenInSight";

vi.mock("./theme", () => ({ spacing: { xxl: 32 } }));

/**
 * The inner view is at 0, so a row's `y` is also its offset in the list.
 */
const at = (y: number) => ({ measureInWindow: (tell: (x: number, y: number) => void) => tell(0, y) });
const scrollTo = vi.fn();
const view = { getInnerViewRef: () => at(0), scrollTo };
let tap = (_row: number) => {};

interface Props {
  chosen: number | null;
  /** Only a long list has a window. */
  isLong: boolean;
  /** Where the chosen row stands in it. */
  y?: number;
}

function List({ chosen, isLong, y = 500 }: Props) {
  const sight = useChosenInSight<number | null>(chosen, [isLong]);
  // A layout effect, so the refs are filled before the hook's own effect measures them.
  useLayoutEffect(() => {
    tap = sight.tap;
    sight.list.current = isLong ? (view as never) : null;
    sight.chosenRow.current = chosen === null ? null : (at(y) as never);
  });
  return null;
}

test("a window opens at the chosen row and follows it, but stays where a tap chooses", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const show = await stage();
  // The same `key` updates a list, a new one mounts another.
  const scrolls = async (key: string, chosen: number | null, isLong: boolean, y?: number, ms = 100) => {
    scrollTo.mockClear();
    show(createElement(List, { key, chosen, isLong, y }));
    await vi.advanceTimersByTimeAsync(ms);
    return scrollTo.mock.calls.length;
  };
  expect(await scrolls("opened", 9, true)).toBe(1);
  expect(await scrolls("opened", 9, false)).toBe(0);
  expect(await scrolls("opened", 9, true), "short for a while").toBe(1);

  await scrolls("short", null, false);
  tap(9);
  await scrolls("short", 9, false);
  expect(await scrolls("short", 9, true), "chosen by a tap while short").toBe(1);

  await scrolls("long", null, true);
  tap(9);
  // The tap has noted 500 already, so no move is found.
  expect(await scrolls("long", 9, true), "chosen by a tap in the window").toBe(0);

  await scrolls("sorted", null, true);
  tap(9);
  await scrolls("sorted", 9, true, 500, 20);
  // Noted at 500, found at 900: the sorting moved it, not the tap.
  expect(await scrolls("sorted", 9, true, 900), "sorted anew right after the tap").toBe(1);
});
