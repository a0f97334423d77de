import type { CommercialMatchReview, CommercialMatchReviewInput } from "@/model/warranty/commercialBodies";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";

type Unversioned<Body> = Body extends unknown ? Omit<Body, "version"> : never;

/** A step of the service. The review's version goes along when it is sent. */
export type MatchStep = Unversioned<Exclude<CommercialMatchReviewInput, { action: "ANSWER_FACTORY" }>>;

type MatchTexts = Typed<"assigneeId" | "photoId" | "note">;

export const matchTexts = (review: CommercialMatchReview | null): MatchTexts => ({
  assigneeId: review?.assignee.id ?? "",
  photoId: review?.photoId ?? "",
  note: review?.note ?? "",
});

/** Somebody at the service finds out which machine it is. */
export const assignStep = ({ assigneeId, photoId, note }: MatchTexts): MatchStep | null =>
  assigneeId && !tooShort(note) ? { action: "ASSIGN", assigneeId, photoId: photoId || null, note } : null;

/** The factory is asked, and needs the photo of the machine's plate for that. */
export function askStep(typed: MatchTexts): MatchStep | null {
  const step = assignStep(typed);
  return step?.photoId ? { ...step, action: "ASK_FACTORY" } : null;
}

export const isSame = (texts: MatchTexts, others: MatchTexts): boolean =>
  texts.assigneeId === others.assigneeId && texts.photoId === others.photoId && texts.note === others.note;

/** What the review holds once the step is taken. */
export const leftBy = ({ assigneeId, photoId, note }: MatchStep): MatchTexts => ({
  assigneeId,
  photoId: photoId ?? "",
  note: note.trim(),
});

const STATUSES = { ASSIGN: "IN_REVIEW", ASK_FACTORY: "AWAITING_FACTORY" } as const;

/** Whether the review is one that came since, with what the step says. */
export function shows(
  now: CommercialMatchReview | null,
  before: CommercialMatchReview | null | undefined,
  step: MatchStep,
): boolean {
  return (
    !!now &&
    now.version !== before?.version &&
    now.status === STATUSES[step.action] &&
    isSame(matchTexts(now), leftBy(step))
  );
}
