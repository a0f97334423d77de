import type { RepairQuality } from "@/model/fleet/fleetCodes";

/** How repairs held up at the checks after them. */
export interface RepairQualityReport {
  performers?: Performer[];
  branches: { branchName: string | null; rows: RepairCheckRow[] }[];
}

/** Who repaired: an engineer, a company or an agreement, which the key tells. */
export interface Performer {
  key: string;
  name: string;
  checked: number;
  repeats: number;
  /** The share fixed the first time, in percent; none before the first result. */
  firstPass: number | null;
}

export interface RepairCheckRow {
  id: string;
  result: RepairQuality;
  equipmentId: string;
  equipment: string;
  request: { id: string; number: string } | null;
  /** When the machine went back to work. */
  returnedAt: string;
}
