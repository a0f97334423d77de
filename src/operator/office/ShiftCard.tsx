import { router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import type { ShiftReport } from "@/model/operator/shiftReports";
import { Lines } from "@/ui/Lines";
import { Tap } from "@/ui/Tap";
import { radius, spacing, TAP_SIZE, themed, useTheme } from "@/ui/theme";
import { callLine, cardLines, machineTitle } from "./reportLines";

/** A shift of the week; a tap opens it whole. */
export function ShiftCard({ shift }: { shift: ShiftReport }) {
  const { colors, text } = useTheme();
  return (
    <View style={[styles.card, makePaint(colors).card]}>
      <Tap
        onPress={() => router.push({ pathname: "/shift/[id]", params: { id: shift.id } })}
        style={styles.words}
      >
        <Text style={text.heading}>{machineTitle(shift)}</Text>
        <Lines of={cardLines(shift)} />
      </Tap>
      <View style={styles.call}>
        <Lines of={[callLine(shift)]} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: radius.md },
  // Up to the edges of the card, all of which opens the shift.
  words: { minHeight: TAP_SIZE, gap: spacing.xs, padding: spacing.md },
  call: { padding: spacing.md, paddingTop: 0 },
});

const makePaint = themed((colors) => ({
  card: { borderColor: colors.iron, backgroundColor: colors.steel },
}));
