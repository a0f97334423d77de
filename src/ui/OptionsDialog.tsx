import { Modal, ScrollView, StyleSheet, Text, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { Group } from "./Group";
import { OptionRow } from "./OptionRow";
import { PrimaryButton } from "./PrimaryButton";
import { radius, spacing, useTheme } from "./theme";

interface Props<V> {
  title: string;
  value: V;
  options: readonly { value: V; label: string }[];
  choose(value: V): void;
  close(): void;
}

/** A long list to choose one from, over the screen. */
export function OptionsDialog<V extends string>({ title, value, options, choose, close }: Props<V>) {
  const { colors, text } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  return (
    <Modal
      visible
      transparent
      animationType="fade"
      statusBarTranslucent
      aria-label={title}
      onRequestClose={close}
    >
      <View style={[styles.shade, { paddingTop: top + spacing.xl }]}>
        <View
          style={[
            styles.panel,
            { backgroundColor: colors.void, borderColor: colors.iron, paddingBottom: spacing.lg + bottom },
          ]}
        >
          <Text role="heading" style={text.heading}>
            {title}
          </Text>
          <ScrollView style={styles.options}>
            <Group gap="sm" role="radiogroup" aria-label={title}>
              {options.map((option) => (
                <OptionRow
                  key={option.value}
                  title={option.label}
                  selected={option.value === value}
                  onPress={() => choose(option.value)}
                />
              ))}
            </Group>
          </ScrollView>
          <PrimaryButton secondary title="Закрыть" onPress={close} />
        </View>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  shade: { flex: 1, justifyContent: "flex-end", backgroundColor: "rgba(0, 0, 0, 0.5)" },
  panel: {
    flexShrink: 1,
    gap: spacing.lg,
    padding: spacing.lg,
    borderTopWidth: 1,
    borderTopLeftRadius: radius.lg,
    borderTopRightRadius: radius.lg,
  },
  options: { flexGrow: 0, flexShrink: 1 },
});
