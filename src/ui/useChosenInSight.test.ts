import { createElement, useLayoutEffect } from "react";
import { expect, test, vi } from "vitest";
import { stage } from "@/testing/drawn";
import { useChosenInSight } from "./useChosenInSight";

vi.mock("./theme", () => ({ spacing: { xxl: 32 } }));

const at = (y: number) => ({ measureInWindow: (tell: (x: number, y: number) => void) => tell(0, y) });
const scrollTo = vi.fn();
const view = { getInnerViewRef: () => at(0), scrollTo };
let tap = (_row: number) => {};

/** Only a long list has a window. The chosen row stands 500 below its top. */
function List({ chosen, isLong }: { chosen: number | null; isLong: boolean }) {
  const sight = useChosenInSight<number | null>(chosen, [isLong]);
  useLayoutEffect(() => {
    tap = sight.tap;
    sight.list.current = isLong ? (view as never) : null;
    sight.chosenRow.current = chosen === null ? null : (at(500) as never);
  });
  return null;
}

test("a window opens at the chosen row whenever the list grows long, and stays where a tap chooses", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const show = await stage();
  const scrolls = async (key: string, chosen: number | null, isLong: boolean) => {
    scrollTo.mockClear();
    show(createElement(List, { key, chosen, isLong }));
    await vi.advanceTimersByTimeAsync(100);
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
  expect(await scrolls("long", 9, true), "chosen by a tap in the window").toBe(0);
});
