/*
 * Works out what waits for a user's decision from the requests, estimates, part quotes and act
 * revisions that the world already holds, instead of keeping a list of waiting items. Only the
 * deadline and the delegate of a decision are stored, under the id of the waiting item. Reading
 * the queue and scheduling an item share the same derivation, so a decision can be scheduled only
 * while it still waits for that user. Requests are narrowed by visibility and working branch
 * first, and by the user's rights afterwards.
 */
import { canApproveEstimate } from "@/estimates/estimateRules";
import type { ApprovalItem, ApprovalQueue, WaitingRevision } from "@/finance/approvals/approvalRecords";
import { canUseApprovalQueue } from "@/finance/roleGates";
import { approvalKindSchema, approvalScheduleSchema } from "@/model/finance/approvals";
import { AppError } from "@/model/server/errors";
import { todayIso } from "@/model/staff/credentials";
import { daysBetweenIso } from "@/model/time/daySpans";
import { bodyOf, checked, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES } from "./companies";
import { isCancelled } from "./deals";
import { inWorkingBranch } from "./fleetCovers";
import { machineBranch } from "./fleetDay";
import { offerFor } from "./quoteViews";
import type { RequestRecord } from "./requestRecords";
import { canSee, detailFor, may } from "./requestRules";
import type { Person } from "./users";

type Schedule = NonNullable<ApprovalItem["schedule"]>;
/**
 * The fields that depend on the kind of decision. What comes from the request, and the schedule,
 * is joined on in itemsOf.
 */
type Waiting = Pick<ApprovalItem, "id" | "kind" | "blockedWork" | "amount" | "waitingSince">;

/** What of a request waits for this user's own decision. */
function waitingOf(world: World, user: Person, request: RequestRecord): Waiting[] {
  if (isCancelled(request)) return [];
  const { id, number, additions, additionTerms, completedAt, deal } = request;
  // A fleet owner needs the right to approve estimates, a company of another mode the right to
  // publish on the exchange. Once additionTerms is set, no addition waits, whatever the right.
  const buysOnExchange = COMPANIES[user.company].mode !== "FLEET_OWNER";
  const paysFor =
    additionTerms === null && may(user, buysOnExchange ? "exchange:publish" : "estimate:approve");
  const extra = additions
    .filter(({ status, priced, sentAt }) => paysFor && status === "PENDING" && priced && sentAt)
    .map(
      (addition): Waiting => ({
        id: addition.id,
        kind: "ADDITION",
        blockedWork: addition.reason,
        amount: addition.total,
        waitingSince: addition.sentAt ?? addition.createdAt,
      }),
    );
  // Whether the user may close is read from the transitions that detailFor offers him, so no
  // second rule for closing has to be kept in step here. The item bears the request's own id, as a
  // request has one closing.
  const accepts = detailFor(user, request).availableTransitions.includes("CLOSE");
  const works: Waiting[] =
    accepts && completedAt
      ? [{ id, kind: "ACT", blockedWork: "Закрытие заявки и акт", amount: null, waitingSince: completedAt }]
      : [];
  // Estimates and parts need the right to approve. Without it, additions and closing can still
  // wait, for example for a user whose right is to publish on the exchange.
  if (!may(user, "estimate:approve")) return [...extra, ...works];

  // Its customer's requests are named by the number that their estimates are for.
  const { estimateApprovalLimit } = world.companies[user.company];
  // Role, total and the company's limit are weighed together, so two people of one company can
  // have different queues.
  const estimates = world.estimates.estimates
    .filter(
      ({ deal, status, total }) =>
        deal === number && status === "SENT" && canApproveEstimate(user.role, total, estimateApprovalLimit),
    )
    .map(
      (estimate): Waiting => ({
        id: estimate.id,
        kind: "ESTIMATE",
        blockedWork: "Начало ремонта",
        amount: estimate.total,
        waitingSince: estimate.createdAt,
      }),
    );
  // A quote belongs to the contractor's side of the deal, while the approval is the customer's.
  // Hence the request must be the deal's customer side, and the quote is matched by the
  // contractor's id. Without a deal nothing matches.
  const parts = world.partQuotes.list
    .filter(
      ({ requestId, customer }) =>
        deal?.customers === request && requestId === deal.contractors.id && customer?.approval === "PENDING",
    )
    .map((quote): Waiting => {
      // The amount is the total of the recommended offer, or null when no offer has the
      // recommended id.
      const advised = quote.offers.find((offer) => offer.id === quote.recommendedOfferId);
      return {
        id: quote.id,
        kind: "PARTS",
        blockedWork: `Заказ запчастей ${quote.number}`,
        amount: advised ? offerFor(world, quote, advised).total : null,
        waitingSince: quote.createdAt,
      };
    });
  return [...estimates, ...extra, ...parts, ...works];
}

