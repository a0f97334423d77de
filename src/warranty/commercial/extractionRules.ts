import { hasKept } from "@/core/taken";
import type { FailureCause } from "@/model/requests/failures";
import { readNumber } from "@/model/text/decimals";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import type { CommercialWarrantyData } from "@/model/warranty/commercialRecords";
import type { Typed } from "@/ui/formStore";
import { hoursError } from "../steps/replyRules";
import type { Ticks } from "./ticks";

type ExtractionTyped = Typed<"description" | "failedUnit" | "failureCause" | "engineHours">;

/** What the form starts from: the draft, or else the engineer's mark. */
export const firstTexts = ({ claim, mark, engineHours }: CommercialWarrantyData): ExtractionTyped => ({
  description: claim?.description ?? mark?.description ?? "",
  failedUnit: claim?.fields.failedUnit ?? "",
  failureCause: claim?.fields.failureCause ?? "UNDETERMINED",
  engineHours: String(claim?.fields.engineHours ?? engineHours ?? ""),
});

export const firstTicks = ({ claim, mark }: CommercialWarrantyData): Ticks => ({
  rowIds: (claim?.commercialWork ?? mark)?.rows.map(({ id }) => id) ?? [],
  photos: claim?.photoIds ?? mark?.photoIds ?? [],
});

const hoursOf = (text: string): number | null => readNumber(text) ?? null;

const differs = (typed: ExtractionTyped, ticks: Ticks, texts: ExtractionTyped, saved: Ticks): boolean =>
  typed.description.trim() !== texts.description ||
  typed.failedUnit.trim() !== texts.failedUnit ||
  typed.failureCause !== texts.failureCause ||
  hoursOf(typed.engineHours) !== hoursOf(texts.engineHours) ||
  ticks.rowIds.join() !== saved.rowIds.join() ||
  ticks.photos.join() !== saved.photos.join();

export const isTouched = (typed: ExtractionTyped, ticks: Ticks, data: CommercialWarrantyData): boolean =>
  differs(typed, ticks, firstTexts(data), firstTicks(data));

/** Whether the form holds what the draft doesn't have yet. The order of the ticks counts. */
export function isUnsaved(claim: ManufacturerClaim, typed: ExtractionTyped, ticks: Ticks): boolean {
  const { description, photoIds, commercialWork, fields } = claim;
  const texts = {
    description,
    failedUnit: fields.failedUnit ?? "",
    failureCause: fields.failureCause ?? "",
    engineHours: String(fields.engineHours ?? ""),
  };
  const rowIds = (commercialWork?.rows ?? []).map(({ id }) => id);
  return differs(typed, ticks, texts, { rowIds, photos: photoIds });
}

/** Nothing while the hours can't be read. Without any the draft's own rules speak. */
export function extraction(typed: ExtractionTyped, { rowIds, photos }: Ticks) {
  if (hoursError(typed) || rowIds.length === 0 || photos.length === 0) return null;
  return {
    rowIds: [...rowIds],
    photoIds: [...photos],
    description: typed.description,
    failedUnit: typed.failedUnit,
    failureCause: typed.failureCause as FailureCause,
    engineHours: hoursOf(typed.engineHours),
  };
}
export type Extraction = NonNullable<ReturnType<typeof extraction>>;

/** Whether the claim is as this draft was sent. */
export const hasExtraction = (claim: ManufacturerClaim, { rowIds, ...sent }: Extraction): boolean =>
  hasKept({ ...claim, ...claim.fields }, sent) &&
  claim.commercialWork?.rows.map(({ id }) => id).join() === rowIds.join();

type Versions = Pick<CommercialWarrantyData, "sourceVersion" | "claimVersion">;

/** The rows and the draft have a version each: the form goes by both as by one. */
export const seenByForm = (data: CommercialWarrantyData) => {
  const { sourceVersion, claimVersion, rows } = data;
  return {
    version: JSON.stringify({ sourceVersion, claimVersion } satisfies Versions),
    sent: [rows, firstTexts(data), firstTicks(data)],
  };
};
/** What the form will see once the server has taken this draft. */
export function leftBy(draft: Extraction, { rows }: CommercialWarrantyData) {
  const { rowIds, photoIds, description, failedUnit, failureCause, engineHours } = draft;
  const texts: ExtractionTyped = {
    description: description.trim(),
    failedUnit: failedUnit.trim(),
    failureCause,
    engineHours: String(engineHours),
  };
  return [rows, texts, { rowIds, photos: photoIds }];
}

export const versionsIn = (version = "{}"): Versions => JSON.parse(version);
