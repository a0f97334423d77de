import type { ListedRating, RatingSummary } from "@/model/exchange/ratings";
import type { RequestType } from "@/model/requests/requestCodes";
import type { AbsenceKind } from "@/model/staff/absenceKinds";

/** An engineer's results in one month. */
export interface EngineerMonthRow {
  /** Among the ranked engineers; none when he is not ranked. */
  place: number | null;
  closed: number;
  byType: { readonly [T in RequestType]?: number };
  /** In the acts. */
  hours: number;
  tripDays: number;
  /** Repaired ones. */
  machines: number;
  /** In days. */
  absence: { readonly [K in AbsenceKind]?: number };
  /** Closed requests whose act a dispatcher corrected. */
  corrected: number;
  withDeadline: number;
  onTime: number;
}

export interface EngineerMonthTotals {
  /** How many engineers have a place. */
  ranked: number;
  /** The first one is the signed-in engineer's. */
  rows: EngineerMonthRow[];
  ratings: (RatingSummary & { comments: Omit<ListedRating, "createdAt">[] }) | null;
}

/** How often a dispatcher corrected an engineer's acts, and what in them. */
export interface ActCorrections {
  closed: number;
  hours: number;
  /** Requests with standard works, their standard hours, and the hours in their acts. */
  withNorm: number;
  normHours: number;
  normFactHours: number;
  corrected: number;
  correctedHours: number;
  correctedParts: number;
  correctedReport: number;
  recent: {
    requestId: string;
    number: string;
    closedAt: string;
    /** Nothing when only prices were corrected. */
    what: string[];
  }[];
}
