/*
 * Shows machines or sites as rows to choose from. The two exported components differ just in how
 * an item becomes a title and subtitle; both pass everything else to a shared one. That one puts
 * an extra item on top if the list lacks it, then hands over to the option list.
 */
import type { ReactNode } from "react";
import type { Site } from "@/model/company/siteBodies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { dots } from "@/model/text/texts";
import { AT_ONCE, OptionRows } from "@/ui/OptionRows";

interface Props<Item, Own> {
  items: readonly Item[];
  /** Stands above the list where that doesn't have it: it may be out of use, or just created. */
  first?: Own | null;
  chosenId: string | undefined;
  /** Below the last row, where it moves nothing when it comes or goes. */
  end?: ReactNode;
  /**
   * May receive the item from first, whose type can have fewer fields than those of the list.
   */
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

/**
 * The address may be absent; one that merely repeats the name is left out of the row.
 */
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

interface RowsProps<Item, Own> extends Props<Item, Own> {
  row(item: Item | Own): { title: string; subtitle?: string };
}

function Rows<Item extends { id: string }, Own extends { id: string }>(props: RowsProps<Item, Own>) {
  const { items, first, ...rows } = props;
  // Matched by id, so the extra item never appears twice. With a and b listed, c gives c, a, b,
  // while b leaves the list as it is, in its own place.
  const all = !first || items.some(({ id }) => id === first.id) ? items : [first, ...items];
  return <OptionRows<Item | Own> {...rows} items={all} most={AT_ONCE} />;
}
