import { DOWNTIME_CATEGORY_LABELS, type DowntimeCategory } from "@/model/operator/downtimes";
import { plural } from "@/model/text/texts";

interface FleetState {
  /** Without a downtime the machine is under repair but works. */
  stopped: readonly { id: string; downtime?: { days: number; category: DowntimeCategory } | null }[];
  idle?: readonly { id: string; days: number }[];
}

/** Why a machine of a site's list does not work, and for how long. */
export function fleetSiteState(
  equipmentId: string,
  { stopped, idle = [] }: FleetState,
): { kind: "stopped" | "idle"; text: string } | null {
  const downtime = stopped.find(({ id, downtime }) => id === equipmentId && downtime)?.downtime;
  if (downtime) {
    const { days, category } = downtime;
    const time = `${days} ${plural(days, "сутки", "суток", "суток")}`;
    return { kind: "stopped", text: `стоит ${time} · ${DOWNTIME_CATEGORY_LABELS[category]}` };
  }
  const days = idle.find(({ id }) => id === equipmentId)?.days;
  if (days === undefined) return null;
  const noun = plural(days, "рабочий день", "рабочих дня", "рабочих дней");
  return { kind: "idle", text: `без работы ${days} ${noun}` };
}
