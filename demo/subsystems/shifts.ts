/*
 * Takes a shift from its start on the operator's phone through downtimes to its end, and prepares
 * the report that is sent out. Records lie in world.shifts, the latest added first, without hours:
 * shiftReport works those out at each read, so a running shift grows with the clock. Starting is
 * refused while the operator has a shift open; downtimes, resuming and ending go through
 * openShift, which refuses a finished one. Ending a shift also closes its running downtimes and
 * passes on the engine reading.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import { SHIFT_DOWNTIME_CATEGORIES } from "@/model/operator/downtimes";
import type { MyMonth, ShiftReport } from "@/model/operator/shiftReports";
import { fromJson, fromText } from "@/model/server/bodyFields";
import { AppError } from "@/model/server/errors";
import { instant, uuid } from "@/model/server/fields";
import { displayTimeZone, toZonedInput } from "@/model/time/timeZones";
import { SHIFT_LIMITS } from "@/operator/shiftLimits";
import { downtimeMinutesInShift, shiftHours } from "@/platform/operator/shiftHours";
import { bodyOf, checked, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { CompanyKey } from "./companies";
import { type Machine, readHours } from "./equipment";
import type { Person } from "./users";

/**
 * hours is left out because it depends on the moment of reading; company is added to tell whose
 * shift it is and is stripped before sending.
 */
export type Shift = Omit<ShiftReport, "hours"> & { company: CompanyKey };

const HOUR = 3_600_000;

/** A scribble of a foreman. */
const SIGNATURE = "M120 130L150 60L180 140L210 70L240 130L270 90L300 120L330 100L360 125L390 105L450 115";

/**
 * Fills in a shift that has just begun; the given fields come last and win over the defaults. The
 * gap is the start reading less the machine's known hours: 1,254 against 1,250 gives 4, and a
 * lower reading gives a negative gap.
 */
function newShift(
  machine: Machine,
  { id, fullName, phone, company }: Person,
  shift: Pick<Shift, "id" | "startedAt" | "hoursStart"> & Partial<Shift>,
): Shift {
  const { inventoryNumber, manufacturer, model, kind } = machine;
  return {
    company,
    equipment: { id: machine.id, inventoryNumber, manufacturer, model, kind },
    operator: { id, fullName, phone },
    site: null,
    client: null,
    endedAt: null,
    hoursEnd: null,
    hoursSource: "MANUAL",
    hoursGap: shift.hoursStart - machine.engineHours,
    workKind: null,
    volume: null,
    note: null,
    signed: null,
    photos: { start: false, end: false },
    lockedAt: null,
    act: null,
    downtimes: [],
    ...shift,
  };
}

/** An operator's last week: one shift on each working day. */
function sample({ equipment, sites, users }: World): Shift[] {
  const machine = equipment.find(({ inventoryNumber }) => inventoryNumber === "БЛ-301")!;
  const operator = users.find(({ email }) => email === "operator@fleet.example.com")!;
  const site = sites.find(({ name }) => name === "Белый Лог, южный борт")!;
  // UTC midnight, so at(1) and at(12.5) are 01:00 and 12:30 UTC whatever zone the server is in.
  const midnight = new Date().setUTCHours(0, 0, 0, 0);
  return [1, 2, 3, 4].map((daysAgo) => {
    const at = (hour: number) => new Date(midnight - daysAgo * 24 * HOUR + hour * HOUR).toISOString();
    const stop = { id: randomUUID(), category: "NO_WORK_FRONT", startedAt: at(6), endedAt: at(7) } as const;
    // With the machine at 1,000 hours, yesterday runs from 990 to 999 and the day before from 980
    // to 989. Single days carry the special cases: photos and a downtime yesterday, no signature
    // two days ago, a gap of 4 hours three days ago.
    return newShift(machine, operator, {
      id: randomUUID(),
      site: { id: site.id, name: site.name },
      startedAt: at(1),
      endedAt: at(12.5),
      hoursStart: machine.engineHours - daysAgo * 10,
      hoursEnd: machine.engineHours - daysAgo * 10 + 9,
      hoursGap: daysAgo === 3 ? 4 : 0,
      workKind: "Планировка отвала",
      volume: `${400 + daysAgo * 20} м³`,
      signed: daysAgo === 2 ? null : { name: "Яшин О. П.", position: "прораб", signedAt: at(12.5) },
      signaturePath: daysAgo === 2 ? null : SIGNATURE,
      photos: { start: daysAgo === 1, end: daysAgo === 1 },
      downtimes: daysAgo === 1 ? [{ ...stop, minutes: 60 }] : [],
    });
  });
}

/** As it is sent: hours are counted until now while the shift or its downtime runs. */
export function shiftReport({ company: _, ...shift }: Shift, now = new Date()): ShiftReport {
  // Minutes are counted anew before the hours, which are worked out from these downtimes; the 0
  // stored when a downtime begins is a placeholder. Both steps use the same now.
  const downtimes = shift.downtimes.map((downtime) => ({
    ...downtime,
    minutes: downtimeMinutesInShift(shift, downtime, now),
  }));
  return { ...shift, downtimes, hours: shiftHours(shift, downtimes, ["NO_WORK_FRONT"], now) };
}

const engineHours = fromText(z.int().nonnegative());
const photo = z.file().optional();
const startForm = z.object({
  id: uuid,
  equipmentId: z.uuid("Выберите машину"),
  siteId: uuid.optional(),
  startedAt: instant,
  hoursStart: engineHours,
  photo,
});
/**
 * Texts left out become empty strings here, and the end route turns these into null. The signature
 * is JSON inside one form field and may be missing, but a given one needs a name, a position, a
 * time and a path that starts with M.
 */
