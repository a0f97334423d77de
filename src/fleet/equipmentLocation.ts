import type { Equipment } from "@/model/equipment/equipmentBodies";
import { formatDate, formatDateTime } from "@/model/time/dates";

export type EquipmentLocation = NonNullable<Equipment["location"]>;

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
