/*
 * Serves the maker's side of warranty claims: lists and single claims, their photos and documents,
 * and decisions on the rows of commercial work. Claims come from `world.claims` or through
 * `incomingClaim`, and `received` shapes those that are shown whole. The decision version goes out
 * with a claim and must come back with the decisions, so a write based on an outdated reading is
 * refused. `decideRows` changes the shared claim record in place, and later reads see the new
 * status at once.
 */
import { AppError } from "@/model/server/errors";
import { addDaysIso } from "@/model/time/days";
import { incomingClaimsQuerySchema } from "@/model/warranty/claimBodies";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import {
  type CommercialRowDecisionInput,
  commercialRowDecisionInputSchema,
} from "@/model/warranty/commercialBodies";
import type { EquipmentCommercialClaim } from "@/model/warranty/commercialRecords";
import type { CommercialRowDecision } from "@/model/warranty/commercialWarranty";
import { warrantyVisitEquipmentKey } from "@/model/warranty/machineKeys";
import { shipmentExpertiseState } from "@/warranty/unitRules";
import { bodyOf, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { addEvent, type ClaimRecord, incomingClaim, paperAnswer, shownClaim } from "./claimRecords";
import { companyMachine } from "./equipment";
import { photoAnswer } from "./photos";
import { assertMay } from "./requestRules";

const CLAIM = "/incoming-claims/:id{[0-9a-f-]+}";

/**
 * A status outside this pair counts as decided, both in the lists below and when row decisions are
 * posted.
 */
const OPEN = ["SENT", "INFO_REQUESTED"];

/**
 * DECIDED would match a DRAFT as well, so the list route takes drafts out before it applies these
 * tests. A status without an entry here matches nothing, because the optional call yields
 * undefined.
 */
const LISTS: Record<string, (claim: ManufacturerClaim) => boolean> = {
  OPEN: ({ status }) => OPEN.includes(status),
  DECIDED: ({ status }) => !OPEN.includes(status),
  ALL: () => true,
  // Looks at the way back of the goods and not at the claim's status: a claim that is already
  // decided stays in this list until the stage is RECEIVED.
  RETURN: ({ shipment }) => !!shipment?.returnProgress && shipment.returnProgress.stage !== "RECEIVED",
};

/** The claim as its recipient reads it. */
function received(claim: ClaimRecord): ManufacturerClaim {
  // The day is taken in UTC, so the expertise state can change at midnight UTC with no write to
  // the claim.
  const today = new Date().toISOString().slice(0, 10);
  const inspection = claim.shipment?.inspection ?? null;
  return {
    ...shownClaim(claim),
    commercialDecisionVersion: claim.commercialDecisionVersion,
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
      // The order matters: `received` has to run before the last filter, which reads the
      // `expertiseState` that it adds. When `expertise` is given, `status` and `search` have no
      // effect.
      const found = world.claims
        .filter(({ recipient, status }) => recipient === user.company && status !== "DRAFT")
        .map(received)
        .filter((claim) =>
          expertise
            ? claim.expertiseState && (expertise === "ALL" || isMine(claim))
            : LISTS[status]?.(claim) && claim.number.toLowerCase().includes(search.toLowerCase()),
        );
      // Cut after filtering, so the limit counts matching claims and not scanned ones.
      return c.json(found.slice(0, limit));
    });

    routes.get(CLAIM, (c) => c.json(received(incomingClaim(world, c, "claim:read"))));

    routes.get(`${CLAIM}/photos/:photoId`, (c) => {
      incomingClaim(world, c, "claim:read");
      return photoAnswer(world, c.req.param("photoId"));
    });

    routes.post(`${CLAIM}/commercial-rows`, async (c) => {
      const claim = incomingClaim(world, c);
      const { version, rows } = await bodyOf(c, commercialRowDecisionInputSchema);
      if (!OPEN.includes(claim.status)) throw new AppError("INVALID_TRANSITION", "Рекламация уже решена");
      // Both checks stand after the awaited body, and nothing is awaited from here to the write,
      // so no other request can change the claim in between. Of two people who decide from the
      // same reading, the second gets STALE_VERSION.
      if (version !== claim.commercialDecisionVersion)
        throw new AppError("STALE_VERSION", "Решения изменили, пока вы их смотрели. Проверьте их ещё раз");
      decideRows(world, claim, rows);
      return c.json(received(claim));
    });

    routes.get("/equipment/:id/commercial-warranty-claims", (c) => {
      assertMay(c.var.user, "claim:read");
      const { company, manufacturer, serialNumber } = companyMachine(world, c);
      const key = warrantyVisitEquipmentKey(manufacturer, serialNumber);
      const found = world.claims.flatMap(
        ({ id, number, status, recipient, fields, commercialWork: work }) => {
          const { equipment } = fields;
          // Without the test for a missing key, two machines that both lack one would pass for the
          // same machine.
          const isHere =
            key && key === warrantyVisitEquipmentKey(equipment.manufacturer, equipment.serialNumber);
          return work && isHere && recipient === company && status !== "DRAFT"
            ? [{ id, number, status, work }]
            : [];
        },
      );
      return c.json(found satisfies EquipmentCommercialClaim[]);
    });

    routes.get(`${CLAIM}/events/:eventId/document`, (c) => {
      incomingClaim(world, c, "claim:read");
      return paperAnswer(world, c.req.param("eventId"));
    });
  },
);

/** A question about a row goes to the service; the last decision ends the claim. */
function decideRows(world: World, claim: ClaimRecord, rows: CommercialRowDecisionInput["rows"]): void {
  const decided = rows.map(({ rowId, decision: status, note }): CommercialRowDecision => {
    const isQuestion = status === "INFO_REQUESTED";
    // A question becomes an event, and the event's id is kept with the decision. For other
    // decisions `asked` is false, and spreading it adds no `questionId`.
    const asked = isQuestion && addEvent(world, claim, status, { text: note, commercialRowId: rowId });
    return { rowId, status, note, ...(asked && { questionId: asked.id }) };
  });
  // New decisions replace old ones for the same rows. With A and B stored and B and C sent, the
  // result is A, B, C; keeping the old B would make four entries and break the count of rows
  // below.
  const kept = (claim.commercialDecisions ?? []).filter(
    (old) => !rows.some((row) => row.rowId === old.rowId),
  );
  claim.commercialDecisions = [...kept, ...decided];
  // The version is a time that has to grow with each write, even within one millisecond or after
  // the clock is set back: a stored …00.500Z read at the same instant gives …00.501Z. Without a
  // stored version the current time wins over 1970.
  claim.commercialDecisionVersion = new Date(
    Math.max(Date.now(), Date.parse(claim.commercialDecisionVersion ?? "1970-01-01") + 1),
  ).toISOString();
  const statuses = claim.commercialDecisions.map(({ status }) => status);
  const isWhole = statuses.length === claim.commercialWork?.rows.length;
  // One open question holds the whole claim, even if the other rows are decided. With two of three
  // rows accepted and no question, neither branch runs and the status stays as it was; a row in
  // INFO_PROVIDED blocks the end in the same way.
  if (statuses.includes("INFO_REQUESTED"))
    Object.assign(claim, { status: "INFO_REQUESTED", deadlineAt: null });
  else if (isWhole && !statuses.includes("INFO_PROVIDED")) {
    // One accepted row is enough: ACCEPTED, REJECTED, REJECTED ends as ACCEPTED.
    const status = statuses.includes("ACCEPTED") ? "ACCEPTED" : "REJECTED";
    Object.assign(claim, { status, deadlineAt: null });
    addEvent(world, claim, status);
  }
}
