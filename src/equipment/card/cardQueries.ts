import { at } from "@/core/at";
import { read } from "@/core/read";
import type { CompanyMode } from "@/model/company/companies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { EquipmentHistory, ExternalRepairReport } from "./historyRecords";

export const equipmentDetail = (id: string) =>
  read<Equipment>(["equipment", "detail", id], at("equipment", id));

/** A factory watches what others report of its machines. */
export const equipmentHistory = (id: string, companyMode?: CompanyMode) =>
  read<EquipmentHistory>(["equipment", "history", id], at("equipment", id, "history"), {
    retry: false,
    refetchInterval: companyMode === "FACTORY" && 60_000,
  });

/** The company as the owner of its own machines. */
export const equipmentOwner = (companyId: string | null | undefined) =>
  read<{ name: string }>(["company", "equipment-owner", companyId ?? ""], at("company"));

/** Kept out of the families that are copied to the phone. */
export const externalRepair = (equipmentId: string, number: string) =>
  read<ExternalRepairReport>(
    ["external-repair-detail", equipmentId, number],
    at("equipment", equipmentId, "external-repairs", number),
  );
