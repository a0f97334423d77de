import { randomUUID } from "node:crypto";
import type { PartsToday } from "@/model/parts/partsToday";
import { STATUS_META } from "@/model/requests/requestCodes";
import { partNeedLinesText } from "@/requests/partNeeds/partNeedRules";
import type { RepairRisk, RepairRiskPage } from "@/staff/today/todayRules";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { dayIn } from "./absences";
import type { CompanyKey } from "./companies";
import type { RequestRecord } from "./requestRecords";
import { assertMay, canSee } from "./requestRules";

const HOUR = 3_600_000;

type Order = PartsToday["orders"][number];

const briefOf = ({ id, number, equipment }: RequestRecord) => ({
  id,
  number,
  equipment: { inventoryNumber: equipment.inventoryNumber, model: equipment.model },
});

function sample({ requests }: World): (Order & { company: CompanyKey })[] {
  const crane = requests.find(({ title }) => title === "Не поднимает стрелу крана")!;
  const order: Order = {
    id: randomUUID(),
    quote: { id: randomUUID(), number: "ЗЦ-118" },
    request: briefOf(crane),
    supplier: "Гидросила",
    status: "SHIPPED",
    orderedAt: new Date(Date.now() - 100 * HOUR).toISOString(),
    dueAt: new Date(Date.now() - 20 * HOUR).toISOString(),
    overdue: true,
  };
  return [{ ...order, company: crane.company }];
}

/** What waits for a decision today, besides the requests themselves. Its own data are the orders of parts. */
export const dayBoard = subsystem(sample, (routes, world) => {
  routes.get("/dashboard/parts-today", (c) => {
    const { user } = c.var;
    assertMay(user, "stock:read");
    const needs = world.partNeeds.flatMap(({ id, requestId, status, lines, createdBy, createdAt }) => {
      const request = world.requests.find((known) => known.id === requestId);
      if (status !== "PENDING" || request?.company !== user.company) return [];
      const engineer = createdBy.fullName;
      return [{ id, request: briefOf(request), engineer, lines: partNeedLinesText(lines), createdAt }];
    });
    const orders = world.dayBoard
      .filter(({ company }) => company === user.company)
      .map(({ company: _, ...order }) => order);
    return c.json({
      needsTotal: needs.length,
      needs,
      ordersTotal: orders.length,
      overdue: orders.filter(({ overdue }) => overdue).length,
      orders,
    } satisfies PartsToday);
  });

  routes.get("/requests/repair-risks", (c) => {
    const { user } = c.var;
    assertMay(user, "dashboard:read");
    const today = dayIn(user.company, new Date());
    const items = world.requests.flatMap((request): RepairRisk[] => {
      const forecast = world.repairPlans.get(request.id)?.forecast;
      if (!forecast || !canSee(user, request) || STATUS_META[request.status].terminal) return [];
      const { id, number, title, equipment, plannedAt, company } = request;
      const plannedOn = plannedAt && dayIn(company, plannedAt);
      const overdue = forecast.expectedOn < today;
      if (!overdue && (!plannedOn || forecast.expectedOn <= plannedOn)) return [];
      const machine = `${equipment.inventoryNumber} ${equipment.model}`;
      return [{ id, number, title, equipment: machine, overdue, plannedOn, forecast }];
    });
    return c.json({ total: items.length, items } satisfies RepairRiskPage);
  });
});
