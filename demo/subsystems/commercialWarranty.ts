/*
 * Carries works of a paid repair from the engineer's mark to a claim on the maker, and on to the
 * comparison with a later act. One record for each request holds the mark, the claim's version and
 * the act review, while the claims themselves stay in the world's list. Rows are worked out from
 * the request on every call, and a version is taken from them. A writer sends back the version it
 * has read and gets STALE_VERSION if things have moved since.
 */
import { AppError } from "@/model/server/errors";
import {
  commercialActReviewInputSchema,
  commercialWarrantyInputSchema,
  commercialWarrantyMarkInputSchema,
} from "@/model/warranty/commercialBodies";
import type { CommercialWarrantyData, CommercialWarrantyFieldData } from "@/model/warranty/commercialRecords";
import { canExtractCommercialWarranty, canMarkCommercialWarranty } from "@/model/warranty/commercialWarranty";
import { bodyOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { claimOf, claimRouting, shownClaim } from "./claimRecords";
import {
  type CommercialPart,
  commercialClaim,
  commercialRows,
  fillExtracted,
  matchIssue,
  reconciliationOf,
  versionOf,
} from "./commercialRecords";
import { COMMERCIAL_REPAIRS } from "./commercialSample";
import type { RequestRecord } from "./requestRecords";
import { assertMay, companyRequest, visibleRequest } from "./requestRules";

const STALE = "Работы заявки изменились. Обновите данные и сверьте выбранные строки";

/** By the requests' ids. */
function sample({ requests }: World) {
  // Needs the requests to be in the world already. The assertions hold as long as the stick repair
  // is there, with an assigned engineer and an arrival time.
  const marked = requests.find(({ title }) => title === COMMERCIAL_REPAIRS.stick.title)!;
  // Takes the last two photos and leaves out rows entitled ТО-500, so that planned maintenance
  // does not get into the mark.
  const mark = {
    photoIds: marked.photos.slice(-2).map(({ id }) => id),
    description: "Задир на штоке под уплотнением, похоже на брак хромирования.",
    rows: commercialRows(marked).filter(({ title }) => title !== "ТО-500"),
    by: marked.assignedTo!.fullName,
    at: marked.arrivedAt!,
  };
  return new Map<string, CommercialPart>([[marked.id, { mark, claimVersion: null, actReview: null }]]);
}

/** What the maker should cover of the repairs that customers pay for. */
export const commercialWarranty = subsystem(sample, (routes, world) => {
  // Stores the empty record on first use, so callers can assign to the returned object and the
  // change is kept.
  const partOf = ({ id }: RequestRecord): CommercialPart => {
    const known = world.commercialWarranty.get(id) ?? { mark: null, claimVersion: null, actReview: null };
    world.commercialWarranty.set(id, known);
    return known;
  };

  // The version comes from the very rows that are sent along, so a client that returns it proves
  // which rows it chose from.
  const fieldData = (request: RequestRecord): CommercialWarrantyFieldData => {
    const rows = commercialRows(request);
    return {
      version: versionOf(rows),
      rows,
      photos: request.photos.map(({ id }) => ({ id, uploadKey: world.photoUploads.get(id) ?? null })),
      mark: partOf(request).mark,
    };
  };

  routes.get("/requests/:id/commercial-warranty/field", (c) => c.json(fieldData(visibleRequest(world, c))));

  routes.post("/requests/:id/commercial-warranty/field", async (c) => {
    const request = companyRequest(world, c);
    const { user } = c.var;
    // A request without an assignee fails here too, since undefined equals no user's id.
    if (request.assignedTo?.id !== user.id)
      throw new AppError("NOT_ASSIGNEE", "Работы отмечает назначенный исполнитель");
    const body = await bodyOf(c, commercialWarrantyMarkInputSchema);
    const part = partOf(request);
    // The same mark once more: its first answer was lost.
    if (body.submissionId && part.mark?.submissionId === body.submissionId) return c.json(part.mark);
    // Stands after the check for repeats, so a resent mark still gets its answer when the repair
    // has left the stage where marking is allowed.
    if (!canMarkCommercialWarranty(request.type, request.status))
      throw new AppError("INVALID_TRANSITION", "Работы отмечают, пока инженер на объекте");
    const { version, rows, photos } = fieldData(request);
    if (body.version !== version) throw new AppError("STALE_VERSION", STALE);
    // A photo may be named by id or by upload key, and one without a key can match by id only.
    // Filtering the request's own photos drops unknown names and doubles: with no ids and the key
    // "local-0001", the one photo uploaded under that key remains.
    const named = photos.filter(
      ({ id, uploadKey }) =>
        body.photoIds.includes(id) || (uploadKey && body.photoUploadKeys?.includes(uploadKey)),
    );
    if (named.length === 0) throw new AppError("VALIDATION_ERROR", "Выберите фото из заявки");
    // Replaces an earlier mark whole. Row ids that the request does not have are dropped, and
    // without a submissionId a resend counts as a new mark.
    part.mark = {
      photoIds: named.map(({ id }) => id),
      description: body.description,
      rows: rows.filter(({ id }) => body.rowIds.includes(id)),
      by: user.fullName,
      at: new Date().toISOString(),
      ...(body.submissionId && { submissionId: body.submissionId }),
    };
    return c.json(part.mark);
  });

  // Gives reads and the answers to writes one shape, so a client can take the next pair of
  // versions from either. The maker is named only when the routing is READY.
  const data = (request: RequestRecord): CommercialWarrantyData => {
    const { mark, claimVersion, actReview } = partOf(request);
    const { status, recipientName } = claimRouting(request);
    const claim = claimOf(world, request);
    const rows = commercialRows(request);
    return {
      sourceVersion: versionOf(rows),
      claimVersion,
      rows,
      photos: request.photos.map(({ id }) => ({ id })),
      mark,
      issue: matchIssue(world, request),
      maker: status === "READY" ? { name: recipientName } : null,
      actNumber: request.act?.number ?? null,
      engineHours: request.equipmentHoursAtWork,
      claim: claim ? shownClaim(claim) : null,
      reconciliation: reconciliationOf(request, claim, actReview),
      actReview,
    };
  };

  routes.get("/requests/:id/commercial-warranty", (c) => {
    assertMay(c.var.user, "claim:read");
    return c.json(data(visibleRequest(world, c)));
  });

  routes.post("/requests/:id/commercial-warranty", async (c) => {
    assertMay(c.var.user, "claim:write");
    const request = companyRequest(world, c);
    const { sourceVersion, claimVersion, ...input } = await bodyOf(c, commercialWarrantyInputSchema);
    const known = data(request);
    if (!canExtractCommercialWarranty(request.type, request.status) || known.claim?.sentAt)
      throw new AppError("INVALID_TRANSITION", "Рекламация уже на другом шаге");
    // Two versions guard two things: sourceVersion the rows of the request, claimVersion the
    // draft. After a first save claimVersion goes from null to a time, so a second body that still
    // says null is refused even with unchanged rows.
    if (sourceVersion !== known.sourceVersion || claimVersion !== known.claimVersion)
      throw new AppError("STALE_VERSION", STALE);
    if (known.issue) throw new AppError("INVALID_TRANSITION", "Получатель рекламации не найден");
    const draft = claimOf(world, request);
    // A draft that exists is filled in place, so saving again adds no second claim. The number
    // passed for a new one grows with the list: 315 with five claims in it, then 316.
    if (draft) fillExtracted(request, draft, input);
    else world.claims.push(commercialClaim(world, request, 310 + world.claims.length, input));
    // Must be set before the answer is built, or the caller would get the old version and fail on
    // the next save.
    partOf(request).claimVersion = new Date().toISOString();
    return c.json(data(request));
  });

  routes.post("/requests/:id/commercial-warranty/act-review", async (c) => {
    assertMay(c.var.user, "claim:write");
    const request = companyRequest(world, c);
    const { version, note } = await bodyOf(c, commercialActReviewInputSchema);
    const { reconciliation, claim } = data(request);
    // With nothing to compare, the left side is undefined and the review is refused as well, so
    // one comparison cannot be confirmed twice.
    if (reconciliation?.version !== version)
      throw new AppError("STALE_VERSION", "Коммерческий акт изменился. Сверьте его ещё раз");
    const claimed = claim?.commercialWork?.rows ?? [];
    // Keeps the present state of the rows that the claim names. Rows that the claim lacks are left
    // out, and a claim without commercial work gives an empty list.
    partOf(request).actReview = {
      by: c.var.user.fullName,
      at: new Date().toISOString(),
      note,
      actNumber: reconciliation.current,
      actRevision: null,
      rows: commercialRows(request).filter(({ id }) => claimed.some((row) => row.id === id)),
      rowRevisions: {},
    };
    return c.json(data(request));
  });
});
