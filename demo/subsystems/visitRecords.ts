/*
 * Holds the record of a warranty visit and the rules by which a service, a fleet and a factory
 * agree on it. `newVisit` creates the record with nothing answered, and `shownVisit` computes what
 * one viewer reads and may do. It first finds out whether the request or claim has ended the
 * matter, then who is awaited, and derives the progress text and the permissions from that. Apart
 * from `newVisit`, the functions only read the record, so nothing derived is stored in it.
 */
import { type RequestStatus, STATUS_META } from "@/model/requests/requestCodes";
import type { ClaimStatus } from "@/model/warranty/claimCodes";
import { warrantyVisitEquipmentKey } from "@/model/warranty/machineKeys";
import type {
  WarrantyVisitMove,
  WarrantyVisitProposal,
  WarrantyVisitReport,
} from "@/model/warranty/visitBodies";
import type { WarrantyVisitStage } from "@/model/warranty/visitCodes";
import type { WarrantyVisit } from "@/warranty/warrantyVisit";
import type { World } from "../world";
import { claimOf } from "./claimRecords";
import { COMPANIES } from "./companies";
import type { Machine } from "./equipment";
import type { RequestRecord } from "./requestRecords";

/**
 * The two sides that have to approve the visit itself. The service proposes it and so gives no
 * answer; an outside crew is asked about a new time only.
 */
export type Party = "FLEET" | "FACTORY";

/**
 * `allowsCrew` is kept apart from the decision, so a party can approve the visit first and admit
 * an outside crew later.
 */
interface Answer {
  decision: "APPROVE" | "DECLINE";
  allowsCrew: boolean;
  note: string;
}

/** A visit as the server keeps it. */
export interface VisitRecord extends WarrantyVisitProposal {
  /**
   * The request object as it was passed in, not a copy, so a status changed on that object shows
   * up in `endOf` at once.
   */
  request: RequestRecord;
  /**
   * Starts out equal to `proposedAt`.
   */
  version: string;
  proposedAt: string;
  withdrawnAt: string | null;
  previousAttempts: { startsAt: string; withdrawnAt: string; work: string }[];
  /**
   * A missing key means that the party has not answered yet; a refusal is an answer too and ends
   * the waiting for that party.
   */
  answers: Partial<Record<Party, Answer>>;
  /** Made for a crew from outside. */
  crewRequest: RequestRecord | null;
  move: WarrantyVisitMove | null;
  report: WarrantyVisitReport | null;
  /**
   * While this is false and a report exists, the service still has to review the report and the
   * other parties do not get to see it.
   */
  reportPublished: boolean;
  returnNote: string | null;
}

/**
 * Brings the start to UTC in ISO form: "2026-03-01T10:00+03:00" becomes
 * "2026-03-01T07:00:00.000Z". A start that is no valid date throws a RangeError. The list of
 * previous attempts is stored without copying, so a caller that passes one shares it with the
 * record.
 */
export function newVisit(
  request: RequestRecord,
  proposal: WarrantyVisitProposal,
  previousAttempts: VisitRecord["previousAttempts"] = [],
): VisitRecord {
  const now = new Date().toISOString();
  return {
    ...proposal,
    startsAt: new Date(proposal.startsAt).toISOString(),
    request,
    version: now,
    proposedAt: now,
    withdrawnAt: null,
    previousAttempts,
    answers: {},
    crewRequest: null,
    move: null,
    report: null,
    reportPublished: false,
    returnNote: null,
  };
}

/**
 * Can be null, and callers have to handle that before they compare keys.
 */
const keyOf = ({ manufacturer, serialNumber }: Machine) =>
  warrantyVisitEquipmentKey(manufacturer, serialNumber);

const machineOf = ({ equipment }: World, request: RequestRecord) =>
  equipment.find(({ id }) => id === request.equipment.id)!;

/** The same machine in its owner's fleet, if exactly one there has its brand and serial number. */
export function fleetMachine(world: World, request: RequestRecord): Machine | undefined {
  // Machines without a key would all equal each other, so a null key must not count as a match;
  // the check on `key` below sees to that. Two fleet machines with the same key count as none,
  // since neither can be preferred.
  const key = keyOf(machineOf(world, request));
  const found = world.equipment.filter((machine) => machine.company === "fleet" && keyOf(machine) === key);
  return key && found.length === 1 ? found[0] : undefined;
}

/**
 * A request has one live visit at a time: a new proposal is possible when there is none yet or the
 * last one was withdrawn. The machine needs a key, because the key is what links it to the fleet's
 * own record.
 */
export const canPropose = (world: World, request: RequestRecord, visit: VisitRecord | undefined) =>
  request.type === "WARRANTY" &&
  !STATUS_META[request.status].terminal &&
  keyOf(machineOf(world, request)) !== null &&
  (!visit || visit.withdrawnAt !== null);

/**
 * Looks at the answers alone. A withdrawn or ended visit can still be agreed in this sense, so
 * callers check `isOpen` as well.
 */
export const isAgreed = ({ answers }: VisitRecord) =>
  answers.FLEET?.decision === "APPROVE" && answers.FACTORY?.decision === "APPROVE";

/** By the status of the request, or of its claim. */
const ENDS: { readonly [S in RequestStatus | ClaimStatus]?: string } = {
  CLOSED: "Заявка закрыта",
  CANCELLED: "Заявка отменена",
  REJECTED: "Завод отклонил рекламацию",
  WITHDRAWN: "Рекламация отозвана",
};

/** Why nobody has to agree to the visit any more. */
export const endOf = (world: World, { request }: VisitRecord): string | null =>
  ENDS[request.status] ?? ENDS[claimOf(world, request)?.status ?? "DRAFT"] ?? null;

