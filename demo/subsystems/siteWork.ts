/*
 * Moves a fleet site between blocked and ready in two PUT routes. A check sets the status and
 * note, an obstacle is assigned and later reported as removed, and a new READY check confirms the
 * task. Both routes start in siteFor, which compares versions and works out the user's rights, and
 * both write through changeVisit.
 */
import type { Context } from "hono";
import {
  type ObstacleTask,
  siteObstacleInputSchema,
  siteReadinessInputSchema,
} from "@/model/fleet/fieldVisits";
import { AppError } from "@/model/server/errors";
import { bodyOf, type Env } from "../http";
import { subsystem } from "../subsystem";
import { FIELD_WORK } from "./fieldWork";
import { assertVisitVersion, changeVisit, fieldWorkOf, shownFieldWork } from "./fieldWorkRecords";
import { visibleRequest } from "./requestRules";

const now = () => new Date().toISOString();

/** Whether the engineer can work on a fleet's site, and who removes what is in his way. */
export const siteWork = subsystem(
  () => ({}),
  (routes, world) => {
    /** The site's state, and what this user may do about it. */
    const siteFor = (c: Context<Env>, previousVersion: string) => {
      const request = visibleRequest(world, c);
      const work = fieldWorkOf(world, request);
      assertVisitVersion(work, previousVersion);
      // The rights come from the same view of the field work that is built for this user, so the
      // routes allow what that view offers.
      return { work, site: work.siteReadiness, may: shownFieldWork(world, request, c.var.user) };
    };

    routes.put(`${FIELD_WORK}/site-readiness`, async (c) => {
      const { previousVersion, status, note } = await bodyOf(c, siteReadinessInputSchema);
      const { work, site, may } = siteFor(c, previousVersion);
      const task = site?.task;
      // With no task the site may be checked freely; a task blocks the check until reportedAt is
      // set.
      if (!may.canCheckSite || (task && !task.reportedAt))
        throw new AppError("INVALID_TRANSITION", "Ответа об объекте сейчас не ждут");
      // Only a READY check carries the task over, with its confirmation time. For another status
      // the new object has no task, so the obstacle can be assigned afresh.
      const isMended = task && status === "READY";
      changeVisit(work, {
        siteReadiness: {
          status,
          note,
          at: now(),
          ...(isMended && { task: { ...task, confirmedAt: now() } }),
        },
      });
      return c.body(null, 204);
    });

    routes.put(`${FIELD_WORK}/site-obstacle`, async (c) => {
      const body = await bodyOf(c, siteObstacleInputSchema);
      const { work, site, may } = siteFor(c, body.previousVersion);
      // Replaces the task and keeps the status and note. Callers must have made sure that the site
      // exists.
      const set = (task: ObstacleTask) => {
        changeVisit(work, { siteReadiness: { ...site!, task } });
        return c.body(null, 204);
      };
      if (body.action === "REPORT") {
        if (!may.canReportObstacle || !site?.task)
          throw new AppError("FORBIDDEN", "Об устранении сообщает ответственный");
        return set({ ...site.task, result: body.result, reportedAt: now() });
      }
      // The assignee must be among those offered to this user; where no list is offered, nobody
      // matches and the call is refused.
      const assignee = may.obstacleAssignees?.find(({ id }) => id === body.assigneeId);
      if (!assignee || !site) throw new AppError("FORBIDDEN", "Этому сотруднику поручить нельзя");
      const { assigneeId, dueAt } = body;
      // Copied into the task because the next check overwrites the note, and the task must still
      // say what was in the way.
      const obstacle = site.note;
      return set({ assigneeId, assignee: assignee.fullName, dueAt, assignedAt: now(), obstacle });
    });
  },
);
