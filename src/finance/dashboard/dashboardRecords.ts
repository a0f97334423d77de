import { at } from "@/core/at";
import { read } from "@/core/read";
import type { MaintenanceStatus } from "@/equipment/maintenance";
import type { RatingsOverview } from "@/model/exchange/ratings";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { PartsSupplierRow } from "@/parts/supplierReport";
import { type DashboardPeriod, dashboardWindow } from "./dashboardPeriod";

/** Amounts are in roubles, durations in hours. */
export interface DashboardMetrics {
  totals: { created: number; closed: number; active: number };
  onTimePercent: number | null;
  avgReactionHours: number | null;
  avgCloseHours: number | null;
  byStatus: { status: RequestStatus; label: string; count: number }[];
  /** None for a company that takes no part in the exchange. */
  exchange: {
    published: number;
    awarded: number;
    avgHoursToAward: number | null;
    contractTotal: number;
    /** Works sent back to the contractor. */
    returned: number;
    /** The company's own offers, as a contractor. */
    offersSent: number;
    offersWon: number;
    wonTotal: number;
  } | null;
  warranty: { total: number; accepted: number; rejected: number; pending: number };
}

export interface DashboardParts {
  quotes: number;
  withOffers: number;
  withOffersPercent: number | null;
  firstOfferMedianHours: number | null;
  ordered: number;
  orderedPercent: number | null;
  orderedTotal: number;
  suppliers: { id: string; name: string; orders: number; total: number }[];
  /** Orders whose choice was cheaper than the other offers. */
  savings: { orders: number; total: number };
  needs: number;
  needsResolved: number;
}

export type RatingsSummary = Pick<
  RatingsOverview,
  "closed" | "rated" | "average" | "ratedShare" | "engineers" | "recentLow"
>;

export interface MaintenanceDueItem {
  /** The machine's. */
  id: string;
  inventoryNumber: string;
  manufacturer: string;
  model: string;
  maintenance: MaintenanceStatus;
  openMaintenance: { id: string; number: string } | null;
}

/** Each read has a window of its own: it ends with the moment of the read. */
const ofPeriod = (period: DashboardPeriod) => ({ query: () => dashboardWindow(period, new Date()) });

export const dashboardMetrics = (period: DashboardPeriod) =>
  read<DashboardMetrics>(["dashboard", "summary", period], at("dashboard", "metrics"), ofPeriod(period));

/** Of every period. */
export const DASHBOARD_SUPPLIERS = ["dashboard", "parts", "suppliers"] as const;

export const dashboardParts = (period: DashboardPeriod) =>
  read<DashboardParts>(["dashboard", "parts", period], at("dashboard", "parts"), ofPeriod(period));

export const dashboardSuppliers = (period: DashboardPeriod) =>
  read<PartsSupplierRow[]>(
    [...DASHBOARD_SUPPLIERS, period],
    at("dashboard", "parts", "suppliers"),
    ofPeriod(period),
  );

export const dashboardRatings = (period: DashboardPeriod) =>
  read<RatingsSummary>(["dashboard", "ratings", period], at("dashboard", "ratings"), ofPeriod(period));

export const maintenanceDue = () =>
  read<MaintenanceDueItem[]>(["equipment", "maintenance-due"], at("equipment", "maintenance-due"));
