import type { ArchiveFile } from "@/model/requests/archiveFiles";
import type { RepairMeasurement } from "@/model/requests/repairMeasurements";
import type { RequestStatus, RequestType } from "@/model/requests/requestCodes";
import type { ShownUnit } from "@/requests/replaced/ReplacedUnitsView";

/** One request of a machine, or a repair from before it came to the platform. */
export interface EquipmentHistoryRow {
  id: string;
  number: string;
  title: string;
  type: RequestType;
  status: RequestStatus;
  createdAt: string;
  closedAt: string | null;
  /** Only of a repair from before. */
  importedAt: string | null;
  createdById: string;
  engineer: { id: string; fullName: string } | null;
  equipmentHoursAtWork: number | null;
  replacedUnits?: ShownUnit[] | null;
  unitExpertise?: { conclusion: string } | null;
  engineerReport: string | null;
  parts: { name: string; quantity: number; unit: string }[];
  archiveFiles: ArchiveFile[];
  warranty: RepairWarranty | null;
  measurements?: RepairMeasurement[];
}

export interface RepairWarranty {
  /** Days, YYYY-MM-DD. */
  laborUntil: string | null;
  partsUntil: string | null;
  /** The act of that repair can be downloaded. */
  act: boolean;
  /** The user may open a request for a repeated breakdown under this warranty. */
  canLink: boolean;
}

/** What another organisation did to the machine. */
export interface ExternalRepair {
  number: string;
  type: RequestType;
  repairedAt: string;
  status: RequestStatus;
  equipmentHoursAtWork: number | null;
}

export interface ChangedPart {
  name: string;
  article: string | null;
  unit: string;
  quantity: number;
  times: number;
}

export interface EquipmentHistory {
  requests: EquipmentHistoryRow[];
  topParts: ChangedPart[];
  externalRepairs?: ExternalRepair[];
}

export interface ExternalRepairReport {
  title: string;
  measurements: RepairMeasurement[];
  replacedUnits?: ShownUnit[] | null;
  unitExpertise: { conclusion: string } | null;
  report: string | null;
  parts: { name: string; article: string | null; quantity: number; unit: string }[];
  photos: { id: string; url: string }[];
}
