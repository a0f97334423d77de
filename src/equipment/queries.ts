import { at } from "@/core/at";
import { read } from "@/core/read";
import { readPages } from "@/core/readPages";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { LIMITS } from "@/model/server/limits";

export interface EquipmentPage {
  items: Equipment[];
  total: number;
}

/** Finds a new machine, however many there are. Kept out of the families that are copied to the phone. */
export const equipmentNumbered = (number: string) =>
  read<EquipmentPage>(["equipment-numbered", number], at("equipment"), {
    query: { search: number, isActive: "true", pageSize: LIMITS.MAX_PAGE_SIZE },
  });

/** The machines to choose from, where a client is given only his. */
export const equipmentOptions = (clientId: string | null) =>
  readPages<Equipment>(["equipment", "options", clientId ?? ""], at("equipment"), {
    clientId,
    isActive: "true",
  });
