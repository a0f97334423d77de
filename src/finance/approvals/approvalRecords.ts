import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ApprovalKind } from "@/model/finance/approvals";

/** A decision that waits for the user. */
export interface ApprovalItem {
  id: string;
  kind: ApprovalKind;
  requestId: string;
  requestNumber: string;
  title: string;
  /** The work that can't go on without it. */
  blockedWork: string;
  amount: number | null;
  waitingSince: string;
  /** When the works or the delivery are due. */
  dueOn: string | null;
  schedule: {
    deadline: string | null;
    overdue: boolean;
    delegate: { id: string; name: string; from: string; through: string } | null;
    delegatedToMe: boolean;
  } | null;
}

/** A corrected act that waits for the user's company, or for its customer. */
export interface WaitingRevision {
  id: string;
  requestId: string;
  requestNumber: string;
  title: string;
  actNumber: string;
  seq: number;
  /** The user's company has proposed it. */
  outbound: boolean;
  beforeTotal: number;
  afterTotal: number;
  waitingDays: number;
  waitingSince: string;
  dueOn: string | null;
  overdue: boolean;
  canRemind: boolean;
}

export interface Delegate {
  id: string;
  name: string;
}

export interface ApprovalQueue {
  /** The first hundred, by the nearest due date. */
  items: ApprovalItem[];
  hasMore: boolean;
  actRevisions: WaitingRevision[];
  /** To whom the user may hand decisions. */
  delegates: Delegate[];
}

export const approvalQueue = () => read<ApprovalQueue>(["approvals"], at("approvals"));
