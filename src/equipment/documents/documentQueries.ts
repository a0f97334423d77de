/*
 * Describes the query for one machine's documents; the id in the key keeps machines apart.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { EquipmentDocument } from "./documentRules";

export const equipmentDocuments = (equipmentId: string) =>
  read<EquipmentDocument[]>(
    ["equipment", "documents", equipmentId],
    at("equipment", equipmentId, "documents"),
  );