/** The decisions that wait for somebody of a company. */
export const approvals = subsystem(
  () => new Map<string, { deadline: string | null; delegate: Schedule["delegate"] }>(),
  (routes, world) => {
    const seenBy = (user: Person) =>
      world.requests.filter(
        (request) =>
          canSee(user, request) && inWorkingBranch(world, user, machineBranch(world, request.equipment.id)),
      );
    const itemsOf = (user: Person): ApprovalItem[] =>
      seenBy(user)
        .flatMap((request) =>
          waitingOf(world, user, request).map((waiting): ApprovalItem => {
            // Nothing here removes an entry once its decision is made; it just finds no waiting
            // item to join. A deadline of today is not overdue yet, because the comparison is
            // strict.
            const schedule = world.approvals.get(waiting.id);
            return {
              ...waiting,
              requestId: request.id,
              requestNumber: request.number,
              title: request.title,
              dueOn: request.plannedAt?.slice(0, 10) ?? null,
              schedule: schedule
                ? {
                    ...schedule,
                    overdue: !!schedule.deadline && schedule.deadline < todayIso(),
                    delegatedToMe: schedule.delegate?.id === user.id,
                  }
                : null,
            };
          }),
        )
        .sort((a, b) => (a.dueOn ?? "9").localeCompare(b.dueOn ?? "9"));

    // Unlike the items, revisions are listed for both sides of a deal, but only to those who may
    // close requests.
    const revisionsOf = (user: Person): WaitingRevision[] =>
      seenBy(user)
        .filter(() => may(user, "request:close"))
        .flatMap((request) => {
          const act = request.deal?.contractors.act;
          const known = world.actRevisions.revisions.get(request.deal?.contractors.id ?? "") ?? [];
          return known
            .filter(({ status }) => status === "PENDING")
            .map((revision): WaitingRevision => {
              const { id, seq, beforeTotal, afterTotal, dueOn } = revision;
              // The contractor's own request makes the revision outbound: he waits for an answer
              // and may send one reminder, until remindedAt is set.
              const outbound = request.deal?.contractors === request;
              const waitingSince = world.actRevisions.proposedAt.get(id) ?? request.updatedAt;
              return {
                id,
                seq,
                beforeTotal,
                afterTotal,
                dueOn,
                outbound,
                waitingSince,
                requestId: request.id,
                requestNumber: request.number,
                title: request.title,
                actNumber: act?.number ?? "",
                waitingDays: daysBetweenIso(waitingSince.slice(0, 10), todayIso()),
                overdue: !!dueOn && dueOn < todayIso(),
                canRemind: outbound && !revision.remindedAt,
              };
            });
        });

    const assertDecides = ({ role, company }: Person) => {
      if (!canUseApprovalQueue(role, COMPANIES[company].mode))
        throw new AppError("FORBIDDEN", "Решения принимают другие");
    };

    routes.get("/approvals", (c) => {
      const { user } = c.var;
      assertDecides(user);
      // The same gate as for the queue itself, so whoever is offered as a delegate can also open
      // the queue.
      const delegates = world.users
        .filter(
          ({ company, role }) =>
            company === user.company && canUseApprovalQueue(role, COMPANIES[company].mode),
        )
        .map(({ id, fullName: name }) => ({ id, name }));
      return c.json({
        items: itemsOf(user),
        hasMore: false,
        actRevisions: revisionsOf(user),
        delegates,
      } satisfies ApprovalQueue);
    });

    routes.put("/approvals/:kind/:id/schedule", async (c) => {
      assertDecides(c.var.user);
      const kind = checked(approvalKindSchema, c.req.param("kind"));
      // The search runs over the caller's own queue, so a decision that is already made and one
      // that waits for somebody else get the same answer.
      const item = itemsOf(c.var.user).find((one) => one.kind === kind && one.id === c.req.param("id"));
      if (!item) throw notFound("Решение уже принято");
      const { deadline, delegate } = await bodyOf(c, approvalScheduleSchema);
      const deputy = world.users.find(({ id }) => id === delegate?.id);
      // The entry is replaced whole: a body without a delegate clears the former one. The name is
      // taken from the user's record, and an id that no user has leaves the delegate null.
      world.approvals.set(item.id, {
        deadline,
        delegate: delegate && deputy ? { ...delegate, name: deputy.fullName } : null,
      });
      return c.body(null, 204);
    });
  },
);
