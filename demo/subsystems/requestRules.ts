/*
 * Decides who may see or change a service request, keeps its version and shapes it for the
 * answers. A handler fetches the record with companyRequest or visibleRequest, compares the
 * caller's version with assertVersion, and writes through changed, which renews updatedAt and so
 * the version. Labels, lateness and possible transitions are not stored but worked out from the
 * record at each reading, for the card in detailFor and for lists in listItem.
 */
import type { Context } from "hono";
import { can, isScopedToOwn, type Permission } from "@/model/account/rights";
import type { Addition } from "@/model/requests/additions";
import { STATUS_META } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { RequestListItem } from "@/model/requests/requestList";
import { missingRequiredPhotos } from "@/model/requests/requestPhotos";
import { requestStatusLabel } from "@/model/requests/statusTexts";
import { availableTransitions, type TransitionContext } from "@/model/requests/transitions";
import { AppError } from "@/model/server/errors";
import { LIMITS } from "@/model/server/limits";
import { type Env, notFound } from "../http";
import type { World } from "../world";
import { COMPANIES } from "./companies";
import { followDeal } from "./deals";
import type { RequestRecord } from "./requestRecords";
import type { Person } from "./users";

/**
 * The mode of the person's company goes into the check beside the role, so the company must have
 * its entry in COMPANIES.
 */
export const may = ({ role, company }: Person, permission: Permission) =>
  can(role, permission, COMPANIES[company].mode);

export function assertMay(user: Person, permission: Permission): void {
  if (!may(user, permission)) throw new AppError("FORBIDDEN", "Недостаточно прав");
}

/**
 * Another company's request is refused before anything else. Ownership counts only for a role that
 * is scoped to its own requests: it must be the assignee or the author, while other readers see
 * all of their company's.
 */
export function canSee(user: Person, { company, assignedTo, createdBy }: RequestRecord): boolean {
  if (company !== user.company || !may(user, "request:read")) return false;
  const ownOnly = isScopedToOwn(user.role, "request:read", COMPANIES[company].mode);
  return !ownOnly || assignedTo?.id === user.id || createdBy.id === user.id;
}

/** The request that the call names, for a change: whether its user may make it, the change's own rules tell. */
export function companyRequest(world: World, c: Context<Env>): RequestRecord {
  // Looks through the requests of all companies and compares the company afterwards. An unknown id
  // gives undefined, which differs from the user's company too, so both cases end in the same
  // answer.
  const request = world.requests.find(({ id }) => id === c.req.param("id"));
  if (request?.company !== c.var.user.company) throw notFound("Заявка не найдена");
  return request;
}

/** The request that the call names, if its user may see it: also who only drives there once more. */
export function visibleRequest(world: World, c: Context<Env>): RequestRecord {
  const { user } = c.var;
  const request = companyRequest(world, c);
  // An engineer who is sent on a visit may be neither the assignee nor the author, and canSee
  // alone would hide the request from him.
  const visits = world.visits.some(
    ({ requestId, engineerId }) => requestId === request.id && engineerId === user.id,
  );
  if (!visits && !canSee(user, request)) throw notFound("Заявка не найдена");
  return request;
}

/** Changes the record and gives it its next version, which is later than the last in any case. */
export function changed(request: RequestRecord, change: Partial<RequestRecord>): void {
  // Two changes within one millisecond would otherwise share a version: with updatedAt at
  // 12:00:00.000 and the clock still there, the next one is 12:00:00.001. The same holds when the
  // clock has gone back.
  const next = Math.max(Date.now(), Date.parse(request.updatedAt) + 1);
  Object.assign(request, change, { updatedAt: new Date(next).toISOString() });
  // Comes after the assignment, since the deal is to follow the record with its new values.
  if (request.deal) followDeal(request);
}

/** Refuses a change of an older version. Who names none, changes what there is. */
export function assertVersion({ updatedAt }: RequestRecord, ifMatch: string | undefined): void {
  if (ifMatch && ifMatch !== updatedAt) {
    throw new AppError("STALE_VERSION", "Заявку изменили, пока вы её смотрели. Обновите экран");
  }
}

/** What is handed in has its price. */
export function assertNotDone({ completedAt }: RequestRecord): void {
  if (completedAt) throw new AppError("INVALID_TRANSITION", "Работы уже сданы");
}

