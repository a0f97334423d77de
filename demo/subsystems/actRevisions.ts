/*
 * Lets the contractor of a deal propose new amounts for the rows of an issued act, and the
 * customer approve or reject them. The contractor first reads a basis, whose hash has to come back
 * with the proposal, so that amounts which moved in between are noticed. A proposal waits as
 * PENDING until it is decided or withdrawn. Approval writes the new amounts into deal.issued, from
 * which the act's total is summed, so that total follows at once.
 */
import { createHash, randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import type { ActRevision, ActRevisionBasis } from "@/exchange/revisions/revisionRecords";
import {
  type ActRevisionRow,
  actRevisionDecisionSchema,
  actRevisionDraftRows,
  actRevisionProposalSchema,
} from "@/model/requests/actParts";
import { AppError } from "@/model/server/errors";
import { EMPTY_PDF } from "../emptyPdf";
import { bodyOf, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import { agreedRows, totalOf } from "./actTotals";
import type { Deal } from "./deals";
import { assertMay, companyRequest, visibleRequest } from "./requestRules";

const REVISIONS = "/requests/:id{[0-9a-f-]+}/repair-record/act-revisions";

const sample = () => ({
  /** By the contractor's request, the newest first. */
  revisions: new Map<string, ActRevision[]>(),
  /** By the revisions' own ids. */
  proposedAt: new Map<string, string>(),
  /** What was agreed on when they were proposed. */
  agreed: new Map<string, ActRevisionRow[]>(),
});

/**
 * A row that is missing counts as 0, so an addition approved after the act was issued differs from
 * the act by its whole amount.
 */
const amountIn = (rows: readonly ActRevisionRow[], wanted: string) =>
  rows.find(({ key }) => key === wanted)?.amount ?? 0;

/**
 * A Map keeps a repeated key at its first place but with its last value. Corrected rows therefore
 * stay where they were in the act, and rows with new keys go to the end.
 */
const withNewer = (rows: readonly ActRevisionRow[], newer: readonly ActRevisionRow[]) => [
  ...new Map([...rows, ...newer].map((row) => [row.key, row])).values(),
];

/** Corrections of issued acts. */
export const actRevisions = subsystem(sample, (routes, world) => {
  // The empty list is stored on first use, because the proposal route adds to the returned array
  // itself. The contractor's request is the key for both sides, so they share one list.
  const listOf = ({ contractors }: Deal): ActRevision[] => {
    const known = world.actRevisions.revisions.get(contractors.id) ?? [];
    world.actRevisions.revisions.set(contractors.id, known);
    return known;
  };
  const basisOf = (deal: Deal): ActRevisionBasis => {
    const { rows, agreed } = deal.issued!;
    // A row is a source change only if the amount agreed on now differs both from the act and from
    // what was already taken into account. With an act corrected from 100 to 90, the agreed 100 is
    // no change; an agreed 120 later is one.
    const sourceChanges = agreedRows(deal).filter(
      ({ key, amount }) => amount !== amountIn(rows, key) && amount !== amountIn(agreed, key),
    );
    return {
      rows,
      sourceChanges,
      sourceVersion: createHash("sha256")
        .update(JSON.stringify([rows, sourceChanges]))
        .digest("hex"),
      revisionId: listOf(deal).find(({ status }) => status === "APPROVED")?.id ?? null,
    };
  };
  // The baseline takes the amounts saved at proposal time, and only for corrected rows. If 100 was
  // agreed then and 120 is by the time of approval, the baseline gets 100, and the 120 still shows
  // up as a source change.
  const takeOver = (deal: Deal, { id, lines }: ActRevision) => {
    const { rows, agreed } = deal.issued!;
    const corrected = lines.map(({ key = "", label, after }) => ({ key, label, amount: after }));
    const known = world.actRevisions.agreed
      .get(id)!
      .filter(({ key }) => lines.some((line) => line.key === key));
    deal.issued = { rows: withNewer(rows, corrected), agreed: withNewer(agreed, known) };
  };
  const seenDeal = (c: Context<Env>): Deal => {
    const { deal } = visibleRequest(world, c);
    if (!deal?.issued) throw notFound("Акта сделки ещё нет");
    return deal;
  };
  // The sides are compared as objects, so this needs the very record that the world holds, not a
  // copy.
  const dealOf = (c: Context<Env>, side: "customers" | "contractors"): Deal => {
    assertMay(c.var.user, "request:close");
    const deal = seenDeal(c);
    if (deal[side] !== companyRequest(world, c))
      throw new AppError("FORBIDDEN", "Это делает другая сторона сделки");
    return deal;
  };
  // The search stays within this deal, so an unknown id gets the same error as a revision that is
  // already decided.
  const pending = (c: Context<Env>, deal: Deal): ActRevision => {
    const revision = listOf(deal).find(({ id }) => id === c.req.param("revisionId"));
    if (revision?.status !== "PENDING")
      throw new AppError("INVALID_TRANSITION", "Редакция уже не ждёт решения");
    return revision;
  };

  routes.get(REVISIONS, (c) => c.json(listOf(seenDeal(c))));
  routes.get(`${REVISIONS}/basis`, (c) => c.json(basisOf(dealOf(c, "contractors"))));

  routes.post(REVISIONS, async (c) => {
    const body = await bodyOf(c, actRevisionProposalSchema);
    const deal = dealOf(c, "contractors");
    const basis = basisOf(deal);
    if (!("sourceVersion" in body) || body.sourceVersion !== basis.sourceVersion) {
      throw new AppError("STALE_VERSION", "Строки акта изменились. Проверьте суммы");
    }
    const rows = actRevisionDraftRows(basis);
    // Label and old amount come from the rows computed here; the body gives only the key and the
    // new amount.
    const lines = body.lines.map(({ key, after }) => {
      const row = rows.find((known) => known.key === key);
      if (!row) throw notFound("Строки нет в акте");
      return { key: row.key, label: row.label, before: row.amount, after };
    });
    const beforeTotal = totalOf(basis.rows);
    const id = randomUUID();
    world.actRevisions.proposedAt.set(id, new Date().toISOString());
    // Has to be saved now: on approval, takeOver reads this entry without a check for its absence.
    world.actRevisions.agreed.set(id, agreedRows(deal));
    // The number is worked out before the list grows: with two revisions there, the new one gets
    // 3. Withdrawn and rejected ones stay in the list, so no number comes twice.
    listOf(deal).unshift({
      id,
      seq: listOf(deal).length + 1,
      status: "PENDING",
      beforeTotal,
      afterTotal: lines.reduce((sum, { before, after }) => sum + after - before, beforeTotal),
      reason: body.reason,
      dueOn: body.dueOn ?? null,
      remindedAt: null,
      lines,
      decisionNote: null,
      pdfUrl: `/act-revisions/${id}/pdf`,
    });
    return c.json(listOf(deal), 201);
  });

  routes.post(`${REVISIONS}/:revisionId/decide`, async (c) => {
    const { approve, note } = await bodyOf(c, actRevisionDecisionSchema);
    const deal = dealOf(c, "customers");
    const revision = pending(c, deal);
    Object.assign(revision, { status: approve ? "APPROVED" : "REJECTED", decisionNote: note || null });
    if (approve) takeOver(deal, revision);
    return c.json(listOf(deal));
  });

  routes.post(`${REVISIONS}/:revisionId/:step{remind|withdraw}`, async (c) => {
    await bodyOf(c, z.object({}));
    const deal = dealOf(c, "contractors");
    const isReminder = c.req.param("step") === "remind";
    // A reminder leaves the status PENDING, so it can be repeated; a withdrawal ends the wait for
    // good.
    Object.assign(
      pending(c, deal),
      isReminder ? { remindedAt: new Date().toISOString() } : { status: "WITHDRAWN" },
    );
    return c.json(listOf(deal));
  });

  routes.get("/act-revisions/:id/pdf", (c) => c.body(EMPTY_PDF, 200, { "Content-Type": "application/pdf" }));
});
