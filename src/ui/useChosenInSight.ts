import { useEffect, useRef } from "react";
import type { ScrollViewInstance, ViewInstance } from "react-native";
import { SETTLE_MS } from "./scrolling";
import { spacing } from "./theme";

/**
 * For options in a `ScrollWindow`: it opens at the chosen one, and follows when something other than a tap chooses or
 * moves it.
 */
export function useChosenInSight<V>(chosen: V, options: readonly unknown[]) {
  const list = useRef<ScrollViewInstance>(null);
  const chosenRow = useRef<ViewInstance>(null);
  const tapped = useRef<V>(undefined);
  const place = useRef(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other options may move the chosen one
  useEffect(() => {
    // Few options have no window. One that comes with more of them opens at its top, wherever the last one stood.
    if (!list.current) {
      place.current = 0;
      tapped.current = undefined;
      return;
    }
    const measure = (tell: (y: number) => void) =>
      list.current?.getInnerViewRef()?.measureInWindow((_x, top) => {
        chosenRow.current?.measureInWindow((_left, y) => tell(y - top));
      });
    // Noted at once: the list may be sorted anew right after the tap.
    if (tapped.current === chosen) {
      tapped.current = undefined;
      measure((y) => {
        place.current = y;
      });
    }
    const timer = setTimeout(() => {
      measure((y) => {
        const hasMoved = Math.abs(y - place.current) >= 1;
        place.current = y;
        if (hasMoved) list.current?.scrollTo({ y: y - spacing.xxl, animated: false });
      });
    }, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [chosen, options]);
  return {
    list,
    chosenRow,
    /** For each tap on an option. */
    tap(value: V) {
      if (value !== chosen) tapped.current = value;
    },
  };
}
