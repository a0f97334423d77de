/*
 * Serves the talks over a repair on site, where the request's engineer and a dispatcher propose,
 * confirm and move the window of a visit. A handler checks its input, looks the request up through
 * visibleRequest and takes its record from world.fieldWork through fieldWorkOf. Changes to the
 * visit go through changeVisit or setWindow, which stamp a new version; a client has to send back
 * the version it read, or it is refused as stale. Journey and warranty are changed without a
 * version. The visit-options route suggests windows or colleagues and changes nothing about the
 * visit.
 */
import type { Context } from "hono";
import type { VisitOption } from "@/fleet/fieldWork/visit/optionQueries";
import {
  journeyInputSchema,
  visitConfirmationSchema,
  visitOptionsQuerySchema,
  visitProposalSchema,
  visitRejectionSchema,
} from "@/model/fleet/fieldVisits";
import { fleetRepairWarrantySchema } from "@/model/fleet/repairWarranty";
import { isOpenForPlanning } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import { bodyOf, type Env, queryOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { isAway } from "./absences";
import {
  assertVisitVersion,
  changeVisit,
  type FieldWorkRecord,
  fieldWorkOf,
  mayAnswer,
  newFieldWork,
  setWindow,
  shownFieldWork,
  sideOf,
} from "./fieldWorkRecords";
import { movedVisit } from "./fieldWorkSample";
import { assertMay, visibleRequest } from "./requestRules";

const HOUR = 3_600_000;
const hoursFromNow = (hours: number) => new Date(Date.now() + hours * HOUR).toISOString();

/** One repair waits for its first window, another had its window moved and is under way. */
function sample(world: World): FieldWorkRecord[] {
  const { requests } = world;
  // The titles have to match requests that are already in the world: one that isn't found throws
  // here, while the sample is being made.
  const idOf = (title: string) =>
    requests.find((request) => request.title === title && request.company === "fleet")!.id;
  const photo = sampleId("intakePhoto", 2);
  return [
    newFieldWork(idOf("Стук в заднем мосту"), {
      reports: [
        {
          id: sampleId("intake", 20),
          name: "Медведев Тимур Рашидович",
          createdAt: hoursFromNow(-3),
          description: "Стучит справа сзади, на спуске сильнее.",
          photos: [{ id: photo, url: `/api/v1/intakes/photos/${photo}` }],
        },
      ],
    }),
    newFieldWork(idOf("Не держит стояночный тормоз"), {
      visit: {
        startsAt: hoursFromNow(2),
        endsAt: hoursFromNow(5),
        confirmedAt: hoursFromNow(-5),
        version: hoursFromNow(-5),
      },
      rescheduleHistory: [
        {
          previousStartsAt: hoursFromNow(-2),
          previousEndsAt: hoursFromNow(1),
          startsAt: hoursFromNow(2),
          endsAt: hoursFromNow(5),
          delayCause: "PARTS",
          reason: "Колодки привезут к обеду",
          proposedAt: hoursFromNow(-6),
          confirmedAt: hoursFromNow(-5),
        },
      ],
      journey: {
        departedAt: hoursFromNow(-1),
        expectedAt: hoursFromNow(3),
        delayReason: "Размыло дорогу у моста",
      },
    }),
    newFieldWork(idOf("Течь радиатора"), { warranty: { laborUntil: "2027-06-30", partsUntil: null } }),
    movedVisit(world),
  ];
}

/**
 * The id takes lower-case hex digits and hyphens only, so a path with any other id doesn't match
 * these routes.
 */
export const FIELD_WORK = "/fleet/field-work/:id{[0-9a-f-]+}";

/** What a fleet's repair on site needs: who comes when, and what has to be ready by then. */
export const fieldWork = subsystem(sample, (routes, world) => {
  // Even this read can add to world.fieldWork: a request without a record gets an empty one.
  routes.get(FIELD_WORK, (c) => c.json(shownFieldWork(world, visibleRequest(world, c), c.var.user)));

  routes.put(`${FIELD_WORK}/repair-warranty`, async (c) => {
    assertMay(c.var.user, "request:assign");
    const warranty = await bodyOf(c, fleetRepairWarrantySchema);
    // The whole warranty is replaced, so the body has to bring both of its dates, not just the
    // changed one.
    fieldWorkOf(world, visibleRequest(world, c)).warranty = warranty;
    return c.body(null, 204);
  });

  routes.put(`${FIELD_WORK}/journey`, async (c) => {
    const body = await bodyOf(c, journeyInputSchema);
    const request = visibleRequest(world, c);
    const work = fieldWorkOf(world, request);
    if (sideOf(c.var.user, request) !== "ENGINEER") throw forbidden("О дороге сообщает инженер");
    if (body.action === "DEPART") {
      // A second departure would overwrite the time of the first and drop the expected arrival
      // reported since.
      if (work.journey) throw new AppError("INVALID_TRANSITION", "Выезд уже отмечен");
      work.journey = { departedAt: hoursFromNow(0), expectedAt: null, delayReason: null };
    } else {
      if (!work.journey) throw new AppError("INVALID_TRANSITION", "Сначала отметьте выезд");
      // Brings the time into the UTC form that departedAt has, whatever offset the client wrote it
      // with.
      const expectedAt = new Date(body.expectedAt).toISOString();
      Object.assign(work.journey, { expectedAt, delayReason: body.reason });
    }
    return c.body(null, 204);
  });

  routes.put(`${FIELD_WORK}/visit`, async (c) => {
    const proposal = await bodyOf(c, visitProposalSchema);
    const request = visibleRequest(world, c);
    const side = sideOf(c.var.user, request);
    if (!side) throw forbidden("Окно предлагают инженер и диспетчер");
    const work = fieldWorkOf(world, request);
    // Checked before anything is changed. Null is right only while there is no visit: of two first
    // proposals made at once, the second is refused.
    assertVisitVersion(work, proposal.previousVersion);
    const { startsAt, endsAt, reason, delayCause, fromGroupId } = proposal;
    // An agreed window stays in force while its move waits for an answer, so the move is kept
    // beside it and needs a reason and a cause. A window not yet agreed on is simply replaced, and
    // either side may do that.
    if (work.visit?.confirmedAt) {
      if (!reason || !delayCause) throw new AppError("VALIDATION_ERROR", "Укажите причину переноса");
      const proposedAt = hoursFromNow(0);
      const pendingReschedule = { startsAt, endsAt, reason, delayCause, fromGroupId, proposedAt };
      // The side is stored with the move because mayAnswer lets the other side alone reply to it.
      // A further proposal takes the place of the pending one.
      changeVisit(work, { pendingReschedule, proposedBy: side });
    } else setWindow(work, { startsAt, endsAt }, side);
    return c.body(null, 204);
  });

  /** The visit that waits for this user's word. */
  const askedVisit = (c: Context<Env>, previousVersion: string) => {
    const request = visibleRequest(world, c);
    const work = fieldWorkOf(world, request);
    // The version goes first: whoever looks at an outdated visit is told so, and not that he has
    // no say in it.
    assertVisitVersion(work, previousVersion);
    if (!work.visit || !mayAnswer(work, request, c.var.user)) throw forbidden("Ответа ждут не от вас");
    return { work, visit: work.visit };
  };

  routes.put(`${FIELD_WORK}/visit/confirm`, async (c) => {
    const { previousVersion } = await bodyOf(c, visitConfirmationSchema);
    const { work, visit } = askedVisit(c, previousVersion);
    const { pendingReschedule: move, rescheduleHistory } = work;
    const confirmedAt = hoursFromNow(0);
    // Without a move the answer is about the window itself, which keeps its times and becomes
    // agreed on.
    if (!move) changeVisit(work, { visit: { ...visit, confirmedAt } });
    else {
      const { startsAt, endsAt } = move;
      const before = { previousStartsAt: visit.startsAt, previousEndsAt: visit.endsAt };
      // All of it goes into one call, so the visit gets one new version and no half-made move is
      // left. A visit agreed for 10 to 12 with a move to 14 to 16 now reads 14 to 16, and its
      // history entry keeps 10 to 12 as the previous times.
      changeVisit(work, {
        visit: { ...visit, startsAt, endsAt, confirmedAt },
        pendingReschedule: null,
        rescheduleHistory: [...rescheduleHistory, { ...move, ...before, confirmedAt }],
        // Moved by itself, the request has left its group.
        groupId: move.fromGroupId ? null : work.groupId,
      });
    }
    return c.body(null, 204);
  });

  routes.put(`${FIELD_WORK}/visit/reject`, async (c) => {
    const { previousVersion, ...answer } = await bodyOf(c, visitRejectionSchema);
    const { work } = askedVisit(c, previousVersion);
    const { pendingReschedule: proposal, rescheduleRejections } = work;
    // A first window can't be rejected, only answered with another proposal, so askedVisit letting
    // the user through is not enough here.
    if (!proposal) throw new AppError("INVALID_TRANSITION", "Переноса нет");
    const rejected = { ...answer, proposal, rejectedAt: hoursFromNow(0) };
    // The visit keeps its old times and its confirmation; the refused move is kept along with the
    // answer to it.
    changeVisit(work, {
      pendingReschedule: null,
      rescheduleRejections: [...rescheduleRejections, rejected],
    });
    return c.body(null, 204);
  });

  routes.get(`${FIELD_WORK}/visit-options`, (c) => {
    // Left open, the search starts a day from now and looks for two hours.
    const { from = hoursFromNow(24), minutes = 120, backup } = queryOf(c, visitOptionsQuerySchema);
    const { assignedTo } = visibleRequest(world, c);
    const windowAt = (hours: number) => {
      const start = Date.parse(from) + hours * HOUR;
      return {
        startsAt: new Date(start).toISOString(),
        endsAt: new Date(start + minutes * 60_000).toISOString(),
      };
    };
    // Candidates start at the asked time and three hours later on each of 14 days. From 08:00 with
    // 120 minutes they are 08:00 to 10:00, 11:00 to 13:00, then 08:00 the next day. With no
    // engineer assigned, no window is ruled out.
    if (!backup) {
      const engineer = world.users.find(({ id }) => id === assignedTo?.id);
      // The first three that he is there for, within a fortnight.
      const free = Array.from({ length: 14 }, (_, day) => [24 * day, 24 * day + 3])
        .flat()
        .map(windowAt)
        .filter(({ startsAt }) => !engineer || !isAway(world, engineer, startsAt));
      // Nobody has a permit for more than a shift.
      return c.json((minutes > SHIFT ? [] : free.slice(0, 3)) satisfies VisitOption[]);
    }
    const colleagues = world.users.filter(
      (user) =>
        user.company === c.var.user.company &&
        user.role === "ENGINEER" &&
        user.id !== assignedTo?.id &&
        !isAway(world, user, from),
    );
    // Each colleague is offered the same window, the one that starts at the asked time. Open
    // requests don't rule a colleague out: they are counted and listed, so that the dispatcher can
    // weigh them.
    const options = colleagues.map(({ id, fullName }): VisitOption => {
      const others = world.requests.filter(
        (request) => request.assignedTo?.id === id && isOpenForPlanning(request.status),
      );
      const requests = others.map(({ id, number, title }) => ({ id, number, title }));
      return {
        ...windowAt(0),
        backup: { engineerId: id, fullName, busyCount: requests.length, requests },
      };
    });
    return c.json(options);
  });
});

/** In minutes. */
const SHIFT = 8 * 60;

/**
 * It may stand below the routes, as they call it only while handling a request, when the module
 * has long been loaded.
 */
const forbidden = (why: string) => new AppError("FORBIDDEN", why);
