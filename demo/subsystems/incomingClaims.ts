import { addDaysIso } from "@/model/time/days";
import { incomingClaimsQuerySchema } from "@/model/warranty/claimBodies";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { shipmentExpertiseState } from "@/warranty/unitRules";
import { queryOf } from "../http";
import { subsystem } from "../subsystem";
import { type ClaimRecord, incomingClaim, paperAnswer, shownClaim } from "./claimRecords";
import { photoAnswer } from "./photos";
import { assertMay } from "./requestRules";

const CLAIM = "/incoming-claims/:id{[0-9a-f-]+}";

const OPEN = ["SENT", "INFO_REQUESTED"];

const LISTS: Record<string, (claim: ManufacturerClaim) => boolean> = {
  OPEN: ({ status }) => OPEN.includes(status),
  DECIDED: ({ status }) => !OPEN.includes(status),
  ALL: () => true,
  RETURN: ({ shipment }) => !!shipment?.returnProgress && shipment.returnProgress.stage !== "RECEIVED",
};

/** The claim as its recipient reads it. */
function received(claim: ClaimRecord): ManufacturerClaim {
  const today = new Date().toISOString().slice(0, 10);
  const inspection = claim.shipment?.inspection ?? null;
  return {
    ...shownClaim(claim),
    expertiseState: shipmentExpertiseState(inspection, today, addDaysIso(today, 2)),
  };
}

/** Claims that came to a maker on the platform. */
export const incomingClaims = subsystem(
  () => ({}),
  (routes, world) => {
    routes.get("/incoming-claims", (c) => {
      const { user } = c.var;
      assertMay(user, "claim:read");
      const { status, expertise, search = "", limit } = queryOf(c, incomingClaimsQuerySchema);
      const isMine = ({ shipment }: ManufacturerClaim) =>
        shipment?.inspection?.expertise?.assigneeId === user.id;
      const found = world.claims
        .filter(({ recipient, status }) => recipient === user.company && status !== "DRAFT")
        .map(received)
        .filter((claim) =>
          expertise
            ? claim.expertiseState && (expertise === "ALL" || isMine(claim))
            : LISTS[status]?.(claim) && claim.number.toLowerCase().includes(search.toLowerCase()),
        );
      return c.json(found.slice(0, limit));
    });

    routes.get(CLAIM, (c) => c.json(received(incomingClaim(world, c, "claim:read"))));

    routes.get(`${CLAIM}/photos/:photoId`, (c) => {
      incomingClaim(world, c, "claim:read");
      return photoAnswer(world, c.req.param("photoId"));
    });

    routes.get(`${CLAIM}/events/:eventId/document`, (c) => {
      incomingClaim(world, c, "claim:read");
      return paperAnswer(world, c.req.param("eventId"));
    });
  },
);
