import { at } from "@/core/at";
import { read } from "@/core/read";
import type { EquipmentDocument } from "./documentRules";

export const documentsKey = (equipmentId: string) => ["equipment", "documents", equipmentId] as const;

export const equipmentDocuments = (equipmentId: string) =>
  read<EquipmentDocument[]>(documentsKey(equipmentId), at("equipment", equipmentId, "documents"));
