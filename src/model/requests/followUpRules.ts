import { type CodeOf, codes } from "../text/codes";
import type { VisitCheck, VisitCheckResult } from "./followUpBodies";

// A follow-up visit is a further trip to the machine after a request's main works.

export const FOLLOW_UP_PHOTO_LIMIT = 6;
/** Items carried over from earlier visits included. */
export const FOLLOW_UP_CHECK_LIMIT = 6;
export const FOLLOW_UP_PART_LIMIT = 40;

const checks = codes({ RESULT: "Описание результата", PHOTO: "Фото", MEASUREMENT: "Замер" });
export const VISIT_CHECK_KINDS = checks.codes;
export const VISIT_CHECK_LABELS = checks.labels;
export const VISIT_CHECK_CHOICES = checks.choices;
export type VisitCheckKind = CodeOf<typeof VISIT_CHECK_KINDS>;

const replies = codes({
  PENDING: "Ждём подтверждения инженера",
  CONFIRMED: "Инженер подтвердил выезд",
  BLOCKED: "Есть препятствие к выезду",
});
/** With the state in which no answer has come yet. */
export const VISIT_REPLY_LABELS = replies.labels;

export const carryCheckKey = ({ visitId, index }: { visitId: string; index: number }) =>
  `${visitId}/${index}`;

export const followUpPartKey = ({
  partId,
  warehouseId,
  lotId,
}: { [Id in "partId" | "warehouseId" | "lotId"]?: string | null | undefined }) =>
  `${partId}/${warehouseId}/${lotId ?? ""}`;

export const emptyVisitCheck = (): VisitCheck => ({ label: "", kind: "RESULT" });

/** What the engineer has entered for one item of the checklist so far. */
export interface VisitCheckDraft<Photo> {
  skipped: boolean;
  note: string;
  measurement?: string;
  photo?: Photo;
}

/** By the items' places in the checklist. */
export type VisitCheckDrafts<Photo> = Readonly<Record<number, VisitCheckDraft<Photo>>>;

export const emptyVisitCheckDraft = <Photo>(): VisitCheckDraft<Photo> => ({ skipped: false, note: "" });

export function updateVisitCheckDraft<Photo>(
  drafts: VisitCheckDrafts<Photo>,
  index: number,
  patch: Partial<VisitCheckDraft<Photo>>,
): VisitCheckDrafts<Photo> {
  return { ...drafts, [index]: { ...(drafts[index] ?? emptyVisitCheckDraft()), ...patch } };
}

/** The result brings what its item asks for, and nothing else. */
export function visitCheckReady(
  { kind }: Pick<VisitCheck, "kind">,
  { status, measurement, photoIndex }: Pick<VisitCheckResult, "status" | "measurement" | "photoIndex">,
): boolean {
  const hasPhoto = photoIndex !== undefined;
  if (status === "SKIPPED") return !measurement && !hasPhoto;
  return !!measurement === (kind === "MEASUREMENT") && hasPhoto === (kind === "PHOTO");
}

/** The results as they are sent, in the order of the checklist, with the photos that go along. */
export function collectVisitChecks<Photo>(
  checklist: readonly VisitCheck[],
  drafts: VisitCheckDrafts<Photo>,
): { results: VisitCheckResult[]; files: Photo[]; valid: boolean } {
  const files: Photo[] = [];
  const results = checklist.map(({ kind }, index): VisitCheckResult => {
    const { skipped, note, measurement, photo } = drafts[index] ?? emptyVisitCheckDraft<Photo>();
    const result = { status: skipped ? "SKIPPED" : "DONE", note: note.trim() } as const;
    if (skipped) return result;
    const measured = kind === "MEASUREMENT" && measurement?.trim();
    if (measured) return { ...result, measurement: measured };
    if (kind !== "PHOTO" || !photo) return result;
    files.push(photo);
    return { ...result, photoIndex: files.length - 1 };
  });
  const valid = results.every(
    (result, index) => result.note.length >= 3 && visitCheckReady(checklist[index] as VisitCheck, result),
  );
  return { results, files, valid };
}

/** Whether somebody else has to go: the engineer can't, or he has not answered in time. */
export function followUpNeedsReplacement(
  { reply, replyDueAt }: { reply?: { action: string } | null; replyDueAt?: string | null },
  now: Date = new Date(),
): boolean {
  if (reply) return reply.action === "BLOCKED";
  return !!replyDueAt && Date.parse(replyDueAt) <= now.getTime();
}
