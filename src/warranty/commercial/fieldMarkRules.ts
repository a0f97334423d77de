import { CLAIM_LIMITS } from "@/model/warranty/claimCodes";
import {
  type CommercialWarrantyMark,
  commercialWarrantyMarkInputSchema,
} from "@/model/warranty/commercialBodies";
import type { CommercialWarrantyFieldData } from "@/model/warranty/commercialRecords";
import {
  sameCommercialRow,
  uploadChoice,
  type WarrantyFieldPhotoChoice,
  warrantyFieldPhotoInput,
} from "@/model/warranty/commercialWarranty";
import type { QueuedAction } from "@/sync/queuedAction";
import { tooShort } from "@/ui/tooShort";
import { type Ticks, toggled } from "./ticks";

export interface FieldTicks extends Ticks {
  /** Of the rows that were ticked. They may have changed since, and the server has to hear of it. */
  version: string;
}

/** What the saved mark has ticked. A row that has changed since is to be looked at again. */
export function markedTicks(
  { mark, rows, version }: CommercialWarrantyFieldData,
  choices: readonly WarrantyFieldPhotoChoice[],
): FieldTicks {
  const same = (mark?.rows ?? []).filter((marked) =>
    rows.some((row) => row.id === marked.id && sameCommercialRow(row, marked)),
  );
  const photos = choices.filter(({ photoId }) => photoId && mark?.photoIds.includes(photoId));
  return { rowIds: same.map(({ id }) => id), photos: photos.map(({ key }) => key), version };
}

/** The first row that is ticked says which version of the rows is meant. */
export const withRow = (
  ticks: FieldTicks,
  id: string,
  { version }: Pick<CommercialWarrantyFieldData, "version">,
): FieldTicks => ({
  ...ticks,
  rowIds: toggled(ticks.rowIds, id),
  version: ticks.rowIds.length > 0 ? ticks.version : version,
});

/** A refused mark that can be taken up again. */
export const refusedMark = (queued: QueuedAction | undefined): CommercialWarrantyMark | undefined =>
  queued?.status === "failed" ? commercialWarrantyMarkInputSchema.safeParse(queued.body).data : undefined;

/** The photos of a refused mark stay ticked; its rows are to be compared with the present ones. */
export function restoredTicks(
  { photoIds, photoUploadKeys = [] }: CommercialWarrantyMark,
  { version }: Pick<CommercialWarrantyFieldData, "version">,
  choices: readonly WarrantyFieldPhotoChoice[],
): FieldTicks {
  const uploads = photoUploadKeys.map(uploadChoice);
  const photos = choices.filter(
    ({ key, photoId }) => uploads.includes(key) || (photoId && photoIds.includes(photoId)),
  );
  return { rowIds: [], photos: photos.map(({ key }) => key), version };
}

export const markBody = (
  { version, rowIds, photos }: FieldTicks,
  description: string,
  submissionId: string,
) => ({
  version,
  rowIds: [...rowIds],
  ...warrantyFieldPhotoInput(photos),
  submissionId,
  description,
});

/** What a mark still needs. */
export const markLacks = ({ rowIds, photos }: Ticks, description: string) => [
  rowIds.length === 0 && "работа",
  photos.length === 0 && "фото",
  tooShort(description, CLAIM_LIMITS.DESCRIPTION_MIN, "описание"),
];

/** Whether no mark can be handed over now: one is on its way, or the works are already reported as done. */
export function isMarkBlocked(queued: readonly Pick<QueuedAction, "code" | "status">[]): boolean {
  const mark = queued.find(({ code }) => code === "WARRANTY_MARK");
  return mark ? mark.status !== "failed" : queued.some(({ code }) => code === "COMPLETE");
}
