import { at } from "@/core/at";
import { read } from "@/core/read";
import type { PendingVisitReschedule, VisitReschedule } from "@/model/fleet/fieldVisits";

/** A move of an agreed visit that waits for its engineer's word. */
export interface RescheduleQueueRow {
  requestId: string;
  number: string;
  title: string;
  /** Of the visit. */
  version: string;
  /** The window in force. */
  currentStartsAt: string;
  currentEndsAt: string;
  proposal: Pick<PendingVisitReschedule, "startsAt" | "endsAt" | "reason" | "remindedAt">;
  /** Who has to answer. */
  engineer: string;
  replyDueAt: string;
  /** The window is over. */
  expired: boolean;
  /** The time to answer is. */
  overdue: boolean;
  canWithdraw: boolean;
  canRemind: boolean;
}

/** Visits that were agreed to begin later, for the same cause. */
export interface VisitDelayGroup {
  cause: VisitReschedule["delayCause"] | null;
  events: {
    requestId: string;
    number: string;
    confirmedAt: string;
    /** The request left a group visit. */
    fromGroup: boolean;
    reason: string;
    previousStartsAt: string;
    startsAt: string;
  }[];
}

export const DELAY_PERIODS = ["7", "30", "90"] as const;
export type DelayPeriod = (typeof DELAY_PERIODS)[number];

export const rescheduleQueue = () =>
  read<RescheduleQueueRow[]>(["fleet", "reschedules"], at("fleet", "field-work", "reschedules"), {
    refetchInterval: 30_000,
  });

export const visitDelays = (days: DelayPeriod) =>
  read<VisitDelayGroup[]>(["fleet", "visit-delay-report", days], at("fleet", "field-work", "delays"), {
    query: { days },
  });
