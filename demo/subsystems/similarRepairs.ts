/*
 * Finds closed repairs that resemble a request and remembers whether a user found them helpful.
 * The request and the repairs are cut down to the same shape, rankSimilar orders them, and each
 * ranked candidate is then joined to its full record for the answer. Feedback goes into a map
 * shared by both routes, so it shows in the next listing.
 */
import { z } from "zod";
import type { SimilarCase } from "@/finance/similar/similarRules";
import { rankSimilar, type SimilarTarget } from "@/platform/finance/similarRepairs";
import { bodyOf } from "../http";
import { subsystem } from "../subsystem";
import type { CompanyKey } from "./companies";
import type { RequestRecord } from "./requestRecords";
import { visibleRequest } from "./requestRules";

/**
 * Both sides of the comparison go through this function, so a field added here reaches the request
 * and the candidates alike. A request without diagnostics gets null for the three values taken
 * from them.
 */
const targetOf = (request: RequestRecord): SimilarTarget => {
  const { id, equipment, title, description, diagnostics, equipmentHoursAtWork } = request;
  const { manufacturer, model, kind } = equipment;
  return {
    id,
    equipmentId: equipment.id,
    manufacturer,
    model,
    kind,
    title,
    description,
    failedUnit: diagnostics?.failedUnit ?? null,
    diagnosticSymptom: diagnostics?.symptom ?? null,
    diagnosticCode: diagnostics?.code ?? null,
    equipmentHours: equipmentHoursAtWork,
  };
};

/** Finished repairs that resemble a request, and whether they have helped. */
export const similarRepairs = subsystem(
  /** By user and case. */
  () => new Map<string, boolean>(),
  (routes, world) => {
    /** Every repair has used up a hose. */
    const fromCatalog = (of: CompanyKey): SimilarCase["parts"] =>
      world.stock.catalog
        .filter(({ company, name }) => (!company || company === of) && name === "Рукав высокого давления")
        .map(({ id: partId, name, article, unit }) => ({ partId, name, article, unit, quantity: 2 }));

    routes.get("/requests/:id/similar", (c) => {
      const request = visibleRequest(world, c);
      // Candidates come only from the company that owns the request, so no case crosses from one
      // company to another.
      const done = world.requests.filter(
        ({ company, status }) => company === request.company && status === "CLOSED",
      );
      // A repair without a completion time is dated by its last update; the answer below uses the
      // same fallback and the two should stay alike.
      const candidates = done.map((repair) => ({
        ...targetOf(repair),
        engineerReport: repair.engineerReport,
        doneAt: repair.completedAt ?? repair.updatedAt,
      }));
      const items = rankSimilar(targetOf(request), candidates).map(
        ({ candidate, matched, sameMachine, sameModel }): SimilarCase => {
          // The ranking works on the reduced shape, so the full repair is looked up again by id.
          // The assertion relies on the candidates having been built from this same array.
          const repair = done.find(({ id }) => id === candidate.id)!;
          const { id, number, title, type, equipment, engineerHours, equipmentHoursAtWork } = repair;
          return {
            id,
            number,
            title,
            type,
            failedUnit: candidate.failedUnit,
            diagnosticCode: candidate.diagnosticCode,
            doneAt: repair.completedAt ?? repair.updatedAt,
            sameMachine,
            sameModel,
            equipment,
            engineerHours,
            equipmentHours: equipmentHoursAtWork,
            failureCause: null,
            report: repair.engineerReport ?? "",
            resolution: repair.diagnostics?.resolution ?? null,
            parts: [...repair.parts, ...fromCatalog(request.company)],
            matched,
            myFeedback: world.similarRepairs.get(`${c.var.user.id} ${id}`) ?? null,
          };
        },
      );
      return c.json({ items });
    });

    routes.post("/requests/:id/similar/:caseId/feedback", async (c) => {
      visibleRequest(world, c);
      const { helpful } = await bodyOf(c, z.object({ helpful: z.boolean().nullable() }));
      // The key is the user id, a space and the case id, and the listing must build it the same
      // way. The request is not part of it, so an opinion shows wherever that case is listed for
      // the user, and a new one replaces the old.
      if (helpful !== null) world.similarRepairs.set(`${c.var.user.id} ${c.req.param("caseId")}`, helpful);
      return c.body(null, 204);
    });
  },
);
