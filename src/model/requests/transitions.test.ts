/*
 * Checks the transition rules from two sides: the list of steps a role is offered, and the error
 * raised when a step is attempted. Each case starts from one shared request and changes only the
 * fields it is about. The actor's id is "me" throughout, so whether he is the assignee depends on
 * the request alone.
 */
import { expect, test } from "vitest";
import type { Role } from "../company/companies";
import { AppError } from "../server/errors";
import type { RequestStatus } from "./requestCodes";
import { assertTransitionAllowed, availableTransitions, type TransitionContext } from "./transitions";

/**
 * The base case meets each condition for completion by an own engineer, so a refusal in a row
 * comes from its role, its status or its changes.
 */
const request: TransitionContext = {
  status: "ASSIGNED",
  external: false,
  contracted: false,
  contractorClosed: false,
  fleetOwner: false,
  assignedToId: "me",
  photoCount: 1,
  hasExternalAct: false,
  hasEngineerReport: true,
};
/**
 * Handing work to an outside contractor is open only to a fleet owner, so the two flags go
 * together here.
 */
const external = { external: true, fleetOwner: true };
const contracted = { contracted: true };
const contractorClosed = { contracted: true, contractorClosed: true };
const foreign = { assignedToId: "other" };

// The expected codes stand in the order of TRANSITION_CODES. COMPLETE is offered even with no
// photos and no report, because those conditions are checked only on the attempt. An owner who is
// not the assignee loses ARRIVE but keeps CANCEL, which is not tied to the assignee.
test.each<[Role, RequestStatus, Partial<TransitionContext>, string]>([
  ["DISPATCHER", "ASSIGNED", { fleetOwner: true }, "ASSIGN CANCEL ASSIGN_EXTERNAL"],
  ["DISPATCHER", "ASSIGNED", {}, "ASSIGN CANCEL"],
  ["DISPATCHER", "ON_OBJECT", {}, "ASSIGN"],
  ["DISPATCHER", "COMPLETED_BY_ENGINEER", {}, "CLOSE RETURN"],
  ["DISPATCHER", "CANCELLED", {}, ""],
  ["ADMIN", "CANCELLED", {}, "RESTORE"],
  ["ADMIN", "CLOSED", {}, ""],
  ["MANAGER", "DRAFT", { fleetOwner: true }, ""],
  ["ENGINEER", "ASSIGNED", {}, "ACCEPT DECLINE"],
  ["ENGINEER", "ASSIGNED", foreign, ""],
  ["ENGINEER", "ON_OBJECT", { photoCount: 0, hasEngineerReport: false }, "COMPLETE"],
  ["OWNER", "DRAFT", {}, "START CANCEL"],
  ["OWNER", "IN_PROGRESS", {}, "ARRIVE CANCEL"],
  ["OWNER", "IN_PROGRESS", foreign, "CANCEL"],
  ["OWNER", "COMPLETED_BY_ENGINEER", {}, "CLOSE"],
  ["DISPATCHER", "ASSIGNED", external, "ASSIGN ACCEPT CANCEL ASSIGN_EXTERNAL"],
  ["DISPATCHER", "IN_PROGRESS", external, "ASSIGN ARRIVE CANCEL"],
  ["ENGINEER", "ASSIGNED", external, ""],
  ["ENGINEER", "IN_PROGRESS", external, ""],
  ["DISPATCHER", "ASSIGNED", contracted, "CANCEL"],
  ["DISPATCHER", "COMPLETED_BY_ENGINEER", contracted, "RETURN"],
  ["DISPATCHER", "COMPLETED_BY_ENGINEER", contractorClosed, "CLOSE"],
])("%s on %s with %j", (role, status, change, expected) => {
  const context = { ...request, status, ...change };
  // Joining the codes compares their order too, and an empty string stands for no steps at all.
  expect(availableTransitions(context, { id: "me", role }).join(" ")).toBe(expected);
});

/**
 * The code's type is taken from the function under test, so a misspelt transition does not
 * compile.
 */
type Attempt = [Parameters<typeof assertTransitionAllowed>[0], Role, Partial<TransitionContext>];

/**
 * Turns the raised error into a plain list of code, message and details, which toEqual can compare
 * in one go.
 */
function refusal([code, role, change]: Attempt) {
  try {
    assertTransitionAllowed(code, { ...request, ...change }, { id: "me", role });
  } catch (error) {
    if (error instanceof AppError) return [error.code, error.message, error.details];
    // Anything but an AppError is a broken test or a crash, and must not pass for a refusal.
    throw error;
  }
  // An empty list means that the transition was allowed.
  return [];
}

