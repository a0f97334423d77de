import type { SessionUser } from "@/model/account/sessionUser";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { EquipmentHistory } from "./historyRecords";

/** What the sections of a machine's card are made from. */
export interface MachineView {
  machine: Equipment;
  /** The company as the owner of its own machine, while its name is known. */
  ownerName?: string;
  user: SessionUser;
  history?: EquipmentHistory;
  historyState: "loading" | "loaded" | "failed" | "refused";
  /** The user may add documents and repairs to a machine. */
  writesDocuments: boolean;
}

export const isFleet = ({ user }: Pick<MachineView, "user">) => user.companyMode === "FLEET_OWNER";
