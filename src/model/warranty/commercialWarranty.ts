import type { RequestStatus, RequestType } from "../requests/requestCodes";
import { type CodeOf, codes } from "../text/codes";
import type { CommercialWarrantyRow } from "./commercialBodies";
import type { CommercialWarrantyFieldData } from "./commercialRecords";

// A repair that the customer pays for can hold works and parts that the machine's maker should cover: the engineer
// marks them at the site, a dispatcher makes a claim of them, and the factory decides on each.

/** Every request that isn't a warranty one already. */
export const COMMERCIAL_WARRANTY_TYPES = ["REPAIR", "BREAKDOWN", "MAINTENANCE", "DIAGNOSTICS"] as const;
/** The works are done, so a claim can be made of them. */
export const COMMERCIAL_WARRANTY_STATUSES = ["COMPLETED_BY_ENGINEER", "CLOSED"] as const;
/** The engineer is at the machine. */
export const COMMERCIAL_WARRANTY_FIELD_STATUSES = ["ON_OBJECT", "IN_PROGRESS"] as const;

const MAX_ROWS = 30;
/** Of one claim. */
export const COMMERCIAL_WARRANTY_MAX_ROWS = MAX_ROWS;

const acts = codes({ IN_ACT: "В коммерческом акте", TO_BE_INCLUDED: "Включается при формировании акта" });
export const COMMERCIAL_ACT_STATES = acts.codes;
export const COMMERCIAL_ACT_LABELS = acts.labels;

const matches = codes({
  NO_MANUFACTURER: "Производитель этой марки не найден",
  MULTIPLE_MANUFACTURERS: "Марка указана у нескольких производителей",
  NO_SERIAL: "Укажите заводской номер машины",
  DUPLICATE_MACHINE: "У завода несколько карточек с этой маркой и заводским номером",
});
/** Why the maker's machine can't be told. */
export const COMMERCIAL_WARRANTY_MATCH_LABELS = matches.labels;
export type CommercialMatchIssue = CodeOf<typeof matches.codes>;

const decisions = codes({
  ACCEPTED: "Принята",
  REJECTED: "Отклонена",
  INFO_REQUESTED: "Ждём ответ сервиса",
  INFO_PROVIDED: "Ответ получен",
});
export const COMMERCIAL_ROW_DECISION_LABELS = decisions.labels;

/** What the factory says to one row. */
export interface CommercialRowDecision {
  rowId: string;
  status: CodeOf<typeof decisions.codes>;
  note: string;
  /** The event of the claim that asked the service about the row. */
  questionId?: string | null;
}

const reconciliations = codes({
  REMOVED: "Строка отсутствует в текущей заявке",
  CHANGED: "Изменились данные строки",
  ADDED_TO_ACT: "Строка вошла в коммерческий акт",
  REMOVED_FROM_ACT: "Строка исключена из коммерческого акта",
});
/** How a row of a sent claim differs from the request and its act now. */
export const COMMERCIAL_WARRANTY_RECONCILIATION_LABELS = reconciliations.labels;
export type CommercialRowChange = CodeOf<typeof reconciliations.codes>;

const has = (list: readonly string[], code: string) => list.includes(code);

export const canExtractCommercialWarranty = (type: RequestType, status: RequestStatus): boolean =>
  has(COMMERCIAL_WARRANTY_TYPES, type) && has(COMMERCIAL_WARRANTY_STATUSES, status);

export const canMarkCommercialWarranty = (type: RequestType, status: RequestStatus): boolean =>
  has(COMMERCIAL_WARRANTY_TYPES, type) && has(COMMERCIAL_WARRANTY_FIELD_STATUSES, status);

/** The same work or part, whatever became of its place in the request and the act. */
export const sameCommercialRow = (a: CommercialWarrantyRow, b: CommercialWarrantyRow): boolean =>
  a.kind === b.kind && a.title === b.title && a.quantity === b.quantity && a.unit === b.unit;

/** A photo that the engineer can pick. */
export interface WarrantyFieldPhotoChoice {
  /** The same before and after the upload, so that what is picked stays picked. */
  key: string;
  /** None while it is only on the phone. */
  photoId: string | null;
}

const UPLOAD = "upload:";
/** The choice that a photo of the queue is, given what it is uploaded under. */
export const uploadChoice = (uploadKey: string): string => UPLOAD + uploadKey;

export function warrantyFieldPhotoChoices(
  { photos }: Pick<CommercialWarrantyFieldData, "photos">,
  queuedPhotoIds: readonly string[],
): WarrantyFieldPhotoChoice[] {
  const sent = photos.map(({ id, uploadKey }) => ({
    key: uploadKey ? uploadChoice(uploadKey) : id,
    photoId: id,
  }));
  const waiting = queuedPhotoIds
    .map((id) => ({ key: uploadChoice(id), photoId: null }))
    .filter(({ key }) => !sent.some((photo) => photo.key === key));
  return [...sent, ...waiting];
}

/** The picked photos as the mark names them: one of the photo queue by its upload, wherever it is by now. */
export function warrantyFieldPhotoInput(keys: readonly string[]) {
  const isUpload = (key: string) => key.startsWith(UPLOAD);
  return {
    photoIds: keys.filter((key) => !isUpload(key)),
    photoUploadKeys: keys.filter(isUpload).map((key) => key.slice(UPLOAD.length)),
  };
}
