/*
 * Shows a seller's monthly figures as tiles, two to a row. The summary comes from its own query,
 * and monthTiles decides which figures appear and how they read.
 */
import { useQuery } from "@tanstack/react-query";
import { StyleSheet, Text, View } from "react-native";
import { Section } from "@/ui/Section";
import { spacing, useTheme } from "@/ui/theme";
import { marketSummary } from "../queries";
import { monthTiles } from "./marketListRules";

/** What the month has brought a seller. */
export function MonthSummary() {
  const { text } = useTheme();
  const { data: summary } = useQuery(marketSummary());
  // Covers a summary that has not loaded and a month with no requests alike, so a row of zeros is
  // not shown.
  if (!summary?.quotes) return null;
  return (
    <Section title="Итоги месяца">
      <View style={styles.tiles}>
        {monthTiles(summary).map(({ value, label }) => (
          <View key={label} style={styles.tile}>
            <Text style={[text.heading, styles.value]}>{value}</Text>
            <Text style={text.caption}>{label}</Text>
          </View>
        ))}
      </View>
    </Section>
  );
}

/**
 * Two tiles of 50% fill a row exactly. The space between them is padding inside the tile, because
 * a column gap would make the pair wider than the row and wrap the second one.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: "row", flexWrap: "wrap", rowGap: spacing.lg },
  // "4 ч" has a small letter.
  value: { textTransform: "none" },
  tile: { width: "50%", paddingRight: spacing.sm },
});
