import { Pressable, StyleSheet, Text } from "react-native";
import { radius, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";

interface Props {
  label: string;
  onPress(): void;
  primary?: boolean;
  disabled?: boolean;
  /** As wide as its label needs, for places where two equal ones don't fit. */
  snug?: boolean;
  /** What a screen reader says in place of the label. */
  spoken?: string;
  testID?: string;
}

/** A small button that shares its row with its neighbours. */
export function ActionChip({ label, onPress, primary, disabled, snug, spoken, testID }: Props) {
  const { colors, text } = useTheme();
  const isLarge = useLargeText();
  return (
    <Pressable
      role="button"
      aria-label={spoken ?? label}
      aria-disabled={Boolean(disabled)}
      disabled={disabled}
      testID={testID}
      onPress={onPress}
      style={({ pressed }) => [
        styles.chip,
        snug && styles.snug,
        isLarge && styles.alone,
        { borderColor: primary ? colors.blaze : colors.plate },
        primary && { backgroundColor: `${colors.blaze}22` },
        pressed && { backgroundColor: colors.iron },
      ]}
    >
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.75}
        style={[text.secondary, styles.label, { color: primary ? colors.blazeText : colors.chalk }]}
      >
        {label}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  chip: {
    flex: 1,
    minHeight: TAP_SIZE,
    justifyContent: "center",
    paddingHorizontal: spacing.xs,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  snug: { flexBasis: "auto", paddingHorizontal: 2 },
  // In a row that wraps it takes the whole width.
  alone: { flexBasis: "100%" },
  label: { textAlign: "center", fontSize: 14 },
});
