import type { FieldVisit, FleetFieldWork, Journey, VisitGroup } from "@/fleet/fieldWork/queries";
import type { VisitGroupPreparation } from "@/model/fleet/fieldVisits";
import { FLEET_TASK_ROLES } from "@/model/fleet/fleetCodes";
import type { FleetRepairWarranty } from "@/model/fleet/repairWarranty";
import { assignSchema } from "@/model/requests/requestBodies";
import { isOpenForPlanning } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import type { World } from "../world";
import type { RequestRecord } from "./requestRecords";
import { may } from "./requestRules";
import type { Person } from "./users";

/** Who agrees on a window with whom. */
export type VisitSide = "ENGINEER" | "DISPATCHER";

/** The field work of one request as the server keeps it. */
export interface FieldWorkRecord
  extends Pick<FleetFieldWork, "pendingReschedule" | "siteReadiness" | "reports">,
    Required<Pick<FleetFieldWork, "rescheduleHistory" | "rescheduleRejections">> {
  requestId: string;
  warranty: FleetRepairWarranty;
  journey: Omit<Journey, "arrivedAt"> | null;
  visit: Omit<FieldVisit, "proposedByEngineer"> | null;
  /** Who proposed the window or its move: the other side answers. */
  proposedBy: VisitSide;
  groupId: string | null;
  /** What keeps the machine from being worked on in a group visit. */
  blockReason: string | null;
  preparation: VisitGroupPreparation & { version: string };
}

export function newFieldWork(requestId: string, known: Partial<FieldWorkRecord> = {}): FieldWorkRecord {
  return {
    requestId,
    warranty: { laborUntil: null, partsUntil: null },
    journey: null,
    visit: null,
    proposedBy: "DISPATCHER",
    pendingReschedule: null,
    rescheduleHistory: [],
    rescheduleRejections: [],
    siteReadiness: null,
    groupId: null,
    blockReason: null,
    preparation: { tools: "", preparedAt: null, version: new Date().toISOString() },
    reports: [],
    ...known,
  };
}

/** What is kept of a request's field work; it begins when it is first asked for. */
export function fieldWorkOf({ fieldWork }: World, { id }: { id: string }): FieldWorkRecord {
  const known = fieldWork.find(({ requestId }) => requestId === id);
  if (known) return known;
  const made = newFieldWork(id);
  fieldWork.push(made);
  return made;
}

/** A later version than the last one in any case. */
export const nextVersion = (version: string | undefined) =>
  new Date(Math.max(Date.now(), version ? Date.parse(version) + 1 : 0)).toISOString();

/** Refuses an answer about a visit that has changed since its sender read it. Null: he saw none. */
export function assertVisitVersion({ visit }: FieldWorkRecord, previousVersion: string | null): void {
  if ((visit?.version ?? null) !== previousVersion)
    throw new AppError("STALE_VERSION", "Выезд изменили, пока вы его смотрели. Проверьте его ещё раз");
}

/** Changes what is agreed on about a visit, which gives the visit its next version. */
export function changeVisit(work: FieldWorkRecord, change: Partial<FieldWorkRecord>): void {
  const { visit } = { ...work, ...change };
  Object.assign(work, change, {
    visit: visit && { ...visit, version: nextVersion(work.visit?.version) },
  });
}

/** A first window, which the other side has to agree to. */
export function setWindow(
  work: FieldWorkRecord,
  { startsAt, endsAt }: Pick<FieldVisit, "startsAt" | "endsAt">,
  proposedBy: VisitSide,
): void {
  const visit = { startsAt, endsAt, confirmedAt: null, version: "" };
  changeVisit(work, { visit, pendingReschedule: null, proposedBy });
}

/** An assignment may bring a window along: it holds once the request has changed hands. */
export function assignedWindow(world: World, request: RequestRecord, body: unknown): () => void {
  const { visitWindow } = assignSchema.safeParse(body).data ?? {};
  if (!visitWindow) return () => {};
  const work = fieldWorkOf(world, request);
  assertVisitVersion(work, visitWindow.previousVersion);
  return () => setWindow(work, visitWindow, "DISPATCHER");
}

export function sideOf(user: Person, { assignedTo }: RequestRecord): VisitSide | null {
  if (assignedTo?.id === user.id) return "ENGINEER";
  return may(user, "request:assign") ? "DISPATCHER" : null;
}

