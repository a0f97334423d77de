import type { Equipment } from "@/model/equipment/equipmentBodies";
import { formatDate, formatDateTime } from "@/model/time/dates";
import type { Instant } from "@/model/time/timeZones";

export type EquipmentLocation = NonNullable<Equipment["location"]>;

interface Sighting {
  site: EquipmentLocation["site"];
  at: Instant;
}

/** Where the machine is, from its latest shift on a site and the latest mark that a person made. */
export function pickEquipmentLocation(
  lastShift: (Sighting & { open: boolean }) | null,
  manualMark: Sighting | null,
): EquipmentLocation | null {
  const from = ({ site, at }: Sighting, source: EquipmentLocation["source"]) => ({
    site,
    at: new Date(at).toISOString(),
    source,
  });
  if (lastShift?.open) return from(lastShift, "SHIFT_OPEN");
  if (lastShift && (!manualMark || new Date(lastShift.at) > new Date(manualMark.at)))
    return from(lastShift, "SHIFT");
  return manualMark && from(manualMark, "MANUAL");
}

/** Where the knowledge of a machine's place comes from. */
export function equipmentLocationNote({ source, at }: EquipmentLocation): string {
  switch (source) {
    case "SHIFT_OPEN":
      return `смена идёт с ${formatDateTime(at)}`;
    case "SHIFT":
      return `последняя смена ${formatDate(at)}`;
    case "MANUAL":
      return `отмечено вручную ${formatDate(at)}`;
  }
}

interface SiteGroup<M> {
  /** None: nobody knows where these machines are. */
  site: EquipmentLocation["site"] | null;
  machines: M[];
}

/** The machines by site: the sites with the most machines first, those without a site last. */
export function groupByLocation<M extends { location?: EquipmentLocation | null }>(
  machines: readonly M[],
): SiteGroup<M>[] {
  const known = new Map<string, SiteGroup<M> & { site: EquipmentLocation["site"] }>();
  const lost: M[] = [];
  for (const machine of machines) {
    const site = machine.location?.site;
    const group = site && known.get(site.id);
    if (group) group.machines.push(machine);
    else if (site) known.set(site.id, { site, machines: [machine] });
    else lost.push(machine);
  }
  const groups: SiteGroup<M>[] = [...known.values()].sort(
    (a, b) => b.machines.length - a.machines.length || a.site.name.localeCompare(b.site.name, "ru"),
  );
  return lost.length ? [...groups, { site: null, machines: lost }] : groups;
}
