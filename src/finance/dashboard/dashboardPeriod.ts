import { codes } from "@/model/text/codes";

/** In days. */
export const DASHBOARD_PERIODS = codes({ "1": "Сегодня", "7": "7 дней", "30": "30 дней" });
export type DashboardPeriod = (typeof DASHBOARD_PERIODS.codes)[number];

const DAY = 24 * 3_600_000;

/** From when until when a period lasts; today begins with the phone's own midnight. */
export function dashboardWindow(period: DashboardPeriod, now: Date): { dateFrom: string; dateTo: string } {
  const from =
    period === "1"
      ? new Date(now.getFullYear(), now.getMonth(), now.getDate())
      : new Date(now.getTime() - Number(period) * DAY);
  return { dateFrom: from.toISOString(), dateTo: now.toISOString() };
}
