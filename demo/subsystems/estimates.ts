/*
 * Keeps the estimates of the demo in memory and compares the approved one with what was done.
 * Estimates are filed under the number of the customer's request, so both companies read and
 * change the same records. One starts as SENT and ends as REVISED, APPROVED or REJECTED, and only
 * a SENT one can be revised or decided on. Once the works are completed, the approved estimate is
 * set against the reported hours and parts, row by row. Decisions on those rows live in a map of
 * their own, because the rows are computed anew for each answer.
 */
import { createHash, randomUUID } from "node:crypto";
import type { Context } from "hono";
import { type EstimateActLine, estimateActualLine, reconcileEstimateLines } from "@/estimates/actComparison";
import {
  type Estimate,
  type EstimateInput,
  estimateOptionRevisionSchema,
  estimateOptionsSchema,
  estimateSchema,
  refreshEstimateSchema,
  rejectEstimateSchema,
} from "@/estimates/estimateRecords";
import { canApproveEstimate } from "@/estimates/estimateRules";
import { estimateLineTotal, estimateTotals } from "@/estimates/estimateTotals";
import type { EstimateActReconciliation } from "@/estimates/reconciliation/reconciliationRules";
import { round2 } from "@/model/money/rounding";
import { estimateActDecisionInputSchema } from "@/model/requests/reviewBodies";
import { AppError } from "@/model/server/errors";
import { bodyOf, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { actTotal } from "./actTotals";
import { COMPANIES } from "./companies";
import { agreeOn, noteOffer } from "./deals";
import type { RequestRecord } from "./requestRecords";
import { assertMay, assertNotDone, changed, may, visibleRequest } from "./requestRules";

/** An estimate with the number of the customer's request that it is for. */
type Stored = Estimate & { deal: string };

/** Both sides of a deal look at the same estimates. */
const dealOf = ({ number, source }: RequestRecord) => source?.number ?? number;

/**
 * Works out the totals from the lines, so callers pass lines without them. The fields of `from`
 * are spread last and win over the defaults, which is how the samples get their status and date
 * and how options get theirs. An estimate with no contractor counts as external.
 */
function newEstimate(
  input: EstimateInput,
  from: Pick<Stored, "deal" | "contractor"> & Partial<Stored>,
): Stored {
  // The defaults stand in only for absent fields. There is none for the VAT rate, which goes on as
  // it came.
  const { lines, vatRate, comment = null, validUntil = null } = input;
  return {
    id: randomUUID(),
    status: "SENT",
    expired: false,
    total: estimateTotals(lines, vatRate).total,
    vatRate,
    lines: lines.map((line) => ({ ...line, total: estimateLineTotal(line) })),
    comment,
    validUntil,
    createdAt: new Date().toISOString(),
    external: from.contractor === null,
    option: null,
    refreshRequestedAt: null,
    refreshRequestNote: null,
    ...from,
  };
}

const { id, name } = COMPANIES.service;

/**
 * The lines make 6 × 2500 + 84 520 + 4 × 120 = 100 000, so the total with 22% VAT is 122 000.
 */
const DONE: EstimateInput = {
  lines: [
    { kind: "WORK", name: "Замена гидромотора", hours: 6, rate: 2500 },
    { kind: "PART", name: "Гидромотор", article: "ГМ-112", quantity: 1, unit: "шт", price: 84_520 },
    { kind: "PART", name: "Кольцо уплотнительное", quantity: 4, unit: "шт", price: 120 },
  ],
  vatRate: 22,
};
/** Agreed on before the engineer found more to do. */
const UNDER_WAY: EstimateInput = {
  lines: [{ kind: "WORK", name: "Промывка радиатора", hours: 3, rate: 2500 }],
  vatRate: 22,
};

/**
 * Files two approved estimates under the numbers of the requests found here, without going through
 * `dealOf`. That holds only for requests without a source, so the customer's side of the deal has
 * to be the one found. The titles must match those of the sample requests exactly, or reading the
 * number fails at start.
 */
function sample({ requests }: World) {
  const closed = requests.find(({ title, contractor }) => contractor && title === "Ремонт гидромотора хода")!;
  const createdAt = closed.acceptedAt ?? closed.createdAt;
  const approved = newEstimate(DONE, {
    deal: closed.number,
    contractor: { id, name },
    createdAt,
    status: "APPROVED",
  });
  const working = requests.find(({ title }) => title === "Греется двигатель бульдозера")!;
  const agreed = newEstimate(UNDER_WAY, {
    deal: working.number,
    contractor: { id, name },
    createdAt: working.acceptedAt ?? working.createdAt,
    status: "APPROVED",
  });
  return {
    estimates: [approved, agreed],
    /** What was decided on the rows of the acts. */
    decisions: new Map<string, NonNullable<EstimateActReconciliation["rows"][number]["decision"]>>(),
  };
}

/** Those of a deal are reported and priced by the contractor. */
const worksOf = (request: RequestRecord) => request.deal?.contractors ?? request;

/** What is reported of the planned works, whose hours stand all together, and of the parts. The act has the prices. */
const actLines = (planned: readonly EstimateActLine[], { parts, act }: RequestRecord): EstimateActLine[] => [
  ...planned.filter(({ kind }) => kind === "WORK").map((line) => ({ ...line, quantity: null, total: null })),
  ...parts.map(({ name, article, unit, quantity, unitPrice }) => ({
    kind: "PART" as const,
    name,
    article,
    unit,
    quantity,
    total: !act || unitPrice == null ? null : round2(quantity * unitPrice),
  })),
];

/**
 * Brings both kinds of line to one shape: work is measured in hours, parts in their own unit.
 * Additions that are not approved are left out.
 */
const approvedAdditions = ({ additions }: RequestRecord): EstimateActReconciliation["additions"] =>
  additions
    .filter(({ status }) => status === "APPROVED")
    .map(({ seq, reason, lines }) => ({
      seq,
      reason,
      lines: lines.map((line) =>
        line.kind === "WORK"
          ? { name: line.name, unit: "ч", quantity: line.hours, total: line.total }
          : { name: line.name, unit: line.unit, quantity: line.quantity, total: line.total },
      ),
    }));

/** What the works of a deal will cost, and what the act makes of it. */
export const estimates = subsystem(sample, (routes, world) => {
  const data = world.estimates;
  // The deal number is for filing only and is taken off before an estimate goes into an answer.
  const shown = ({ deal: _, ...estimate }: Stored): Estimate => estimate;
  const ofDeal = (deal: string) => data.estimates.filter((estimate) => estimate.deal === deal);

  // Looks for the customer's request, as its number is what the estimate is filed under. Gives
  // undefined where no exchange deal was made, and callers then skip the deal's own bookkeeping.
  const exchangeDeal = (estimate: Stored) =>
    world.requests.find(({ number }) => number === estimate.deal)?.deal;

  // Puts new estimates in front, so every list filtered from the store has the latest first.
  // Options made together keep their order among themselves.
  const keep = (made: Stored[]) => {
    data.estimates.unshift(...made);
    for (const estimate of made) {
      const deal = exchangeDeal(estimate);
      if (deal) noteOffer(deal, estimate.id);
    }
  };
  // Older estimates are revised before the new ones are stored. The other way round, the new ones,
  // which are SENT too, would be marked REVISED at once. All of `made` must belong to one deal and
  // there must be at least one, as the deal is read from the first.
  const sendNew = (made: Stored[]) => {
    for (const older of ofDeal(made[0]!.deal)) if (older.status === "SENT") older.status = "REVISED";
    keep(made);
  };
  // Tells the two sides apart by `source`: a request that has one is the contractor's and needs
  // the right to write estimates. Without one, the customer enters an estimate on its own request,
  // which needs the right to approve, and the contractor stays null. Either way, the works must
  // not be done yet, and for a deal that is judged by the contractor's request.
  const senderOf = (c: Context<Env>) => {
    const request = visibleRequest(world, c);
    const { company } = c.var.user;
    assertMay(c.var.user, request.source ? "estimate:write" : "estimate:approve");
    assertNotDone(worksOf(request));
    const contractor = request.source && { id: COMPANIES[company].id, name: COMPANIES[company].name };
    return { deal: dealOf(request), contractor };
  };

  routes.get("/requests/:id/estimates", (c) => c.json(ofDeal(dealOf(visibleRequest(world, c))).map(shown)));

  routes.post("/requests/:id/estimates", async (c) => {
    // The body is read first, so a malformed one is refused before the rights of the sender are
    // looked at.
    const made = newEstimate(await bodyOf(c, estimateSchema), senderOf(c));
    sendNew([made]);
    return c.json(shown(made), 201);
  });

  routes.post("/requests/:id/estimate-options", async (c) => {
    const { options } = await bodyOf(c, estimateOptionsSchema);
    const sender = senderOf(c);
    // What is left of an option after its name and terms are taken out is a plain estimate. The
    // sender is worked out once, so all options share a deal. They stay SENT side by side until
    // one is approved.
    const made = options.map(({ name, leadDays, warrantyMonths, ...input }) =>
      newEstimate(input, { ...sender, option: { name, leadDays, warrantyMonths } }),
    );
    sendNew(made);
    return c.json(made.map(shown), 201);
  });

  // Guards each change to an existing estimate: an unknown id is not found, and one that is no
  // longer SENT is an invalid transition.
  const openEstimate = (estimateId: string | undefined) => {
    const estimate = data.estimates.find((known) => known.id === estimateId);
    if (!estimate) throw notFound("Смета не найдена");
    if (estimate.status !== "SENT")
      throw new AppError("INVALID_TRANSITION", "По этой смете уже есть решение");
    return estimate;
  };

  routes.post("/requests/:id/estimate-options/:estimateId/revise", async (c) => {
    const { prices, leadDays, warrantyMonths, validUntil } = await bodyOf(c, estimateOptionRevisionSchema);
    const older = openEstimate(c.req.param("estimateId"));
    // Prices are matched to the lines by position, and a line with no price at its index gets 0.
    // The old line totals are dropped because `newEstimate` works them out again.
    const lines = older.lines.map(({ total: _, ...line }, index) => {
      const price = prices[index] ?? 0;
      return line.kind === "WORK" ? { ...line, rate: price } : { ...line, price };
    });
    const option = { name: older.option?.name ?? "", leadDays, warrantyMonths };
    // Of `older`, only the VAT rate and the comment get through, since `newEstimate` picks out the
    // input fields it knows; the old id and status do not carry over. `senderOf` may still refuse
    // here, and nothing has been changed by then.
    const made = newEstimate(
      { ...older, lines, validUntil },
      { ...senderOf(c), option, replacesOptionId: older.id },
    );
    // Only the replaced option is revised. `sendNew` would do the same to the sibling options,
    // which must stay open for the customer to choose from.
    older.status = "REVISED";
    keep([made]);
    return c.json(shown(made), 201);
  });

  const toDecide = (c: Context<Env>) => {
    assertMay(c.var.user, "estimate:approve");
    return openEstimate(c.req.param("estimateId"));
  };

  routes.post("/estimates/:estimateId/approve", (c) => {
    const estimate = toDecide(c);
    const { role, company } = c.var.user;
    // The limit belongs to the approver's company and is held against the total of the estimate.
    // The check comes before any change, so a refusal leaves the estimate SENT.
    if (!canApproveEstimate(role, estimate.total, world.companies[company].estimateApprovalLimit)) {
      throw new AppError("FORBIDDEN", "Смета дороже вашего лимита");
    }
    estimate.status = "APPROVED";
    const deal = exchangeDeal(estimate);
    if (deal) agreeOn(deal, estimate.id, estimate.total);
    // The approved estimate is no longer SENT at this point, so the loop passes over it and
    // rejects only the alternatives still open.
    for (const other of ofDeal(estimate.deal)) {
      if (other.status === "SENT")
        Object.assign(other, { status: "REJECTED", rejectReason: "Выбран другой вариант" });
    }
    return c.json(shown(estimate));
  });

  routes.post("/estimates/:estimateId/reject", async (c) => {
    const { reason } = await bodyOf(c, rejectEstimateSchema);
    // Object.assign changes the stored record itself and returns it, so the answer shows what was
    // saved.
    return c.json(shown(Object.assign(toDecide(c), { status: "REJECTED" as const, rejectReason: reason })));
  });

  routes.post("/estimates/:estimateId/request-refresh", async (c) => {
    const { note, lineNotes } = await bodyOf(c, refreshEstimateSchema);
    // The status stays SENT, so an estimate whose refresh was asked for can still be approved or
    // rejected. An empty note is kept as null.
    const asked = { refreshRequestNote: note || null, refreshLineNotes: lineNotes };
    return c.json(
      shown(Object.assign(toDecide(c), { refreshRequestedAt: new Date().toISOString(), ...asked })),
    );
  });

  // Gives null until the works are completed and an estimate is approved. Either side may ask: the
  // deal number leads to the shared estimate and `worksOf` to the contractor's report, so both see
  // the same figures and the same updatedAt.
  const reconciliationOf = (c: Context<Env>): EstimateActReconciliation | null => {
    const request = visibleRequest(world, c);
    const deal = dealOf(request);
    const approved = ofDeal(deal).find(({ status }) => status === "APPROVED");
    if (request.completedAt === null || !approved) return null;
    const works = worksOf(request);
    const external = request.agreement?.external ?? false;
    const planned = approved.lines.map(estimateActualLine);
    // Counts work lines only. The engineer reports one figure for all works, so hours are compared
    // as a sum: 3 planned against 4 reported is uneven.
    const plannedHours = planned.reduce(
      (sum, { kind, quantity }) => sum + (kind === "WORK" ? (quantity ?? 0) : 0),
      0,
    );
    const actualHours = works.engineerHours ?? 0;
    const actualTotal = actTotal(request);
    // An external estimate is compared by its totals and hours only, without rows.
    const rows = external ? [] : reconcileEstimateLines(planned, actLines(planned, works), false);
    // The delta is null as long as the act has no total; after that it is positive when the works
    // cost more than was approved, as 13 420 − 9150 = 4270.
    return {
      updatedAt: works.updatedAt,
      approvedTotal: approved.total,
      actualTotal,
      delta: actualTotal === null ? null : round2(actualTotal - approved.total),
      external,
      labor: { uneven: plannedHours !== actualHours, plannedHours, actualHours },
      totalDecision: null,
      rows: rows.map((row) => {
        // Built from the deal and the label of the row, so the key comes out the same for both
        // companies and on each computation, and a stored decision is found again. Rows of one
        // deal with equal labels share a decision.
        const key = createHash("sha256")
          .update(deal + row.label)
          .digest("hex");
        // A row that matches the estimate leaves nothing to decide, so it offers no key.
        const decisionKey = row.status === "SAME" ? null : key;
        return { ...row, decisionKey, decision: data.decisions.get(key) ?? null };
      }),
      additions: approvedAdditions(request),
      canDecide: may(c.var.user, "estimate:approve"),
      canReturn: true,
    };
  };

  routes.get("/requests/:id/estimate-reconciliation", (c) => c.json(reconciliationOf(c)));

  routes.post("/requests/:id/estimate-reconciliation/decisions", async (c) => {
    const { key, decision, comment } = await bodyOf(c, estimateActDecisionInputSchema);
    assertMay(c.var.user, "estimate:approve");
    // The sender must name the updatedAt of the works on which the decision was based; if they
    // have changed since, the rows may differ too.
    if (reconciliationOf(c)?.updatedAt !== c.req.header("If-Match")) {
      throw new AppError("STALE_VERSION", "Сверку уже изменили. Проверьте строки и повторите");
    }
    data.decisions.set(key, { decision, comment });
    // No field of the works changes, but the decision is still recorded as a change to them,
    // because their updatedAt serves as the version of the reconciliation. The test expects a
    // second decision with the earlier version to be refused.
    changed(worksOf(visibleRequest(world, c)), {});
    return c.json(reconciliationOf(c));
  });
});
