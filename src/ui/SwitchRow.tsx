import { Pressable, StyleSheet, Switch, Text, View } from "react-native";
import { noteKeystroke } from "./keystrokes";
import { spacing, TAP_SIZE, useTheme } from "./theme";

interface Props {
  label: string;
  /** Stands below the label. */
  hint?: string;
  value: boolean;
  disabled?: boolean;
  onChange(value: boolean): void;
  testID?: string;
}

/** Something to turn on or off. */
export function SwitchRow({ label, hint, value, disabled, onChange, testID }: Props) {
  const { colors, text } = useTheme();
  const turn = (isOn: boolean) => {
    noteKeystroke();
    onChange(isOn);
  };
  return (
    <View style={styles.row}>
      {/* The switch alone is small for a glove. To a screen reader it is the one control. */}
      <Pressable
        accessible={false}
        tabIndex={-1}
        disabled={disabled}
        onPress={() => turn(!value)}
        style={styles.label}
      >
        <Text style={text.body}>{label}</Text>
        {!!hint && <Text style={text.caption}>{hint}</Text>}
      </Pressable>
      <Switch
        accessibilityLabel={label}
        testID={testID}
        value={value}
        disabled={disabled}
        onValueChange={turn}
        trackColor={{ false: colors.plate, true: colors.blaze }}
        {...THUMB}
      />
    </View>
  );
}

/** The browser has a colour of its own for the one that is on. */
const THUMB = { thumbColor: "#FFFFFF", activeThumbColor: "#FFFFFF" };

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", gap: spacing.md, minHeight: TAP_SIZE },
  label: { flex: 1, minHeight: TAP_SIZE, justifyContent: "center" },
});
