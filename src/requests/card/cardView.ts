import { maintenanceStatus } from "@/equipment/maintenance";
import { invoiceAvailable } from "@/finance/invoiceRules";
import { abilitiesOf, can, type Permission } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { isArrivalSide, missingArrivalSides, PHOTO_KIND_LABELS } from "@/model/requests/requestPhotos";
import { deadlineLabel } from "@/model/time/dates";
import type { QueuedAction } from "@/sync/queuedAction";
import { withQueuedReport, withQueuedSteps } from "@/sync/queueRules";
import type { QueuedPhoto } from "@/sync/uploadQueue";
import { canAskParts } from "../partNeeds/partNeedRules";

interface CardSource {
  /** The request as the server sent it. */
  record: RequestDetail;
  user: SessionUser;
  /** The user's own steps that are still on the phone. */
  steps: readonly QueuedAction[];
  /** Photos of the machine's sides that are still on the phone. */
  sidePhotos: readonly Pick<QueuedPhoto, "kind">[];
  now: Date;
}

/** What the card's sections go by, worked out once per draw. */
export function cardView({ record, user, steps, sidePhotos, now }: CardSource) {
  const request = withQueuedSteps(record, steps);
  const { status, photos, equipment, plannedAt } = request;
  const may = (permission: Permission) => can(user.role, permission, user.companyMode);
  const isAssignee = request.assignedTo?.id === user.id;
  const ownWork = isAssignee && !request.contractor;
  const isOnSite = ownWork && status === "ON_OBJECT";
  const missingSides = missingArrivalSides([...photos, ...sidePhotos].map(({ kind }) => kind ?? "WORK"));
  const sides = missingSides.map((side) => PHOTO_KIND_LABELS[side].toLowerCase()).join(", ");
  return {
    /** As it will stand once the user's steps have gone. */
    request,
    record,
    user,
    asksParts: canAskParts(withQueuedReport(request, steps), user),
    ...abilitiesOf(user),
    stockRead: may("stock:read"),
    stockWrite: may("stock:write"),
    companyWrite: may("company:write"),
    downloadsActs: may("act:download"),
    readsPayments: may("payments:read"),
    /** An own repair that is over: the company tells factories about their parts in it, a branch does not. */
    ownLots: status === "CLOSED" && !request.source && !user.fleetBranchName,
    workPhotos: photos.filter(({ kind }) => kind === "WORK"),
    problemPhotos: photos.filter(({ kind }) => kind === "PROBLEM"),
    /** Also an owner who works alone: his role is not ENGINEER. */
    isAssignee,
    /** The user's to carry out, not a contractor's. */
    ownWork,
    /** He is at the machine, so its photos are his to take now. */
    isOnSite,
    missingSides,
    showsArrival: isOnSite || photos.some(({ kind }) => isArrivalSide(kind)),
    /** Why the works can't be completed yet. */
    completeBlocked: isOnSite && sides ? `Сначала снимите машину: ${sides}` : null,
    /** Accepted by its engineer, and not yet closed. */
    activeWork: status === "IN_PROGRESS" || status === "ON_OBJECT" || status === "COMPLETED_BY_ENGINEER",
    /** The works have been judged or wait for it. */
    hasBeenHandedIn:
      status === "COMPLETED_BY_ENGINEER" ||
      status === "CLOSED" ||
      !!request.returnReason ||
      request.history.some(
        ({ fromStatus, toStatus }) => fromStatus === "COMPLETED_BY_ENGINEER" && toStatus === "ON_OBJECT",
      ),
    /** Has a say in what the act may cost more than its estimate. */
    comparesEstimate:
      (status === "COMPLETED_BY_ENGINEER" || status === "CLOSED") &&
      user.role !== "ENGINEER" &&
      (may("estimate:approve") || may("estimate:write")),
    /** A fleet's machine broke again before its repair was accepted. */
    mayReturnRepair:
      user.companyMode === "FLEET_OWNER" &&
      status === "COMPLETED_BY_ENGINEER" &&
      request.availableTransitions.includes("RETURN"),
    mayInvoice: invoiceAvailable(
      { status, hasAct: !!request.act, hasCustomer: !!(request.client || request.source) },
      user.role,
    ),
    deadline: deadlineLabel(plannedAt, status, now),
    maintenance: maintenanceStatus(equipment),
  };
}
export type CardView = ReturnType<typeof cardView>;
