/*
 * Shows a wrapping row of texts, and a tap hands the tapped one to `onPick`. It keeps no state:
 * what is offered, and what a pick changes, is up to the caller. The texts serve as React keys, so
 * they must differ from one another.
 */
import { Pressable, StyleSheet, Text, View } from "react-native";
import { FONT } from "./fonts";
import { noteKeystroke } from "./keystrokes";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";

interface Props {
  options: readonly string[];
  onPick(text: string): void;
  testID?: string;
}

/** Texts to tap under the field that they fill. */
export function Suggestions({ options, onPick, testID }: Props) {
  const { colors } = useTheme();
  // With nothing to offer no view is left, as an empty one would still take a gap in a holder that
  // spaces its children.
  if (options.length === 0) return null;
  return (
    <View testID={testID} style={styles.row}>
      {options.map((option, index) => (
        <Pressable
          key={option}
          role="button"
          aria-label={`Подставить ${option}`}
          testID={testID && `${testID}-${index}`}
          onPress={() => {
            noteKeystroke();
            onPick(option);
          }}
          style={({ pressed }) => [
            styles.chip,
            { borderColor: colors.plate, backgroundColor: pressed ? colors.iron : "transparent" },
          ]}
        >
          <Text style={[styles.text, { color: colors.chalk }]}>{option}</Text>
        </Pressable>
      ))}
    </View>
  );
}

/**
 * The chips wrap onto further lines, and a text longer than the whole width breaks inside its
 * chip.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  chip: {
    maxWidth: "100%",
    minHeight: TAP_SIZE,
    justifyContent: "center",
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.xs,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  text: { fontFamily: FONT.body, fontSize: 15 },
});
