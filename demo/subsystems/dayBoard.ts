/*
 * Builds two lists for the day: parts matters, meaning needs awaiting a decision and orders on
 * their way, and requests whose repair is forecast to end too late. Each route checks a
 * permission, then walks the world's records and uses `flatMap` to filter and reshape in one pass.
 * Totals are taken from the finished lists, so they agree with the items sent.
 */
import type { PartsToday } from "@/model/parts/partsToday";
import { isInTransit } from "@/model/parts/quoteCodes";
import { STATUS_META } from "@/model/requests/requestCodes";
import { partOrderDueAt, partOrderOverdue } from "@/parts/orderRules";
import { partNeedLinesText } from "@/requests/partNeeds/partNeedRules";
import type { RepairRisk, RepairRiskPage } from "@/staff/today/todayRules";
import { subsystem } from "../subsystem";
import { dayIn } from "./absences";
import type { RequestRecord } from "./requestRecords";
import { assertMay, canSee } from "./requestRules";

const briefOf = ({ id, number, equipment }: RequestRecord) => ({
  id,
  number,
  equipment: { inventoryNumber: equipment.inventoryNumber, model: equipment.model },
});

/** What waits for a decision today, besides the requests themselves. */
export const dayBoard = subsystem(
  () => ({}),
  (routes, world) => {
    routes.get("/dashboard/parts-today", (c) => {
      const { user } = c.var;
      assertMay(user, "stock:read");
      const needs = world.partNeeds.flatMap(({ id, requestId, status, lines, createdBy, createdAt }) => {
        const request = world.requests.find((known) => known.id === requestId);
        // A missing request gives undefined for its company and is dropped here too, so `request`
        // is sure to exist below.
        if (status !== "PENDING" || request?.company !== user.company) return [];
        const engineer = createdBy.fullName;
        return [{ id, request: briefOf(request), engineer, lines: partNeedLinesText(lines), createdAt }];
      });
      const orders = world.partQuotes.list.flatMap(({ id, number, company, requestId, order }) => {
        if (company !== user.company || !order || !isInTransit(order.status)) return [];
        const { status, orderedAt, offer } = order;
        // Unlike a need, an order stays in the list when no request is found for it; its `request`
        // is then null.
        const request = world.requests.find((known) => known.id === requestId);
        return {
          id,
          quote: { id, number },
          request: request ? briefOf(request) : null,
          supplier: offer.supplier.name,
          status,
          orderedAt,
          dueAt: partOrderDueAt(orderedAt, offer.deliveryDays).toISOString(),
          overdue: partOrderOverdue(orderedAt, offer.deliveryDays, new Date()),
        };
      });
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
        // Finished requests are left out even if a forecast for them remains.
        if (!forecast || !canSee(user, request) || STATUS_META[request.status].terminal) return [];
        const { id, number, title, equipment, plannedAt, company } = request;
        // Turned into a day so that it compares with the forecast, which has no time of day; a
        // missing plan stays empty.
        const plannedOn = plannedAt && dayIn(company, plannedAt);
        const overdue = forecast.expectedOn < today;
        // Planned for the 10th and expected on the 12th, a request is listed from the start, and
        // is `overdue` from the 13th. Expected on the planned day itself, it is listed only once
        // that day has passed, as is one without a plan.
        if (!overdue && (!plannedOn || forecast.expectedOn <= plannedOn)) return [];
        const machine = `${equipment.inventoryNumber} ${equipment.model}`;
        return [{ id, number, title, equipment: machine, overdue, plannedOn, forecast }];
      });
      return c.json({ total: items.length, items } satisfies RepairRiskPage);
    });
  },
);
