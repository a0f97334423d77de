/*
 * Moves a request from one status to the next. Each path segment stands for a transition code, a
 * body schema and a function that returns the fields to change. takeStep calls that function
 * first, then checks the transition and the version, and writes the fields, the new status and a
 * history entry together at the end. The functions must therefore not write to the request
 * themselves, or a refused step would leave traces.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import { externalCompleteSchema } from "@/model/exchange/agreementBodies";
import { REASSIGNMENT_HISTORY } from "@/model/requests/assignment";
import { reportBasis } from "@/model/requests/reportBasis";
import { completeSchema } from "@/model/requests/reportBodies";
import { assignSchema, cancelSchema, declineSchema, returnSchema } from "@/model/requests/requestBodies";
import type { RequestHistoryEntry } from "@/model/requests/requestDetail";
import { assertTransitionAllowed, type TransitionCode } from "@/model/requests/transitions";
import { AppError } from "@/model/server/errors";
import { checked, notFound } from "../http";
import { colleague, newPart, type RequestRecord, userRef } from "./requestRecords";
import { assertVersion, changed, transitionContext } from "./requestRules";
import type { Person } from "./users";

/**
 * One instant serves the whole step, so the stamps on the record and its history entry agree.
 */
interface Moment {
  request: RequestRecord;
  user: Person;
  users: Person[];
  now: string;
}
/**
 * The comment is meant for the history entry; takeStep takes it out before the rest is written to
 * the record.
 */
type Change = Partial<RequestRecord> & { comment?: string };

/** A step checks its body and tells what it changes beside the status. */
function step<S extends z.ZodType>(
  code: TransitionCode,
  schema: S,
  change: (moment: Moment, body: z.output<S>) => Change,
) {
  // Hides the type of the body behind unknown, so that steps with different schemas fit into one
  // table. The body is checked before the step's function sees it.
  return { code, change: (moment: Moment, body: unknown) => change(moment, checked(schema, body)) };
}

/**
 * Accepts anything, a missing body included.
 */
const noBody = z.unknown();

