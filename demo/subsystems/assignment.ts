/*
 * Suggests engineers for a request and keeps the permits that requests, sites and work types ask
 * for. A request stores only its own permits; those of its site and works are joined in when
 * suggestions are read, so a change to a site reaches existing requests too. What an engineer
 * holds also comes from two places, the sample by e-mail and the credentials by user id. Permit
 * checks are added after the ranking and do not change its order.
 */
import type { Context } from "hono";
import { z } from "zod";
import type { RequestStatus } from "@/model/requests/requestCodes";
import { assignPermitRequirementsSchema, assignSuggestionsQuerySchema } from "@/model/staff/credentialBodies";
import { permitTitlesSchema } from "@/model/staff/permits";
import { type AssignCandidateFacts, rankAssignSuggestions } from "@/platform/requests/assignScore";
import type { AssignSuggestion, PermitCheck } from "@/requests/assign/suggestions";
import { absenceOn } from "@/staff/absenceRules";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { RequestRecord } from "./requestRecords";
import { assertMay, assertVersion, changed, companyRequest } from "./requestRules";
import { siteAnswer } from "./sites";
import type { Person } from "./users";

interface Knowledge {
  /** Brands on which the maker has attested him. */
  attested: string[];
  experienceYears: number;
  /** The last day of each permit, by its title. */
  permits: Record<string, string>;
}

const YEAR_MS = 365 * 24 * 3_600_000;
/**
 * The day is counted in UTC, as the first ten characters of the ISO time.
 */
const dayOf = (time: number) => new Date(time).toISOString().slice(0, 10);

const sample = () => ({
  /** What engineers know and may do, by e-mail. */
  engineers: knowledge(),
  /** The permits that sites and typical works ask for, by their ids. */
  permits: new Map([[sampleId("site", 2), ["Работа на высоте"]]]),
});

/**
 * The dates are counted from the moment of the call, so one height permit stays valid and the
 * other stays expired whenever the demo starts. An engineer who is not in this map has no sample
 * permits and an unknown experience.
 */
function knowledge() {
  const nextYear = dayOf(Date.now() + YEAR_MS);
  return new Map<string, Knowledge>([
    [
      "engineer@service.example.com",
      { attested: ["Горан", "Ладвик"], experienceYears: 12, permits: { "Работа на высоте": nextYear } },
    ],
    [
      "engineer2@service.example.com",
      {
        attested: [],
        experienceYears: 3,
        permits: { "Работа на высоте": dayOf(Date.now() - YEAR_MS), Стропальщик: nextYear },
      },
    ],
  ]);
}

/**
 * The statuses that count as work in hand for openNow.
 */
const OPEN: RequestStatus[] = ["ASSIGNED", "IN_PROGRESS", "ON_OBJECT"];

