import type { CompanyMode, Role } from "@/model/company/companies";
import { formatDate } from "@/model/time/dates";
import { type Instant, zonedParts, zonedToDate } from "@/model/time/timeZones";
import { type ExpertiseState, SHIPMENT_RETURN_LABELS } from "@/model/warranty/claimCodes";
import type { ReturnProgress, ShipmentInspection } from "@/model/warranty/claimRecords";

// The failed unit's review: which step is due, and whose it is.

const DAY_MS = 86_400_000;

/** The end of the last working day. Only Saturdays and Sundays are free. */
export function addWorkingDays(start: Instant, days: number, timeZone: string): Date {
  const { year, month, day } = zonedParts(start, timeZone);
  // As a UTC day: no clock change falls into the count.
  let time = Date.UTC(year, month - 1, day);
  for (let left = days; left > 0; ) {
    time += DAY_MS;
    if (new Date(time).getUTCDay() % 6 !== 0) left -= 1;
  }
  const end = zonedParts(new Date(time), "UTC");
  return new Date(zonedToDate({ ...end, hour: 23, minute: 59 }, timeZone).getTime() + 59_999);
}

export function shipmentReturnText({
  stage,
  dueOn,
  overdue,
}: Pick<ReturnProgress, "stage" | "dueOn" | "overdue">): string {
  const label = SHIPMENT_RETURN_LABELS[stage];
  return dueOn ? `${label} · ${overdue ? "Просрочено с" : "До"} ${formatDate(dueOn)}` : label;
}

type Inspection = Pick<ShipmentInspection, "mismatch" | "response" | "resolution" | "expertise">;

/** Where the unit stands in the factory's queue of examinations; days are YYYY-MM-DD. */
export function shipmentExpertiseState(
  inspection: Inspection | null,
  today: string,
  soonUntil: string,
): ExpertiseState | null {
  const { mismatch, resolution, expertise } = inspection ?? {};
  if (!inspection || expertise?.publishedAt || (mismatch && !resolution?.accepted)) return null;
  if (!expertise?.dueOn) return "UNASSIGNED";
  if (expertise.dueOn < today) return "OVERDUE";
  return expertise.dueOn <= soonUntil ? "SOON" : "ASSIGNED";
}

/** Whether a user may hand an examination to another expert. */
export function shipmentMayReassign(companyMode: CompanyMode, role: Role): boolean {
  return companyMode === "FACTORY" && (role === "OWNER" || role === "ADMIN");
}

export type ShipmentReviewAction = "REPLY" | "RESOLVE" | "ASSIGN" | "PUBLISH";

/** The step that the user can take. The filer only explains another serial number, the rest is the recipient's. */
export function shipmentReviewAction(
  inspection: Inspection | null,
  incoming: boolean,
  writable: boolean,
  actorId?: string,
): ShipmentReviewAction | null {
  if (!inspection || !writable) return null;
  const { mismatch, response, resolution, expertise } = inspection;
  if (!incoming) return mismatch && !response && !resolution ? "REPLY" : null;
  if (mismatch && !resolution) return response ? "RESOLVE" : null;
  if (resolution?.accepted === false || expertise?.publishedAt) return null;
  if (!expertise) return "ASSIGN";
  return expertise.assigneeId === actorId ? "PUBLISH" : null;
}