/** By the last segment of the step's path. */
const STEPS: Readonly<Record<string, ReturnType<typeof step>>> = {
  start: step("START", noBody, ({ user, now }) => ({
    assignedTo: { ...colleague(user), isActive: true },
    assignedAt: now,
    acceptedAt: now,
  })),
  accept: step("ACCEPT", noBody, ({ now }) => ({ acceptedAt: now })),
  arrive: step("ARRIVE", noBody, ({ now }) => ({ arrivedAt: now })),
  decline: step("DECLINE", declineSchema, ({ user, now }, { declineReason: reason }) => ({
    assignedTo: null,
    assignedAt: null,
    assigneeSeenAt: null,
    declined: { by: userRef(user), reason, at: now },
    comment: reason,
  })),
  assign: step("ASSIGN", assignSchema, ({ request, user, users, now }, body) => {
    // An engineer of another company is treated like one who does not exist.
    const engineer = users.find(
      ({ id, company, role }) => id === body.engineerId && company === user.company && role === "ENGINEER",
    );
    if (!engineer) throw notFound("Инженер не найден");
    // A new assignee starts afresh, so the marks of seeing, accepting and arriving are cleared.
    // For plannedAt, undefined keeps the present time while null removes it. A first assignment
    // leaves no comment; a later one notes the handover, with the note if there is one.
    return {
      assignedTo: { ...colleague(engineer), isActive: true },
      assignedBy: colleague(user),
      assignedAt: now,
      assigneeSeenAt: null,
      acceptedAt: null,
      arrivedAt: null,
      declined: null,
      plannedAt: body.plannedAt === undefined ? request.plannedAt : body.plannedAt,
      comment: request.assignedTo
        ? [REASSIGNMENT_HISTORY, body.handoverNote].filter(Boolean).join("\n")
        : undefined,
    };
  }),
  complete: step("COMPLETE", completeSchema, ({ request, now }, body) => {
    // Both sides go through reportBasis, because the comparison of JSON text depends on the order
    // of keys. A body without a basis is not compared.
    const currentReport = reportBasis(request);
    if (body.reportBasis && JSON.stringify(reportBasis(body.reportBasis)) !== JSON.stringify(currentReport)) {
      throw new AppError("STALE_VERSION", "Отчёт по заявке изменили", { currentReport });
    }
    // A missing claim keeps the one on the request, whereas a missing failed unit or signature
    // becomes null.
    return {
      engineerReport: body.engineerReport,
      engineerHours: body.engineerHours,
      equipmentHoursAtWork: body.equipmentHoursAtWork ?? null,
      claim: body.claim
        ? {
            ...body.claim,
            failedPartNumber: body.claim.failedPartNumber ?? null,
            verdict: null,
            comment: null,
          }
        : request.claim,
      failure: body.failedUnit ? { unit: body.failedUnit, cause: body.failureCause } : null,
      customerSignature: body.customerSignature ? { ...body.customerSignature, signedAt: now } : null,
      parts: body.parts.map(({ plannedPartId, lotId, ...part }) => {
        const known = request.parts.find(({ id }) => id === plannedPartId);
        // The planned line lends its fields, except its id, and what the report says overrides
        // them. A line that was not planned starts from nothing.
        const { id: _, ...planned } = known ?? {};
        // Taken from the van, also in place of one that was planned from elsewhere.
        const isElsewhere = part.warehouseId && part.warehouseId !== known?.warehouseId;
        // The mark of issue must go with the old warehouse: takeUsed skips lines that have it, and
        // the part would never leave the van's balance.
        const place = isElsewhere && { source: "STOCK" as const, warehouseName: null, issuedAt: null };
        return newPart({ ...planned, ...part, ...place, ...(lotId && { lotId }) });
      }),
      completedAt: now,
      returnReason: null,
    };
  }),
  "external-complete": step("COMPLETE", externalCompleteSchema, ({ now }, { engineerReport, price }) => ({
    engineerReport,
    externalPrice: price,
    completedAt: now,
    returnReason: null,
  })),
  close: step("CLOSE", noBody, ({ request, now }) => ({
    closedAt: now,
    // The works of a contractor from the exchange have his act.
    act: request.contractor ? null : { id: randomUUID(), number: `А-${request.number}`, createdAt: now },
  })),
  return: step("RETURN", returnSchema, (_, { returnReason }) => ({
    completedAt: null,
    returnReason,
    comment: returnReason,
  })),
  cancel: step("CANCEL", cancelSchema, ({ now }, { cancelReason }) => ({
    cancelledAt: now,
    cancelReason,
    comment: cancelReason,
  })),
  restore: step("RESTORE", noBody, () => ({ cancelledAt: null, cancelReason: null })),
};

/**
 * Asks for own keys only, so a name such as "toString" is no step. takeStep relies on this check
 * having been made.
 */
export const isStep = (name: string): boolean => Object.hasOwn(STEPS, name);

/** Takes the request one step further, or raises the platform's reason against it. */
export function takeStep(name: string, moment: Moment, body: unknown, ifMatch?: string): void {
  const { code, change } = STEPS[name]!;
  const { request, user, now } = moment;
  const { comment, ...fields } = change(moment, body);
  // The transition is judged with the report and parts as they will be, for the length of the text
  // and the required photos. The rest, the assignee among it, is still as before the step.
  const { engineerReport, parts } = { ...request, ...fields };
  const { to } = assertTransitionAllowed(
    code,
    transitionContext({ ...request, engineerReport, parts }),
    user,
  );
  // Comes after the transition check, so a step that is not allowed is refused for that reason
  // even when the version is old too.
  assertVersion(request, ifMatch);
  const entry: RequestHistoryEntry = {
    id: randomUUID(),
    fromStatus: request.status,
    toStatus: to,
    kind: "TRANSITION",
    actor: userRef(user),
    comment: comment ?? null,
    createdAt: now,
  };
  changed(request, { ...fields, status: to, history: [...request.history, entry] });
}
