/*
 * Serves the routes by which the two companies of a deal change its price or deadline and, after
 * closing, exchange a review, a reply and a complaint. A handler first turns the caller's request
 * into the deal that both requests share, checks whose turn it is, and then edits that deal in
 * place. A proposed change waits as PENDING until the contractor withdraws it or the customer
 * decides on it, and no second one may be proposed meanwhile. Successful calls end in answer,
 * which touches both requests and returns no body.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import { EXCHANGE_LIMITS, reviewEditableUntil } from "@/model/exchange/exchange";
import type { ContractChange } from "@/model/exchange/exchangeDeals";
import { reasonSchema } from "@/model/server/bodyFields";
import { AppError } from "@/model/server/errors";
import { checkedInstant } from "@/model/server/fields";
import { bodyOf, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import { COMPANIES } from "./companies";
import { agreedPrice, agreeOn, type Deal, noteOffer } from "./deals";
import { assertMay, assertNotDone, changed, companyRequest } from "./requestRules";

const REQUEST = "/requests/:id{[0-9a-f-]+}";

/**
 * A null price or date means that this term stays as it is. With both null nothing would change,
 * so such a body is refused and the error is attached to the price.
 */
const proposalSchema = z
  .object({
    price: z.number().positive("Сумма больше нуля").max(EXCHANGE_LIMITS.MAX_PRICE).nullable(),
    plannedAt: checkedInstant.nullable(),
    comment: reasonSchema,
  })
  .refine(({ price, plannedAt }) => price !== null || plannedAt !== null, {
    path: ["price"],
    error: "Измените сумму или срок",
  });
const text = (max: number) => z.string().trim().min(1).max(max);
const reviewSchema = z.object({ rating: z.int().min(1).max(5), comment: text(1000).nullable() });

const refused = (message: string) => new AppError("INVALID_TRANSITION", message);