const captionOf = ({ inventoryNumber, manufacturer, model }: Machine) =>
  `${inventoryNumber} · ${manufacturer} ${model}`;

/** Who has to agree to a new time: the crew from outside too, once one has been found. */
export const moveParties = ({ crewRequest }: VisitRecord): WarrantyVisitStage[] =>
  crewRequest?.deal ? ["FLEET", "FACTORY", "CREW"] : ["FLEET", "FACTORY"];

/**
 * The order of the checks decides. A withdrawn visit waits for nobody, but an unreviewed report
 * still waits for the service after the request has closed, which is why it comes before `end`.
 */
function awaited(
  visit: VisitRecord,
  claimStatus: WarrantyVisit["claimStatus"],
  end: string | null,
): WarrantyVisit["awaiting"] {
  const { move, answers } = visit;
  if (visit.withdrawnAt) return [];
  if (visit.report && !visit.reportPublished) return ["SERVICE"];
  if (end) return [];
  // A pending move takes the place of the first round of answers; a party drops out as soon as it
  // has decided on the new time.
  if (move?.status === "PENDING") return moveParties(visit).filter((party) => !move.decisions[party]);
  const parties = ["FLEET", "FACTORY"] as const;
  // The factory is awaited once a claim has been filed. With no answers yet, a claim that is SENT
  // gives FLEET and FACTORY, while no claim or a draft gives FLEET alone.
  return parties.filter((party) => !answers[party] && (party === "FLEET" || claimStatus));
}

/** The visit as one of its companies reads it. */
export function shownVisit(world: World, visit: VisitRecord, viewer: Party | "SERVICE"): WarrantyVisit {
  const { request, answers, crewRequest, withdrawnAt, move, report, reportPublished } = visit;
  const { FLEET: fleet, FACTORY: factory } = answers;
  const owned = fleetMachine(world, request);
  const claim = claimOf(world, request);
  // A draft counts as no claim, which keeps the factory out of `awaiting`.
  const claimStatus = claim && claim.status !== "DRAFT" ? claim.status : null;
  const end = endOf(world, visit);
  const awaiting = awaited(visit, claimStatus, end);
  // Answers are due 24 hours after the proposal, or at the start of the visit if that is sooner.
  // Proposed on Monday at 10:00 for Thursday, it is due on Tuesday at 10:00; for Monday at 18:00,
  // it is due at 18:00 that day.
  const due = Math.min(Date.parse(visit.startsAt), Date.parse(visit.proposedAt) + 24 * 3_600_000);
  const crewAllowed = !!fleet?.allowsCrew && !!factory?.allowsCrew;
  const isOpen = !withdrawnAt && !end;
  const isService = viewer === "SERVICE";
  const own = isService ? undefined : answers[viewer];
  const awaitsViewer = awaiting.includes(viewer);
  const movePending = move?.status === "PENDING";
  const reviews = isService && report !== null && !reportPublished;
  // The fleet sees the machine under its own inventory number when `fleetMachine` has found it.
  // The factory has to accept the claim before it can answer: while the claim is SENT it can
  // decide the claim but not the visit, and once it is ACCEPTED the reverse holds.
  return {
    requestId: request.id,
    requestNumber: request.number,
    claimId: claim?.id ?? null,
    machine: captionOf(viewer === "FLEET" && owned ? owned : machineOf(world, request)),
    fleet: owned ? COMPANIES.fleet.name : "",
    service: COMPANIES[request.company].name,
    work: visit.work,
    startsAt: visit.startsAt,
    progress: progressOf(visit, end),
    version: visit.version,
    awaiting,
    responseDueAt: awaiting.length > 0 ? new Date(due).toISOString() : null,
    overdue: due < Date.now(),
    fleetDecision: fleet?.decision ?? null,
    fleetNote: fleet?.note ?? null,
    factoryDecision: factory?.decision ?? null,
    factoryNote: factory?.note ?? null,
    claimStatus,
    withdrawnAt,
    previousAttempts: visit.previousAttempts,
    crewRequested: visit.crewRequested,
    crewAllowed,
    fleetCrewAllowed: !!fleet?.allowsCrew,
    factoryCrewAllowed: !!factory?.allowsCrew,
    crewRequestId: isService ? (crewRequest?.id ?? null) : null,
    move,
    report: isService || reportPublished ? report : null,
    reportPublished,
    returnNote: isService ? visit.returnNote : null,
    canAnswer: awaitsViewer && !movePending && (viewer === "FLEET" || claimStatus === "ACCEPTED"),
    canGrantCrew: isOpen && visit.crewRequested && own?.decision === "APPROVE" && !own.allowsCrew,
    canDecideClaim: viewer === "FACTORY" && isOpen && claimStatus === "SENT",
    canCreateCrew: isService && isOpen && isAgreed(visit) && crewAllowed && !crewRequest && !report,
    canAnswerMove: awaitsViewer && movePending,
    canWithdraw:
      isService && !withdrawnAt && !STATUS_META[request.status].terminal && !crewRequest && !report,
    canRequestCrew: isService && isOpen && !visit.crewRequested,
    canMove: isService && isOpen && isAgreed(visit) && !movePending && !report,
    canReviewReport: reviews,
    canReturnReport: reviews,
  };
}

/**
 * The first match wins, so what became of the work outranks what became of the request: a closed
 * request with a published report reads as accepted work, not as closed.
 */
function progressOf(visit: VisitRecord, end: string | null): string {
  if (visit.withdrawnAt) return "Предложение отозвано";
  if (visit.reportPublished) return "Работы приняты";
  if (visit.report) return "Бригада сдала отчёт";
  if (end) return end;
  if (visit.move?.status === "PENDING") return "Согласуется перенос";
  return isAgreed(visit) ? "Выезд согласован" : "Ждёт согласования";
}