/** Who suits a request, and what it asks of him. */
export const assignment = subsystem(sample, (routes, world) => {
  routes.get("/requests/:id/assign-suggestions", (c) => {
    const { plannedAt } = queryOf(c, assignSuggestionsQuerySchema);
    const request = companyRequest(world, c);
    // The set keeps a permit that both the request and its site ask for from being checked twice.
    const permits = new Set([...(request.requiredPermits ?? []), ...inheritedPermits(world, request)]);
    const day = (plannedAt ?? new Date().toISOString()).slice(0, 10);
    const engineers = world.users.filter(
      ({ company, role }) => company === request.company && role === "ENGINEER",
    );
    const { manufacturer: brand } = request.equipment;
    // Only confirmed absences are passed on. The planned day and today go in separately, since a
    // visit may be planned far ahead.
    const ranked = rankAssignSuggestions(
      engineers.map((engineer) => ({
        ...factsOf(world, engineer, request.equipment),
        absence: absenceOn(
          world.absences.filter(({ userId, confirmedAt }) => userId === engineer.id && confirmedAt),
          day,
        ),
      })),
      { brand, day, today: dayOf(Date.now()), hours: request.plannedHours },
    );
    const answer: AssignSuggestion[] = ranked.map((engineer) => {
      // The ranking returns facts, not user records, so the engineer is looked up again. He is
      // found because the ranking was fed from this same list.
      const held = permitsOf(world, engineers.find(({ id }) => id === engineer.userId)!);
      const permitChecks = [...permits].map((title): PermitCheck => {
        const until = held[title];
        // A permit still holds on its last day: with "2030-05-10" a visit on that day is VALID and
        // one on "2030-05-11" is EXPIRED.
        return { title, state: !until ? "MISSING" : until < day ? "EXPIRED" : "VALID" };
      });
      return { ...engineer, permitChecks };
    });
    return c.json(answer);
  });

  routes.put("/requests/:id/assign-requirements", async (c) => {
    const { permits } = await bodyOf(c, assignPermitRequirementsSchema);
    assertMay(c.var.user, "request:assign");
    const request = companyRequest(world, c);
    assertVersion(request, c.req.header("If-Match"));
    // Only the request's own permits are replaced, not the inherited ones. The change gives the
    // request a new updatedAt, so the version for the answer has to be read afterwards.
    changed(request, { requiredPermits: permits });
    return c.json({ permits, version: request.updatedAt });
  });

  routes.get("/sites/:id", (c) => {
    const site = world.sites.find(({ id }) => id === c.req.param("id"));
    // An unknown site has no company and so fails the same comparison as another company's site:
    // both are answered as not found.
    if (site?.company !== c.var.user.company) throw notFound("Объект не найден");
    return c.json({ ...siteAnswer(site), requiredPermits: world.assignment.permits.get(site.id) ?? [] });
  });

  // One handler serves sites and work types, because their permits lie in one map by id. The new
  // list replaces the old one.
  const setPermits = async (c: Context<Env, "/:id">) => {
    const { requiredPermits } = await bodyOf(c, z.object({ requiredPermits: permitTitlesSchema }));
    assertMay(c.var.user, "catalog:write");
    world.assignment.permits.set(c.req.param("id"), requiredPermits);
    return c.body(null, 204);
  };
  routes.patch("/sites/:id", setPermits);
  routes.patch("/work-types/:id", setPermits);
});

/** The last day of each permit: the sample's, and those that he has added himself. */
function permitsOf(world: World, { id, email }: Person): Record<string, string> {
  const added = world.credentials.list.filter(({ userId, kind }) => userId === id && kind === "PERMIT");
  // A permit without a last day gets one that sorts after any real planned day, so it does not
  // expire.
  const days = added.map(({ title, validUntil }) => [title, validUntil ?? "9999-12-31"]);
  // The added permits are spread last and win over the sample's of the same title. Renewing
  // "Работа на высоте" therefore turns an expired check into a valid one.
  return { ...world.assignment.engineers.get(email)?.permits, ...Object.fromEntries(days) };
}

/** What the site and the works of a request ask for, beside its own permits. */
export function inheritedPermits({ assignment }: World, { site, workTypes }: RequestRecord): string[] {
  // An id without an entry adds nothing, and a title that several works share is kept once.
  const titles = [site, ...workTypes].flatMap(({ id }) => assignment.permits.get(id) ?? []);
  return [...new Set(titles)];
}

/**
 * Gathers what the ranking needs to know of one engineer from the requests assigned to him. The
 * absence is left to the caller, who knows the planned day.
 */
function factsOf(
  world: World,
  { id, email, fullName }: Person,
  machine: { id: string; manufacturer: string },
): Omit<AssignCandidateFacts, "absence"> {
  const knowledge = world.assignment.engineers.get(email);
  // The brand has to match the maker's name exactly; an engineer without sample knowledge counts
  // as not attested.
  const isAttested = !!knowledge?.attested.includes(machine.manufacturer);
  const own = world.requests.filter(({ assignedTo }) => assignedTo?.id === id);
  const closed = own.filter(({ status }) => status === "CLOSED");
  const visits = closed.filter(({ equipment }) => equipment.id === machine.id);
  return {
    userId: id,
    fullName,
    attested: isAttested,
    brandInProfile: isAttested,
    machineVisits: visits.length,
    lastVisitOn: visits[0]?.closedAt?.slice(0, 10) ?? null,
    onObject: own.some(({ status }) => status === "ON_OBJECT"),
    dayHours: null,
    sameDay: 0,
    openNow: own.filter(({ status }) => OPEN.includes(status)).length,
    warnings: [],
    closedOnBrand: closed.filter(({ equipment }) => equipment.manufacturer === machine.manufacturer).length,
    closedTotal: closed.length,
    experienceYears: knowledge?.experienceYears ?? null,
  };
}
