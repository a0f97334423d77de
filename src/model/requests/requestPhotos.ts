import { LIMITS } from "../server/limits";
import { type CodeOf, codes } from "../text/codes";
import type { RequestType } from "./requestCodes";

const photoKinds = codes({
  WORK: "Фотоотчёт",
  PROBLEM: "Фото неисправности",
  ARRIVAL_FRONT: "Спереди",
  ARRIVAL_BACK: "Сзади",
  ARRIVAL_LEFT: "Слева",
  ARRIVAL_RIGHT: "Справа",
  PART_FAILED: "Неисправный узел",
  PART_NEW: "Новый узел",
});
export const PHOTO_KINDS = photoKinds.codes;
export const PHOTO_KIND_LABELS = photoKinds.labels;
export type PhotoKind = CodeOf<typeof PHOTO_KINDS>;

/** The machine from its four sides before work starts, in the order in which one walks around it. */
export const ARRIVAL_SIDES = ["ARRIVAL_FRONT", "ARRIVAL_RIGHT", "ARRIVAL_BACK", "ARRIVAL_LEFT"] as const;
type ArrivalSide = CodeOf<typeof ARRIVAL_SIDES>;

export const PART_PHOTO_KINDS = ["PART_FAILED", "PART_NEW"] as const;

export const ENGINEER_PHOTO_KINDS = ["WORK", ...ARRIVAL_SIDES, ...PART_PHOTO_KINDS] as const;
type EngineerPhotoKind = CodeOf<typeof ENGINEER_PHOTO_KINDS>;

/** For the kinds without a limit of their own in `LIMITS`. */
export const MAX_PHOTOS_PER_KIND = 3;

/** How many photos of a kind one request takes. */
export function photoLimit(kind: PhotoKind): number {
  if (kind === "WORK") return LIMITS.MAX_PHOTOS_PER_REQUEST;
  if (kind === "PROBLEM") return LIMITS.MAX_PROBLEM_PHOTOS;
  return MAX_PHOTOS_PER_KIND;
}

/** An arrival photo taken up to this long before the arrival mark carries no note. */
export const BEFORE_ARRIVAL_TOLERANCE_MIN = 10;

/** The first app version that can photograph the machine before work starts. */
export const REQUIRED_PHOTOS_APP_VERSION = "0.1.102";

/** The day from which the platform asks for the required photos. */
export const PHOTO_RULE_SINCE = "2026-10-21";

/** Applied by the platform's server. */
export const MACHINE_CONDITION_VISITS = 12;

export const RETURN_REASON_PRESETS = [
  "Нет фото узла после замены",
  "Отчёт неполный — опишите, что сделано и чем проверено",
  "Не указаны моточасы машины",
  "Нет подписи заказчика",
  "Не все запчасти указаны",
] as const;

export function isEngineerPhotoKind(kind: string): kind is EngineerPhotoKind {
  return ENGINEER_PHOTO_KINDS.some((known) => known === kind);
}

export function isArrivalSide(kind: string): kind is ArrivalSide {
  return ARRIVAL_SIDES.some((side) => side === kind);
}

export function partPhotosRequired(requestType: RequestType, partCount: number): boolean {
  return requestType === "WARRANTY" && partCount > 0;
}

export function missingArrivalSides(kinds: readonly string[]): ArrivalSide[] {
  return ARRIVAL_SIDES.filter((side) => !kinds.includes(side));
}

/** What the request's photos still lack before the work can be completed, as texts for the user. */
export function missingRequiredPhotos(
  kinds: readonly string[],
  requestType: RequestType,
  partCount: number,
): string[] {
  const missing: string[] = [];
  const sides = missingArrivalSides(kinds).map((side) => PHOTO_KIND_LABELS[side].toLowerCase());
  if (sides.length > 0) missing.push(`Нет фото машины до начала работ: ${sides.join(", ")}`);
  if (partPhotosRequired(requestType, partCount)) {
    if (!kinds.includes("PART_FAILED")) missing.push("Нет фото неисправного узла");
    if (!kinds.includes("PART_NEW")) missing.push("Нет фото нового узла");
  }
  return missing;
}

function roughDuration(minutes: number): string {
  if (minutes < 60) return `${minutes} мин`;
  if (minutes < 2 * 24 * 60) return `${Math.round(minutes / 60)} ч`;
  return `${Math.round(minutes / (24 * 60))} дн.`;
}

/** The remark on an arrival photo that was taken well before the engineer marked the arrival. */
export function beforeArrivalNote(takenAt: string, arrivedAt: string | null | undefined): string | null {
  if (!arrivedAt) return null;
  const lead = (Date.parse(arrivedAt) - Date.parse(takenAt)) / 60_000;
  if (!(lead > BEFORE_ARRIVAL_TOLERANCE_MIN)) return null;
  return `снято до прибытия, на ${roughDuration(Math.round(lead))} раньше`;
}

/** Adds a preset to the typed reason, once. */
export function appendReturnReason(current: string, preset: string): string {
  const reason = current.trim();
  if (reason.includes(preset)) return reason;
  return reason ? `${reason}; ${preset}` : preset;
}
