import { StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { FONT } from "./fonts";
import { noteKeystroke } from "./keystrokes";
import { MANY_OPTIONS, ScrollWindow } from "./ScrollWindow";
import { Tap } from "./Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";
import { useChosenInSight } from "./useChosenInSight";

/** What a choice asks: a label above it, or, where the screen tells it already, a name for screen readers. */
export type Named = { label: string; spoken?: undefined } | { label?: undefined; spoken: string };

interface Options<V> {
  value: V;
  /** `spoken`: what a screen reader says in place of the label. */
  options: readonly { value: V; label: string; spoken?: string }[];
  onChange(value: V): void;
  /** Side by side in any case, each as wide as its label needs: for a few short options in a narrow place. */
  snug?: boolean;
  /** Below each other in any case, each with a mark that tells whether it holds: for names and other long lists. */
  marked?: boolean;
  /** Only chooses what a screen shows, and nothing that is sent. */
  filters?: boolean;
  testID?: string;
}

type Props<V> = Options<V> & Named;

/** One of a few options: in one row when they are short, else in as many columns as have room. */
export function Choice<V extends string | number | boolean | null>(props: Props<V>) {
  const { label, spoken, value, options, onChange, snug, marked, filters, testID } = props;
  const { colors, text } = useTheme();
  const { width, fontScale } = useWindowDimensions();
  const { list, chosenRow, tap } = useChosenInSight(value, options);
  const labels = options.map((option) => option.label);
  const share = snug ? "auto" : marked ? null : shareOf(labels, LETTER * fontScale, width - MARGINS);
  const frame = [styles.frame, { borderColor: colors.iron, backgroundColor: colors.steel }];
  const isLong = options.length > MANY_OPTIONS;
  const group = (
    <View
      role="radiogroup"
      aria-label={label ?? spoken}
      testID={testID}
      style={[!isLong && frame, share && [styles.row, !snug && styles.wrap]]}
    >
      {options.map((option) => {
        const selected = option.value === value;
        return (
          <Tap
            key={String(option.value)}
            ref={selected ? chosenRow : undefined}
            role="radio"
            aria-checked={selected}
            aria-label={option.spoken ?? option.label}
            testID={testID && `${testID}-${option.value}`}
            onPress={() => {
              if (!filters) noteKeystroke();
              tap(option.value);
              onChange(option.value);
            }}
            style={[
              styles.segment,
              share && [styles.inRow, { flexBasis: share }],
              marked && styles.marked,
              selected && { backgroundColor: colors.plate },
            ]}
          >
            <Text
              style={[
                styles.option,
                marked && styles.besideMark,
                { color: selected ? colors.paper : colors.ash },
              ]}
            >
              {marked && (selected ? "● " : "○ ")}
              {option.label}
            </Text>
          </Tap>
        );
      })}
    </View>
  );
  return (
    <View style={styles.choice}>
      {!!label && <Text style={text.secondary}>{label}</Text>}
      {isLong ? (
        <View style={frame}>
          <ScrollWindow ref={list}>{group}</ScrollWindow>
        </View>
      ) : (
        group
      )}
    </View>
  );
}

/** What an option takes of its row: as much as its label where equal widths don't do; null where it fills the row. */
function shareOf(labels: readonly string[], letter: number, room: number): "auto" | `${number}%` | null {
  const longest = Math.max(...labels.map(({ length }) => length)) * letter + 2 * spacing.xs;
  const rows = Math.ceil(labels.length / Math.max(1, Math.floor(room / longest)));
  const together = labels.join("").length * letter + labels.length * 2 * spacing.sm;
  if (rows > 1 && together <= room) return "auto";
  const columns = Math.ceil(labels.length / rows);
  // They grow by the rest: whole shares might not fit when rounded.
  return columns > 1 ? `${Math.floor(100 / columns) - 1}%` : null;
}

/** The usual width of a letter of an option, and what screen and section keep free on both sides. */
const LETTER = 8.5;
const MARGINS = 4 * spacing.lg + 8;

const styles = StyleSheet.create({
  choice: { gap: spacing.xs },
  frame: { borderWidth: 1, borderRadius: radius.md, padding: 2 },
  row: { flexDirection: "row" },
  wrap: { flexWrap: "wrap" },
  segment: {
    minHeight: TAP_SIZE,
    justifyContent: "center",
    paddingHorizontal: spacing.xs,
    // Tells an option of several lines from the next one.
    paddingVertical: spacing.sm,
    borderRadius: radius.sm,
  },
  inRow: { flex: 1 },
  marked: { alignItems: "flex-start", paddingHorizontal: spacing.md },
  option: { fontFamily: FONT.body, fontSize: 15, textAlign: "center" },
  besideMark: { textAlign: "left" },
});
