/*
 * Decides who may move a request from one status to another, and why not. A fixed table gives each
 * transition its statuses and roles, and one function checks a request and an actor against it and
 * returns the first refusal. The list of offered steps and the check before a step both go through
 * that function, so they agree on it. Only the check before a step adds the conditions for
 * completing work, so COMPLETE may be offered and still be refused. Nothing here changes the
 * request; the caller gets the table's entry back.
 */
import type { Role } from "../company/companies";
import { AppError } from "../server/errors";
import { LIMITS } from "../server/limits";
import type { CodeOf } from "../text/codes";
import type { RequestStatus } from "./requestCodes";

/** Lists of available transitions keep this order. */
export const TRANSITION_CODES = [
  "START",
  "ASSIGN",
  "ACCEPT",
  "DECLINE",
  "ARRIVE",
  "COMPLETE",
  "CLOSE",
  "RETURN",
  "CANCEL",
  "RESTORE",
  "ASSIGN_EXTERNAL",
] as const;
export type TransitionCode = CodeOf<typeof TRANSITION_CODES>;

export interface Transition {
  code: TransitionCode;
  /**
   * The request must be in one of these statuses at the time of the attempt.
   */
  from: readonly RequestStatus[];
  to: RequestStatus;
  /**
   * Replaced by the office's roles when a step is recorded for an outside contractor.
   */
  roles: readonly Role[];
  /** Only the engineer assigned to the request may perform it. */
  requiresAssignee: boolean;
  /** The button's text. */
  label: string;
}

/**
 * The Record type makes a code without an entry a compile error. ASSIGN also starts from ASSIGNED
 * and from later statuses, so naming another engineer sends work in progress or on site back to
 * ASSIGNED. No entry starts from CLOSED, which makes it final.
 */
export const TRANSITIONS: Readonly<Record<TransitionCode, Transition>> = {
  START: {
    code: "START",
    from: ["DRAFT"],
    to: "IN_PROGRESS",
    roles: ["OWNER"],
    requiresAssignee: false,
    label: "Начать работу",
  },
  ASSIGN: {
    code: "ASSIGN",
    from: ["DRAFT", "ASSIGNED", "IN_PROGRESS", "ON_OBJECT"],
    to: "ASSIGNED",
    roles: ["DISPATCHER", "ADMIN"],
    requiresAssignee: false,
    label: "Назначить инженера",
  },
  ACCEPT: {
    code: "ACCEPT",
    from: ["ASSIGNED"],
    to: "IN_PROGRESS",
    roles: ["ENGINEER"],
    requiresAssignee: true,
    label: "Принять в работу",
  },
  DECLINE: {
    code: "DECLINE",
    from: ["ASSIGNED"],
    to: "DRAFT",
    roles: ["ENGINEER"],
    requiresAssignee: true,
    label: "Отклонить",
  },
  ARRIVE: {
    code: "ARRIVE",
    from: ["IN_PROGRESS"],
    to: "ON_OBJECT",
    roles: ["ENGINEER", "OWNER"],
    requiresAssignee: true,
    label: "Прибыл на объект",
  },
  COMPLETE: {
    code: "COMPLETE",
    from: ["ON_OBJECT"],
    to: "COMPLETED_BY_ENGINEER",
    roles: ["ENGINEER", "OWNER"],
    requiresAssignee: true,
    label: "Завершить работы",
  },
  CLOSE: {
    code: "CLOSE",
    from: ["COMPLETED_BY_ENGINEER"],
    to: "CLOSED",
    roles: ["DISPATCHER", "ADMIN", "OWNER"],
    requiresAssignee: false,
    label: "Принять и закрыть",
  },
  RETURN: {
    code: "RETURN",
    from: ["COMPLETED_BY_ENGINEER"],
    to: "ON_OBJECT",
    roles: ["DISPATCHER", "ADMIN"],
    requiresAssignee: false,
    label: "Вернуть на доработку",
  },
  CANCEL: {
    code: "CANCEL",
    from: ["DRAFT", "ASSIGNED", "IN_PROGRESS"],
    to: "CANCELLED",
    roles: ["DISPATCHER", "ADMIN", "OWNER"],
    requiresAssignee: false,
    label: "Отменить заявку",
  },
  RESTORE: {
    code: "RESTORE",
    from: ["CANCELLED"],
    to: "DRAFT",
    roles: ["ADMIN", "OWNER"],
    requiresAssignee: false,
    label: "Восстановить",
  },
  ASSIGN_EXTERNAL: {
    code: "ASSIGN_EXTERNAL",
    from: ["DRAFT", "ASSIGNED"],
    to: "ASSIGNED",
    roles: ["DISPATCHER", "ADMIN"],
    requiresAssignee: false,
    label: "Отдать внешнему подрядчику",
  },
};

/** The steps that the office records for a contractor outside the platform, with their buttons' texts. */
export const EXTERNAL_LABELS = {
  ACCEPT: "Подрядчик принял",
  ARRIVE: "Подрядчик на объекте",
  COMPLETE: "Работы сданы",
} as const;
/**
 * Those who may record an outside contractor's steps in place of the roles in the table.
 */
const EXTERNAL_ROLES: readonly Role[] = ["DISPATCHER", "ADMIN"];

/**
 * All facts about the request that the checks use. They look nothing up themselves, so the result
 * is only as fresh as what the caller gathered.
 */
