import { at } from "@/core/at";
import { read } from "@/core/read";
import type { CompanyMode } from "@/model/company/companies";
import { platformRepairStatsQuerySchema } from "@/model/finance/platformQueries";
import type { RequestType } from "@/model/requests/requestCodes";
import { readDay } from "@/model/time/dateInput";

interface RepairCounts {
  total: number;
  closed: number;
}

/** The repairs of all companies in a period. */
export interface RepairStats extends RepairCounts {
  awaitingAcceptance: number;
  exchange: number;
  imported: number;
  engineerHours: number;
  byType: (RepairCounts & { type: RequestType })[];
  byCompany: (RepairCounts & { id: string; name: string })[];
}

export interface PlatformCompany {
  id: string;
  name: string;
  mode: CompanyMode;
  /** A factory sees what other companies have repaired on its machines. */
  externalRepairHistory: boolean;
}

/** The typed days of a period, and whether demo organisations count. */
interface StatsChoice {
  from: string;
  to: string;
  withDemo: boolean;
}

/** What is asked of the server; nothing while the typed days are no period. */
export function statsQuery({ from, to, withDemo }: StatsChoice) {
  const [dateFrom, dateTo] = [readDay(from), readDay(to)];
  if (dateFrom === undefined || dateTo === undefined) return null;
  const { data } = platformRepairStatsQuerySchema.safeParse({
    demo: withDemo ? "include" : "exclude",
    ...(dateFrom && { dateFrom }),
    ...(dateTo && { dateTo }),
  });
  return data ?? null;
}

export function repairStats(choice: StatsChoice) {
  const query = statsQuery(choice);
  return read<RepairStats>(
    ["platform", "repair-stats", choice.withDemo, choice.from, choice.to],
    at("platform", "repair-stats"),
    { query: query ?? {}, enabled: !!query },
  );
}

export const platformCompanies = () =>
  read<PlatformCompany[]>(["platform", "companies"], at("platform", "companies"));

export const countsText = ({ total, closed }: RepairCounts) => `${total} выполнено · ${closed}\u00A0принято`;
