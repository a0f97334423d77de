/*
 * Serves the costs and margins of repairs to users whose role and company mode allow it. Entered
 * costs are kept per request with a version, next to one hourly rate; everything else is computed
 * from them and the request at each read. recordOf does that computation both for the single
 * repair and for the monthly report, so the two agree. A missing figure stays null and makes the
 * result preliminary, so it is not passed off as zero in a margin.
 */
import type { Context } from "hono";
import type { RepairMarginReport } from "@/finance/costs/costRecords";
import { canReadRepairCosts, type RepairCostsRecord } from "@/finance/repairCosts";
import {
  EMPTY_REPAIR_COST_INPUT,
  type RepairCostInput,
  type RepairMarginReason,
  type RepairRate,
  repairCostsSchema,
  repairMarginQuerySchema,
  repairRateSchema,
} from "@/model/finance/repairCosts";
import { round2 } from "@/model/money/rounding";
import { REQUEST_TYPE_LABELS } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import { bodyOf, type Env, queryOf } from "../http";
import { subsystem } from "../subsystem";
import { revenueOf } from "./actTotals";
import { COMPANIES } from "./companies";
import type { RequestRecord } from "./requestRecords";
import { visibleRequest } from "./requestRules";

/**
 * Stands in for a request whose costs have not been saved yet; recordOf pairs it with version 1.
 */
const PLANNED: RepairCostInput = { ...EMPTY_REPAIR_COST_INPUT, plannedTrip: 1500, plannedSubcontract: 0 };

const sample = () => ({
  rate: { hourlyRate: 1200 } as RepairRate,
  /** By request, with the number of its version. */
  inputs: new Map<string, { inputs: RepairCostInput; version: number }>(),
});

