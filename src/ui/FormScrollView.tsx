import { type Ref, useEffect, useImperativeHandle, useRef } from "react";
import {
  Keyboard,
  type KeyboardEvent,
  ScrollView,
  type ScrollViewInstance,
  type ScrollViewProps,
  TextInput,
} from "react-native";

const GAP = 16;
/** Until the keyboard's arrival has changed the layout. */
const SETTLE_MS = 80;

/** How far to scroll for the input's bottom edge to stand clear of the keyboard. */
export const scrollDelta = (inputBottom: number, keyboardTop: number) =>
  Math.max(0, inputBottom - (keyboardTop - GAP));

interface Props extends Omit<ScrollViewProps, "ref"> {
  ref?: Ref<ScrollViewInstance>;
}

/** The container of a form: keeps the focused input above the keyboard. */
export function FormScrollView({ ref, onScroll, horizontal, ...props }: Props) {
  const view = useRef<ScrollViewInstance>(null);
  const offset = useRef(0);
  useImperativeHandle(ref, () => view.current as ScrollViewInstance);

  // It rests while the screen is covered, as all effects do.
  useEffect(() => {
    if (horizontal) return;
    let settling: ReturnType<typeof setTimeout> | undefined;
    const reveal = (keyboard: KeyboardEvent) => {
      TextInput.State.currentlyFocusedInput()?.measureInWindow((_x, y, _width, height) => {
        const delta = scrollDelta(y + height, keyboard.endCoordinates.screenY);
        if (delta > 0) view.current?.scrollTo({ y: offset.current + delta, animated: true });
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
  }, [horizontal]);

  return (
    <ScrollView
      ref={view}
      horizontal={horizontal}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      {...props}
      onScroll={(event) => {
        offset.current = event.nativeEvent.contentOffset.y;
        onScroll?.(event);
      }}
    />
  );
}
