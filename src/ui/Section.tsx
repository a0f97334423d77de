import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { unbroken } from "@/model/text/texts";
import { Around, usePressedPlace } from "./inSight";
import type { Palette } from "./palettes";
import { radius, spacing, useTheme } from "./theme";

interface Props {
  /** Left out where the card follows a heading of its own. */
  title?: string;
  /** The title tells this record from others like it, and is as clear as a name. */
  isRecord?: boolean;
  /** Something in it waits for the user's decision. */
  awaits?: boolean;
  /** What it holds are cards, which need no frame around them. */
  ofCards?: boolean;
  children: ReactNode;
}

/** A card, mostly with a title. It spaces what it holds (see `Screen`). */
export function Section({ title, isRecord, awaits, ofCards, children }: Props) {
  const { colors, text } = useTheme();
  const place = usePressedPlace();
  return (
    <View {...place} style={styles.section}>
      {!!title && (
        <Text role="heading" style={[isRecord ? text.heading : text.label, styles.title]}>
          {unbroken(title)}
        </Text>
      )}
      <View style={[styles.content, !ofCards && [styles.card, framePaint(colors, awaits)]]}>
        <Around value={place.ref}>{children}</Around>
      </View>
    </View>
  );
}

/** The frame of a card, which stands out while it waits for the user. */
export const framePaint = (colors: Palette, awaits = false) =>
  awaits
    ? { borderColor: colors.blaze, backgroundColor: `${colors.blaze}1A` }
    : { borderColor: colors.iron, backgroundColor: colors.steel };

const styles = StyleSheet.create({
  section: { gap: spacing.sm },
  // More than its holder leaves between other parts.
  title: { paddingTop: spacing.sm },
  content: { gap: spacing.lg },
  card: { padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
});
