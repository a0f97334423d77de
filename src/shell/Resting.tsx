import { useIsFocused } from "expo-router";
import { Activity, createContext, type ReactNode, use } from "react";
import { StyleSheet, View } from "react-native";
import { useLasting } from "@/ui/useOpened";

/** Who only glances at a request is back sooner. */
const AWAKE_MS = 1500;

const Covered = createContext(false);

/** Stands around a screen of the stack, or around all tabs, and knows when another one covers it for longer. */
export function Coverable({ children }: { children: ReactNode }) {
  return <Covered value={useLasting(!useIsFocused(), AWAKE_MS, true)}>{children}</Covered>;
}

/** A covered screen keeps its state, but its polls and effects rest. Navigators must stay awake: they lose their place. */
export function Resting({ children }: { children: ReactNode }) {
  return (
    <Activity mode={use(Covered) ? "hidden" : "visible"}>
      <View style={styles.screen}>{children}</View>
    </Activity>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
