import { Pressable, StyleSheet, Text, View } from "react-native";
import { FONT } from "./fonts";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";

interface Props<V> {
  label?: string;
  value: V;
  /** `spoken`: what a screen reader says in place of the label. */
  options: readonly { value: V; label: string; spoken?: string }[];
  onChange(value: V): void;
  testID?: string;
}

/** One of a few short options, side by side. */
export function Choice<V extends string | number | boolean | null>(props: Props<V>) {
  const { label, value, options, onChange, testID } = props;
  const { colors, text } = useTheme();
  return (
    <View style={styles.choice}>
      {!!label && <Text style={text.secondary}>{label}</Text>}
      <View
        role="radiogroup"
        aria-label={label}
        testID={testID}
        style={[styles.frame, { borderColor: colors.iron }]}
      >
        {options.map((option) => {
          const selected = option.value === value;
          return (
            <Pressable
              key={String(option.value)}
              role="radio"
              aria-checked={selected}
              aria-label={option.spoken ?? option.label}
              testID={testID && `${testID}-${option.value}`}
              onPress={() => onChange(option.value)}
              style={[styles.segment, selected && { backgroundColor: colors.plate }]}
            >
              <Text
                numberOfLines={1}
                adjustsFontSizeToFit
                minimumFontScale={0.75}
                style={[styles.option, { color: selected ? colors.paper : colors.ash }]}
              >
                {option.label}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  choice: { marginTop: spacing.lg, gap: spacing.xs },
  frame: { flexDirection: "row", borderWidth: 1, borderRadius: radius.md, padding: 2 },
  segment: {
    flex: 1,
    minHeight: TAP_SIZE,
    justifyContent: "center",
    paddingHorizontal: spacing.xs,
    borderRadius: radius.sm,
  },
  option: { fontFamily: FONT.body, fontSize: 15, textAlign: "center" },
});
