import { type ReactNode, type Ref, useDeferredValue, useLayoutEffect, useRef } from "react";
import type { ViewInstance } from "react-native";
import { Group } from "./Group";
import { OptionRow } from "./OptionRow";
import { MANY_OPTIONS, ScrollWindow } from "./ScrollWindow";
import { useChosenInSight } from "./useChosenInSight";

interface Texts {
  title: string;
  subtitle?: string;
  warnings?: readonly string[];
}

interface Props<Item> {
  items: readonly Item[];
  row(item: Item): Texts;
  chosenId: string | null | undefined;
  disabled?: boolean;
  /** More than these stand in a window. */
  most?: number;
  /** What the choice asks, for screen readers. */
  spoken?: string;
  /** Below the last row, where it moves nothing when it comes or goes. */
  end?: ReactNode;
  onPress(item: Item): void;
}

/** About a screen of them. */
export const AT_ONCE = 8;

/** Cards to choose one from, however many there are. */
export function OptionRows<Item extends { id: string }>(props: Props<Item>) {
  const { items, row, chosenId, disabled, most = MANY_OPTIONS, spoken, end, onPress } = props;
  // The rest follows once the first rows are on the screen: a hundred machines would keep it from opening.
  const shown = useDeferredValue(items, items.slice(0, AT_ONCE));
  const { list, chosenRow, tap } = useChosenInSight(chosenId, shown);
  const choose = (item: Item) => {
    tap(item.id);
    onPress(item);
  };
  // It stays the same, so that a tap draws two rows anew and not three hundred.
  const latest = useRef(choose);
  useLayoutEffect(() => {
    latest.current = choose;
  });
  const press = (item: Item) => latest.current(item);
  const rows = (
    <Group gap="sm" role={spoken ? "radiogroup" : undefined} aria-label={spoken}>
      {shown.map((item) => (
        <Row
          key={item.id}
          item={item}
          row={row}
          chosen={item.id === chosenId ? chosenRow : null}
          disabled={disabled}
          press={press}
        />
      ))}
      {end}
    </Group>
  );
  return items.length > most ? <ScrollWindow ref={list}>{rows}</ScrollWindow> : rows;
}

interface RowProps<Item> extends Pick<Props<Item>, "row" | "disabled"> {
  item: Item;
  /** Where the chosen row tells its place. */
  chosen: Ref<ViewInstance> | null;
  press(item: Item): void;
}

function Row<Item>({ item, row, chosen, disabled, press }: RowProps<Item>) {
  const { title, subtitle, warnings } = row(item);
  return (
    <OptionRow
      ref={chosen}
      title={title}
      subtitle={subtitle}
      warnings={warnings}
      selected={chosen !== null}
      disabled={disabled}
      onPress={() => press(item)}
    />
  );
}
