import { z } from "zod";
import { dropDraft, readDraft, writeDraft } from "@/core/drafts";

// What an engineer typed about his works and has not sent yet: one file per user and request. Files of earlier
// versions are read as well as they can be, so a damaged line is left out and the rest stays.

const text = z.string();
const textOrEmpty = text.catch("");
const textOrNone = text.optional().catch(undefined);

/** Numbers stay as typed. */
const partRowSchema = z.object({
  key: text,
  name: text,
  article: text,
  quantity: text,
  /** The quantity that the request filled in: while the row still shows it, it follows the request. */
  filledWith: textOrNone,
  unit: text,
  /** The line of the request's planned parts that the row stands for. */
  plannedPartId: textOrNone,
  plannedWarehouse: textOrNone,
  warehouseId: textOrNone,
  partId: textOrNone,
  lotId: textOrNone,
  vehicleNote: textOrNone,
});
export type CompletePartRow = z.infer<typeof partRowSchema>;

export const warrantyDraftSchema = z.object({
  failedUnit: textOrEmpty,
  failureCause: textOrEmpty,
  failedPartSerial: textOrEmpty,
  failedPartBatch: textOrEmpty,
  failedPartNumber: textOrEmpty,
});
export type WarrantyDraft = z.infer<typeof warrantyDraftSchema>;

const failureDraftSchema = z.object({ failedUnit: textOrEmpty, failureCause: textOrEmpty });
export type FailureDraft = z.infer<typeof failureDraftSchema>;

const pickedWorkSchema = z.object({ id: text, name: text, hours: z.number() });
export type PickedWork = z.infer<typeof pickedWorkSchema>;

const controlEntrySchema = z.object({
  measurement: textOrNone,
  measurementBefore: textOrNone,
  photoId: textOrNone,
  reason: textOrNone,
});
export type ControlDraftEntry = z.infer<typeof controlEntrySchema>;

/** A list without the items that can't be read. */
export const readable = <S extends z.ZodType>(item: S) =>
  z.array(z.unknown()).transform((all) => all.flatMap((one) => item.safeParse(one).data ?? []));

const controlDraftSchema = z.record(text, controlEntrySchema.nullable().catch(null)).transform((entries) => {
  const kept = Object.entries(entries).filter((entry): entry is [string, ControlDraftEntry] => !!entry[1]);
  return kept.length > 0 ? Object.fromEntries(kept) : undefined;
});

const completeDraftSchema = z.object({
  savedAt: text,
  report: text,
  hours: text,
  equipmentHours: text,
  signerName: text,
  parts: readable(partRowSchema),
  /** The request's parts that the engineer has had before him. Drafts of earlier versions don't say. */
  seenParts: z.array(text).optional().catch(undefined),
  pickedWorks: readable(pickedWorkSchema),
  /** By the key of the control step. */
  controlDraft: controlDraftSchema.optional().catch(undefined),
  claim: warrantyDraftSchema.optional().catch(undefined),
  failure: failureDraftSchema.optional().catch(undefined),
});
export type CompleteDraft = z.infer<typeof completeDraftSchema>;

export function parseDraft(value: unknown): CompleteDraft | null {
  return completeDraftSchema.safeParse(value).data ?? null;
}

/** Whether anything was entered, compared with the part rows that the form began with. */
export function draftHasContent(
  draft: Omit<CompleteDraft, "savedAt">,
  initialParts: readonly CompletePartRow[],
): boolean {
  const { report, hours, equipmentHours, signerName, failure, claim, parts } = draft;
  const typed = [report, hours, equipmentHours, signerName, failure?.failedUnit, claim?.failedUnit];
  return (
    typed.some((entry) => entry?.trim()) ||
    draft.pickedWorks.length > 0 ||
    Object.values(draft.controlDraft ?? {}).some((entry) => Object.values(entry).some(Boolean)) ||
    parts.length !== initialParts.length ||
    parts.some((row, index) => !isSameRow(row, initialParts[index]!))
  );
}

function isSameRow(row: CompletePartRow, other: CompletePartRow): boolean {
  const fields = Object.keys({ ...row, ...other }) as (keyof CompletePartRow)[];
  return fields.every((field) => row[field] === other[field]);
}

export const draftFile = (userId: string, requestId: string) => `complete-draft-${userId}-${requestId}.json`;

export async function loadDraft(userId: string, requestId: string): Promise<CompleteDraft | null> {
  return parseDraft(await readDraft(draftFile(userId, requestId)));
}

/** Fails when the draft could not be written. */
export const saveDraft = (userId: string, requestId: string, draft: CompleteDraft): Promise<void> =>
  writeDraft(draftFile(userId, requestId), draft);

/** Never fails. */
export const clearDraft = (userId: string, requestId: string): Promise<void> =>
  dropDraft(draftFile(userId, requestId));
