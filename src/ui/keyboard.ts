import { useEffect, useState } from "react";
import { Keyboard } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";

/** How much of the window the open keyboard covers from below, 0 while it is closed. */
export function useKeyboardHeight(): number {
  const [aboveBar, setAboveBar] = useState(0);
  const { bottom } = useSafeAreaInsets();
  useEffect(() => {
    const shown = Keyboard.addListener("keyboardDidShow", (event) =>
      setAboveBar(event.endCoordinates.height),
    );
    const hidden = Keyboard.addListener("keyboardDidHide", () => setAboveBar(0));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  // Android reports the keyboard without the part that stands over the navigation bar.
  return aboveBar && aboveBar + bottom;
}

/** For a bar under the content: it makes room while somebody types, and stays mounted, as a step may be under way. */
export function useRoomForTyping(): { display: "none" } | null {
  return useKeyboardHeight() > 0 ? { display: "none" } : null;
}
