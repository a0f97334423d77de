import { StyleSheet, Text, View } from "react-native";
import { unbroken } from "@/model/text/texts";
import { Tap } from "@/ui/Tap";
import { radius, spacing, themed, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";

export interface QuoteRowTexts {
  title: string;
  state: string;
  tone: "safe" | "warn";
  facts: string;
  /** It stands out among the others. */
  isMarked?: boolean;
}

/** A price request in a list of buyers or sellers. */
export function QuoteRow({ row, onPress }: { row: QuoteRowTexts; onPress(): void }) {
  const { colors, text, tone } = useTheme();
  const painted = makePaint(colors);
  const isLarge = useLargeText();
  return (
    <Tap onPress={onPress} style={[styles.card, row.isMarked ? painted.marked : painted.card]}>
      <View style={!isLarge && styles.top}>
        <Text style={[text.body, !isLarge && styles.title]}>{row.title}</Text>
        <Text style={[text.secondary, !isLarge && styles.state, tone[row.tone]]}>{row.state}</Text>
      </View>
      <Text style={text.caption}>{unbroken(row.facts)}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.sm, padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
  top: { flexDirection: "row", gap: spacing.md },
  title: { flex: 1 },
  state: { maxWidth: "60%", textAlign: "right" },
});

const makePaint = themed((colors) => ({
  card: { borderColor: colors.iron, backgroundColor: colors.steel },
  marked: { borderColor: colors.blaze, backgroundColor: colors.steel },
}));
