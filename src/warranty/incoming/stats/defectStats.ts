import { at } from "@/core/at";
import { read } from "@/core/read";

/** Parts of one batch that failed at several owners within a short time. */
export interface BatchSignal {
  brand: string;
  batch: string;
  unit: string;
  cases: number;
  /** Of the first and the last case. */
  from: string;
  to: string;
}

export interface BatchInvestigation {
  assigneeId: string;
  assigneeName: string;
  dueOn: string;
  overdue: boolean;
  finishedAt: string | null;
  cause: string | null;
  decision: string | null;
  canFinish: boolean;
}

export interface BatchInvestigationItem extends BatchSignal {
  key: string;
  investigation: BatchInvestigation | null;
}

export interface BatchInvestigationList {
  items: readonly BatchInvestigationItem[];
  canAssign: boolean;
  assignees: readonly { id: string; fullName: string }[];
}

export interface DefectStats {
  batchSignals?: readonly BatchSignal[];
  /** For companies that check suspicious batches. */
  batchInvestigations?: BatchInvestigationList;
}

const MONTHS = 3;

export const defectStats = () =>
  read<DefectStats>(["incoming-claims", "stats", MONTHS], at("incoming-claims", "stats"), {
    query: { months: MONTHS },
  });
