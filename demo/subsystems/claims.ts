/*
 * Serves a company's claims to machine makers: the filtered list, the claim of one request,
 * previews of what the recipient gets, and the money still owed. Handlers read the shared world
 * and pass stored records through shownClaim before answering with them. The list and the summary
 * pick claims by the user's company, while routes for one claim or request look it up through
 * readableClaim or visibleRequest. The compensation summary is built by grouping twice, by maker
 * and then by kind, with totalOf adding up each kind.
 */
import { ownerClaimsQuerySchema } from "@/model/warranty/claimBodies";
import type { ClaimFilter, CompensationKind } from "@/model/warranty/claimCodes";
import type {
  ClaimCompensation,
  ClaimCompensationSummary,
  ClaimPreview,
  FleetClaimPreview,
  RequestManufacturerClaim,
} from "@/model/warranty/claimRecords";
import { hasOverdueCompensation } from "@/model/warranty/claimRules";
import { EMPTY_PDF } from "../emptyPdf";
import { notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import {
  type ClaimRecord,
  claimOf,
  claimPrefill,
  claimRouting,
  newClaim,
  paperAnswer,
  readableClaim,
  shownClaim,
} from "./claimRecords";
import { sampleClaims } from "./claimSample";
import { COMPANIES } from "./companies";
import { photoAnswer } from "./photos";
import { assertMay, visibleRequest } from "./requestRules";

/**
 * DECIDED is defined below as whatever is not in this list, so a new status that is still in
 * progress has to be added here or it will be listed as decided.
 */
const OPEN = ["DRAFT", "SENT", "INFO_REQUESTED"];

const FILTERS: Record<ClaimFilter, (claim: ClaimRecord) => boolean> = {
  OPEN: ({ status }) => OPEN.includes(status),
  // Being overdue is not read from the stored record but from the shown form of the claim.
  OVERDUE: (claim) => shownClaim(claim).overdue,
  DECIDED: ({ status }) => !OPEN.includes(status),
  // The strict comparison matters: a compensation without fulfilment data gives undefined and
  // doesn't count as unfinished.
  FULFILMENT: ({ compensations }) => compensations.some(({ fulfilment }) => fulfilment?.complete === false),
  FULFILMENT_OVERDUE: hasOverdueCompensation,
  ALL: () => true,
  RETURN: ({ shipment }) => !!shipment?.returnProgress,
};

/** Claims to the makers of machines. */
export const claims = subsystem(sampleClaims, (routes, world) => {
  routes.get("/manufacturer-claims", (c) => {
    assertMay(c.var.user, "claim:read");
    const { search = "", status, limit } = queryOf(c, ownerClaimsQuerySchema);
    // An empty search matches every number, since each string includes the empty one. The limit is
    // applied after filtering, so it cuts the matches and not the claims looked at.
    const found = world.claims.filter(
      (claim) =>
        claim.company === c.var.user.company &&
        FILTERS[status](claim) &&
        claim.number.toLowerCase().includes(search.toLowerCase()),
    );
    return c.json(found.map(shownClaim).slice(0, limit));
  });

  routes.get("/manufacturer-claims/compensation-summary", (c) => {
    assertMay(c.var.user, "claim:read");
    return c.json(summaryOf(world.claims.filter(({ company }) => company === c.var.user.company)));
  });

  routes.get("/requests/:id/manufacturer-claim", (c) => {
    assertMay(c.var.user, "claim:read");
    const request = visibleRequest(world, c);
    const claim = claimOf(world, request);
    // A warranty repair done by a company in FACTORY mode needs no claim.
    const isWarranty = request.type === "WARRANTY" && COMPANIES[request.company].mode !== "FACTORY";
    // Commercial work makes the claim required only once it has been sent; a draft of such a claim
    // leaves this false. The routing and prefill are given even when no claim exists yet, so that
    // a form can be filled from them.
    return c.json({
      required: isWarranty || !!(claim?.commercialWork && claim.sentAt),
      claim: claim ? shownClaim(claim) : null,
      routing: claimRouting(request),
      prefill: claimPrefill(request),
    } satisfies RequestManufacturerClaim);
  });

  routes.get("/requests/:id/manufacturer-claim/recipient-preview", (c) => {
    const request = visibleRequest(world, c);
    const routing = claimRouting(request);
    // Without a ready routing there is no recipient to name, so the preview ends here as not
    // found.
    if (routing.status !== "READY") throw notFound("Получатель рекламации не найден");
    return c.json({
      recipientName: routing.recipientName,
      details: newClaim(request, 0),
      photoIds: request.photos.map(({ id }) => id),
      priorRepairDocument: null,
    } satisfies FleetClaimPreview);
  });

  routes.get("/manufacturer-claims/:id/recipient-preview", (c) => {
    const claim = shownClaim(readableClaim(world, c));
    const { issues, manufacturer } = claim;
    return c.json({
      claim,
      recipientName: manufacturer.name,
      issues,
      missingPhotos: 0,
    } satisfies ClaimPreview);
  });

  routes.get("/manufacturer-claims/:id/recipient-preview/photos/:photoId", (c) => {
    readableClaim(world, c);
    return photoAnswer(world, c.req.param("photoId"));
  });
  routes.get("/photos/:photoId", (c) => photoAnswer(world, c.req.param("photoId")));

  // The pattern in the path admits just these two kinds, and both get the same empty document.
  routes.get("/manufacturer-claims/:id/:kind{pdf|excel}", (c) => {
    readableClaim(world, c);
    return c.body(EMPTY_PDF);
  });
  routes.get("/manufacturer-claims/:id/events/:eventId/document", (c) => {
    readableClaim(world, c);
    return paperAnswer(world, c.req.param("eventId"));
  });
});

/** Letters, photos and conclusions, by the ids of the events or photos that they belong to. */
export const claimPapers = subsystem(() => new Map<string, File>());

/**
 * Null and undefined count as zero: 1000, null and 500 give 1500, and an empty list gives 0.
 */
const sumOf = (amounts: (number | null | undefined)[]) =>
  amounts.reduce<number>((sum, amount) => sum + (amount ?? 0), 0);

function summaryOf(claims: World["claims"]): ClaimCompensationSummary {
  // Claims without compensations are dropped first, so no maker appears with empty totals. The
  // maker's name is the grouping key and also serves as its id, so makers with equal names become
  // one entry.
  const makers = Map.groupBy(
    claims.filter(({ compensations }) => compensations.length > 0),
    ({ manufacturer }) => manufacturer.name,
  );
  return {
    truncated: false,
    manufacturers: [...makers].map(([name, own]) => ({
      id: name,
      name,
      totals: [
        ...Map.groupBy(
          own.flatMap(({ compensations }) => compensations),
          ({ kind }) => kind,
        ),
      ].map(totalOf),
      rows: own.flatMap(({ requestId, number, compensations }) =>
        compensations.map(({ id, kind, description, fulfilment }) => ({
          id,
          requestId,
          claimNumber: number,
          description,
          kind,
          remaining: fulfilment?.remaining ?? null,
          dueOn: fulfilment?.dueOn ?? null,
          overdue: fulfilment?.overdue ?? false,
        })),
      ),
    })),
  };
}

function totalOf([kind, granted]: [CompensationKind, ClaimCompensation[]]) {
  // Compensations without fulfilment data vanish here. They still have a row with a null
  // remainder, but add nothing to the totals. For one with 10,000 agreed and 4,000 received and
  // another without data, the kind shows 10,000 and 4,000.
  const all = granted.flatMap(({ fulfilment }) => fulfilment ?? []);
  return {
    kind,
    agreed: sumOf(all.map(({ agreed }) => agreed)),
    received: sumOf(all.map(({ received }) => received)),
    overdue: sumOf(all.filter(({ overdue }) => overdue).map(({ remaining }) => remaining)),
  };
}
