import { StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";

export interface Tile {
  label: string;
  value: string;
  tone?: "warn" | "crit";
  note?: string;
}

/** Figures at a glance, two beside each other. A long one has a row of its own. */
export function Tiles({ of: tiles }: { of: readonly Tile[] }) {
  const { colors, text, tone } = useTheme();
  const isLarge = useLargeText();
  const { width, fontScale } = useWindowDimensions();
  const isLong = ({ value }: Tile) => value.length * DIGIT * fontScale > width / 2 - AROUND;
  return (
    <View style={styles.tiles}>
      {tiles.map((tile) => (
        <View
          key={tile.label}
          style={[
            styles.tile,
            (isLarge || isLong(tile)) && styles.whole,
            { backgroundColor: colors.steel, borderColor: colors.iron },
          ]}
        >
          <Text style={text.caption}>{tile.label}</Text>
          <Text style={[text.title, styles.value, tile.tone && tone[tile.tone]]}>{tile.value}</Text>
          {tile.note && <Text style={text.caption}>{tile.note}</Text>}
        </View>
      ))}
    </View>
  );
}

/** The usual width of a character of a value. */
const DIGIT = 12;
/** What the screen, the gap between two tiles, and a tile's own frame take from half the screen. */
const AROUND = spacing.lg + spacing.sm / 2 + spacing.md * 2 + 2;

const styles = StyleSheet.create({
  tiles: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  tile: {
    flexGrow: 1,
    flexBasis: "45%",
    gap: spacing.xs,
    // Millions of roubles just fit into half a narrow screen.
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  whole: { flexBasis: "100%" },
  // Units are no headings: мото·ч
  value: { textTransform: "none" },
});
