/*
 * Holds the rules for the files and words a customer adds to a warranty case: how each file is
 * described, when the form is offered, what it still lacks and whether the sent materials have
 * arrived. One distinction runs through the form rules: a null replacesId means an ordinary
 * addition, any other value names the returned file that is being replaced.
 */
import type { FilePart } from "@/device/diskType";
import { dots } from "@/model/text/texts";
import {
  WARRANTY_CHECKLIST_LABELS,
  WARRANTY_MATERIAL_BATCH_LIMIT,
  WARRANTY_MATERIAL_LABELS,
  WARRANTY_MATERIAL_MAX_BYTES,
  WARRANTY_REVIEW_LABELS,
  type WarrantyMaterialKind,
} from "@/model/warranty/repeatCodes";
import type { RepeatWarrantyCase, WarrantyCase, WarrantyMaterialFile } from "@/model/warranty/repeatRecords";
import { isReplaced, warrantyChecklist } from "@/model/warranty/repeatRules";
import { tooShort } from "@/ui/tooShort";

export const checklistLines = (
  required: readonly WarrantyMaterialKind[] | undefined,
  files: readonly WarrantyMaterialFile[],
): string[] =>
  warrantyChecklist(required, files).map(({ kind, status }) =>
    dots(WARRANTY_MATERIAL_LABELS[kind], WARRANTY_CHECKLIST_LABELS[status]),
  );

export function fileLine(file: WarrantyMaterialFile, files: readonly WarrantyMaterialFile[]): string {
  // This comes before the review status, because a returned file keeps its review after the
  // replacement arrives and would otherwise still ask for one.
  if (isReplaced(file, files)) return dots("Замена получена", file.review?.note);
  return dots(file.review ? WARRANTY_REVIEW_LABELS[file.review.status] : "На проверке", file.review?.note);
}

/** What a review of the file names as its version. */
export const fileVersion = ({ review, createdAt }: WarrantyMaterialFile): string => review?.at ?? createdAt;

/** Whether the customer's form for files and words stands on his card. */
export function asksMaterials(record: RepeatWarrantyCase, replacedId: string | null): boolean {
  const { canProvideMaterials, response, materials } = record;
  // The permission outranks the rest: without it even a replacement already begun shows no form.
  if (!canProvideMaterials) return false;
  if (replacedId !== null || response?.status === "WAITING_MATERIALS") return true;
  return (
    response?.status === "MATERIALS_PROVIDED" &&
    warrantyChecklist(response.requiredMaterials, materials).some(({ status }) => status === "MISSING")
  );
}

/** Whether the service would take these files. */
export function fitsUpload(sizes: readonly number[], isReplacement: boolean): boolean {
  const limit = isReplacement ? 1 : WARRANTY_MATERIAL_BATCH_LIMIT;
  return sizes.length <= limit && sizes.every((size) => size <= WARRANTY_MATERIAL_MAX_BYTES);
}

export interface Materials {
  note: string;
  files: readonly FilePart[];
  replacesId: string | null;
}

/** What is still needed. A request for materials can be answered in words alone; a returned file takes another one. */
export function materialsLack(
  { note, files, replacesId }: Materials,
  { response }: WarrantyCase,
): string | false {
  // A replacement needs exactly one file, so a note alone or two files are refused before the
  // looser rules below are reached.
  if (replacesId !== null) return files.length !== 1 && "один файл на замену";
  if (files.length > 0) return false;
  return response?.status === "WAITING_MATERIALS" ? tooShort(note, 3, "файлы или пояснение") : "файлы";
}

/** The case shows the materials. */
export function showsMaterials(
  now: WarrantyCase,
  { note, files, replacesId }: Materials,
  before?: WarrantyCase,
): boolean {
  // A note that differs from the stored one rules the match out early. An empty note, or a case
  // without a response, leaves the decision to the files.
  if (note.trim() && now.response && now.response.note !== note.trim()) return false;
  if (replacesId !== null) return now.materials.some((file) => file.replacesId === replacesId);
  if (files.length === 0) return now.response?.status === "MATERIALS_PROVIDED";
  // Without an earlier case nothing can be called new, and the result is false. With file a
  // before, and a and b now, only b is new, so a sent b.jpg must match its name.
  const known = before?.materials.map(({ id }) => id);
  const added = known && now.materials.filter(({ id }) => !known.includes(id));
  return !!added && files.every(({ name }) => added.some((file) => file.name === name));
}
