import { useIsFocused } from "expo-router";
import { Activity, createContext, type ReactNode, use } from "react";
import { StyleSheet, View } from "react-native";
import { useLasting } from "@/ui/useLasting";

/** Who only glances at a request is back sooner. */
const AWAKE_MS = 1500;

type Cover = "none" | "new" | "lasting";
const CoverContext = createContext<Cover>("none");

/** Stands around a screen of the stack, or around all tabs, and knows whether another one covers it. */
export function Coverable({ children }: { children: ReactNode }) {
  const isCovered = !useIsFocused();
  const isLasting = useLasting(isCovered, AWAKE_MS, true);
  const cover = isLasting ? "lasting" : isCovered ? "new" : "none";
  return <CoverContext value={cover}>{children}</CoverContext>;
}

/** A covered screen keeps its state, but its polls and effects rest. Navigators must stay awake: they lose their place. */
export function Resting({ children }: { children: ReactNode }) {
  const cover = use(CoverContext);
  return (
    <Activity mode={cover === "lasting" ? "hidden" : "visible"}>
      <View style={cover === "none" ? styles.screen : styles.covered}>{children}</View>
    </Activity>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 }, covered: { display: "none" } });