const endForm = z.object({
  endedAt: instant,
  hoursEnd: engineHours,
  workKind: z.string().max(SHIFT_LIMITS.WORK_KIND_MAX).default(""),
  volume: z.string().max(SHIFT_LIMITS.VOLUME_MAX).default(""),
  note: z.string().max(SHIFT_LIMITS.NOTE_MAX).default(""),
  signature: z.preprocess(
    fromJson,
    z
      .object({
        signerName: z.string().min(3),
        signerPosition: z.string().min(2),
        path: z.string().startsWith("M"),
        signedAt: instant,
      })
      .optional(),
  ),
  photo,
});
const downtimeSchema = z.object({
  id: uuid,
  category: z.enum(SHIFT_DOWNTIME_CATEGORIES),
  startedAt: instant,
});

/** The shifts of the fleet's operators, as these mark them on their phones. */
export const shifts = subsystem(sample, (routes, world) => {
  const ownShifts = ({ id }: Person) => world.shifts.filter(({ operator }) => operator.id === id);
  const openShift = (c: Context<Env>): Shift => {
    // Searched among the user's own shifts, so a colleague's shift answers as not found.
    const shift = ownShifts(c.var.user).find(({ id }) => id === c.req.param("id"));
    if (!shift) throw notFound("Смена не найдена");
    if (shift.endedAt) throw new AppError("INVALID_TRANSITION", "Смена уже закончена");
    return shift;
  };
  const stopDowntime = (shift: Shift, endedAt: string) => {
    // Sets the end where there is none yet, so downtimes closed earlier keep their times.
    for (const downtime of shift.downtimes) downtime.endedAt ??= endedAt;
  };

  routes.get("/operator/shifts", (c) => c.json(ownShifts(c.var.user).map((shift) => shiftReport(shift))));
  routes.get("/operator/shifts/work-kinds", (c) =>
    c.json([...new Set(ownShifts(c.var.user).flatMap(({ workKind }) => workKind ?? []))]),
  );
  routes.get("/operator/shifts/month", (c) =>
    c.json(monthOf(c.var.user, ownShifts(c.var.user), c.req.query("month") ?? "")),
  );

  routes.post("/operator/shifts", async (c) => {
    // The phone supplies the shift's id, so it can name the shift in later calls although the
    // answer has no body.
    const { equipmentId, siteId, photo, ...shift } = checked(startForm, await c.req.parseBody());
    const machine = world.equipment.find(({ id }) => id === equipmentId);
    // An unknown machine gets the same refusal as one not assigned to the user.
    if (!machine?.operators?.some(({ id }) => id === c.var.user.id))
      throw new AppError("FORBIDDEN", "Машина за вами не закреплена");
    if (ownShifts(c.var.user).some(({ endedAt }) => !endedAt))
      throw new AppError("INVALID_TRANSITION", "Смена уже идёт");
    // A site that is not found is stored as none and does not stop the start.
    const site = world.sites.find(({ id }) => id === siteId);
    const photos = { start: !!photo, end: false };
    const given = { ...shift, photos, site: site ? { id: site.id, name: site.name } : null };
    world.shifts.unshift(newShift(machine, c.var.user, given));
    return c.body(null, 204);
  });

  routes.post("/operator/shifts/:id/downtimes", async (c) => {
    const shift = openShift(c);
    shift.downtimes.push({ ...(await bodyOf(c, downtimeSchema)), endedAt: null, minutes: 0 });
    return c.body(null, 204);
  });

  routes.post("/operator/shifts/:id/resume", async (c) => {
    const { endedAt } = await bodyOf(c, z.object({ endedAt: instant }));
    stopDowntime(openShift(c), endedAt);
    return c.body(null, 204);
  });

  routes.post("/operator/shifts/:id/end", async (c) => {
    const shift = openShift(c);
    const { signature, photo, ...end } = checked(endForm, await c.req.parseBody());
    stopDowntime(shift, end.endedAt);
    Object.assign(shift, {
      endedAt: end.endedAt,
      hoursEnd: end.hoursEnd,
      workKind: end.workKind || null,
      volume: end.volume || null,
      note: end.note || null,
      signed: signature
        ? { name: signature.signerName, position: signature.signerPosition, signedAt: signature.signedAt }
        : null,
      signaturePath: signature?.path,
    } satisfies Partial<Shift>);
    shift.photos.end = !!photo;
    // The next shift's gap is measured from the machine's hours, so the end reading has to be
    // passed on to the machine.
    readHours(world, shift.equipment.id, end.hoursEnd);
    return c.body(null, 204);
  });
});

/**
 * The month is matched as the beginning of the local date: 2025-03 takes 2025-03-01 through
 * 2025-03-31. A shift belongs wholly to the day it began, even when it runs past midnight.
 */
function monthOf({ id, fullName }: Person, shifts: readonly Shift[], month: string): MyMonth {
  const dayOf = ({ startedAt }: Shift) => toZonedInput(startedAt, displayTimeZone()).slice(0, 10);
  const own = shifts
    .filter((shift) => dayOf(shift).startsWith(month))
    .map((shift) => ({ shift, hours: shiftReport(shift).hours }));
  const sum = (part: "total" | "work" | "downtime") =>
    own.reduce((total, { hours }) => total + hours[part], 0);
  const byDay: Record<string, number> = {};
  // Two shifts of one day add up, such as 5 and 6.5 to 11.5; a day without shifts has no entry.
  for (const { shift, hours } of own) byDay[dayOf(shift)] = (byDay[dayOf(shift)] ?? 0) + hours.total;
  return {
    operator: { id, fullName },
    month,
    byDay,
    shifts: own.length,
    total: sum("total"),
    work: sum("work"),
    downtime: sum("downtime"),
    machines: [...new Set(own.map(({ shift }) => shift.equipment.inventoryNumber))],
  };
}
