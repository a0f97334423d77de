/*
 * Checks which router calls openTarget makes for a target, a place in the stack and a way of
 * opening. The mocked router writes its calls into one shared list, while isOnTop answers
 * canDismiss; toTab runs unmocked, so its steps are checked too.
 */
import { QueryClient } from "@tanstack/react-query";
import { expect, test, vi } from "vitest";
import { openTarget } from "./openTarget";

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs these values by then.
 */
const calls = vi.hoisted(() => [] as string[]);
const isOnTop = vi.hoisted(() => ({ now: false }));
vi.mock("expo-router", () => {
  const note = (way: string) => (screen?: string | number) =>
    calls.push([way, screen].filter(Boolean).join(" "));
  const [push, replace, dismissTo, dismiss] = ["push", "replace", "dismissTo", "dismiss"].map(note);
  return { router: { push, replace, dismissTo, dismiss, canDismiss: () => isOnTop.now } };
});

test.each<[string, "on top" | "at the bottom", "push" | "replace", string[]]>([
  ["/request/7?approval=REVISION", "at the bottom", "push", ["push /request/7?approval=REVISION"]],
  ["/equipment", "on top", "push", ["push /equipment"]],
  ["/equipment", "on top", "replace", ["replace /equipment"]],
  ["/stock", "at the bottom", "push", ["dismissTo /stock"]],
  ["/stock", "at the bottom", "replace", ["dismissTo /stock"]],
  ["/a-later-version/7", "at the bottom", "push", ["dismissTo /(tabs)"]],
  // A form may be open.
  ["/stock", "on top", "push", ["push /stock"]],
  ["/stock", "on top", "replace", ["dismiss 1", "push /stock"]],
])("%s from a screen %s opens by %s", (target, place, way, done) => {
  // The rows share the list, so calls of the row before would fail this one.
  calls.length = 0;
  isOnTop.now = place === "on top";
  openTarget(new QueryClient(), target, way);
  expect(calls).toEqual(done);
});
