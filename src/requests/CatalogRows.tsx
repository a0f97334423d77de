import { type ReactNode, useDeferredValue, useLayoutEffect, useRef } from "react";
import type { LayoutChangeEvent, ScrollViewInstance } from "react-native";
import type { Site } from "@/model/company/siteBodies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { dots } from "@/model/text/texts";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { ScrollWindow } from "@/ui/ScrollWindow";
import { spacing } from "@/ui/theme";

interface Props<Item, Own> {
  items: readonly Item[];
  /** Stands above the list where that doesn't have it: it may be out of use, or just created. */
  first?: Own | null;
  chosenId: string | undefined;
  /** Below the last row, where it moves nothing when it comes or goes. */
  end?: ReactNode;
  onPress(item: Item | Own): void;
}

type Machine = Pick<Equipment, "id" | "manufacturer" | "model" | "inventoryNumber"> & { kind?: string };

export function MachineRows<M extends Machine, Own extends Machine>(props: Props<M, Own>) {
  return (
    <Rows
      {...props}
      row={(machine) => ({
        title: `${machine.manufacturer} ${machine.model}`,
        subtitle: dots(machine.kind, machine.inventoryNumber),
      })}
    />
  );
}

type Place = Pick<Site, "id" | "name"> & { address?: string | null };

export function SiteRows<S extends Place, Own extends Place>(props: Props<S, Own>) {
  return (
    <Rows
      {...props}
      row={({ name, address }) => ({
        title: name,
        subtitle: address && address !== name ? address : undefined,
      })}
    />
  );
}

/** About a screen of them. */
const AT_ONCE = 8;

interface RowsProps<Item, Own> extends Props<Item, Own> {
  row(item: Item | Own): { title: string; subtitle?: string };
}

function Rows<Item extends { id: string }, Own extends { id: string }>(props: RowsProps<Item, Own>) {
  const { items, first, chosenId, end, onPress, row } = props;
  // The rest follows once the first rows are on the screen: a hundred machines would keep it from opening.
  const shown = useDeferredValue(items, items.slice(0, AT_ONCE));
  const all = !first || items.some(({ id }) => id === first.id) ? shown : [first, ...shown];
  const list = useRef<ScrollViewInstance>(null);
  const isSettled = useRef(false);
  const openAt = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    // While the list is being read, the chosen row stands alone.
    if (isSettled.current || !list.current) return;
    list.current.scrollTo({ y: layout.y - spacing.xxl, animated: false });
    isSettled.current = true;
  };
  // It stays the same, so that a tap draws two rows anew and not three hundred.
  const latest = useRef(onPress);
  useLayoutEffect(() => {
    latest.current = onPress;
  });
  const press = (item: Item | Own) => {
    isSettled.current = true;
    latest.current(item);
  };
  const rows = (
    <Group gap="sm">
      {all.map((item) => (
        <Row
          key={item.id}
          item={item}
          row={row}
          isChosen={item.id === chosenId}
          openAt={openAt}
          press={press}
        />
      ))}
      {end}
    </Group>
  );
  return items.length <= AT_ONCE ? rows : <ScrollWindow ref={list}>{rows}</ScrollWindow>;
}

interface RowProps<Any> {
  item: Any;
  row(item: Any): { title: string; subtitle?: string };
  isChosen: boolean;
  openAt(event: LayoutChangeEvent): void;
  press(item: Any): void;
}

function Row<Any>({ item, row, isChosen, openAt, press }: RowProps<Any>) {
  const { title, subtitle } = row(item);
  return (
    <OptionRow
      title={title}
      subtitle={subtitle}
      selected={isChosen}
      onLayout={isChosen ? openAt : undefined}
      onPress={() => press(item)}
    />
  );
}