// The order of the rows follows the order of the checks: status, role, exchange contractor, fleet
// owner, outside contractor, assignee. Moving a check in the code changes which message a request
// with several faults gets, and fails here.
test.each<[string, Attempt, unknown[]]>([
  // Each row mends the fault that the row above it was refused for.
  [
    "status",
    ["ASSIGN_EXTERNAL", "ENGINEER", { status: "CLOSED", ...contracted }],
    [
      "INVALID_TRANSITION",
      "Заявка в статусе CLOSED, переход ASSIGN_EXTERNAL недоступен",
      { field: "status", current: "CLOSED", transition: "ASSIGN_EXTERNAL" },
    ],
  ],
  [
    "role",
    ["ASSIGN_EXTERNAL", "ENGINEER", contracted],
    [
      "FORBIDDEN",
      "Роль ENGINEER не может выполнить переход ASSIGN_EXTERNAL",
      { transition: "ASSIGN_EXTERNAL", role: "ENGINEER" },
    ],
  ],
  [
    "exchange contractor",
    ["ASSIGN_EXTERNAL", "ADMIN", contracted],
    [
      "INVALID_TRANSITION",
      "Заявку ведёт исполнитель с биржи: назначать своего инженера нельзя",
      { transition: "ASSIGN_EXTERNAL", contracted: true },
    ],
  ],
  [
    "fleet owner",
    ["ASSIGN_EXTERNAL", "ADMIN", {}],
    ["INVALID_TRANSITION", "Внешний подрядчик — у собственника техники", { transition: "ASSIGN_EXTERNAL" }],
  ],
  ["nothing", ["ASSIGN_EXTERNAL", "ADMIN", { fleetOwner: true }], []],
  [
    "outside contractor",
    ["DECLINE", "ENGINEER", { ...external, ...foreign }],
    [
      "INVALID_TRANSITION",
      "Внешний подрядчик не отказывается в системе — назначьте другого исполнителя",
      { transition: "DECLINE" },
    ],
  ],
  [
    "assignee",
    ["DECLINE", "ENGINEER", foreign],
    ["NOT_ASSIGNEE", "Действие доступно только назначенному исполнителю", { transition: "DECLINE" }],
  ],
  [
    "contractor not done",
    ["CLOSE", "ADMIN", { status: "COMPLETED_BY_ENGINEER", ...contracted }],
    [
      "INVALID_TRANSITION",
      "Исполнитель ещё не закрыл заявку и не сформировал акт — принять работы можно после акта",
      { transition: "CLOSE", contracted: true },
    ],
  ],
  [
    "contractor done",
    ["RETURN", "ADMIN", { status: "COMPLETED_BY_ENGINEER", ...contractorClosed }],
    [
      "INVALID_TRANSITION",
      "Исполнитель уже закрыл заявку по акту — вернуть на доработку нельзя",
      { transition: "RETURN", contracted: true },
    ],
  ],
])("refused for %s", (_reason, attempt, expected) => {
  expect(refusal(attempt)).toEqual(expected);
});

const NO_REPORT = "Отчёт о работах не заполнен или короче 20 символов";
/**
 * Breaks each of the three conditions at once, to show that they are reported together and not one
 * at a time.
 */
const unfinished = { missingPhotos: ["Нет фото"], photoCount: 0, hasEngineerReport: false };

// For an outside contractor the missing act takes the place of both photo messages, while the
// report is asked for in both cases.
test.each<[Role, Partial<TransitionContext>, string[]]>([
  ["ENGINEER", unfinished, ["Нет фото", "Не загружено ни одной фотографии", NO_REPORT]],
  ["DISPATCHER", { ...external, ...unfinished }, ["Не приложен акт подрядчика", NO_REPORT]],
])("%s completes too early", (role, change, failed) => {
  expect(refusal(["COMPLETE", role, { status: "ON_OBJECT", ...change }])).toEqual([
    "TRANSITION_PRECONDITION_FAILED",
    "Нельзя завершить работы: не выполнены обязательные условия",
    { transition: "COMPLETE", failed },
  ]);
});

test("an outside contractor's work needs his act and a report, but no photos", () => {
  // The later fields win over the spread ones, so only the photos are still lacking.
  const done = { ...external, ...unfinished, hasEngineerReport: true, hasExternalAct: true };
  expect(refusal(["COMPLETE", "ADMIN", { status: "ON_OBJECT", ...done }])).toEqual([]);
});
