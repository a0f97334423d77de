import { useRef } from "react";
import type { LayoutChangeEvent, ScrollViewInstance } from "react-native";

/**
 * Scrolls to a section once: when it first takes up room, which may be after its own data have come. Whatever moves
 * later leaves the reader where he is.
 */
export function useScrollToAnchor() {
  const scroll = useRef<ScrollViewInstance>(null);
  const hasScrolled = useRef(false);
  const onAnchorLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    if (hasScrolled.current || layout.height === 0) return;
    requestAnimationFrame(() => {
      if (hasScrolled.current || !scroll.current) return;
      hasScrolled.current = true;
      scroll.current.scrollTo({ y: layout.y, animated: false });
    });
  };
  return { scroll, onAnchorLayout };
}
