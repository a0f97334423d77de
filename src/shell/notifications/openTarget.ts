import { type Href, router } from "expo-router";

const TABS = ["/(tabs)", "/(tabs)/clients", "/stock", "/profile"];

/** Opens the screen that a notification leads to. The tabs stand already, below every other one. */
export function openTarget(target: string): void {
  if (TABS.includes(target)) router.dismissTo(target as Href);
  else router.push(target as Href);
}