/**
 * Reduces a record to what the transition rules ask about. It only reads, so takeStep can hand in
 * a merged copy to judge a report that is not stored yet.
 */
export function transitionContext(request: RequestRecord): TransitionContext {
  const { status, type, photos, parts, engineerReport, agreement, assignedTo, externalAct, contractor } =
    request;
  // Photos of the kind PROBLEM do not count in photoCount: two pictures of the works and one
  // PROBLEM give 2.
  const kinds = photos.map(({ kind }) => kind);
  return {
    status,
    external: agreement?.external ?? false,
    contracted: contractor !== null,
    contractorClosed: contractor?.request?.status === "CLOSED",
    fleetOwner: COMPANIES[request.company].mode === "FLEET_OWNER",
    assignedToId: assignedTo?.id,
    missingPhotos: missingRequiredPhotos(kinds, type, parts.length),
    photoCount: kinds.filter((kind) => kind !== "PROBLEM").length,
    hasExternalAct: externalAct !== null,
    // The office writes an outside contractor's report, whose own form has checked its length.
    hasEngineerReport:
      (engineerReport?.length ?? 0) >= (agreement?.external ? 1 : LIMITS.MIN_ENGINEER_REPORT_LENGTH),
  };
}

/**
 * Shared by card and list, so that both tell the same. Lateness is compared with the clock at each
 * reading; a request without a planned time, or in a terminal status, is never overdue.
 */
const shown = ({ status, onExchange, contractorName, plannedAt }: RequestRecord) => ({
  statusLabel: requestStatusLabel(status, { onExchange, viaContractor: contractorName !== null }),
  isOverdue: !STATUS_META[status].terminal && plannedAt !== null && Date.parse(plannedAt) < Date.now(),
});

/** Engineers do the works, and have nothing to do with what they cost. */
export function additionFor({ role }: Person, addition: Addition): Addition {
  if (role !== "ENGINEER") return addition;
  // The lines are copied before their prices are blanked, so the stored addition keeps its figures
  // for other readers.
  const lines = addition.lines.map((line) =>
    line.kind === "WORK" ? { ...line, rate: null, total: null } : { ...line, price: null, total: null },
  );
  return { ...addition, lines, net: null, vat: null, total: null };
}

/** The request as its card reads it. */
export function detailFor(user: Person, request: RequestRecord): RequestDetail {
  // The company and the deal are taken out here and so do not go to the client.
  const { company: _, deal: _deal, ...record } = request;
  return {
    ...record,
    ...shown(request),
    additions: record.additions.map((addition) => additionFor(user, addition)),
    availableTransitions: availableTransitions(transitionContext(request), user),
    editable: may(user, "request:update") && !STATUS_META[request.status].terminal,
  };
}

/** The request as lists show it. */
export function listItem(request: RequestRecord): RequestListItem {
  // A waiting exchange is told only when the request is on the exchange, its listing has exactly
  // zero offers and no target. Otherwise a falsy value is spread, and the key is absent rather
  // than null.
  const { equipment, site, client, assignedTo, photos, listing } = request;
  return {
    id: request.id,
    number: request.number,
    title: request.title,
    status: request.status,
    type: request.type,
    priority: request.priority,
    ...shown(request),
    equipment: {
      id: equipment.id,
      inventoryNumber: equipment.inventoryNumber,
      model: equipment.model,
      kind: equipment.kind,
    },
    site: { id: site.id, name: site.name },
    client: client && { id: client.id, name: client.name },
    assignedTo: assignedTo && { id: assignedTo.id, fullName: assignedTo.fullName },
    contractorName: request.contractorName,
    onExchange: request.onExchange,
    plannedAt: request.plannedAt,
    createdAt: request.createdAt,
    assignedAt: request.assignedAt,
    assigneeSeenAt: request.assigneeSeenAt,
    completedAt: request.completedAt,
    photoCount: photos.length,
    videoCount: request.repairMedia.length,
    awaitingPrepayment: request.awaitingPrepayment,
    ...(request.onExchange &&
      listing?.offersCount === 0 &&
      !listing.target && {
        exchangeWaiting: { publishedAt: listing.publishedAt, offersUntil: listing.offersUntil },
      }),
  };
}
