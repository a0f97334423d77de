import { type Href, router } from "expo-router";

/**
 * Opens a tab in place of the topmost screens. What is open below them stays, since something may be typed there: the
 * tab lies on top of it. Only where nothing is below do the tabs take the place of what is open.
 */
export function toTab(tab: Href, closing = 1): void {
  if (router.canDismiss()) {
    if (closing > 0) router.dismiss(closing);
    router.push(tab);
  } else router.dismissTo(tab);
}
