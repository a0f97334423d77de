import type { Site } from "@/model/company/siteBodies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { dots } from "@/model/text/texts";
import { OptionRow } from "@/ui/OptionRow";

interface Props<Item> {
  items: readonly Item[];
  /** Stands first when the list doesn't have it: a machine or site out of use, or just created. */
  chosen: Item | null;
  onPress(item: Item): void;
}

type Machine = Pick<Equipment, "id" | "manufacturer" | "model" | "inventoryNumber"> & { kind?: string };

export function MachineRows<M extends Machine>({ items, chosen, onPress }: Props<M>) {
  return withChosen(items, chosen).map((machine) => (
    <OptionRow
      key={machine.id}
      title={`${machine.manufacturer} ${machine.model}`}
      subtitle={dots(machine.kind, machine.inventoryNumber)}
      selected={machine.id === chosen?.id}
      onPress={() => onPress(machine)}
    />
  ));
}

export function SiteRows<S extends Pick<Site, "id" | "name"> & { address?: string | null }>({
  items,
  chosen,
  onPress,
}: Props<S>) {
  return withChosen(items, chosen).map((site) => (
    <OptionRow
      key={site.id}
      title={site.name}
      subtitle={site.address && site.address !== site.name ? site.address : undefined}
      selected={site.id === chosen?.id}
      onPress={() => onPress(site)}
    />
  ));
}

function withChosen<Item extends { id: string }>(
  items: readonly Item[],
  chosen: Item | null,
): readonly Item[] {
  return !chosen || items.some(({ id }) => id === chosen.id) ? items : [chosen, ...items];
}
