import type {
  PendingVisitReschedule,
  RejectedVisitReschedule,
  VisitProposal,
  VisitRejection,
  VisitReschedule,
} from "@/model/fleet/fieldVisits";
import { VISIT_DELAY_CAUSES } from "@/model/fleet/fleetCodes";
import { ENDS_TOO_EARLY, endsLater } from "@/model/fleet/timeSpans";
import { dots } from "@/model/text/texts";
import { dateTimeError, formatDateTimeInput, parseDateTimeInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";
import { visitRescheduleReplyDue } from "../../fleetTimes";
import type { FleetFieldWork } from "../queries";

export interface VisitWindow {
  startsAt: string;
  endsAt: string;
}

export const windowText = ({ startsAt, endsAt }: VisitWindow) =>
  `${formatDateTime(startsAt)} — ${formatDateTime(endsAt)}`;

export const isSameWindow = (a: VisitWindow | null | undefined, b: VisitWindow) =>
  !!a && Date.parse(a.startsAt) === Date.parse(b.startsAt) && Date.parse(a.endsAt) === Date.parse(b.endsAt);

const reasonText = ({ delayCause, reason }: Pick<PendingVisitReschedule, "delayCause" | "reason">) =>
  dots(delayCause && VISIT_DELAY_CAUSES.labels[delayCause], reason);

/** The times are what everybody looks for. */
const marked = (mark: string, ...more: string[]): Line => ({ mark, text: dots(mark, ...more) });

/** The window as it stands, the move that waits for an answer, and those agreed on before. */
export function visitLines({ visit, pendingReschedule, rescheduleHistory = [] }: FleetFieldWork): Line[] {
  const state = visit?.confirmedAt
    ? "Согласовано"
    : visit?.proposedByEngineer
      ? "Ждёт диспетчера"
      : "Ждёт инженера";
  return [
    visit && marked(windowText(visit), state),
    pendingReschedule &&
      marked(
        `Предложен перенос на ${windowText(pendingReschedule)}`,
        reasonText(pendingReschedule),
        `Ответ до ${formatDateTime(visitRescheduleReplyDue(pendingReschedule))}`,
      ),
    ...rescheduleHistory.map((move) => ({ text: movedText(move), kind: "caption" as const })),
  ];
}

const movedText = (move: VisitReschedule) =>
  dots(
    `Перенос с ${formatDateTime(move.previousStartsAt)} на ${formatDateTime(move.startsAt)}`,
    reasonText(move),
  );

export const rejectionText = ({ proposal, reason, alternative }: RejectedVisitReschedule) =>
  dots(
    `Перенос на ${formatDateTime(proposal.startsAt)} отклонён`,
    reason,
    alternative && `Вариант инженера: ${windowText(alternative)}`,
  );

/** The request gets a window of its own, and the others of its group visit keep theirs. */
export const leavesGroup = ({ visit, visitGroup }: FleetFieldWork) => !!visit?.confirmedAt && !!visitGroup;

export function proposeTitle(work: FleetFieldWork): string {
  if (leavesGroup(work)) return "Перенести эту заявку";
  return work.visit ? "Предложить другое время" : "Предложить окно";
}

const spanOf = (window: VisitWindow | null) =>
  window && [Date.parse(window.startsAt), Date.parse(window.endsAt)];

/** What a proposal is about: once a colleague has changed it, an older one is refused. */
export const agreedWindow = ({ visit, pendingReschedule }: FleetFieldWork) => [
  spanOf(visit),
  visit?.confirmedAt,
  spanOf(pendingReschedule),
];

/** The same once the server has taken a proposal. */
export const leftBy = (proposal: VisitWindow, { visit }: FleetFieldWork) =>
  visit?.confirmedAt ? [spanOf(visit), visit.confirmedAt, spanOf(proposal)] : [spanOf(proposal), null, null];

type WindowTexts = Typed<"startsAt" | "endsAt">;
export type ProposalTexts = WindowTexts & Typed<"reason" | "delayCause" | "offered">;

const textsOf = (window: VisitWindow | null | undefined): WindowTexts => ({
  startsAt: formatDateTimeInput(window?.startsAt),
  endsAt: formatDateTimeInput(window?.endsAt),
});

export function firstProposal(work: FleetFieldWork): ProposalTexts {
  const { visit, pendingReschedule: pending, rescheduleRejections = [], visitGroup } = work;
  return {
    ...textsOf(pending ?? rescheduleRejections.at(-1)?.alternative ?? visit),
    reason: pending?.reason ?? visitGroup?.blockReason ?? "",
    delayCause: pending?.delayCause ?? "",
    offered: "",
  };
}

const windowKey = ({ startsAt, endsAt }: WindowTexts) => `${startsAt} — ${endsAt}`;

/** The texts for a window that the server has found free. */
export function offeredTexts(window: VisitWindow): WindowTexts & Typed<"offered"> {
  const texts = textsOf(window);
  return { ...texts, offered: windowKey(texts) };
}

export function typedWindow(typed: WindowTexts): VisitWindow | null {
  const [startsAt, endsAt] = [parseDateTimeInput(typed.startsAt), parseDateTimeInput(typed.endsAt)];
  return startsAt && endsAt && endsLater({ startsAt, endsAt }) ? { startsAt, endsAt } : null;
}

export const windowLacks = (typed: WindowTexts) => [
  !parseDateTimeInput(typed.startsAt) && "начало",
  !parseDateTimeInput(typed.endsAt) && "окончание",
];

/** What stands under the end of a typed window. */
export function endError(typed: WindowTexts): string | undefined {
  const areRead = parseDateTimeInput(typed.startsAt) && parseDateTimeInput(typed.endsAt);
  return dateTimeError(typed.endsAt) ?? (areRead && !typedWindow(typed) ? ENDS_TOO_EARLY : undefined);
}

/** Asks for windows like the typed one, as far as it reads. */
export function optionsQuery(typed: WindowTexts): { from?: string; minutes?: number } {
  const from = parseDateTimeInput(typed.startsAt);
  const window = typedWindow(typed);
  return {
    ...(from && { from }),
    ...(window && { minutes: (Date.parse(window.endsAt) - Date.parse(window.startsAt)) / 60_000 }),
  };
}

export type Proposal = Omit<VisitProposal, "previousVersion">;

export function proposalBody(typed: ProposalTexts, { visit, visitGroup }: FleetFieldWork): Proposal | null {
  const window = typedWindow(typed);
  if (!window) return null;
  // One keystroke after the choice, and it is a time of the user's own.
  const proposal = { ...window, checkAvailability: typed.offered === windowKey(typed) };
  if (!visit?.confirmedAt) return proposal;
  const delayCause = VISIT_DELAY_CAUSES.codes.find((code) => code === typed.delayCause);
  if (!delayCause || tooShort(typed.reason)) return null;
  return {
    ...proposal,
    reason: typed.reason,
    delayCause,
    ...(visitGroup && { fromGroupId: visitGroup.id }),
  };
}

export const proposalLacks = (typed: ProposalTexts, { visit }: FleetFieldWork) => [
  ...windowLacks(typed),
  !!visit?.confirmedAt && !typed.delayCause && "категория задержки",
  !!visit?.confirmedAt && tooShort(typed.reason, 3, "причина переноса"),
];

/** The record has the proposal whose answer was lost. The other side may have agreed to it since. */
export function holdsProposal(
  { visit, pendingReschedule, rescheduleHistory = [] }: FleetFieldWork,
  { reason, delayCause, ...window }: Proposal,
): boolean {
  if (reason === undefined) return isSameWindow(visit, window);
  return [pendingReschedule, ...rescheduleHistory].some(
    (move) => isSameWindow(move, window) && move?.reason === reason.trim() && move.delayCause === delayCause,
  );
}

/** Both sides have agreed to this window, and nothing waits for an answer. */
export const isAgreedOn = ({ visit, pendingReschedule }: FleetFieldWork, window: VisitWindow): boolean =>
  !!visit?.confirmedAt && !pendingReschedule && isSameWindow(visit, window);

export type Rejection = Omit<VisitRejection, "previousVersion">;

export function rejectionBody(typed: WindowTexts & Typed<"reason">): Rejection | null {
  const { reason, startsAt, endsAt } = typed;
  if (tooShort(reason)) return null;
  if (!startsAt.trim() && !endsAt.trim()) return { reason };
  const alternative = typedWindow(typed);
  return alternative && { reason, alternative };
}

/** Another window is the engineer's own wish, but a half of one says nothing. */
export const rejectionLacks = (typed: WindowTexts & Typed<"reason">) => [
  tooShort(typed.reason, 3, "причина отказа"),
  ...(typed.startsAt.trim() || typed.endsAt.trim() ? windowLacks(typed) : []),
];

/** The record has the rejection whose answer was lost. */
export const holdsRejection = (
  { rescheduleRejections = [] }: FleetFieldWork,
  proposal: PendingVisitReschedule,
  { reason, alternative }: Rejection,
): boolean =>
  rescheduleRejections.some(
    (rejected) =>
      rejected.proposal.proposedAt === proposal.proposedAt &&
      rejected.reason === reason.trim() &&
      (alternative ? isSameWindow(rejected.alternative, alternative) : !rejected.alternative),
  );
