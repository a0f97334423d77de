import type { Equipment } from "@/model/equipment/equipmentBodies";
import { dots } from "@/model/text/texts";

/** From more machines than these the wanted ones are searched for. */
export const SEARCH_ABOVE = 8;

export function machinesNamed(machines: readonly Equipment[], search: string): readonly Equipment[] {
  const wanted = search.trim().toLowerCase();
  return machines.filter(({ inventoryNumber, manufacturer, model }) =>
    `${inventoryNumber} ${manufacturer} ${model}`.toLowerCase().includes(wanted),
  );
}

/** The kind of a machine, and who else drives it. */
export function machineSubtitle({ kind, operators = [] }: Equipment, userId?: string): string {
  const others = operators.filter(({ id }) => id !== userId).map(({ fullName }) => fullName);
  return dots(kind, others.length > 0 && `у ${others.join(", ")}`);
}

export const toggled = (ids: readonly string[], id: string): string[] =>
  ids.includes(id) ? ids.filter((known) => known !== id) : [...ids, id];

/** An operator's machines with those that were ticked and unticked here, whatever colleagues have changed meanwhile. */
export const withTicks = (ids: readonly string[], ticks: Readonly<Record<string, boolean>>): string[] => [
  ...ids.filter((id) => ticks[id] !== false),
  ...Object.keys(ticks).filter((id) => ticks[id] && !ids.includes(id)),
];
