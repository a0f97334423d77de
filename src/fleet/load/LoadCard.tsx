/*
 * Draws one machine or operator: title, a warning if there is one, a square for each day and a
 * summary. Texts and day states arrive ready in `LoadRow`, so the card decides nothing about the
 * load and only turns a state into colours.
 */
import { StyleSheet, Text, View } from "react-native";
import { RecordRow } from "@/ui/RecordRow";
import { radius, spacing, themed, useTheme } from "@/ui/theme";
import type { LoadRow } from "./loadRules";

/** The month of one machine or operator, day by day. */
export function LoadCard({ row }: { row: LoadRow }) {
  const { colors, text, tone } = useTheme();
  const painted = makePaint(colors);
  return (
    <RecordRow>
      <Text role="heading" style={[text.body, tone.paper]}>
        {row.title}
      </Text>
      {row.warning && <Text style={[text.secondary, tone.warn]}>{row.warning}</Text>}
      <View style={styles.days}>
        {row.days.map((state, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a day is its place in the month
          <View key={place} style={[styles.day, painted[state]]} />
        ))}
      </View>
      <Text style={text.secondary}>{row.summary}</Text>
    </RecordRow>
  );
}

const styles = StyleSheet.create({
  days: { flexDirection: "row", flexWrap: "wrap", gap: spacing.xs },
  day: { width: 16, height: 16, borderWidth: 1, borderRadius: radius.sm },
});

/**
 * The keys are the states of a day, and the card looks its style up by them, so a new state needs
 * an entry here. `ahead` has a border but no fill, which keeps days to come apart from past days
 * of which nothing is known.
 */
const makePaint = themed((colors) => ({
  worked: { borderColor: colors.safe, backgroundColor: colors.safe },
  stood: { borderColor: colors.crit, backgroundColor: colors.crit },
  absent: { borderColor: colors.circuit, backgroundColor: colors.circuit },
  unknown: { borderColor: colors.plate, backgroundColor: colors.plate },
  ahead: { borderColor: colors.iron },
}));
