import { hasKept } from "@/core/taken";
import { readNumber, withComma } from "@/model/text/decimals";
import { formatDateInput, readDay } from "@/model/time/dateInput";
import type { ClaimDraftInput } from "@/model/warranty/claimBodies";
import { CLAIM_LIMITS, type ClaimDemand } from "@/model/warranty/claimCodes";
import type {
  ClaimPrefill,
  ManufacturerClaim,
  RequestManufacturerClaim,
} from "@/model/warranty/claimRecords";
import type { Typed } from "@/ui/formStore";
import { missingToSend } from "../claimTexts";
import { hoursError } from "../steps/replyRules";

/** Named as the server names them, so that its errors find their fields. */
export const DRAFT_FIELDS = [
  "manufacturerName",
  "manufacturerEmail",
  "ownerName",
  "equipmentSerial",
  "commissionedAt",
  "failedPartNumber",
  "failedPartBatch",
  "engineHours",
  "description",
  "demand",
  "demandAmount",
] as const;
type DraftTyped = Typed<(typeof DRAFT_FIELDS)[number]>;

const numberText = (value: number | null | undefined) => (value == null ? "" : withComma(value));

/**
 * What the form starts from. A new claim is filled from the request; a saved one comes back as it is, with what was
 * emptied in it. The sum that the request proposes waits until money is demanded.
 */
export function draftTexts(state: RequestManufacturerClaim): DraftTyped {
  const { claim, prefill } = state;
  const { fields, manufacturer, ownerName, description } = claim ?? prefill;
  const { serialNumber, commissionedAt } = fields.equipment;
  const ownHours = hasReportedHours(state) ? null : claim?.fields.engineHours;
  const proposedAmount = claim?.demand === "COMPENSATION" ? null : prefill.demandAmount;
  return {
    manufacturerName: manufacturer?.name ?? "",
    manufacturerEmail: manufacturer?.email ?? "",
    ownerName,
    equipmentSerial: serialNumber ?? "",
    commissionedAt: commissionedAt ? formatDateInput(commissionedAt) : "",
    failedPartNumber: fields.failedPartNumber ?? "",
    failedPartBatch: fields.failedPartBatch ?? "",
    engineHours: numberText(ownHours ?? prefill.fields.engineHours),
    description,
    demand: claim?.demand ?? "REPLACEMENT",
    demandAmount: numberText(claim?.demandAmount ?? proposedAmount),
  };
}

export const draftPhotos = ({ claim, prefill }: RequestManufacturerClaim): readonly string[] =>
  claim?.photoIds ?? prefill.photos.slice(0, CLAIM_LIMITS.MAX_PHOTOS).map(({ id }) => id);

/** The engineer has read them off the machine: they aren't the filer's to change. */
export const hasReportedHours = ({ claim, prefill }: RequestManufacturerClaim): boolean =>
  prefill.fields.engineHours !== null && !claim?.fields.engineHours;

/** The maker, where he gets claims on the platform itself. */
export const makerInKalvor = ({ manufacturer }: ClaimPrefill) =>
  manufacturer?.inKalvor ? manufacturer : null;

export const commissionedError = ({ commissionedAt }: Pick<DraftTyped, "commissionedAt">) =>
  readDay(commissionedAt) === undefined ? "Формат: 15.03.2025" : undefined;

/** Nothing while a day or a number can't be read. */
export function draftBody(
  typed: DraftTyped,
  prefill: ClaimPrefill,
  photoIds: readonly string[],
): ClaimDraftInput | null {
  const maker = makerInKalvor(prefill);
  const commissionedAt = readDay(typed.commissionedAt);
  const engineHours = hoursError(typed) ? undefined : readNumber(typed.engineHours);
  const demandAmount = typed.demand === "COMPENSATION" ? readNumber(typed.demandAmount) : null;
  if (commissionedAt === undefined || engineHours === undefined || demandAmount === undefined) return null;
  return {
    manufacturerName: maker?.name ?? typed.manufacturerName,
    manufacturerEmail: maker ? null : typed.manufacturerEmail.trim().toLowerCase(),
    ownerName: typed.ownerName,
    description: typed.description,
    demand: typed.demand as Exclude<ClaimDemand, "ASSESSMENT">,
    demandAmount,
    photoIds: [...photoIds],
    equipmentSerial: typed.equipmentSerial || null,
    commissionedAt,
    failedPartNumber: typed.failedPartNumber || null,
    failedPartBatch: typed.failedPartBatch || null,
    engineHours,
  };
}

/** Whether the claim is as its form was sent. */
export function hasDraft(claim: ManufacturerClaim, sent: ClaimDraftInput): boolean {
  const { fields, manufacturer } = claim;
  const { serialNumber: equipmentSerial, commissionedAt } = fields.equipment;
  const maker = {
    manufacturerName: manufacturer.name,
    manufacturerEmail: manufacturer.inKalvor ? null : manufacturer.email,
  };
  return hasKept({ ...claim, ...fields, ...maker, equipmentSerial, commissionedAt }, sent);
}

/** Whether the draft can go out now: the title and text of an alert. */
export function savedText({
  number,
  issues,
}: Pick<ManufacturerClaim, "number" | "issues">): [title: string, text: string] {
  if (issues.length > 0) return ["Черновик сохранён", missingToSend(issues)];
  return ["Рекламация готова", `${number} можно отправлять производителю`];
}
