import type { FleetFollowUpInput } from "@/model/fleet/dispatchBodies";
import type { FLEET_DELAY_REASONS } from "@/model/fleet/fleetCodes";
import { displayTimeZone, fromZonedInput, toZonedInput } from "@/model/time/timeZones";
import type { Typed } from "@/ui/formStore";
import type { FleetAttentionItem } from "../attentionRules";

type FollowUp = FleetAttentionItem["followUp"];
export type StepTexts = Typed<"assigneeId" | "due" | "category" | "reason" | "search">;

export interface FleetTaskAssignee {
  id: string;
  fullName: string;
}

/** The step's time as the form shows it: ГГГГ-ММ-ДД ЧЧ:ММ. */
const dueText = (followUp: FollowUp) => toZonedInput(followUp?.dueAt, displayTimeZone()).replace("T", " ");

export const firstStepTexts = (followUp: FollowUp): StepTexts => ({
  assigneeId: followUp?.assigneeId ?? "",
  due: dueText(followUp),
  category: "",
  reason: "",
  search: "",
});

/** Another time for a step that had one: that needs a reason. */
export const isMoved = (due: string, followUp: FollowUp) => followUp !== null && due !== dueText(followUp);

const WALL_TIME = /^\d{4}-\d{2}-\d{2} ([01]\d|2[0-3]):[0-5]\d$/;

function readDue(text: string, followUp: FollowUp): string | null {
  if (followUp && !isMoved(text, followUp)) return followUp.dueAt;
  if (!WALL_TIME.test(text)) return null;
  const wall = text.replace(" ", "T");
  const instant = fromZonedInput(wall, displayTimeZone());
  // A day that does not exist would come out as another one.
  return toZonedInput(instant, displayTimeZone()) === wall ? instant : null;
}

export const dueError = (text: string, followUp: FollowUp): string | undefined =>
  text.trim() && !readDue(text, followUp) ? "Введите срок в формате ГГГГ-ММ-ДД ЧЧ:ММ" : undefined;

export const stepLacks = (
  { assigneeId, due, category }: StepTexts,
  followUp: FollowUp,
  staff: readonly FleetTaskAssignee[],
) => [
  !staff.some(({ id }) => id === assigneeId) && "ответственный",
  !readDue(due, followUp) && "срок",
  isMoved(due, followUp) && !category && "причина переноса",
];

/** What is sent for the typed texts; nothing while they can't be sent. */
export function stepBody(
  typed: StepTexts,
  followUp: FollowUp,
  staff: readonly FleetTaskAssignee[],
): FleetFollowUpInput | null {
  const { assigneeId, due, category, reason } = typed;
  const dueAt = readDue(due, followUp);
  if (!dueAt || stepLacks(typed, followUp, staff).some(Boolean)) return null;
  if (!isMoved(due, followUp)) return { assigneeId, dueAt };
  return {
    assigneeId,
    dueAt,
    reasonCategory: category as keyof typeof FLEET_DELAY_REASONS.labels,
    ...(reason.trim() && { reason: reason.trim() }),
  };
}

/** Whether the event has the step that was sent. */
export function holdsStep({ followUp }: FleetAttentionItem, sent: FleetFollowUpInput): boolean {
  if (!followUp) return false;
  if ("done" in sent) return followUp.doneAt !== null;
  const isDue = Date.parse(followUp.dueAt) === Date.parse(sent.dueAt);
  return !followUp.doneAt && followUp.assigneeId === sent.assigneeId && isDue;
}

/** Whether a colleague has changed the step that is on the screen into something else than what is about to be sent. */
export function isReplaced(now: FollowUp, shown: FollowUp, sent: FleetFollowUpInput): boolean {
  const partsOf = (step: Partial<NonNullable<FollowUp>> | null) => [
    step?.assigneeId ?? null,
    step?.dueAt ? Date.parse(step.dueAt) : null,
    !!step?.doneAt,
  ];
  const before = partsOf(shown);
  const wanted = "done" in sent ? [...before.slice(0, 2), true] : partsOf(sent);
  return partsOf(now).some((part, index) => part !== before[index] && part !== wanted[index]);
}
