/*
 * Plans one engineer's visit for several requests on the same site and lets it be confirmed and
 * prepared. The group has no record of its own: its members are the field work entries that share
 * a groupId, and each keeps its own time window, preparation and block reason. Confirming touches
 * all members, while a block or a preparation touches just the request in the path. Changes to
 * existing visits and preparations must quote the version last read.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import type { GroupPreparationRow, VisitGroupCandidate } from "@/fleet/fieldWork/group/groupQueries";
import {
  groupedVisitSchema,
  visitGroupConfirmSchema,
  visitGroupPreparationInputSchema,
  visitMachineBlockSchema,
} from "@/model/fleet/fieldVisits";
import { isOpenForPlanning } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import { dots } from "@/model/text/texts";
import { bodyOf, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import { FIELD_WORK } from "./fieldWork";
import {
  assertVisitVersion,
  changeVisit,
  fieldWorkOf,
  nextVersion,
  setWindow,
  shownFieldWork,
  sideOf,
} from "./fieldWorkRecords";
import type { RequestRecord } from "./requestRecords";
import { assertMay, visibleRequest } from "./requestRules";

const GROUP = `${FIELD_WORK}/visit-group`;
const MINUTE = 60_000;
const now = () => new Date().toISOString();

/** One visit of an engineer for several of a fleet's machines on the same site. */
export const groupVisits = subsystem(
  () => ({}),
  (routes, world) => {
    /** The request's field work, and what this user may do about it. */
    const workFor = (c: Context<Env>) => {
      const request = visibleRequest(world, c);
      const shown = shownFieldWork(world, request, c.var.user);
      return { request, work: fieldWorkOf(world, request), shown, group: shown.visitGroup };
    };
    // A request can join if it has the same site and engineer, is open for planning and has no
    // visit yet. Without an assigned engineer there are no candidates.
    const candidatesFor = ({ id, site, assignedTo }: RequestRecord) =>
      world.requests.filter(
        (other) =>
          other.id !== id &&
          other.site.id === site.id &&
          assignedTo !== null &&
          other.assignedTo?.id === assignedTo.id &&
          isOpenForPlanning(other.status) &&
          !fieldWorkOf(world, other).visit,
      );

    routes.get(`${GROUP}/candidates`, (c) => {
      const found = candidatesFor(visibleRequest(world, c));
      return c.json(found.map(({ id, number, title }): VisitGroupCandidate => ({ id, number, title })));
    });

    routes.post(GROUP, async (c) => {
      assertMay(c.var.user, "request:assign");
      const { requestIds, startsAt, minutesPerRequest } = await bodyOf(c, groupedVisitSchema);
      const { request } = workFor(c);
      const candidates = candidatesFor(request);
      // Keeps the order of requestIds, which becomes the order of the visit. An id that is not a
      // candidate turns into undefined, which the loop answers with an error.
      const joined = requestIds.map((id) => candidates.find((known) => known.id === id));
      const groupId = randomUUID();
      for (const [place, member] of [request, ...joined].entries()) {
        if (!member) throw new AppError("INVALID_TRANSITION", "У одной из заявок уже есть окно выезда");
        const work = fieldWorkOf(world, member);
        // The windows follow one another without gaps, the path's request first. From 02:00 with
        // 90 minutes each, three requests get 02:00–03:30, 03:30–05:00 and 05:00–06:30.
        const start = Date.parse(startsAt) + place * minutesPerRequest * MINUTE;
        const window = [start, start + minutesPerRequest * MINUTE].map((time) =>
          new Date(time).toISOString(),
        );
        setWindow(work, { startsAt: window[0]!, endsAt: window[1]! }, "DISPATCHER");
        // This shared id is what makes the requests a group; confirming finds the members by it.
        work.groupId = groupId;
      }
      return c.json({ id: groupId }, 201);
    });

    routes.post(`${GROUP}/confirm`, async (c) => {
      const { groupId, previousVersion } = await bodyOf(c, visitGroupConfirmSchema);
      const { work, group } = workFor(c);
      // Only the version of the path's request is compared, though the confirmation is written to
      // each member.
      assertVisitVersion(work, previousVersion);
      // Without a group, group?.id is undefined and differs from the given id, so this refuses
      // that case too.
      if (group?.id !== groupId || !group.canConfirm)
        throw new AppError("FORBIDDEN", "Ответа ждут не от вас");
      // All members get confirmedAt through changeVisit; a member whose visit is null keeps null.
      for (const member of world.fieldWork.filter((other) => other.groupId === groupId))
        changeVisit(member, { visit: member.visit && { ...member.visit, confirmedAt: now() } });
      return c.body(null, 204);
    });

    routes.put(`${GROUP}/machine-block`, async (c) => {
      const { reason, previousVersion } = await bodyOf(c, visitMachineBlockSchema);
      const { work, group } = workFor(c);
      assertVisitVersion(work, previousVersion);
      if (!group?.canReportBlock) throw new AppError("FORBIDDEN", "Заявка не в общем выезде");
      // Stored on this request's work alone, so the other machines of the visit aren't marked as
      // blocked.
      changeVisit(work, { blockReason: reason });
      return c.body(null, 204);
    });

    routes.get(`${GROUP}/preparation`, (c) => {
      const { group } = workFor(c);
      // A request outside a group gives an empty list. The spread preparation supplies the version
      // that a client must send back when saving.
      const rows = (group?.requests ?? []).map(({ id }): GroupPreparationRow => {
        const request = world.requests.find((known) => known.id === id)!;
        const { visit, preparation } = fieldWorkOf(world, request);
        const { inventoryNumber, model } = request.equipment;
        return {
          ...preparation,
          requestId: id,
          number: request.number,
          work: request.title,
          startsAt: visit?.startsAt ?? now(),
          equipment: dots(inventoryNumber, model),
          canPrepare: sideOf(c.var.user, request) !== null,
          checks: shownFieldWork(world, request, c.var.user).readiness,
        };
      });
      return c.json({ rows });
    });

    routes.put(`${GROUP}/preparation`, async (c) => {
      const { tools, prepared, previousVersion } = await bodyOf(c, visitGroupPreparationInputSchema);
      const { request, work, group } = workFor(c);
      const { version, preparedAt } = work.preparation;
      if (!group || !sideOf(c.var.user, request)) throw notFound("Заявка не в общем выезде");
      // Preparation has a version of its own, apart from the visit's, so it is compared here and
      // not with assertVisitVersion.
      if (version !== previousVersion)
        throw new AppError("STALE_VERSION", "Подготовку изменили, пока вы её смотрели");
      // Saving again as prepared keeps the first preparedAt, so editing the tools doesn't move it.
      // Saving with prepared false clears it, and a later true sets a new time.
      work.preparation = {
        tools,
        preparedAt: prepared ? (preparedAt ?? now()) : null,
        version: nextVersion(version),
      };
      return c.body(null, 204);
    });
  },
);
