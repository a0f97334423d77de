/*
 * Words a visit for whoever looks at it, and judges from a freshly read visit whether an answer or
 * a step has arrived. The functions keep no state and take the clock as an argument, so the same
 * visit and time give the same result. Line builders may return null or false in place of a line
 * that does not apply. partyAnswer and stepShows serve the hooks that wait for a change to show,
 * so they must follow the bodies built in visitForms.
 */
import { byCode } from "@/model/text/codes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { WarrantyVisitMove } from "@/model/warranty/visitBodies";
import { WARRANTY_VISIT_STAGE_LABELS, type WarrantyVisitStage } from "@/model/warranty/visitCodes";
import type { Line } from "@/ui/Lines";
import type { WarrantyVisit } from "../warrantyVisit";
import type { VisitStep } from "./visitForms";

/** Whose eyes see the visit. */
export type VisitView = "service" | "fleet" | "factory";

/** What the fleet or the factory has said. */
export const partyAnswer = (visit: WarrantyVisit, view: VisitView) =>
  view === "fleet"
    ? { decision: visit.fleetDecision, allowsCrew: visit.fleetCrewAllowed, note: visit.fleetNote }
    : { decision: visit.factoryDecision, allowsCrew: visit.factoryCrewAllowed, note: visit.factoryNote };

const WAITING = "ожидает ответа";
const DECISIONS = byCode({ APPROVE: "согласовано", DECLINE: "отклонено" }, () => WAITING);

/**
 * The order of the checks decides the text. A withdrawal hides an earlier decision, and a decision
 * stands even after the start has passed.
 */
function fleetState(visit: WarrantyVisit, view: VisitView, now: Date): string {
  const { withdrawnAt, fleetDecision, startsAt } = visit;
  if (withdrawnAt) return "предложение отозвано";
  if (fleetDecision) return DECISIONS[fleetDecision];
  // The limit here is the start of the visit, not responseDueAt. A start at 07:00Z already reads
  // as expired when it is 07:00Z.
  if (Date.parse(startsAt) <= now.getTime()) return "срок ответа истёк";
  // With nothing decided, the service is told that no confirmation came, while the others read
  // that an answer is awaited.
  return view === "service" ? "подтверждение не получено" : WAITING;
}

function factoryState({ claimStatus, factoryDecision }: WarrantyVisit): string {
  // Comes first because a factory decision is not shown as such until the claim has a status:
  // APPROVE without one still reads as not sent.
  if (!claimStatus) return "рекламация ещё не направлена";
  return factoryDecision ? DECISIONS[factoryDecision] : WAITING;
}

function crewLine(visit: WarrantyVisit): string {
  // Permission takes both parties. With the fleet alone in favour, the line names each: "парк:
  // разрешил · завод: разрешения нет".
  if (visit.crewAllowed) return "Внешняя бригада разрешена парком и заводом";
  const say = (allowed: boolean) => (allowed ? "разрешил" : "разрешения нет");
  const { fleetCrewAllowed, factoryCrewAllowed } = visit;
  return `Внешняя бригада · парк: ${say(fleetCrewAllowed)} · завод: ${say(factoryCrewAllowed)}`;
}

/** What a visit is about, and what each party has said to it. */
export function visitLines(visit: WarrantyVisit, view: VisitView, now: Date): Line[] {
  const { requestNumber, progress, startsAt, fleet, service, machine, work } = visit;
  // The hint about brand and serial number is for a service still waiting, so it goes once the
  // fleet has decided or the proposal is withdrawn.
  const isOpen = !visit.withdrawnAt && !visit.fleetDecision;
  return [
    { text: dots(requestNumber, progress), kind: "mono" },
    `Время выезда: ${formatDateTime(startsAt)}`,
    { text: dots(fleet, service, machine), kind: "secondary" },
    work,
    dots(`Парк — ${fleetState(visit, view, now)}`, visit.fleetNote),
    view === "service" &&
      isOpen && {
        text: "Если парк не видит предложение, сверьте марку и заводской номер в обеих карточках машины.",
        kind: "caption",
      },
    dots(`Завод — ${factoryState(visit)}`, visit.factoryNote),
    visit.crewRequested && crewLine(visit),
  ];
}

