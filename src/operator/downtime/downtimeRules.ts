import { at } from "@/core/at";
import { read } from "@/core/read";
import type { RepairCheckSchedule } from "@/model/fleet/repairCheckSchedule";
import { formatRub } from "@/model/money/roubles";
import { DOWNTIME_CATEGORY_LABELS, type DowntimeCategory } from "@/model/operator/downtimes";
import { dots, plural } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";

/** A time for which a machine stood, or stands. */
export interface EquipmentDowntime {
  id: string;
  equipmentId: string;
  category: DowntimeCategory;
  startedAt: string;
  /** None while the machine stands. */
  endedAt: string | null;
  reason: string;
  /** The calendar days that it touches. */
  days: number;
  /** None for a machine without a cost per day. */
  cost: number | null;
  canScheduleRepairCheck: boolean;
  repairCheckSchedule: RepairCheckSchedule | null;
}

export const equipmentDowntimes = (equipmentId: string) =>
  read<EquipmentDowntime[]>(
    ["equipment", "downtimes", equipmentId],
    at("equipment", equipmentId, "downtimes"),
  );

/** 3 суток · 90 000 ₽ */
export const downtimeLabel = ({ days, cost }: Pick<EquipmentDowntime, "days" | "cost">): string =>
  dots(`${days} ${plural(days, "сутки", "суток", "суток")}`, cost !== null && formatRub(cost));

export const openDowntime = (all: readonly EquipmentDowntime[]) => all.find(({ endedAt }) => !endedAt);

/** Whether the machine works, and what is known of its last stop. */
export function downtimeLines(all: readonly EquipmentDowntime[]): Line[] {
  const open = openDowntime(all);
  if (open) {
    const { category, startedAt, reason } = open;
    return [
      { text: `Стоит ${downtimeLabel(open)}`, tone: "warn" },
      {
        text: dots(DOWNTIME_CATEGORY_LABELS[category], `с ${formatDateTime(startedAt)}`, reason),
        kind: "secondary",
      },
    ];
  }
  const last = all.find(({ endedAt }) => endedAt);
  return [
    "Машина в работе",
    last && {
      text: `Последний простой: ${downtimeLabel(last)}, до ${formatDateTime(last.endedAt)}`,
      kind: "secondary",
    },
  ];
}
