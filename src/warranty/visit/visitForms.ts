/*
 * Turns what is typed into the bodies that the visit's hooks and forms send, without touching the
 * network or any state. Where a text or a time is required and does not suffice, the function
 * returns null instead of a body. Answers and steps leave here without a version, which the sender
 * adds from the visit on the screen.
 */
import { parseDateTimeInput } from "@/model/time/dateInput";
import {
  type WarrantyVisitAction,
  type WarrantyVisitAnswer,
  type WarrantyVisitMoveAnswer,
  type WarrantyVisitProposal,
  warrantyVisitProposalSchema,
} from "@/model/warranty/visitBodies";
import { WARRANTY_VISIT_LIMITS } from "@/model/warranty/visitCodes";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";

/**
 * The condition holds for every type and is there to make Omit run on each member of the union. A
 * plain Omit on the union would keep just the keys common to all actions and lose such fields as
 * startsAt of a move.
 */
type Unversioned<Body> = Body extends unknown ? Omit<Body, "version"> : never;

/** What a press says. The version of the visit on the screen goes along when it is sent. */
export type VisitStep = Unversioned<WarrantyVisitAction>;
export type VisitAnswer = Unversioned<WarrantyVisitAnswer>;
export type MoveAnswer = Unversioned<WarrantyVisitMoveAnswer>;

/** The choice between "Нет" and "Да". */
export const CREW = { no: "", yes: "yes" };

export function proposalBody(typed: Typed<"startsAt" | "work" | "crew">): WarrantyVisitProposal | null {
  const { data } = warrantyVisitProposalSchema.safeParse({
    startsAt: parseDateTimeInput(typed.startsAt),
    work: typed.work,
    crewRequested: typed.crew === CREW.yes,
  });
  // A failed parse leaves data undefined, so an empty date gives null.
  return data ?? null;
}

type AnswerTexts = Typed<"crew" | "note">;

export const approval = ({ crew, note }: AnswerTexts): VisitAnswer => ({
  action: "APPROVE",
  allowCrew: crew === CREW.yes,
  note,
});

/**
 * Spaces alone count as no reason, but a note that passes is sent as typed, with its outer spaces.
 */
export const refusal = ({ note }: AnswerTexts): VisitAnswer | null =>
  note.trim() ? { action: "DECLINE", allowCrew: false, note } : null;

/**
 * The action itself is the grant. allowCrew stays false even when "Да" is chosen in the form.
 */
export const crewGrant = ({ note }: AnswerTexts): VisitAnswer => ({
  action: "ALLOW_CREW",
  allowCrew: false,
  note,
});

export const moveApproval = ({ note }: Typed<"note">): MoveAnswer => ({ decision: "APPROVE", note });

export const moveRefusal = ({ note }: Typed<"note">): MoveAnswer | null =>
  tooShort(note, WARRANTY_VISIT_LIMITS.TEXT_MIN) ? null : { decision: "DECLINE", note };

export function moveStep({ startsAt, note }: Typed<"startsAt" | "note">): VisitStep | null {
  const moved = parseDateTimeInput(startsAt);
  return moved && !tooShort(note, WARRANTY_VISIT_LIMITS.TEXT_MIN)
    ? { action: "MOVE", startsAt: moved, note }
    : null;
}

export const reportReturn = ({ note }: Typed<"note">, reportVersion: string): VisitStep | null =>
  tooShort(note, WARRANTY_VISIT_LIMITS.TEXT_MIN) ? null : { action: "RETURN_REPORT", reportVersion, note };

export interface ClaimDecision {
  decision: "ACCEPTED" | "REJECTED";
  text: string;
  /** The factory looks at the machine first, and grants nothing yet. */
  assessmentOnly: boolean;
}

/** What a claim's decision has to say at least. */
export const DECISION_MIN = 10;
const ACCEPTED = "Рекламация принята для оценки на выезде.";

/**
 * Blank text is accepted and replaced by the standard sentence. Text that was begun must reach
 * DECISION_MIN: "осмотр" has 6 letters and gives null.
 */
export function assessment({ text }: Typed<"text">): ClaimDecision | null {
  const typed = text.trim();
  if (typed && tooShort(typed, DECISION_MIN)) return null;
  return { decision: "ACCEPTED", text: typed || ACCEPTED, assessmentOnly: true };
}

/**
 * A rejection has no standard sentence to fall back on, so blank text gives null here.
 */
export function claimRefusal({ text }: Typed<"text">): ClaimDecision | null {
  if (tooShort(text, DECISION_MIN)) return null;
  return { decision: "REJECTED", text: text.trim(), assessmentOnly: false };
}
