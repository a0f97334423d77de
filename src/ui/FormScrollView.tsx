import { type Ref, useEffect, useImperativeHandle, useRef, useState } from "react";
import {
  Keyboard,
  type KeyboardEvent,
  ScrollView,
  type ScrollViewInstance,
  type ScrollViewProps,
  TextInput,
} from "react-native";
import { Scroller } from "./inSight";
import { GAP, SETTLE_MS, scrolling } from "./scrolling";

/** How far to scroll for the input's bottom edge to stand clear of the keyboard. */
export const scrollDelta = (inputBottom: number, keyboardTop: number) =>
  Math.max(0, inputBottom - (keyboardTop - GAP));

/**
 * Sections appear above what the user reads once their data have come: it stays under his finger, as a browser keeps it
 * by itself. Who is at the top stays there and sees what is new.
 */
const STEADY = { minIndexForVisible: 0, autoscrollToTopThreshold: 1 };

interface Props extends Omit<ScrollViewProps, "ref"> {
  ref?: Ref<ScrollViewInstance>;
}

/** The container of a form: keeps the focused input above the keyboard, and in sight what has changed. */
export function FormScrollView({ ref, horizontal, ...props }: Props) {
  const { onScroll, onScrollBeginDrag, onContentSizeChange } = props;
  const view = useRef<ScrollViewInstance>(null);
  const [contentHeight, setContentHeight] = useState(0);
  const [scroll] = useState(() => scrolling(setContentHeight));
  useImperativeHandle(ref, () => view.current as ScrollViewInstance);
  useEffect(() => scroll.attach(view.current), [scroll]);

  // It rests while the screen is covered, as all effects do.
  useEffect(() => {
    if (horizontal) return;
    let settling: ReturnType<typeof setTimeout> | undefined;
    const reveal = (keyboard: KeyboardEvent) => {
      TextInput.State.currentlyFocusedInput()?.measureInWindow((_x, y, _width, height) => {
        const delta = scrollDelta(y + height, keyboard.endCoordinates.screenY);
        if (delta > 0) scroll.by(delta);
      });
    };
    const shown = Keyboard.addListener("keyboardDidShow", (keyboard) => {
      clearTimeout(settling);
      settling = setTimeout(() => reveal(keyboard), SETTLE_MS);
    });
    return () => {
      shown.remove();
      clearTimeout(settling);
    };
  }, [horizontal, scroll]);

  return (
    <Scroller value={scroll}>
      <ScrollView
        ref={view}
        horizontal={horizontal}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        maintainVisibleContentPosition={horizontal ? undefined : STEADY}
        {...props}
        contentContainerStyle={[props.contentContainerStyle, { minHeight: contentHeight }]}
        onScroll={(event) => {
          scroll.moved(event.nativeEvent.contentOffset.y);
          onScroll?.(event);
        }}
        onScrollBeginDrag={(event) => {
          scroll.dragged();
          onScrollBeginDrag?.(event);
        }}
        onContentSizeChange={(width, height) => {
          scroll.resized(height);
          onContentSizeChange?.(width, height);
        }}
      />
    </Scroller>
  );
}
