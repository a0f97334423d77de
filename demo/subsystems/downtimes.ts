/*
 * Records when a company's machines stand idle: the routes list, open and close downtimes and set
 * when a machine is to be checked after a repair. Access is decided by the machine, so a downtime
 * is reached through its machine and the same check applies. The downtimes lie in the operators'
 * part of the world, while the check schedules are this subsystem's own map, keyed by downtime id.
 * Length and cost are not stored but worked out for each answer.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import { type RepairCheckSchedule, repairCheckScheduleSchema } from "@/model/fleet/repairCheckSchedule";
import { DOWNTIME_CATEGORIES } from "@/model/operator/downtimes";
import { AppError } from "@/model/server/errors";
import { displayTimeZone } from "@/model/time/timeZones";
import type { EquipmentDowntime } from "@/operator/downtime/downtimeRules";
import { downtimeCost, downtimeDays } from "@/platform/operator/downtimeDays";
import { bodyOf, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { Machine } from "./equipment";
import type { Downtime } from "./operators";
import { assertMay } from "./requestRules";

/**
 * The reason is trimmed before it is measured, so spaces do not count towards the three
 * characters. Unknown keys are refused, not dropped.
 */
const newDowntimeSchema = z.strictObject({
  category: z.enum(DOWNTIME_CATEGORIES),
  reason: z.string().trim().min(3, "Опишите, что случилось"),
});

/** How long a machine stood, or stands until now, and what that costs. */
export function lengthOf({ startedAt, endedAt }: Downtime, { downtimeCostPerDay = null }: Machine) {
  const days = downtimeDays(startedAt, endedAt, new Date(), displayTimeZone());
  return { days, cost: downtimeCost(days, downtimeCostPerDay) };
}

/** When the machines of a fleet stood, and what their operators are asked after a repair. */
export const downtimes = subsystem(
  () => new Map<string, RepairCheckSchedule>(),
  (routes, world) => {
    const schedules = world.downtimes;
    // An operator reaches only machines that list him among their operators; other roles reach
    // every machine of their company. An unknown machine, a foreign one and one he does not drive
    // give the same answer.
    const machineOf = (c: Context<Env>, wanted: string | undefined): Machine => {
      const machine = world.equipment.find(({ id }) => id === wanted);
      const { role, company, id } = c.var.user;
      const isOwn = role !== "OPERATOR" || machine?.operators?.some((operator) => operator.id === id);
      if (machine?.company !== company || !isOwn) throw notFound("Машина не найдена");
      return machine;
    };
    const downtimeOf = (c: Context<Env>): Downtime => {
      const downtime = world.operators.downtimes.find(({ id }) => id === c.req.param("id"));
      if (!downtime) throw notFound("Простой не найден");
      // Called for its check alone: it throws when the caller may not see the machine.
      machineOf(c, downtime.equipmentId);
      return downtime;
    };
    const isChecked = ({ id }: Downtime) => world.operators.checked.has(id);
    // A check can be offered only for a repair that has ended and that is not yet among the
    // checked ones.
    const shown = (downtime: Downtime, machine: Machine): EquipmentDowntime => ({
      ...downtime,
      ...lengthOf(downtime, machine),
      canScheduleRepairCheck: !!downtime.endedAt && downtime.category === "REPAIR" && !isChecked(downtime),
      repairCheckSchedule: schedules.get(downtime.id) ?? null,
    });

    routes.get("/equipment/:id/downtimes", (c) => {
      const machine = machineOf(c, c.req.param("id"));
      const own = world.operators.downtimes.filter(({ equipmentId }) => equipmentId === machine.id);
      // ISO instants in one format sort as text in the order of time, and comparing b with a puts
      // the latest first.
      const newest = own.toSorted((a, b) => b.startedAt.localeCompare(a.startedAt));
      return c.json(newest.map((downtime) => shown(downtime, machine)));
    });

    routes.post("/equipment/:id/downtime", async (c) => {
      assertMay(c.var.user, "downtime:write");
      const { id: equipmentId } = machineOf(c, c.req.param("id"));
      const given = await bodyOf(c, newDowntimeSchema);
      const all = world.operators.downtimes;
      // A machine has at most one open downtime, recognised by its empty endedAt.
      if (all.some((one) => one.equipmentId === equipmentId && !one.endedAt))
        throw new AppError("INVALID_TRANSITION", "Машина уже стоит");
      all.push({
        ...given,
        id: randomUUID(),
        equipmentId,
        startedAt: new Date().toISOString(),
        endedAt: null,
      });
      return c.body(null, 204);
    });

    routes.post("/downtimes/:id/close", (c) => {
      assertMay(c.var.user, "downtime:write");
      const downtime = downtimeOf(c);
      if (downtime.endedAt) throw new AppError("INVALID_TRANSITION", "Машина уже работает");
      downtime.endedAt = new Date().toISOString();
      // The machine works again, so its new intakes no longer report it as down. Intakes in
      // another status keep what they say.
      for (const intake of world.intakes)
        if (intake.equipment?.id === downtime.equipmentId && intake.status === "NEW")
          intake.machineDown = false;
      return c.json(shown(downtime, machineOf(c, downtime.equipmentId)));
    });

    routes.put("/downtimes/:id/repair-check-schedule", async (c) => {
      assertMay(c.var.user, "downtime:write");
      const downtime = downtimeOf(c);
      const { id, equipmentId } = downtime;
      const given = await bodyOf(c, repairCheckScheduleSchema);
      if (isChecked(downtime))
        throw new AppError("INVALID_TRANSITION", "Машинист уже проверил машину после этого ремонта");
      const { engineHours } = machineOf(c, equipmentId);
      // A schedule in hours needs a starting point, so the present meter reading is stored with
      // it: 6420 on the meter gives baselineHours 6420. Sending a schedule again replaces the old
      // one and takes a fresh reading.
      schedules.set(id, given.kind === "HOURS" ? { ...given, baselineHours: engineHours } : given);
      return c.body(null, 204);
    });
  },
);
