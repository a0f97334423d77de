import { Group } from "./Group";
import { noteKeystroke } from "./keystrokes";
import { OptionRow } from "./OptionRow";
import { PrimaryButton } from "./PrimaryButton";
import type { useOneOpen } from "./useOneOpen";

interface Props<V> {
  /** What is chosen, or what to choose. */
  title: string;
  options: readonly { value: V; label: string }[];
  choose(value: V): void;
  /** Stands out in the list. */
  chosen?: V;
  /** Only chooses what a screen shows, and nothing that is sent. */
  filters?: boolean;
  /** The pickers that stand together: opening one closes the others. */
  of: ReturnType<typeof useOneOpen>;
  name: string;
}

/** A button that opens a list to choose one from. */
export function Picker<V extends string | null>({
  title,
  options,
  choose,
  chosen,
  filters,
  of: pickers,
  name,
}: Props<V>) {
  return (
    <>
      <PrimaryButton secondary title={title} onPress={() => pickers.toggle(name)} />
      {pickers.isOpen(name) && (
        <Group gap="sm">
          {options.map(({ value, label }) => (
            <OptionRow
              key={value ?? ""}
              selected={chosen === undefined ? undefined : value === chosen}
              filters={filters}
              title={label}
              onPress={() => {
                if (!filters) noteKeystroke();
                choose(value);
                pickers.close();
              }}
            />
          ))}
        </Group>
      )}
    </>
  );
}
