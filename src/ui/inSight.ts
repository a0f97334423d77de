import { createContext, type RefObject, useContext, useEffect, useRef } from "react";
import type { GestureResponderEvent, ViewInstance } from "react-native";

export type Place = RefObject<ViewInstance | null>;

/** What a screen's scroll view does for the parts in it. */
interface ScrollView {
  /** Brings a part into sight unless it is there. Of several named at once it takes the first. */
  show(part: Place): void;
  /** Moves a part up to the top of what is seen. */
  lift(part: Place): void;
  /** Notes what stands around the finger, and where on the window it pressed. One touch has one time. */
  pressed(place: Place, y: number, touch: number): void;
  /** Keeps a part at the top of what is seen, whatever still appears above it, until the user takes over. */
  hold(part: Place): void;
  /** Notes that the button pressed last has stopped waiting for its answer. */
  answered(): void;
}

export const Scroller = createContext<ScrollView>({
  show: () => {},
  lift: () => {},
  pressed: () => {},
  answered: () => {},
  hold: () => {},
});

/** The section, or the record of a list, that a part stands in. */
export const Around = createContext<Place | null>(null);

/** For a deed whose news stands above its button: brings what is around it into sight from the top. */
export function useShowAround() {
  const { show } = useContext(Scroller);
  const around = useContext(Around);
  return () => {
    if (around) show(around);
  };
}

/**
 * For the view of what holds parts, such as a section. What a press in it opens comes into sight. When a press ends in a
 * form that folds up, so that other parts stand where it was, the beginning of what held it comes back into sight.
 */
export function usePressedPlace() {
  const ref = useRef<ViewInstance>(null);
  const { pressed } = useContext(Scroller);
  return {
    ref,
    onStartShouldSetResponderCapture: ({ nativeEvent }: GestureResponderEvent) => {
      pressed(ref, nativeEvent.pageY, nativeEvent.timestamp);
      return false;
    },
  };
}

/** For the part of a screen that a link has led to. */
export function useLedTo(): Place {
  const ref = useRef<ViewInstance>(null);
  const { hold } = useContext(Scroller);
  const isHeld = useRef(false);
  useEffect(() => {
    // The effect also runs when the user comes back to the screen.
    if (!isHeld.current) hold(ref);
    isHeld.current = true;
  }, [hold]);
  return ref;
}

/** For a view that has to be seen once it has something to say. */
export function useSeen(message: string | undefined): Place {
  const ref = useRef<ViewInstance>(null);
  const { show } = useContext(Scroller);
  const said = useRef<string>(undefined);
  useEffect(() => {
    // The effect also runs when the user comes back to the screen.
    if (message && message !== said.current) show(ref);
    said.current = message;
  }, [message, show]);
  return ref;
}

/** For a search field, spread over it: while somebody types, it stands at the top and leaves room for what it finds. */
export function useSearchPlace() {
  const place = useRef<ViewInstance>(null);
  const { lift } = useContext(Scroller);
  return { place, onFocus: () => lift(place) };
}
