/*
 * Draws the tiles that `fleetTiles` makes of the overview, each with a label, a value and perhaps
 * a note. Labels serve as keys, so they must differ.
 */
import { StyleSheet, Text, View } from "react-native";
import { radius, spacing, useTheme } from "@/ui/theme";
import type { FleetOverview } from "./fleetRecords";
import { fleetTiles } from "./fleetTexts";

/** How much of the fleet works, and what waits. */
export function FleetTiles({ overview }: { overview: FleetOverview }) {
  const { colors, text, tone } = useTheme();
  return (
    <View style={styles.tiles}>
      {fleetTiles(overview).map((tile) => (
        <View
          key={tile.label}
          style={[styles.tile, { backgroundColor: colors.steel, borderColor: colors.iron }]}
        >
          <Text style={text.caption}>{tile.label}</Text>
          <Text style={[text.title, tile.tone && tone[tile.tone]]}>{tile.value}</Text>
          {tile.note && <Text style={text.caption}>{tile.note}</Text>}
        </View>
      ))}
    </View>
  );
}

/**
 * Two tiles share a row: twice 45% leaves room for the gap, while a third would not fit and wraps.
 * Growing fills the row, so a last odd tile takes its whole width.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  tile: {
    flexGrow: 1,
    flexBasis: "45%",
    gap: spacing.xs,
    padding: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
