import { ScrollView, StyleSheet } from "react-native";
import { Chip } from "./Chip";
import { spacing } from "./theme";

interface Props<V extends string> {
  /** What a screen reader says of them all. */
  label: string;
  value: V;
  options: readonly { value: V; label: string }[];
  onChange(value: V): void;
}

/** Filters side by side, of which one holds. */
export function Chips<V extends string>({ label, value, options, onChange }: Props<V>) {
  return (
    <ScrollView
      horizontal
      role="radiogroup"
      aria-label={label}
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      style={styles.chips}
      contentContainerStyle={styles.row}
    >
      {options.map((option) => (
        <Chip
          key={option.value}
          role="radio"
          label={option.label}
          selected={option.value === value}
          onPress={() => onChange(option.value)}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  // A scroll view takes all the room that a short screen has left.
  chips: { flexGrow: 0 },
  row: { gap: spacing.sm },
});
