/*
 * Serves the life of a warranty visit: proposal, answers, outside crew, moves and report, over one
 * list of records in the demo's world. The parties reach a visit by different keys: the service
 * and the fleet by the service request, the factory by its claim, the crew by the deal on the
 * crew's request. Actions and answers check the sent version first, and then, where the visit must
 * still be open, whether its case has ended. They write through one helper that stamps a new
 * version, so whoever read the visit earlier has to read it again. What a party sees comes from
 * shownVisit, called with that party's name.
 */
import type { Context } from "hono";
import { AppError } from "@/model/server/errors";
import {
  fleetWarrantyVisitsQuerySchema,
  type WarrantyVisitAction,
  warrantyVisitActionSchema,
  warrantyVisitAnswerSchema,
  warrantyVisitMoveAnswerSchema,
  warrantyVisitProposalSchema,
} from "@/model/warranty/visitBodies";
import type { WarrantyVisitStage } from "@/model/warranty/visitCodes";
import type { CrewVisit, ServiceVisit } from "@/warranty/warrantyVisit";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import { incomingClaim } from "./claimRecords";
import { requestRecord } from "./requestRecords";
import { assertMay, changed, companyRequest } from "./requestRules";
import {
  canPropose,
  endOf,
  fleetMachine,
  moveParties,
  newVisit,
  type Party,
  shownVisit,
  type VisitRecord,
} from "./visitRecords";
import { sampleVisits } from "./visitSample";

/**
 * The pattern lets only hex digits and dashes through as an id.
 */
const REQUEST = "/requests/:id{[0-9a-f-]+}/warranty-visit";
const FLEET = "/fleet/warranty-visits";
const CLAIM = "/incoming-claims/:id/warranty-visit";

