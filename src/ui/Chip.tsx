import { StyleSheet, Text } from "react-native";
import { Tap } from "./Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";

interface Props {
  label: string;
  selected: boolean;
  onPress(): void;
  disabled?: boolean;
  /** "radio" where one of several holds, "checkbox" where each stands for itself. */
  role: "radio" | "checkbox";
}

/** A filter to put on and off, as wide as its label. */
export function Chip({ label, selected, onPress, disabled, role }: Props) {
  const { colors, text } = useTheme();
  return (
    <Tap
      role={role}
      aria-checked={selected}
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.chip,
        selected
          ? { borderColor: colors.blaze, backgroundColor: `${colors.blaze}1A` }
          : { borderColor: colors.iron, backgroundColor: colors.steel },
        disabled && styles.off,
      ]}
    >
      <Text style={[text.secondary, selected && { color: colors.paper }]}>{label}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  chip: {
    maxWidth: "100%",
    minHeight: TAP_SIZE,
    justifyContent: "center",
    paddingHorizontal: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.lg,
  },
  off: { opacity: 0.55 },
});
