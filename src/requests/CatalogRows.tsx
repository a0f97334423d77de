import { useDeferredValue } from "react";
import type { Site } from "@/model/company/siteBodies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { dots } from "@/model/text/texts";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";

interface Props<Item, Own> {
  items: readonly Item[];
  /** Stands above the list where that doesn't have it: it may be out of use, or just created. */
  first?: Own | null;
  chosenId: string | undefined;
  onPress(item: Item | Own): void;
}

type Machine = Pick<Equipment, "id" | "manufacturer" | "model" | "inventoryNumber"> & { kind?: string };

export function MachineRows<M extends Machine, Own extends Machine>(props: Props<M, Own>) {
  return (
    <Group gap="sm">
      {useRows(props).map((machine) => (
        <OptionRow
          key={machine.id}
          title={`${machine.manufacturer} ${machine.model}`}
          subtitle={dots(machine.kind, machine.inventoryNumber)}
          selected={machine.id === props.chosenId}
          onPress={() => props.onPress(machine)}
        />
      ))}
    </Group>
  );
}

type Place = Pick<Site, "id" | "name"> & { address?: string | null };

export function SiteRows<S extends Place, Own extends Place>(props: Props<S, Own>) {
  return (
    <Group gap="sm">
      {useRows(props).map((site) => (
        <OptionRow
          key={site.id}
          title={site.name}
          subtitle={site.address && site.address !== site.name ? site.address : undefined}
          selected={site.id === props.chosenId}
          onPress={() => props.onPress(site)}
        />
      ))}
    </Group>
  );
}

/** About a screen of them. */
const AT_ONCE = 8;

function useRows<Item extends { id: string }, Own extends { id: string }>({
  items,
  first,
}: Props<Item, Own>) {
  // The rest follows once the first rows are on the screen: a hundred machines would keep it from opening.
  const shown = useDeferredValue(items, items.slice(0, AT_ONCE));
  return !first || items.some(({ id }) => id === first.id) ? shown : [first, ...shown];
}
