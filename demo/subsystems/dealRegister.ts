/*
 * Shows which acts of a month's completed requests have been handed to accounting, and records the
 * handoff and the review. The map in `world.dealRegister` holds the last recorded state by request
 * id, while the documents themselves are built anew on each read. A document's version is a hash
 * of its act's number and total, and comparing it with the version handed over reveals an act that
 * has changed since. Both writing routes find documents through `documentIn`, so a client must
 * send the version it last read.
 */
import { createHash } from "node:crypto";
import type { Context } from "hono";
import type { DealDocument, DealRegisterItem, DealRegisterPage } from "@/finance/register/registerRecords";
import { canReviewDealDocuments, canUseDealRegister } from "@/finance/roleGates";
import {
  dealRegisterArchiveSchema,
  dealRegisterQuerySchema,
  documentHandoffSchema,
  documentReviewSchema,
} from "@/model/finance/dealRegister";
import { AppError } from "@/model/server/errors";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { actTotal } from "./actTotals";
import { COMPANIES } from "./companies";
import { actOf } from "./deals";
import { EMPTY_ZIP } from "./payments";
import type { RequestRecord } from "./requestRecords";

interface Handoff extends Pick<DealDocument, "handoff" | "handedAt" | "reviewNote" | "actComparison"> {
  /** Which version accounting has. */
  version?: string;
}
/**
 * Stands in for a request with no entry in the map.
 */
const NOT_YET: Handoff = { handoff: "PENDING", handedAt: null, reviewNote: null };

/** An act that was corrected after accounting had got it. */
function sample({ requests }: World): Map<string, Handoff> {
  // The world's requests must already hold this one: without it the destructuring throws.
  const { id } = requests.find(({ title, company }) => title === "Течь радиатора" && company === "fleet")!;
  const href = `/requests/${id}/act`;
  const actComparison = {
    previous: { total: 21_400, href, label: "Переданный акт" },
    current: { total: 18_900, href, label: "Новый акт" },
    lines: [{ label: "Замена шлангов радиатора", before: 12_500, after: 10_000 }],
  };
  const handedAt = new Date(Date.now() - 20 * 3_600_000).toISOString();
  // The entry has no version, and needs none: it is already CHANGED, and only HANDED and ACCEPTED
  // are compared.
  return new Map([[id, { handoff: "CHANGED", handedAt, reviewNote: null, actComparison }]]);
}

/** Which documents of a month's requests a company's accounting has. */
export const dealRegister = subsystem(sample, (routes, world) => {
  const states = world.dealRegister;
  // The gate can be swapped: review passes a different one, the other routes use the default.
  const assertUses = ({ var: { user } }: Context<Env>, may = canUseDealRegister) => {
    if (!may(user.role, COMPANIES[user.company].mode)) throw new AppError("FORBIDDEN", "Недостаточно прав");
  };
  const documentsOf = (request: RequestRecord): DealDocument[] => {
    const { id } = request;
    const act = actOf(request);
    if (!act) return [];
    // A correction that moves the total from 90 000 to 80 000 gives a new version, though the
    // request and the key stay the same.
    const version = createHash("sha256")
      .update(`${act.number} ${actTotal(request)}`)
      .digest("hex");
    // The stored version is taken out of `state`; left in, it would overwrite the current one when
    // `state` is spread below.
    const { version: known, ...state } = states.get(id) ?? NOT_YET;
    // CHANGED is worked out on reading and not written back to the map. Until the new version is
    // handed over, the entry keeps the old one.
    const isOld = (state.handoff === "HANDED" || state.handoff === "ACCEPTED") && known !== version;
    return [
      {
        key: "act",
        label: `Акт ${act.number}`,
        type: "ACT",
        href: `/requests/${id}/act`,
        fileName: `${act.number}.pdf`,
        mime: "application/pdf",
        version,
        ...state,
        ...(isOld && { handoff: "CHANGED" }),
      },
    ];
  };
  // The month is matched as the beginning of the ISO text, so "2027-01" takes in
  // "2027-01-12T03:00:00.000Z". Requests not yet completed match no month.
  const itemsOf = ({ var: { user } }: Context<Env>, month: string): DealRegisterItem[] =>
    world.requests
      .filter(({ company, completedAt }) => company === user.company && completedAt?.startsWith(month))
      .map((request) => ({
        id: request.id,
        number: request.number,
        title: request.title,
        date: request.completedAt ?? request.updatedAt,
        branch: null,
        documents: documentsOf(request),
        waiting: actOf(request) ? [] : ["Акт — после закрытия заявки"],
      }));
  // Serves as a check as well as a lookup: an unknown request, key or version ends the call with a
  // not-found error.
  const documentIn = (items: DealRegisterItem[], requestId: string, key: string, version: string) => {
    const document = items
      .find(({ id }) => id === requestId)
      ?.documents.find((one) => one.key === key && one.version === version);
    if (!document) throw notFound("Документ изменился. Обновите реестр");
    return document;
  };

  routes.get("/deal-register", (c) => {
    assertUses(c);
    const { month } = queryOf(c, dealRegisterQuerySchema);
    return c.json({ items: itemsOf(c, month), branches: [], hasMore: false } satisfies DealRegisterPage);
  });
  routes.get("/deal-register/zip", (c) => {
    assertUses(c);
    queryOf(c, dealRegisterArchiveSchema);
    return c.body(EMPTY_ZIP, 200, { "Content-Type": "application/zip" });
  });

  routes.post("/deal-register/handoff", async (c) => {
    assertUses(c);
    const { month, documents } = await bodyOf(c, documentHandoffSchema);
    const items = itemsOf(c, month);
    // All documents are checked before the first is marked, so one outdated version leaves the
    // whole batch unmarked.
    for (const { requestId, key, version } of documents) documentIn(items, requestId, key, version);
    const handedAt = new Date().toISOString();
    // Replaces the whole entry, which also drops an earlier note or act comparison.
    for (const { requestId, version } of documents)
      states.set(requestId, { handoff: "HANDED", handedAt, reviewNote: null, version });
    return c.json({ marked: documents.length });
  });
  routes.post("/deal-register/review", async (c) => {
    assertUses(c, canReviewDealDocuments);
    const { month, documents, decision, note } = await bodyOf(c, documentReviewSchema);
    const items = itemsOf(c, month);
    for (const { requestId, key, version, handedAt } of documents) {
      const known = documentIn(items, requestId, key, version);
      // The version alone wouldn't show that the same act was handed over again in the meantime;
      // the time of the handoff does.
      if (known.handoff !== "HANDED" || known.handedAt !== handedAt)
        throw new AppError("STALE_VERSION", "Документ уже передан заново. Обновите реестр");
      // The version stays with the decision, so an act corrected after being ACCEPTED is still
      // noticed as CHANGED.
      states.set(requestId, { handoff: decision, handedAt, reviewNote: note ?? null, version });
    }
    return c.body(null, 204);
  });
});
