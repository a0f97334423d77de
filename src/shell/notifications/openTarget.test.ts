import { QueryClient } from "@tanstack/react-query";
import { expect, test, vi } from "vitest";
import { openTarget } from "./openTarget";

const router = vi.hoisted(() => ({ push: vi.fn(), dismissTo: vi.fn() }));
vi.mock("expo-router", () => ({ router }));

test.each([
  ["/request/7?approval=REVISION", "push", "/request/7?approval=REVISION"],
  ["/equipment", "push", "/equipment"],
  ["/stock", "dismissTo", "/stock"],
  ["/a-later-version/7", "dismissTo", "/(tabs)"],
] as const)("%s opens by %s %s", (target, way, screen) => {
  openTarget(new QueryClient(), target);
  expect(router[way]).toHaveBeenLastCalledWith(screen);
});