/** Whose answer is due, and by when. */
export function deadlineLine({ responseDueAt, awaiting, overdue }: WarrantyVisit): Line {
  // A due time without anyone to wait for gives no line, and neither does the reverse.
  if (!responseDueAt || awaiting.length === 0) return null;
  const parties = awaiting.map((party) => WARRANTY_VISIT_STAGE_LABELS[party]).join(", ");
  return {
    text: `${overdue ? "Просрочено" : "Ответ до"} ${formatDateTime(responseDueAt)} · ждём ${parties}`,
    kind: "secondary",
    tone: overdue ? "crit" : undefined,
  };
}

const MOVE_LABELS = byCode<WarrantyVisitMove["status"], string>(
  { PENDING: "Ждёт согласования", APPROVED: "Согласован", DECLINED: "Отклонён", WITHDRAWN: "Отозван" },
  (code) => code,
);

export function moveLines({
  status,
  previousStartsAt,
  startsAt,
  note,
  decisions,
}: WarrantyVisitMove): Line[] {
  // Object.entries types its keys as plain strings, hence the cast. A party that has not answered
  // has no entry and so no line. In the lines below, a decision other than APPROVE reads as
  // declined.
  const answers = Object.entries(decisions) as [WarrantyVisitStage, { decision: string; note: string }][];
  return [
    `Перенос · ${MOVE_LABELS[status]}`,
    `Прежняя дата ${formatDateTime(previousStartsAt)} · предложено ${formatDateTime(startsAt)}`,
    { text: note, kind: "secondary" },
    ...answers.map(([party, answer]) =>
      dots(
        WARRANTY_VISIT_STAGE_LABELS[party],
        answer.decision === "APPROVE" ? DECISIONS.APPROVE : DECISIONS.DECLINE,
        answer.note,
      ),
    ),
  ];
}

/** What the outside crew has written, and what the service remarked on it. */
export function reportLines({ report, reportPublished, returnNote }: WarrantyVisit): Line[] {
  // A missing report becomes an empty object, so the body is undefined and both readings fall to
  // null.
  const { body, hours = null, engineHours = null } = report ?? {};
  // Compared with null and not by truth, so that 0 hours still prints as a figure. The closing
  // space parts it from the reading that may follow.
  const worked = hours === null ? "" : `Работы · ${formatNumber(hours)} ч. `;
  const reading = engineHours === null ? "" : `Показание · ${formatNumber(engineHours)} мото·ч`;
  return [
    {
      text: reportPublished ? "Принятый отчёт бригады" : "Отчёт бригады на проверке",
      kind: "heading",
    },
    returnNote && `Замечание сервиса · ${returnNote}`,
    body,
    { text: worked + reading, kind: "secondary" },
  ];
}

/** The fleet's visits: those that wait for its answer, and the others. */
export function fleetGroups(visits: readonly WarrantyVisit[]) {
  // One test feeds both groups, the second by negation, so a visit lands in exactly one of them
  // and keeps its place in the order.
  const awaitsFleet = ({ awaiting }: WarrantyVisit) => awaiting.includes("FLEET");
  const groups = [
    { title: "Ждут ответа парка", awaitsFleet: true, visits: visits.filter(awaitsFleet) },
    { title: "Ход выездов", awaitsFleet: false, visits: visits.filter((visit) => !awaitsFleet(visit)) },
  ];
  return groups.filter((group) => group.visits.length > 0);
}

/** How a step of the service shows in its visit. */
export function stepShows(visit: WarrantyVisit, step: VisitStep): boolean {
  const { move, startsAt } = visit;
  switch (step.action) {
    case "WITHDRAW":
      return !!visit.withdrawnAt;
    case "REQUEST_CREW":
      return visit.crewRequested;
    case "MOVE": {
      // A time that was proposed before and taken back or declined may be proposed again.
      const isProposed = move?.status === "PENDING" && move.note === step.note.trim();
      // An empty text parses to NaN, which equals nothing, so a move that is absent, settled or
      // differently worded cannot match.
      const proposed = isProposed ? move.startsAt : "";
      // The step shows either as the pending proposal or as the visit's own start, once the new
      // time has become that. Times are compared as instants because the same moment may be
      // written with or without milliseconds.
      return [startsAt, proposed].some((time) => Date.parse(time) === Date.parse(step.startsAt));
    }
    // The withdrawn move stays in the visit with its status, and that status is the sign; a visit
    // without a move gives false.
    case "CANCEL_MOVE":
      return move?.status === "WITHDRAWN";
    case "ACCEPT_REPORT":
      return visit.reportPublished;
    case "RETURN_REPORT":
      // The remark of an earlier return may read the same, and stays while the next report is reviewed.
      return !visit.canReturnReport && visit.returnNote === step.note.trim();
  }
}
