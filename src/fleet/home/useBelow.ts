import { useRef, useState } from "react";
import type {
  LayoutChangeEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollViewInstance,
} from "react-native";
import type { Place } from "@/ui/inSight";
import { TAP_SIZE } from "@/ui/theme";

/** Whether a part of a long screen still stands below the lower edge, and the way there. */
export function useBelow() {
  const view = useRef<ScrollViewInstance>(null);
  const part: Place = useRef(null);
  const seen = useRef({ from: 0, height: 0, partAt: 0 });
  const [isBelow, setIsBelow] = useState(false);
  const look = (change: Partial<typeof seen.current>) => {
    const now = Object.assign(seen.current, change);
    // Its heading and the first words below it have to be seen.
    setIsBelow(now.partAt + TAP_SIZE > now.from + now.height);
  };
  /** Parts above it come and go with their data. */
  const measure = (then?: (partAt: number) => void) =>
    part.current?.measureInWindow((_x, y) => {
      view.current?.measureInWindow((_left, top) => {
        const partAt = seen.current.from + y - top;
        look({ partAt });
        then?.(partAt);
      });
    });
  return {
    part,
    isBelow,
    goThere: () => measure((y) => view.current?.scrollTo({ y, animated: true })),
    screen: {
      ref: view,
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => look({ height: nativeEvent.layout.height }),
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
        look({ from: nativeEvent.contentOffset.y }),
      onContentSizeChange: () => measure(),
    },
  };
}
