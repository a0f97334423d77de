/*
 * Handles finished commercial repairs whose claim can't go out because the maker or the serial
 * number is unknown. The shared map goes from a request's id to its review, with null for one that
 * nobody has taken up. The service either assigns the review to a colleague or asks the factory,
 * which then sees it in its own list and answers. Both write through the same route, and each
 * write must name the current version and leaves a new one.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { can } from "@/model/account/rights";
import { AppError } from "@/model/server/errors";
import {
  type CommercialMatchReview,
  commercialMatchReviewInputSchema,
} from "@/model/warranty/commercialBodies";
import type {
  CommercialAttentionItem,
  CommercialMatchData,
  FactoryMatchReviewItem,
} from "@/model/warranty/commercialRecords";
import { canExtractCommercialWarranty } from "@/model/warranty/commercialWarranty";
import { bodyOf, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { matchIssue } from "./commercialRecords";
import { COMPANIES } from "./companies";
import { photoAnswer } from "./photos";
import type { RequestRecord } from "./requestRecords";
import { assertMay, companyRequest } from "./requestRules";

const MATCH = "/commercial-warranty/attention/:id";

/** Whose warranty part waits for the machine to be found: one request of each kind of trouble. */
function sample(world: World) {
  const done = world.requests.filter(
    ({ company, type, status }) => company === "service" && canExtractCommercialWarranty(type, status),
  );
  // Takes the first request found for each trouble. A trouble that no request has adds nothing, so
  // the map may start with fewer than two entries.
  const unclear = ["NO_SERIAL", "NO_MANUFACTURER"].flatMap(
    (issue) => done.find((request) => matchIssue(world, request) === issue) ?? [],
  );
  return new Map<string, CommercialMatchReview | null>(unclear.map(({ id }) => [id, null]));
}

/** Which machine of a factory is the one that a service has repaired. */
export const commercialMatches = subsystem(sample, (routes, world) => {
  // The cast holds only for ids of existing requests. The keys of the map come from such requests,
  // so callers pass a key or an id already looked up.
  const requestOf = (id: string) => world.requests.find((request) => request.id === id) as RequestRecord;
  // The maker is read from the request, but the serial number from the company's equipment, so a
  // number entered there later is picked up.
  const machineOf = ({ equipment }: RequestRecord) => ({
    manufacturer: equipment.manufacturer,
    serialNumber: world.equipment.find(({ id }) => id === equipment.id)?.serialNumber ?? null,
  });

  routes.get("/commercial-warranty/attention", (c) => {
    const { user } = c.var;
    assertMay(user, "claim:read");
    const items = [...world.commercialMatches].flatMap(([id, review]): CommercialAttentionItem[] => {
      const request = requestOf(id);
      const issue = matchIssue(world, request);
      // The trouble is worked out anew at each call. Once the serial number is known, the request
      // leaves the list, though its entry stays in the map.
      if (request.company !== user.company || !issue) return [];
      const { number, equipment } = request;
      return [{ requestId: id, number, issue, equipmentId: equipment.id, ...machineOf(request), review }];
    });
    return c.json(items);
  });

  routes.get(MATCH, (c) => {
    assertMay(c.var.user, "claim:write");
    const request = companyRequest(world, c);
    const { company } = request;
    // Offers as assignees the colleagues whose role may write claims under the company's mode.
    const staff = world.users.filter(
      (user) => user.company === company && can(user.role, "claim:write", COMPANIES[company].mode),
    );
    return c.json({
      review: world.commercialMatches.get(request.id) ?? null,
      staff: staff.map(({ id, fullName }) => ({ id, name: fullName })),
      photoIds: request.photos.map(({ id }) => id),
      canAskFactory: matchIssue(world, request) !== "NO_MANUFACTURER",
    } satisfies CommercialMatchData);
  });

  /** What the factory is asked, by the call's request. */
  const askedOf = (c: Context<Env>): CommercialMatchReview => {
    const review = world.commercialMatches.get(c.req.param("id") ?? "");
    // A review kept inside the service has no factory id, and one sent to another factory has a
    // different one. Both look the same to the caller as no review at all.
    if (!review?.factoryId || review.factoryId !== COMPANIES[c.var.user.company].id)
      throw notFound("Запрос на проверку не найден");
    return review;
  };

  routes.post(MATCH, async (c) => {
    const { user } = c.var;
    const body = await bodyOf(c, commercialMatchReviewInputSchema);
    const isAnswer = body.action === "ANSWER_FACTORY";
    assertMay(user, isAnswer ? "claim:decide" : "claim:write");
    // The factory doesn't own the request, so a lookup by its company wouldn't fit; for an answer,
    // askedOf checks instead that the review was sent to this factory. The service goes through
    // its own request.
    const id = isAnswer ? c.req.param("id") : companyRequest(world, c).id;
    const review = isAnswer ? askedOf(c) : world.commercialMatches.get(id);
    // A request without a review has the version null, and the first step must send null too. The
    // check and the write below run without waiting in between, so of two calls with the same
    // version only the first gets through.
    if (body.version !== (review?.version ?? null))
      throw new AppError("STALE_VERSION", "Разбор изменился. Проверьте его ещё раз");
    const version = randomUUID();
    if (body.action === "ANSWER_FACTORY") {
      const answered = { version, status: "FACTORY_REPLIED", answer: body.note } as const;
      // The rest of the review is kept, including the factory id, so the answered question stays
      // in the factory's list. The new version makes the one that the service last saw stale.
      world.commercialMatches.set(id, { ...(review as CommercialMatchReview), ...answered });
      return c.json({});
    }
    const { action, assigneeId, photoId, note } = body;
    // The assignee must belong to the user's company; an id from elsewhere is treated as unknown.
    const assignee = world.users.find((one) => one.id === assigneeId && one.company === user.company);
    if (!assignee) throw notFound("Сотрудник не найден");
    const isAsked = action === "ASK_FACTORY";
    // The factory identifies the machine from the picture, so asking it requires one. An internal
    // review can go without.
    if (isAsked && !photoId) throw new AppError("VALIDATION_ERROR", "Выберите фото таблички");
    // The review is replaced as a whole: an earlier answer is lost, and a step back to internal
    // review clears the factory id, which takes the question off the factory's list. The maker and
    // serial number are copied as they stand now, and the factory sees this copy.
    world.commercialMatches.set(id, {
      version,
      status: isAsked ? "AWAITING_FACTORY" : "IN_REVIEW",
      assignee: { id: assignee.id, name: assignee.fullName },
      photoId,
      note,
      answer: null,
      factoryId: isAsked ? COMPANIES.factory.id : null,
      ...machineOf(requestOf(id)),
    });
    return c.json({});
  });

  routes.get("/commercial-warranty/factory-reviews", (c) => {
    const { user } = c.var;
    assertMay(user, "claim:read");
    const asked = [...world.commercialMatches].flatMap(([requestId, review]): FactoryMatchReviewItem[] => {
      // Leaves out requests without a review and those that were not sent to the user's company.
      if (!review || review.factoryId !== COMPANIES[user.company].id) return [];
      const { version, manufacturer, serialNumber, note, photoId, answer } = review;
      const { number } = requestOf(requestId);
      const machine = { number, manufacturer, serialNumber };
      return [{ requestId, version, ...machine, note, hasPhoto: photoId !== null, answer }];
    });
    return c.json(asked);
  });

  routes.get("/commercial-warranty/factory-reviews/:id/photo", (c) =>
    photoAnswer(world, askedOf(c).photoId ?? ""),
  );
});
