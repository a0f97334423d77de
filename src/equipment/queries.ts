import { at } from "@/core/at";
import { read } from "@/core/read";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { LIMITS } from "@/model/server/limits";

export interface EquipmentPage {
  items: Equipment[];
  total: number;
}

/** The machines to choose from, where a client is given only his. */
export const equipmentOptions = (clientId: string | null) =>
  read<EquipmentPage>(["equipment", "options", clientId ?? ""], at("equipment"), {
    query: { clientId, isActive: "true", pageSize: LIMITS.MAX_PAGE_SIZE },
  });
