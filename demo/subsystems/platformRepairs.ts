import type { PlatformCompany, RepairStats } from "@/finance/platform/platformRepairs";
import { externalRepairHistorySchema, platformRepairStatsQuerySchema } from "@/model/finance/platformQueries";
import { REQUEST_TYPES } from "@/model/requests/requestCodes";
import { bodyOf, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import { COMPANIES, type CompanyKey } from "./companies";
import { assertPlatformAdmin } from "./platformPayments";
import type { RequestRecord } from "./requestRecords";

const KEYS = Object.keys(COMPANIES) as CompanyKey[];

const countsOf = (works: readonly RequestRecord[]) => ({
  total: works.length,
  closed: works.filter(({ status }) => status === "CLOSED").length,
});

const sample = (): PlatformCompany[] =>
  KEYS.map((key) => {
    const { id, name, mode } = COMPANIES[key];
    return { id, name, mode, externalRepairHistory: false };
  });

/** The works of all companies, and what factories see of them. */
export const platformRepairs = subsystem(sample, (routes, world) => {
  routes.get("/platform/repair-stats", (c) => {
    assertPlatformAdmin(c);
    const { dateFrom = "", dateTo = "9999" } = queryOf(c, platformRepairStatsQuerySchema);
    const works = world.requests.filter(({ completedAt }) => {
      const day = completedAt?.slice(0, 10);
      return day && day >= dateFrom && day <= dateTo;
    });
    const { total, closed } = countsOf(works);
    return c.json({
      total,
      closed,
      awaitingAcceptance: total - closed,
      exchange: works.filter(({ deal }) => deal).length,
      imported: 0,
      engineerHours: works.reduce((hours, { engineerHours }) => hours + (engineerHours ?? 0), 0),
      byType: REQUEST_TYPES.map((type) => ({
        type,
        ...countsOf(works.filter((work) => work.type === type)),
      })),
      byCompany: KEYS.map((key) => {
        const { id, name } = COMPANIES[key];
        return { id, name, ...countsOf(works.filter(({ company }) => company === key)) };
      }),
    } satisfies RepairStats);
  });

  routes.get("/platform/companies", (c) => {
    assertPlatformAdmin(c);
    return c.json(world.platformRepairs);
  });
  routes.patch("/platform/companies/:id/external-repair-history", async (c) => {
    assertPlatformAdmin(c);
    const company = world.platformRepairs.find(({ id }) => id === c.req.param("id"));
    if (!company) throw notFound();
    company.externalRepairHistory = (await bodyOf(c, externalRepairHistorySchema)).enabled;
    return c.body(null, 204);
  });
});
