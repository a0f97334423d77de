import type { FleetFieldWork } from "../fieldWork/queries";
import type { RescheduleQueueRow } from "./rescheduleQueries";

/** The engineer has been reminded since the row was read. */
export const isReminded = ({ requestId, proposal }: RescheduleQueueRow, now: readonly RescheduleQueueRow[]) =>
  now.some((row) => row.requestId === requestId && row.proposal.remindedAt !== proposal.remindedAt);

/** The proposal is gone, and not because the engineer has agreed to it or refused it. */
export function isWithdrawn(
  { currentStartsAt, proposal }: RescheduleQueueRow,
  { visit, pendingReschedule, rescheduleRejections = [] }: FleetFieldWork,
): boolean {
  const isRefused = rescheduleRejections.at(-1)?.proposal.startsAt === proposal.startsAt;
  return pendingReschedule === null && visit?.startsAt === currentStartsAt && !isRefused;
}