/** What both sides of a deal agree after the contractor was chosen, and what they say of each other in the end. */
export const dealTerms = subsystem(
  () => ({}),
  (routes, world) => {
    // Both requests point to the same deal, so the side is told by comparing objects: the caller's
    // request must be the very one stored as the contractor's. A request without a deal, or the
    // customer's own, ends as not found.
    const contractorsDeal = (c: Context<Env>): Deal => {
      const request = companyRequest(world, c);
      assertMay(c.var.user, "exchange:offer");
      if (request.deal?.contractors !== request) throw notFound("Сделка не найдена");
      return request.deal;
    };
    const customersDeal = (c: Context<Env>): Deal => {
      const request = companyRequest(world, c);
      assertMay(c.var.user, "exchange:publish");
      if (request.deal?.customers !== request) throw notFound("Сделка не найдена");
      return request.deal;
    };
    const now = () => new Date().toISOString();
    /** Both companies see the change, in new versions of their requests. */
    const answer = (c: Context<Env>, deal: Deal) => {
      changed(deal.customers, {});
      changed(deal.contractors, {});
      return c.body(null, 204);
    };

    routes.post(`${REQUEST}/contract-changes`, async (c) => {
      const body = await bodyOf(c, proposalSchema);
      const deal = contractorsDeal(c);
      assertNotDone(deal.contractors);
      // Withdrawn and decided changes stay in the list, so the status is tested, not the length.
      if (deal.changes.some(({ status }) => status === "PENDING"))
        throw refused("Прошлое изменение ещё ждёт решения");
      const id = randomUUID();
      // Stores how much of the approved additions this sum covers, under the id that acceptance
      // will look up. Without it agreeOn would subtract nothing and those additions would count
      // twice.
      noteOffer(deal, id);
      deal.changes.unshift({
        id,
        ...body,
        previousPrice: agreedPrice(deal),
        previousPlannedAt: deal.contractors.plannedAt,
        status: "PENDING",
        proposedBy: c.var.user.fullName,
        createdAt: now(),
        decidedBy: null,
        decidedAt: null,
        decisionComment: null,
      });
      return answer(c, deal);
    });

    // An unknown id gives undefined, which is refused just like a change already decided. The
    // result is the stored object itself, so callers change the deal by writing to it.
    const pending = (c: Context<Env>, deal: Deal): ContractChange => {
      const change = deal.changes.find(({ id }) => id === c.req.param("changeId"));
      if (change?.status !== "PENDING") throw refused("Изменение уже решено или отозвано");
      return change;
    };
    const decide = (c: Context<Env>, status: ContractChange["status"], comment: string | null = null) => {
      const deal = customersDeal(c);
      const change = pending(c, deal);
      const decisionComment = comment;
      Object.assign(change, { status, decidedBy: c.var.user.fullName, decidedAt: now(), decisionComment });
      return { deal, change };
    };

    routes.delete(`${REQUEST}/contract-changes/:changeId`, (c) => {
      const deal = contractorsDeal(c);
      // The decision fields stay null, since the customer decided nothing.
      pending(c, deal).status = "WITHDRAWN";
      return answer(c, deal);
    });

    routes.post(`${REQUEST}/contract-changes/:changeId/accept`, (c) => {
      const { deal, change } = decide(c, "ACCEPTED");
      // With additions of 20 000 approved before an offer of 130 000, the deal's own price becomes
      // 110 000. If 5 000 more is approved before acceptance, agreedPrice then gives 135 000.
      if (change.price !== null) agreeOn(deal, change.id, change.price);
      if (change.plannedAt) {
        // Each request keeps its own planned date, so both must be set or the sides would show
        // different deadlines.
        for (const side of [deal.contractors, deal.customers]) side.plannedAt = change.plannedAt;
      }
      return answer(c, deal);
    });

    routes.post(`${REQUEST}/contract-changes/:changeId/reject`, async (c) => {
      // The body is read before decide, so an invalid one leaves the change pending.
      const { comment } = await bodyOf(c, z.object({ comment: text(1000).nullable() }));
      return answer(c, decide(c, "REJECTED", comment).deal);
    });

    routes.post(`${REQUEST}/review`, async (c) => {
      const body = await bodyOf(c, reviewSchema);
      const deal = customersDeal(c);
      // The customer's own request must be closed; the contractor closing his is not enough.
      if (deal.customers.status !== "CLOSED" || deal.review)
        throw refused("Отзыв оставляют один раз, после закрытия");
      // One instant serves both fields, so the editing period counts exactly from the creation
      // time.
      const createdAt = now();
      deal.review = {
        id: randomUUID(),
        ...body,
        customer: COMPANIES[deal.customers.company].name,
        createdAt,
        editableUntil: reviewEditableUntil(createdAt).toISOString(),
        reply: null,
        repliedAt: null,
        hidden: null,
      };
      return answer(c, deal);
    });

    const reviewed = (deal: Deal) => {
      if (!deal.review) throw notFound("Отзыва ещё нет");
      return deal.review;
    };

    routes.patch(`${REQUEST}/review`, async (c) => {
      const body = await bodyOf(c, reviewSchema);
      const deal = customersDeal(c);
      Object.assign(reviewed(deal), body);
      return answer(c, deal);
    });

    routes.post(`${REQUEST}/review/reply`, async (c) => {
      const { reply } = await bodyOf(c, z.object({ reply: text(1000) }));
      const deal = contractorsDeal(c);
      if (reviewed(deal).reply) throw refused("Ответ уже опубликован");
      Object.assign(reviewed(deal), { reply, repliedAt: now() });
      return answer(c, deal);
    });

    routes.post(`${REQUEST}/review/complaint`, async (c) => {
      const { reason } = await bodyOf(c, z.object({ reason: reasonSchema }));
      const deal = contractorsDeal(c);
      // Called only for its check: without a review there is nothing to complain about. A
      // complaint that is no longer open is replaced by the new one.
      reviewed(deal);
      if (deal.complaint?.status === "OPEN") throw refused("Жалоба уже на рассмотрении");
      deal.complaint = {
        id: randomUUID(),
        status: "OPEN",
        reason,
        createdAt: now(),
        decidedAt: null,
        decisionComment: null,
      };
      return answer(c, deal);
    });
  },
);
