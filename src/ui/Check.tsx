import { StyleSheet, Text } from "react-native";
import { Tap } from "./Tap";
import { TAP_SIZE, useTheme } from "./theme";

interface Props {
  label: string;
  checked: boolean;
  disabled?: boolean;
  onPress(): void;
}

/** One of several things to tick, as a line of text. */
export function Check({ label, checked, disabled = false, onPress }: Props) {
  const { colors, text } = useTheme();
  return (
    <Tap
      role="checkbox"
      aria-checked={checked}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={styles.check}
    >
      <Text
        style={[text.body, disabled && { color: colors.smoke }]}
      >{`${checked ? "☑" : "☐"} ${label}`}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({ check: { minHeight: TAP_SIZE, justifyContent: "center" } });