/** Whether the other side waits for this user's word on a window or its move. */
export function mayAnswer(work: FieldWorkRecord, request: RequestRecord, user: Person): boolean {
  const side = sideOf(user, request);
  const { visit, pendingReschedule, proposedBy } = work;
  const isAsked = visit && (!visit.confirmedAt || pendingReschedule);
  return isOpenForPlanning(request.status) && !!isAsked && side !== null && side !== proposedBy;
}

/** The field work as this user reads it. */
export function shownFieldWork(world: World, request: RequestRecord, user: Person): FleetFieldWork {
  const work = fieldWorkOf(world, request);
  const { visit, journey, siteReadiness, pendingReschedule } = work;
  const side = sideOf(user, request);
  const isDispatcher = side === "DISPATCHER";
  const isOpen = isOpenForPlanning(request.status) && request.assignedTo !== null;
  const isAgreed = !!visit?.confirmedAt;
  const answers = mayAnswer(work, request, user);
  const task = siteReadiness?.task;
  const isBlocked = siteReadiness?.status === "BLOCKED";
  return {
    requestVersion: request.updatedAt,
    warranty: { ...work.warranty, editable: isDispatcher && request.completedAt !== null },
    journey: journey && { ...journey, arrivedAt: request.arrivedAt },
    canUpdateJourney: side === "ENGINEER" && request.status === "IN_PROGRESS",
    readiness: isOpen ? readinessOf(request) : [],
    visit: visit && { ...visit, proposedByEngineer: !isAgreed && work.proposedBy === "ENGINEER" },
    canPropose: isOpen && side !== null && !(pendingReschedule && answers),
    canConfirm: answers,
    canChooseBackup: isDispatcher && request.status === "ASSIGNED",
    pendingReschedule,
    rescheduleHistory: work.rescheduleHistory,
    rescheduleRejections: work.rescheduleRejections,
    siteReadiness,
    canCheckSite: isOpen && isAgreed && (isDispatcher || request.createdBy.id === user.id),
    obstacleAssignees: isOpen && isDispatcher && isBlocked && !task?.reportedAt ? staffOf(world, user) : [],
    canReportObstacle: isOpen && isBlocked && task?.assigneeId === user.id && !task.reportedAt,
    canGroupVisit: isOpen && isDispatcher && !work.groupId,
    visitGroup: groupOf(world, work, answers, side),
    reports: [...work.reports, ...attachedReports(world, request)],
  };
}

const staffOf = ({ users }: World, { company }: Person) =>
  users
    .filter((user) => user.company === company && FLEET_TASK_ROLES.some((role) => role === user.role))
    .map(({ id, fullName }) => ({ id, fullName }));

const readinessOf = ({ partsWait, passIssuedAt, site }: RequestRecord): FleetFieldWork["readiness"] => [
  partsWait
    ? { label: "Запчасти", state: "WAIT", detail: "ещё в пути" }
    : { label: "Запчасти", state: "OK", detail: "на складе участка" },
  site.pass && !passIssuedAt
    ? { label: "Пропуск", state: "WAIT", detail: "не выписан" }
    : { label: "Пропуск", state: "NONE", detail: "не требуется" },
];

function groupOf(
  world: World,
  { groupId, blockReason }: FieldWorkRecord,
  answers: boolean,
  side: VisitSide | null,
): VisitGroup | null {
  if (!groupId) return null;
  const members = world.fieldWork.filter((other) => other.groupId === groupId);
  return {
    id: groupId,
    requests: members.flatMap((member) => {
      const { id, number, title } = world.requests.find((known) => known.id === member.requestId)!;
      return { id, number, title, blockReason: member.blockReason };
    }),
    canConfirm: answers && members.every(({ visit }) => !visit?.confirmedAt),
    canReportBlock: side !== null,
    blockReason,
  };
}

/** Messages of operators that a dispatcher has added to the request. */
const attachedReports = ({ intakes }: World, { id }: RequestRecord): FleetFieldWork["reports"] =>
  intakes
    .filter(({ request }) => request?.id === id)
    .map(({ id, name, createdAt, description, photos }) => ({ id, name, createdAt, description, photos }));