export interface TransitionContext {
  status: RequestStatus;
  /** Handed to a contractor outside the platform. */
  external: boolean;
  /** Carried out by a contractor won on the exchange. */
  contracted: boolean;
  /** That contractor has closed the request with his act. */
  contractorClosed: boolean;
  /** The request belongs to a fleet owner's company. */
  fleetOwner: boolean;
  /**
   * Null or absent equals no actor's id, so steps bound to the assignee are then refused to
   * everyone, except those the office records for an outside contractor.
   */
  assignedToId?: string | null;
  /** What `missingRequiredPhotos` says. */
  missingPhotos?: readonly string[];
  photoCount: number;
  /** The outside contractor's act is attached. */
  hasExternalAct: boolean;
  /** The engineer's report is filled in and long enough. */
  hasEngineerReport: boolean;
}

export interface TransitionActor {
  id: string;
  role: Role;
}

/** What an exchange contractor's work forbids the customer's own staff. */
function contractorRefusal(code: TransitionCode, { contractorClosed }: TransitionContext): string | null {
  switch (code) {
    // The customer may still withdraw the request while the contractor has it, within the statuses
    // that the table allows.
    case "CANCEL":
      return null;
    case "CLOSE":
      // CLOSE and RETURN exclude each other: before the contractor closes, only RETURN passes, and
      // afterwards only CLOSE.
      return contractorClosed
        ? null
        : "Исполнитель ещё не закрыл заявку и не сформировал акт — принять работы можно после акта";
    case "RETURN":
      return contractorClosed ? "Исполнитель уже закрыл заявку по акту — вернуть на доработку нельзя" : null;
    // A transition added to the table later lands here too, and is refused for contracted requests
    // until it gets its own case.
    default:
      return "Заявку ведёт исполнитель с биржи: назначать своего инженера нельзя";
  }
}

/** The first reason against a transition; what completing the work demands comes later. */
function refusalOf(
  transition: TransitionCode,
  context: TransitionContext,
  actor: TransitionActor,
): AppError | null {
  const { from, roles, requiresAssignee } = TRANSITIONS[transition];
  const { status, external } = context;
  // True for ACCEPT, ARRIVE and COMPLETE of an external request. It changes two checks below:
  // whose role counts, and whether the actor must be the assignee.
  const recordedForContractor = external && transition in EXTERNAL_LABELS;

  // Status comes first, so a step that is impossible for everyone is reported as such and not as a
  // lack of rights.
  if (!from.includes(status)) {
    const message = `Заявка в статусе ${status}, переход ${transition} недоступен`;
    return new AppError("INVALID_TRANSITION", message, { field: "status", current: status, transition });
  }
  // The office's roles replace the table's and are not added to them: on an external request a
  // dispatcher may ACCEPT, and an engineer may not.
  if (!(recordedForContractor ? EXTERNAL_ROLES : roles).includes(actor.role)) {
    const message = `Роль ${actor.role} не может выполнить переход ${transition}`;
    return new AppError("FORBIDDEN", message, { transition, role: actor.role });
  }
  // False or null when nothing stands against the step, otherwise the text of the refusal.
  const contracted = context.contracted && contractorRefusal(transition, context);
  if (contracted) return new AppError("INVALID_TRANSITION", contracted, { transition, contracted: true });
  if (transition === "ASSIGN_EXTERNAL" && !context.fleetOwner) {
    return new AppError("INVALID_TRANSITION", "Внешний подрядчик — у собственника техники", { transition });
  }
  // DECLINE is not among the steps the office records, so an engineer passes the role check above
  // and is stopped here. Standing before the assignee check, this gives him the real reason even
  // when he is not the assignee.
  if (transition === "DECLINE" && external) {
    const message = "Внешний подрядчик не отказывается в системе — назначьте другого исполнителя";
    return new AppError("INVALID_TRANSITION", message, { transition });
  }
  // Applies to an owner as well: he may ARRIVE or COMPLETE only on a request assigned to himself.
  if (requiresAssignee && !recordedForContractor && actor.id !== context.assignedToId) {
    return new AppError("NOT_ASSIGNEE", "Действие доступно только назначенному исполнителю", { transition });
  }
  return null;
}

/**
 * Gathers everything that is lacking instead of stopping at the first, so the user can mend it all
 * in one go. An empty list means the work may be completed.
 */
function unmetForCompletion(context: TransitionContext): string[] {
  const unmet: string[] = [];
  if (context.external) {
    if (!context.hasExternalAct) unmet.push("Не приложен акт подрядчика");
  } else {
    // The named photos come before the general count, and both can appear: with one required photo
    // missing and none uploaded, the list gets two entries.
    unmet.push(...(context.missingPhotos ?? []));
    if (context.photoCount < 1) unmet.push("Не загружено ни одной фотографии");
  }
  if (!context.hasEngineerReport) {
    unmet.push(`Отчёт о работах не заполнен или короче ${LIMITS.MIN_ENGINEER_REPORT_LENGTH} символов`);
  }
  return unmet;
}

/**
 * Filtering the ordered code list keeps its order. COMPLETE appears here even while its photos or
 * report are missing; the attempt then says what is lacking.
 */
export function availableTransitions(context: TransitionContext, actor: TransitionActor): TransitionCode[] {
  return TRANSITION_CODES.filter((code) => !refusalOf(code, context, actor));
}

/** Raises the first reason why the user may not perform the transition now. */
export function assertTransitionAllowed(
  code: TransitionCode,
  context: TransitionContext,
  actor: TransitionActor,
): Transition {
  const refusal = refusalOf(code, context, actor);
  if (refusal) throw refusal;
  // Reached only after status, role and assignee have passed, so nobody learns what a request
  // lacks unless he could complete it.
  const failed = code === "COMPLETE" ? unmetForCompletion(context) : [];
  if (failed.length > 0) {
    const message = "Нельзя завершить работы: не выполнены обязательные условия";
    throw new AppError("TRANSITION_PRECONDITION_FAILED", message, { transition: code, failed });
  }
  // The entry's target status tells the caller where the request goes.
  return TRANSITIONS[code];
}
