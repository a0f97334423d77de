/*
 * Serves the queue of proposed visit moves, the action that reminds of a proposal or drops it, and
 * a report of visits put off. It keeps no state of its own: the reads walk the world's field work
 * through one filter of visibility and branch, and the action changes the same records. The queue
 * hands out a version with each row, and the action must send it back.
 */
import { visitRescheduleReplyDue } from "@/fleet/fleetTimes";
import type { RescheduleQueueRow, VisitDelayGroup } from "@/fleet/reschedules/rescheduleQueries";
import { visitDelayReportQuerySchema, visitRescheduleActionSchema } from "@/model/fleet/fieldVisits";
import { VISIT_DELAY_CAUSES } from "@/model/fleet/fleetCodes";
import { isOpenForPlanning } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import { bodyOf, queryOf } from "../http";
import { subsystem } from "../subsystem";
import { FIELD_WORK } from "./fieldWork";
import { assertVisitVersion, changeVisit, fieldWorkOf } from "./fieldWorkRecords";
import { inWorkingBranch } from "./fleetCovers";
import { machineBranch } from "./fleetDay";
import { assertMay, canSee, may, visibleRequest } from "./requestRules";
import type { Person } from "./users";

const HOUR = 3_600_000;
const now = () => new Date().toISOString();

/** The moves of a fleet's visits: those that wait for an answer, and those that made the engineer come later. */
export const reschedules = subsystem(
  () => ({}),
  (routes, world) => {
    // Joins field work with its request and leaves out what the user may not see or what lies
    // outside his working branch. Work whose request is not found is dropped too. The rows are
    // shallow copies, so a change has to go to the record itself, as the action below does through
    // fieldWorkOf.
    const workFor = (user: Person) =>
      world.fieldWork.flatMap((work) => {
        const request = world.requests.find(({ id }) => id === work.requestId);
        const isAsked =
          request &&
          canSee(user, request) &&
          inWorkingBranch(world, user, machineBranch(world, request.equipment.id));
        return isAsked ? [{ ...work, request }] : [];
      });

    routes.get("/fleet/field-work/reschedules", (c) => {
      const { user } = c.var;
      const rows = workFor(user).flatMap((work): RescheduleQueueRow[] => {
        const { visit, pendingReschedule: proposal, proposedBy, request } = work;
        if (!visit || !proposal || proposedBy !== "DISPATCHER" || !isOpenForPlanning(request.status))
          return [];
        const replyDueAt = visitRescheduleReplyDue(proposal);
        const { remindedAt } = proposal;
        // expired and overdue compare ISO times as text, which follows time order while both sides
        // are in the UTC form of toISOString. A reminder at 10:00 blocks canRemind up to and
        // including 11:00:00.000, since more than an hour must have passed.
        return [
          {
            requestId: request.id,
            number: request.number,
            title: request.title,
            version: visit.version,
            currentStartsAt: visit.startsAt,
            currentEndsAt: visit.endsAt,
            proposal,
            engineer: request.assignedTo?.fullName ?? "",
            replyDueAt,
            expired: visit.endsAt <= now(),
            overdue: replyDueAt <= now(),
            canWithdraw: may(user, "request:assign"),
            canRemind: !remindedAt || Date.parse(remindedAt) < Date.now() - HOUR,
          },
        ];
      });
      return c.json(rows);
    });

    routes.put(`${FIELD_WORK}/visit/reschedule-action`, async (c) => {
      assertMay(c.var.user, "request:assign");
      const { action, previousVersion } = await bodyOf(c, visitRescheduleActionSchema);
      const work = fieldWorkOf(world, visibleRequest(world, c));
      // Checked before the proposal is looked at, so a caller with an old version gets the version
      // error even when the proposal has since gone.
      assertVisitVersion(work, previousVersion);
      const { pendingReschedule: proposal } = work;
      if (!proposal) throw new AppError("INVALID_TRANSITION", "Инженер уже ответил");
      changeVisit(work, {
        pendingReschedule: action === "REMIND" ? { ...proposal, remindedAt: now() } : null,
      });
      return c.body(null, 204);
    });

    routes.get("/fleet/field-work/delays", (c) => {
      const since = Date.now() - Number(queryOf(c, visitDelayReportQuerySchema).days) * 24 * HOUR;
      // The moment of confirmation decides whether a move falls in the period, which runs back
      // from now and not from midnight: 7 days are 168 hours. A move to an earlier start is no
      // delay and is passed over.
      const events = workFor(c.var.user).flatMap(({ request: { id, number }, rescheduleHistory }) =>
        rescheduleHistory
          .filter(
            ({ confirmedAt, startsAt, previousStartsAt }) =>
              Date.parse(confirmedAt) >= since && startsAt > previousStartsAt,
          )
          .map(({ delayCause, confirmedAt, fromGroupId, reason, previousStartsAt, startsAt }) => ({
            cause: delayCause ?? null,
            event: {
              requestId: id,
              number,
              confirmedAt,
              fromGroup: !!fromGroupId,
              reason,
              previousStartsAt,
              startsAt,
            },
          })),
      );
      // The list of codes fixes the order of the groups; null is added at its end for moves with
      // no cause, which would otherwise be lost.
      const groups = [...VISIT_DELAY_CAUSES.codes, null].map(
        (cause): VisitDelayGroup => ({
          cause,
          events: events.filter((one) => one.cause === cause).map(({ event }) => event),
        }),
      );
      return c.json(groups.filter((group) => group.events.length > 0));
    });
  },
);
