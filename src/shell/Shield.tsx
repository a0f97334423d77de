import { StyleSheet, View } from "react-native";
import { useIsShielded } from "@/ui/shield";

/** Lies over every screen, and takes the second tap of a double tap. */
export function Shield() {
  const isUp = useIsShielded();
  return (
    isUp && <View testID="shield" style={StyleSheet.absoluteFill} onStartShouldSetResponder={() => true} />
  );
}
