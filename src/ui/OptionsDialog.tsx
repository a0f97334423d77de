/*
 * Shows the options as radio rows in a sheet, between a heading and a closing button that stay put
 * while the rows scroll.
 */
import { ScrollView, StyleSheet, Text } from "react-native";
import { Group } from "./Group";
import { OptionRow } from "./OptionRow";
import { PrimaryButton } from "./PrimaryButton";
import { Sheet } from "./Sheet";
import { useTheme } from "./theme";

interface Props<V> {
  title: string;
  value: V;
  /**
   * Each `value` is also the row's key, so no two may be equal.
   */
  options: readonly { value: V; label: string }[];
  /**
   * A tap calls this alone: the holder must close the dialog itself if a choice should end it.
   */
  choose(value: V): void;
  close(): void;
}

/** A long list to choose one from, over the screen. */
export function OptionsDialog<V extends string>({ title, value, options, choose, close }: Props<V>) {
  const { text } = useTheme();
  return (
    <Sheet label={title} close={close}>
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
              filters
              onPress={() => choose(option.value)}
            />
          ))}
        </Group>
      </ScrollView>
      <PrimaryButton secondary title="Закрыть" onPress={close} />
    </Sheet>
  );
}

/**
 * A short list keeps its own height, while a long one shrinks to the room left and scrolls, so the
 * closing button is not pushed out.
 */
const styles = StyleSheet.create({ options: { flexGrow: 0, flexShrink: 1 } });
