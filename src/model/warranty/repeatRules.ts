import { dots } from "../text/texts";
import type { WarrantyChecklistStatus, WarrantyMaterialKind } from "./repeatCodes";
import type { WarrantyConclusionEntry, WarrantyDeadline, WarrantyMaterialFile } from "./repeatRecords";

/** The kind of a customer's file; none for one that the service can't use. */
export function warrantyMaterialKind(mimeType: string): WarrantyMaterialKind | null {
  if (mimeType.startsWith("image/")) return "PHOTO";
  if (mimeType === "video/mp4") return "VIDEO";
  return mimeType === "application/pdf" ? "DOCUMENT" : null;
}

/** Another file has taken its place, so it no longer counts. */
export const isReplaced = ({ id }: { id: string }, files: readonly WarrantyMaterialFile[]): boolean =>
  files.some(({ replacesId }) => replacesId === id);

function statusOf(files: readonly WarrantyMaterialFile[]): WarrantyChecklistStatus {
  if (files.some(({ review }) => review?.status === "RETURNED")) return "RETURNED";
  if (files.some(({ review }) => !review)) return "PENDING";
  return files.length > 0 ? "ACCEPTED" : "MISSING";
}

/** How far each kind is that the service has asked for. */
export function warrantyChecklist(
  required: readonly WarrantyMaterialKind[] = [],
  files: readonly WarrantyMaterialFile[] = [],
): { kind: WarrantyMaterialKind; status: WarrantyChecklistStatus }[] {
  const present = files.filter((file) => !isReplaced(file, files));
  return [...new Set(required)].map((kind) => ({
    kind,
    status: statusOf(present.filter(({ mimeType }) => warrantyMaterialKind(mimeType) === kind)),
  }));
}

export const warrantyDeadlineLabel = ({ nextActor, waitingDays, overdue }: WarrantyDeadline): string =>
  dots(
    nextActor === "SERVICE" ? "Следующий шаг за сервисом" : "Следующий шаг за заказчиком",
    `дней ожидания: ${waitingDays}`,
    overdue && "срок ответа просрочен",
  );

const CONCLUSION_FIELDS = [
  ["coveredWork", "Работы по гарантии"],
  ["paidWork", "Платные работы"],
  ["reason", "Обоснование"],
] as const;

/** What a service's new conclusion says otherwise than the one before, by its labels. */
export function warrantyConclusionChanges(
  entry: WarrantyConclusionEntry,
  previous?: WarrantyConclusionEntry,
): string[] {
  if (entry.status !== "SENT" || !previous) return [];
  return CONCLUSION_FIELDS.filter(([field]) => entry[field] !== previous[field]).map(([, label]) => label);
}

/** The works of a plan, typed one per line. */
export const warrantyWorkLines = (text: string): string[] =>
  text
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);
