import { photoPart } from "@/core/photoPart";
import type { PickedPhoto } from "@/media/takePhoto";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { missingReason } from "@/model/server/limits";
import type { Typed } from "@/ui/formStore";
import { outsideContractor, tellYourself } from "../outsideContractor";
import { ACCEPTANCE_REVIEW_LIMIT, MIN_NOTE, type VisitEvidence } from "./reviews";

/** A line of the act that is being remarked. */
export interface RemarkDraft {
  note: string;
  photo?: PickedPhoto;
  visitEvidence?: VisitEvidence;
  requiresRemeasurement?: boolean;
}

/** By the lines' keys, in the order in which they were ticked. */
export type RemarkDrafts = Readonly<Record<string, RemarkDraft>>;

/** The ticked lines without their notes, which the form keeps. */
export type TickedLines = Readonly<Record<string, Omit<RemarkDraft, "note">>>;

/** Ticks a line, which then stands last, or unticks it. */
export function toggled(ticked: TickedLines, key: string): TickedLines {
  const { [key]: line, ...others } = ticked;
  return line ? others : { ...others, [key]: {} };
}

export function withNotes(ticked: TickedLines, notes: Readonly<Record<string, string>>): RemarkDrafts {
  return Object.fromEntries(
    Object.entries(ticked).map(([key, line]) => [key, { ...line, note: notes[key] ?? "" }]),
  );
}

export interface AcceptanceRemarkInput {
  key: string;
  note: string;
  /** The place of its photo among the files, from 0. */
  photoIndex?: number;
  visitEvidence?: VisitEvidence;
  requiresRemeasurement?: true;
}

/** What a return sends of its remarks. One without a note says nothing and stays out, its photo too. */
export function prepareAcceptanceReview(drafts: RemarkDrafts) {
  const files: PickedPhoto[] = [];
  const remarks: AcceptanceRemarkInput[] = [];
  for (const [key, { note, photo, visitEvidence, requiresRemeasurement }] of Object.entries(drafts)) {
    if (!note.trim()) continue;
    remarks.push({
      key,
      note: note.trim(),
      ...(photo && { photoIndex: files.push(photo) - 1 }),
      ...(visitEvidence && { visitEvidence }),
      ...(requiresRemeasurement && { requiresRemeasurement }),
    });
  }
  return { remarks, files };
}

export function remarksAreReady(drafts: RemarkDrafts): boolean {
  const notes = Object.values(drafts).map(({ note }) => note.trim());
  const { files } = prepareAcceptanceReview(drafts);
  return (
    notes.every((note) => note.length >= MIN_NOTE) &&
    notes.length <= ACCEPTANCE_REVIEW_LIMIT.ROWS &&
    files.length <= ACCEPTANCE_REVIEW_LIMIT.PHOTOS
  );
}

/** The typed reason and the notes to the ticked lines as they are sent; null while one of them is too short. */
export function worksReturn({ reason = "", ...notes }: Typed<string>, ticked: TickedLines) {
  const drafts = withNotes(ticked, notes);
  if (missingReason(reason) > 0 || !remarksAreReady(drafts)) return null;
  return { returnReason: reason.trim(), ...prepareAcceptanceReview(drafts) };
}
export type WorksReturn = NonNullable<ReturnType<typeof worksReturn>>;

export function mayHavePhoto(drafts: RemarkDrafts, key: string): boolean {
  return (
    !!drafts[key]?.photo || prepareAcceptanceReview(drafts).files.length < ACCEPTANCE_REVIEW_LIMIT.PHOTOS
  );
}

export const remarkPhoto = (photo: PickedPhoto, index: number) => photoPart(photo, `remark-${index + 1}.jpg`);

/** Who reads the reason, and what happens next. */
export function returnHint(
  reason: string,
  request: Pick<RequestDetail, "contractor" | "assignedTo" | "agreement">,
): string {
  const { contractor, assignedTo } = request;
  const outside = outsideContractor(request);
  const who = contractor?.company.name ?? assignedTo?.fullName ?? "Инженер";
  const missing = missingReason(reason);
  if (outside) return missing > 0 ? `Ещё ${missing} символов` : tellYourself(outside);
  if (missing > 0) return `Ещё ${missing} символов — причину увидит ${who}`;
  return contractor
    ? `${who} и его инженер получат уведомление`
    : `${who} получит уведомление, заявка вернётся к нему в работу`;
}
