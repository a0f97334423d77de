import type { CompanyMode } from "@/model/company/companies";
import type { RequestType } from "@/model/requests/requestCodes";
import { todayIso as moscowDate } from "@/model/staff/credentials";

export { moscowDate };

/** Machines under warranty, and those without a valid one. */
export const EQUIPMENT_WARRANTY_FILTERS = ["ACTIVE", "INACTIVE"] as const;

type WarrantyUntil = string | null | undefined;

/** The warranty holds to the end of its last day in Moscow. */
export function isUnderWarranty(warrantyUntil: WarrantyUntil, now: Date): boolean {
  return !!warrantyUntil && warrantyUntil.slice(0, 10) >= moscowDate(now);
}

export function equipmentWarrantyLabel(warrantyUntil: WarrantyUntil, now: Date): string {
  if (!warrantyUntil) return "Гарантия не указана";
  return isUnderWarranty(warrantyUntil, now) ? "На гарантии" : "Гарантия истекла";
}

/** The type that a request gets once its machine is known. */
export function suggestRequestType(type: RequestType, warrantyUntil: WarrantyUntil, now: Date): RequestType {
  if (type !== "REPAIR" && type !== "WARRANTY") return type;
  return isUnderWarranty(warrantyUntil, now) ? "WARRANTY" : "REPAIR";
}

/** Whether to offer filing the request as a warranty claim. */
export function offerWarrantyType(type: RequestType, warrantyUntil: WarrantyUntil, now: Date): boolean {
  return type !== "WARRANTY" && type !== "MAINTENANCE" && isUnderWarranty(warrantyUntil, now);
}

/** A fleet owner's warranty request, which never goes to the exchange. */
export function isFleetWarranty(companyMode: CompanyMode | null | undefined, type: RequestType): boolean {
  return companyMode === "FLEET_OWNER" && type === "WARRANTY";
}