/** What repairs cost the service centre itself. */
export const repairCosts = subsystem(sample, (routes, world) => {
  const data = world.repairCosts;
  // Guards writing as well as reading, and runs first in every route here, before the request is
  // looked up or the body read.
  const assertReads = ({ var: { user } }: Context<Env>) => {
    if (!canReadRepairCosts(user.role, COMPANIES[user.company].mode))
      throw new AppError("FORBIDDEN", "Недостаточно прав");
  };

  function recordOf(request: RequestRecord): RepairCostsRecord {
    const { id, engineerHours, parts } = request;
    const { inputs, version } = data.inputs.get(id) ?? { inputs: PLANNED, version: 1 };
    // A rate entered for the repair wins over the company's. Only null or undefined falls through,
    // so a rate of 0 is kept.
    const rate = inputs.hourlyRate ?? data.rate.hourlyRate;
    // 2.5 hours at 1200 make 3000. Unknown hours or an unknown rate give null, not 0, which keeps
    // the margin open.
    const labor = engineerHours !== null && rate !== null ? round2(engineerHours * rate) : null;
    // Two pieces at 1000 add 1400 after the factor. A part without a price adds nothing here and
    // is counted in missingParts.
    const pieces = parts.reduce((sum, { unitPrice, quantity }) => sum + (unitPrice ?? 0) * quantity * 0.7, 0);
    // The difference is actual minus planned, so an overrun is positive: 1500 planned and 1800
    // spent give 300. If either is null, so is the difference.
    const line = (
      kind: RepairCostsRecord["lines"][number]["kind"],
      planned: number | null,
      actual: number | null,
    ) => ({
      kind,
      planned,
      actual,
      difference: planned === null || actual === null ? null : round2(actual - planned),
    });
    const lines = [
      line("LABOR", inputs.plannedLabor, labor),
      line("PARTS", inputs.plannedParts, round2(pieces)),
      line("TRIP", inputs.plannedTrip, inputs.trip),
      line("SUBCONTRACT", inputs.plannedSubcontract, inputs.subcontract),
    ];
    // Unknown actuals count as 0 here, so the sum covers only what is known so far.
    const knownCosts = round2(lines.reduce((sum, { actual }) => sum + (actual ?? 0), 0));
    const revenue = revenueOf(request);
    // One missing actual or a missing revenue is enough to withhold the contribution. With all
    // present, a revenue of 10000 and costs of 6200 give 3800.
    const preliminary = revenue === null || lines.some(({ actual }) => actual === null);
    return {
      version: String(version),
      inputs,
      hours: engineerHours,
      effectiveHourlyRate: rate,
      lines,
      knownCosts,
      missingParts: parts.filter(({ unitPrice }) => unitPrice === null).length,
      revenue,
      preliminary,
      contribution: preliminary ? null : round2(revenue - knownCosts),
      marginBaseline: null,
    };
  }

  routes.get("/requests/:id/repair-costs", (c) => {
    assertReads(c);
    return c.json(recordOf(visibleRequest(world, c)));
  });
  routes.put("/requests/:id/repair-costs", async (c) => {
    assertReads(c);
    const request = visibleRequest(world, c);
    const known = recordOf(request);
    // The client must send back the version it last read, as text; a missing header is refused as
    // well. The first save moves "1" to "2", and a second save still carrying "1" fails instead of
    // overwriting.
    if (c.req.header("If-Match") !== known.version)
      throw new AppError("STALE_VERSION", "Затраты уже изменили. Обновите данные");
    const inputs = await bodyOf(c, repairCostsSchema);
    data.inputs.set(request.id, { inputs, version: Number(known.version) + 1 });
    return c.json(recordOf(request));
  });

  routes.get("/company/repair-cost-rate", (c) => {
    assertReads(c);
    return c.json(data.rate);
  });
  routes.put("/company/repair-cost-rate", async (c) => {
    assertReads(c);
    // Replaces the rate for later reads of old repairs too, because labor is not stored. Repairs
    // with their own rate do not change.
    data.rate = await bodyOf(c, repairRateSchema);
    return c.json(data.rate);
  });

  routes.get("/company/repair-margin", (c) => {
    assertReads(c);
    const { month } = queryOf(c, repairMarginQuerySchema);
    // The month is matched as the beginning of the completion time, so a repair without that time
    // drops out, as does one that is not CLOSED.
    const repairs = world.requests
      .filter(
        ({ company, status, completedAt }) =>
          company === c.var.user.company && status === "CLOSED" && completedAt?.startsWith(month),
      )
      .map((request) => {
        const { revenue, knownCosts: costs, contribution: margin, hours, lines } = recordOf(request);
        const { id, number, title, client, type } = request;
        // Each check yields its code or false, and the false entries are filtered out below. The
        // codes are reported only when there is no margin.
        const missing: (RepairMarginReason | false)[] = [
          hours === null && "HOURS",
          lines.some(({ kind, actual }) => kind === "TRIP" && actual === null) && "TRIP",
          lines.some(({ kind, actual }) => kind === "SUBCONTRACT" && actual === null) && "SUBCONTRACT",
        ];
        return {
          id,
          number,
          title,
          clientKey: client?.id ?? "none",
          client: client?.name ?? "Без клиента",
          workType: type,
          revenue,
          costs,
          margin,
          missing: margin === null ? missing.filter((code) => code !== false) : [],
        };
      });
    // Totals and groups use only repairs with a margin, so unfinished ones do not distort them. Of
    // five repairs with two open, completed is 3 and preliminary is 2; all five still appear in
    // the repairs list.
    const done = repairs.filter(({ margin }) => margin !== null);
    const sum = (of: "revenue" | "costs" | "margin") =>
      round2(done.reduce((total, repair) => total + (repair[of] ?? 0), 0));
    // Adds up margins under one key, in the order in which keys first appear. Repairs without a
    // client share the key "none".
    const groups = (keyOf: (repair: (typeof repairs)[number]) => [key: string, label: string]) => {
      const all = new Map<string, { key: string; label: string; margin: number }>();
      for (const repair of done) {
        const [key, label] = keyOf(repair);
        all.set(key, { key, label, margin: (all.get(key)?.margin ?? 0) + (repair.margin ?? 0) });
      }
      return [...all.values()];
    };
    return c.json({
      total: {
        revenue: sum("revenue"),
        costs: sum("costs"),
        margin: sum("margin"),
        completed: done.length,
        preliminary: repairs.length - done.length,
      },
      truncated: false,
      clients: groups(({ clientKey, client }) => [clientKey, client]),
      workTypes: groups(({ workType }) => [workType, REQUEST_TYPE_LABELS[workType]]),
      repairs: repairs.map(({ client: _, ...repair }) => repair),
    } satisfies RepairMarginReport);
  });
});
