import type { QueryClient } from "@tanstack/react-query";
import { type Href, router } from "expo-router";
import { toTab } from "@/ui/toTab";
import { STACK_SCREENS } from "../stackScreens";

const HOME = "/(tabs)";
const TABS = [HOME, "/(tabs)/clients", "/stock", "/profile"];

const PATHS = STACK_SCREENS.map(({ name }) => {
  const path = name.replace(/\/index$/, "").replace(/\[\w+\]/g, "[^/]+");
  return new RegExp(`^/${path}$`);
});

/** Whether this version has the screen: the server tells of more than every version can show. */
export function hasScreen(target: string): boolean {
  const [path = ""] = target.split("?");
  return TABS.includes(path) || PATHS.some((known) => known.test(path));
}

/** The screen to open for a notification: the home in place of one that this version lacks. */
const screenFor = (target: string): Href => (hasScreen(target) ? target : HOME) as Href;

/**
 * Opens the screen that a notification leads to, on top of the present one or in its place. Tabs may show what they read
 * before the news.
 */
export function openTarget(queries: QueryClient, target: string, way: "push" | "replace" = "push"): void {
  const screen = screenFor(target);
  if (TABS.includes(String(screen))) {
    void queries.invalidateQueries();
    toTab(screen, way === "replace" ? 1 : 0);
  } else router[way](screen);
}
