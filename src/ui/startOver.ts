import { type Href, router } from "expo-router";

/** Closes every open screen and begins with this one. */
export function startOver(to: Href): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace(to);
}