/** Trips under a maker's warranty, on which a service, a fleet and a factory agree. */
export const warrantyVisits = subsystem(sampleVisits, (routes, world) => {
  // The world's own array, shared by all routes below. It has to be edited in place: a new array
  // would leave these closures and the world with different lists.
  const { warrantyVisits: visits } = world;
  // There is one visit per request at most, because a new proposal takes the withdrawn one out of
  // the list.
  const visitOf = (requestId: string | undefined) => visits.find(({ request }) => request.id === requestId);
  const found = (visit: VisitRecord | undefined) => {
    if (!visit) throw notFound("Гарантийный выезд не найден");
    return visit;
  };
  // Stops a party from answering something it hasn't seen: the version must equal the stored one
  // to the character. Call it before any write that rests on what the sender read.
  const assertVersion = (visit: VisitRecord, version: string) => {
    if (visit.version !== version)
      throw new AppError("STALE_VERSION", "Выезд изменили, пока вы его смотрели. Проверьте его ещё раз");
  };
  // endOf gives the reason why the case is over, and that text opens the message. Without a reason
  // the visit is still open.
  const assertAsks = (visit: VisitRecord) => {
    const end = endOf(world, visit);
    if (end) throw new AppError("INVALID_TRANSITION", `${end}: выезд больше не согласуют`);
  };
  // The version is a timestamp that must grow with every change, even with two in one millisecond.
  // If the stored version ends in .005Z and the clock also says .005, the new one ends in .006Z.
  // It is assigned last, so the given fields can't override it.
  const change = (visit: VisitRecord, fields: Partial<VisitRecord>) => {
    const next = Math.max(Date.now(), Date.parse(visit.version) + 1);
    Object.assign(visit, fields, { version: new Date(next).toISOString() });
  };
  // The request's planned time follows the visit's start; set alone, either would leave the two
  // showing different days.
  const moveTo = (visit: VisitRecord, startsAt: string) => {
    change(visit, { startsAt });
    changed(visit.request, { plannedAt: startsAt });
  };

  const serviceRequest = (c: Context<Env>) => {
    assertMay(c.var.user, "request:update");
    return companyRequest(world, c);
  };

  routes.get(REQUEST, (c) => {
    const request = serviceRequest(c);
    const visit = visitOf(request.id);
    return c.json({
      visit: visit ? shownVisit(world, visit, "SERVICE") : null,
      canPropose: canPropose(world, request, visit),
    } satisfies ServiceVisit);
  });

  routes.post(REQUEST, async (c) => {
    const proposal = await bodyOf(c, warrantyVisitProposalSchema);
    const request = serviceRequest(c);
    const last = visitOf(request.id);
    if (!canPropose(world, request, last)) throw new AppError("INVALID_TRANSITION", "Выезд уже предложен");
    // withdrawnAt is taken as set here, which rests on canPropose turning down a visit that hasn't
    // been withdrawn. Earlier attempts come first and the last visit joins at the end, so one
    // earlier attempt becomes two.
    const attempts = last ? [...last.previousAttempts, { ...last, withdrawnAt: last.withdrawnAt! }] : [];
    const kept = attempts.map(({ startsAt, withdrawnAt, work }) => ({ startsAt, withdrawnAt, work }));
    // The old record goes before the new one enters at the front, which keeps one visit per
    // request and puts the newest first in the fleet's and the factory's lists.
    if (last) visits.splice(visits.indexOf(last), 1);
    visits.unshift(newVisit(request, proposal, kept));
    return c.body(null, 204);
  });

  routes.post(`${REQUEST}/actions`, async (c) => {
    const action = await bodyOf(c, warrantyVisitActionSchema);
    const visit = found(visitOf(serviceRequest(c).id));
    assertVersion(visit, action.version);
    act(visit, action);
    return c.body(null, 204);
  });

  // Applies an action whose version the caller has already checked. It is defined below the route
  // that calls it, which works because the route runs only on a request, when this const has long
  // been set.
  const act = (visit: VisitRecord, action: WarrantyVisitAction) => {
    switch (action.action) {
      case "WITHDRAW":
        return change(visit, { withdrawnAt: new Date().toISOString() });
      case "REQUEST_CREW":
        return change(visit, { crewRequested: true });
      case "CANCEL_MOVE":
        // Without a move the field keeps its empty value, and no withdrawn move is made up.
        return change(visit, { move: visit.move && { ...visit.move, status: "WITHDRAWN" } });
      case "MOVE": {
        assertAsks(visit);
        // Brings the time to one form: "2030-03-06T07:00:00Z" becomes "2030-03-06T07:00:00.000Z".
        const startsAt = new Date(action.startsAt).toISOString();
        // Without a crew from outside nobody else has to agree.
        if (!visit.crewRequest) return moveTo(visit, startsAt);
        // The visit keeps its start until answerMove finds that all have agreed. A new proposal
        // replaces the former move and starts with no decisions, so earlier consents don't carry
        // over.
        return change(visit, {
          move: {
            startsAt,
            previousStartsAt: visit.startsAt,
            proposedAt: new Date().toISOString(),
            note: action.note,
            status: "PENDING",
            crewCopyId: null,
            decisions: {},
          },
        });
      }
      // The report keeps just the photos named in the action, and from here on counts as
      // published.
      case "ACCEPT_REPORT": {
        const report = visit.report && { ...visit.report, photoIds: action.photoIds };
        return change(visit, { report, reportPublished: true });
      }
      case "RETURN_REPORT":
        return change(visit, { report: null, returnNote: action.note });
    }
  };

  routes.post(`${REQUEST}/crew`, (c) => {
    const visit = found(visitOf(serviceRequest(c).id));
    // Asks the same flag that the service is shown, so the route and the screen can't disagree
    // about when a crew may be made.
    if (!shownVisit(world, visit, "SERVICE").canCreateCrew)
      throw new AppError("INVALID_TRANSITION", "Бригаду разрешают парк и завод");
    const { request, work, startsAt } = visit;
    const machine = world.equipment.find(({ id }) => id === request.equipment.id)!;
    const crewRequest = requestRecord(
      {
        title: `Гарантийный выезд: ${request.title}`,
        description: work,
        type: "REPAIR",
        status: "DRAFT",
        age: 0,
        machine,
        site: machine.site!,
      },
      world.requests.length + 1,
      world,
    );
    // The crew's request starts out planned for the visit's time. Once it is stored on the visit
    // below, a move no longer takes effect at once but has to be agreed on.
    crewRequest.plannedAt = startsAt;
    world.requests.push(crewRequest);
    change(visit, { crewRequest });
    return c.json({ id: crewRequest.id }, 201);
  });

  // Finds the visit from the contractor's side: the request in the path is the crew's own, tied to
  // the service's crew request by the deal. Before there is a deal nothing matches.
  const crewVisit = (c: Context<Env>) => {
    const { id } = companyRequest(world, c);
    return visits.find(({ crewRequest }) => crewRequest?.deal?.contractors.id === id);
  };
  routes.get(`${REQUEST}/crew-work`, (c) => {
    const visit = crewVisit(c);
    // A request without a visit gets an answer too: no move, and the version
    // 1970-01-01T00:00:00.000Z.
    const { move = null, version = new Date(0).toISOString() } = visit ?? {};
    const canAnswerMove =
      !!visit && !endOf(world, visit) && move?.status === "PENDING" && !move.decisions.CREW;
    return c.json({ move, version, canAnswerMove } satisfies CrewVisit);
  });

  // Every photo id gets the same sample picture.
  routes.get("/warranty-visits/:id/report/:photoId", () => {
    return new Response(SAMPLE_PICTURE, { headers: { "Content-Type": SAMPLE_PICTURE.type } });
  });

  const ofFleet = ({ request }: VisitRecord) => fleetMachine(world, request);
  // Takes the answer of a fleet or a factory and leaves the other's untouched. ALLOW_CREW adds the
  // permission to an answer given earlier, keeping its decision and note, so it presumes there is
  // one; other actions replace the answer whole.
  const answer = async (c: Context<Env>, visit: VisitRecord, party: Party) => {
    const { version, action, allowCrew, note } = await bodyOf(c, warrantyVisitAnswerSchema);
    assertVersion(visit, version);
    assertAsks(visit);
    const before = visit.answers[party];
    const said =
      action === "ALLOW_CREW"
        ? { ...before!, allowsCrew: true }
        : { decision: action, allowsCrew: allowCrew, note };
    change(visit, { answers: { ...visit.answers, [party]: said } });
    return c.body(null, 204);
  };
  // Records one party's decision on a pending move and settles the move when it can. Who may speak
  // for the party is checked by the calling route.
  const answerMove = async (c: Context<Env>, visit: VisitRecord, party: WarrantyVisitStage) => {
    const { version, decision, note } = await bodyOf(c, warrantyVisitMoveAnswerSchema);
    assertVersion(visit, version);
    assertAsks(visit);
    const { move } = visit;
    if (move?.status !== "PENDING") throw new AppError("INVALID_TRANSITION", "Перенос уже решён");
    const decisions = { ...move.decisions, [party]: { decision, note, at: new Date().toISOString() } };
    const isAgreed = moveParties(visit).every((each) => decisions[each]);
    // One refusal settles the move at once. Otherwise it stays PENDING until all of moveParties
    // have decided: with FLEET and FACTORY in and CREW missing it waits, and CREW's consent makes
    // it APPROVED. Counting decisions is enough, since an earlier refusal would have ended the
    // PENDING state above.
    const status = decision === "DECLINE" ? "DECLINED" : isAgreed ? "APPROVED" : "PENDING";
    change(visit, { move: { ...move, decisions, status } });
    if (status === "APPROVED") moveTo(visit, move.startsAt);
    return c.body(null, 204);
  };

  routes.post(`${REQUEST}/crew-work`, (c) => {
    assertMay(c.var.user, "request:update");
    return answerMove(c, found(crewVisit(c)), "CREW");
  });

  routes.get(FLEET, (c) => {
    const { equipmentId } = queryOf(c, fleetWarrantyVisitsQuerySchema);
    assertMay(c.var.user, "dashboard:read");
    // A visit whose machine can't be found belongs to no fleet and is left out.
    const shown = visits.filter((visit) => {
      const machine = ofFleet(visit);
      return machine?.company === c.var.user.company && (!equipmentId || machine.id === equipmentId);
    });
    return c.json(shown.map((visit) => shownVisit(world, visit, "FLEET")));
  });

  const fleetVisit = (c: Context<Env>) => {
    assertMay(c.var.user, "dashboard:read");
    const visit = found(visitOf(c.req.param("id")));
    // Another fleet's visit gets the same answer as one that doesn't exist.
    if (ofFleet(visit)?.company !== c.var.user.company) throw notFound("Гарантийный выезд не найден");
    return visit;
  };
  routes.post(`${FLEET}/:id/answer`, (c) => answer(c, fleetVisit(c), "FLEET"));
  routes.post(`${FLEET}/:id/move`, (c) => answerMove(c, fleetVisit(c), "FLEET"));

  const factoryVisit = (c: Context<Env>) => visitOf(incomingClaim(world, c).requestId);
  // Reading a claim that has no visit gives null, whereas answering for one fails as not found.
  routes.get(CLAIM, (c) => {
    const visit = visitOf(incomingClaim(world, c, "claim:read").requestId);
    return c.json(visit ? shownVisit(world, visit, "FACTORY") : null);
  });
  routes.post(`${CLAIM}/answer`, (c) => answer(c, found(factoryVisit(c)), "FACTORY"));
  routes.post(`${CLAIM}/move`, (c) => answerMove(c, found(factoryVisit(c)), "FACTORY"));

  // Lists only what waits for this factory, so a visit leaves the list once the factory has
  // answered.
  routes.get("/warranty-visits/factory", (c) => {
    const ownClaims = world.claims.filter(({ recipient }) => recipient === c.var.user.company);
    const shown = visits
      .filter(({ request }) => ownClaims.some(({ requestId }) => requestId === request.id))
      .map((visit) => shownVisit(world, visit, "FACTORY"));
    return c.json(shown.filter(({ awaiting }) => awaiting.includes("FACTORY")));
  });
});
