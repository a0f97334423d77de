/*
 * Draws each way out as a line of its own, with a change behind it that asks first if needed and
 * then runs the press.
 */
import { StyleSheet, View } from "react-native";
import { Lines } from "@/ui/Lines";
import { spacing } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import type { WayOut } from "./refusedItem";

/** What the user can do about refused work, side by side where there is room. */
export function WaysOut({ of: ways }: { of: readonly WayOut[] }) {
  return (
    <View style={styles.ways}>
      {ways.map((way) => (
        <Way key={way.text} of={way} />
      ))}
    </View>
  );
}

function Way({ of: { text, to, ask, press, refused } }: { of: WayOut }) {
  const change = useChange({
    // A way without a question gives false, so its press runs without asking.
    ask: () => ask ?? false,
    // Being async, it turns an error thrown by press into a rejection, which the change can report
    // with refused.
    send: async () => press?.(),
    taken: "onPhone",
    refused,
  });
  return (
    <Lines
      of={[{ text, tone: ask?.destructive ? "crit" : undefined, to, press: press && (() => change.run()) }]}
    />
  );
}

const styles = StyleSheet.create({
  ways: { flexDirection: "row", flexWrap: "wrap", columnGap: spacing.xl },
});
