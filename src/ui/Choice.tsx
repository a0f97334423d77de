import { StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { FONT } from "./fonts";
import { Tap } from "./Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";

interface Props<V> {
  label?: string;
  value: V;
  /** `spoken`: what a screen reader says in place of the label. */
  options: readonly { value: V; label: string; spoken?: string }[];
  onChange(value: V): void;
  /** Side by side in any case, each as wide as its label needs: for a few short options in a narrow place. */
  snug?: boolean;
  /** Below each other in any case, each with a mark that tells whether it holds: for names and other long lists. */
  marked?: boolean;
  testID?: string;
}

/**
 * One of a few options: side by side when they are short, each as wide as its label where equal widths don't do, else
 * below each other.
 */
export function Choice<V extends string | number | boolean | null>(props: Props<V>) {
  const { label, value, options, onChange, snug, marked, testID } = props;
  const { colors, text } = useTheme();
  const { width, fontScale } = useWindowDimensions();
  const longest = Math.max(...options.map((option) => option.label.length));
  const letters = options.map((option) => option.label).join("").length;
  const fits = (shown: number, margin: number) =>
    shown * LETTER * fontScale + options.length * 2 * margin <= width - MARGINS;
  const isEven = !snug && !marked && fits(options.length * longest, spacing.xs);
  const isUneven = snug || (!marked && !isEven && fits(letters, spacing.sm));
  const isRow = isEven || isUneven;
  return (
    <View style={styles.choice}>
      {!!label && <Text style={text.secondary}>{label}</Text>}
      <View
        role="radiogroup"
        aria-label={label}
        testID={testID}
        style={[styles.frame, isRow && styles.row, { borderColor: colors.iron }]}
      >
        {options.map((option) => {
          const selected = option.value === value;
          return (
            <Tap
              key={String(option.value)}
              role="radio"
              aria-checked={selected}
              aria-label={option.spoken ?? option.label}
              testID={testID && `${testID}-${option.value}`}
              onPress={() => onChange(option.value)}
              style={[
                styles.segment,
                isRow && styles.inRow,
                isUneven && styles.snug,
                marked && styles.marked,
                selected && { backgroundColor: colors.plate },
              ]}
            >
              <Text style={[styles.option, { color: selected ? colors.paper : colors.ash }]}>
                {marked && (selected ? "● " : "○ ")}
                {option.label}
              </Text>
            </Tap>
          );
        })}
      </View>
    </View>
  );
}

/** The usual width of a letter of an option, and what screen and section keep free on both sides. */
const LETTER = 8.5;
const MARGINS = 4 * spacing.lg + 8;

const styles = StyleSheet.create({
  choice: { gap: spacing.xs },
  frame: { borderWidth: 1, borderRadius: radius.md, padding: 2 },
  row: { flexDirection: "row" },
  segment: {
    minHeight: TAP_SIZE,
    justifyContent: "center",
    paddingHorizontal: spacing.xs,
    borderRadius: radius.sm,
  },
  inRow: { flex: 1 },
  snug: { flexBasis: "auto" },
  marked: { alignItems: "flex-start", paddingHorizontal: spacing.md },
  option: { fontFamily: FONT.body, fontSize: 15, textAlign: "center" },
});
