/*
 * Drives watchSeen by hand: the mock hands its focus listener to the test, and noteServerTime
 * plays a server answer.
 */
import { expect, test, vi } from "vitest";
import { noteServerTime } from "@/core/serverClock";
import { watchSeen } from "./watchSeen";

const seen = vi.hoisted(() => vi.fn(async () => {}));
const phone = vi.hoisted(() => ({ focus: (_inFront: boolean) => {} }));
vi.mock("@/core/notifyCheck", () => ({ markNotificationsSeen: seen }));
vi.mock("@/device/appState", () => ({
  onFocusChange(listener: typeof phone.focus) {
    phone.focus = listener;
    return () => {};
  },
}));

test("the app that was open without a network has shown nothing new", () => {
  watchSeen();
  phone.focus(true);
  // Leaving before an answer forgets the opening, so the answer that follows marks nothing.
  phone.focus(false);
  noteServerTime(new Response());
  expect(seen).not.toHaveBeenCalled();
  phone.focus(true);
  noteServerTime(new Response());
  // The first answer has used up the opening.
  noteServerTime(new Response());
  expect(seen).toHaveBeenCalledTimes(1);
});
