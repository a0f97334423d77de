import { useNavigation } from "expo-router";
import { useLeave } from "./useLeave";

/**
 * For a change that leads to another screen. On a slow link its user may have gone on to something else by the time the
 * answer comes: then nothing opens, and only the screen that he has left behind closes.
 */
export function useGoOn(): (go: () => void) => void {
  const navigation = useNavigation();
  const leave = useLeave();
  return (go) => (navigation.isFocused() ? go() : leave());
}
