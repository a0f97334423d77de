/*
 * Keeps who is away and when, lets staff ask for, confirm, change or drop an absence, and shows
 * which requests need another engineer meanwhile. An absence is only a request while confirmedAt
 * is null, and isAway counts confirmed ones alone. Days are ISO date strings in a company's time
 * zone, so they can be compared as text. Calls that name an absence by id search the caller's
 * company only, and another company's id is answered as not found.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import { AppError } from "@/model/server/errors";
import { ABSENCE_KINDS } from "@/model/staff/absenceKinds";
import { type Absence, type AbsentEngineer, planningDay } from "@/model/staff/absences";
import { addDaysIso } from "@/model/time/days";
import { toZonedInput } from "@/model/time/timeZones";
import {
  ABSENCE_COMMENT_MAX,
  ABSENCE_REJECT_REASON_MAX,
  ABSENCE_SOON_DAYS,
  absenceLabel,
  absenceOn,
  absencePeriodProblem,
  absencesOverlap,
  canConfirmAbsences,
  canManageAbsences,
  canRequestAbsence,
  suggestedAssignee,
} from "@/staff/absenceRules";
import type { AbsenceReassignment } from "@/staff/absences/reassignRules";
import { bodyOf, type Env, notFound, wrongField } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import type { RequestRecord } from "./requestRecords";
import type { Person } from "./users";

const absenceSchema = z.object({
  kind: z.enum(ABSENCE_KINDS),
  startsOn: planningDay,
  endsOn: planningDay,
  comment: z.string().trim().max(ABSENCE_COMMENT_MAX).default(""),
});
/**
 * The pattern takes 36 hex digits and hyphens, so paths such as /absences/requests and
 * /absences/my can't be mistaken for an id.
 */
const ABSENCE = "/absences/:id{[0-9a-f-]{36}}";

/**
 * Keeps the date part of the local time. For the service company in Moscow, three hours ahead of
 * UTC, 22:00 UTC on 1 March gives 2 March.
 */
export const dayIn = (company: CompanyKey, instant: string | Date) =>
  toZonedInput(instant, COMPANIES[company].timeZone).slice(0, 10);

/** Whether somebody is away on the day of this moment. */
export function isAway({ absences }: World, { id, company }: Person, instant: string): boolean {
  // A request that still waits for confirmation doesn't make anybody away.
  const own = absences.filter(({ userId, confirmedAt }) => userId === id && confirmedAt);
  return absenceOn(own, dayIn(company, instant)) !== null;
}

/**
 * The author's role, not the user's, decides the outcome. An author who may only ask leaves both
 * confirmation fields null, and with another author the absence is confirmed from the moment it is
 * written.
 */
const newAbsence = (user: Person, author: Person, body: z.output<typeof absenceSchema>): Absence => {
  const now = new Date().toISOString();
  const isAsked = canRequestAbsence(author.role);
  return {
    id: randomUUID(),
    userId: user.id,
    fullName: user.fullName,
    ...body,
    comment: body.comment || null,
    createdBy: author.fullName,
    createdAt: now,
    confirmedAt: isAsked ? null : now,
    confirmedBy: isAsked ? null : author.fullName,
  };
};

/**
 * Needs the users to be in the world already. The dates move with the start of the demo: if today
 * is the 10th, the illness runs from the 9th to the 13th, so it covers the present day.
 */
function sample({ users }: World): Absence[] {
  const named = (email: string) => users.find((user) => user.email === email)!;
  const today = dayIn("service", new Date());
  const ill = { kind: "SICK", startsOn: addDaysIso(today, -1), endsOn: addDaysIso(today, 3) } as const;
  const [zuev, dispatcher] = [
    named("engineer2@service.example.com"),
    named("dispatcher@service.example.com"),
  ];
  return [newAbsence(zuev, dispatcher, { ...ill, comment: "Вернётся после осмотра" })];
}

/** Who is away when, and who takes over. */
export const absences = subsystem(sample, (routes, world) => {
  // The handlers share this array and change it in place. Putting a new array into world.absences
  // would leave them working on the old one.
  const list = world.absences;
  // An absence carries no company, so it is found through its user. One whose user isn't in the
  // world belongs to no company and stays hidden.
  const ofCompany = ({ company }: Person) =>
    list.filter(({ userId }) => world.users.find(({ id }) => id === userId)?.company === company);
  const assertRole = (isAllowed: boolean) => {
    if (!isAllowed) throw new AppError("FORBIDDEN", "Недостаточно прав");
  };
  const manages = ({ role, company }: Person) => canManageAbsences(role, COMPANIES[company].mode);
  const named = (c: Context<Env>) => {
    const absence = ofCompany(c.var.user).find(({ id }) => id === c.req.param("id"));
    if (!absence) throw notFound("Отсутствие не найдено");
    return absence;
  };
  // The absence must come from the list itself: for another object indexOf gives -1, and splice
  // would then remove the last entry.
  const drop = (absence: Absence) => list.splice(list.indexOf(absence), 1);
  // Checks the form of the body, then the period, then clashes with the same person's other
  // absences, confirmed or not. For a change, own is the id of the absence itself, which would
  // otherwise clash with its own old dates.
  const checkedBody = async (c: Context<Env>, userId: string, own?: string) => {
    const body = await bodyOf(c, absenceSchema);
    const problem = absencePeriodProblem(body.startsOn, body.endsOn);
    if (problem) throw wrongField(problem.field, problem.message);
    if (list.some((other) => other.userId === userId && other.id !== own && absencesOverlap(other, body)))
      throw wrongField("startsOn", "На эти дни отсутствие уже есть");
    return body;
  };

  routes.get("/absences", (c) => {
    // Without userId the caller asks about himself, which needs no managing right.
    const userId = c.req.query("userId") ?? c.var.user.id;
    assertRole(userId === c.var.user.id || manages(c.var.user));
    const today = dayIn(c.var.user.company, new Date());
    // An absence that ends today is still listed, one that ended yesterday isn't.
    return c.json(ofCompany(c.var.user).filter((one) => one.userId === userId && one.endsOn >= today));
  });
  routes.get("/absences/requests", (c) => {
    assertRole(canConfirmAbsences(c.var.user.role));
    return c.json(ofCompany(c.var.user).filter(({ confirmedAt }) => !confirmedAt));
  });
  routes.post("/absences", async (c) => {
    assertRole(manages(c.var.user));
    // The schema has no userId, so it is read here. checkedBody reads the body again, and a body
    // can be consumed only once, hence the clone.
    const { userId } = await c.req.raw.clone().json();
    const user = world.users.find(({ id, company }) => id === userId && company === c.var.user.company);
    if (!user) throw notFound("Сотрудник не найден");
    const absence = newAbsence(user, c.var.user, await checkedBody(c, user.id));
    list.push(absence);
    return c.json(absence, 201);
  });
  routes.post("/absences/my", async (c) => {
    assertRole(canRequestAbsence(c.var.user.role));
    const absence = newAbsence(c.var.user, c.var.user, await checkedBody(c, c.var.user.id));
    list.push(absence);
    return c.json(absence, 201);
  });
  routes.patch(ABSENCE, async (c) => {
    assertRole(manages(c.var.user));
    const absence = named(c);
    const body = await checkedBody(c, absence.userId, absence.id);
    // Changes the stored object in place, so its author and its confirmation stay as they were.
    return c.json(Object.assign(absence, body, { comment: body.comment || null }));
  });
  routes.delete(ABSENCE, (c) => {
    const absence = named(c);
    // The person himself may withdraw a request until it is confirmed. After that only those who
    // manage absences can remove it.
    assertRole(manages(c.var.user) || (absence.userId === c.var.user.id && !absence.confirmedAt));
    drop(absence);
    return c.body(null, 204);
  });
  routes.post(`${ABSENCE}/confirm`, (c) => {
    assertRole(canConfirmAbsences(c.var.user.role));
    const decision = { confirmedAt: new Date().toISOString(), confirmedBy: c.var.user.fullName };
    return c.json(Object.assign(named(c), decision));
  });
  routes.post(`${ABSENCE}/reject`, async (c) => {
    assertRole(canConfirmAbsences(c.var.user.role));
    await bodyOf(c, z.object({ reason: z.string().max(ABSENCE_REJECT_REASON_MAX).nullable() }));
    const absence = named(c);
    // Stops before drop, so a confirmed absence stays in the list.
    if (absence.confirmedAt) throw new AppError("INVALID_TRANSITION", "Отсутствие уже подтвердили");
    drop(absence);
    return c.body(null, 204);
  });

  routes.get("/absences/reassign", (c) => {
    const { company } = c.var.user;
    const today = dayIn(company, new Date());
    // Overlap with this window is enough, so an absence that began before today and still lasts is
    // shown too.
    const soon = { startsOn: today, endsOn: addDaysIso(today, ABSENCE_SOON_DAYS) };
    const away = ofCompany(c.var.user).filter((one) => one.confirmedAt && absencesOverlap(one, soon));
    const shown = away.map((absence): AbsentEngineer => {
      const { id: absenceId, userId, fullName, kind, startsOn, endsOn } = absence;
      const requests = requestsDuring(world, absence).map(briefOf);
      const label = absenceLabel(absence, today);
      return { absenceId, userId, fullName, kind, startsOn, endsOn, label, requests };
    });
    // An absence during which nothing is planned leaves nothing to hand over.
    return c.json(shown.filter(({ requests }) => requests.length > 0));
  });
  routes.get(`${ABSENCE}/reassign`, (c) => {
    const absence = named(c);
    const { company } = c.var.user;
    const colleagues = world.users.filter(
      (user) => user.company === company && user.role === "ENGINEER" && user.id !== absence.userId,
    );
    const requests = requestsDuring(world, absence).map((request) => {
      // requestsDuring has left out requests without plannedAt, so the fallback only satisfies the
      // type.
      const day = dayIn(company, request.plannedAt ?? new Date());
      const options = colleagues.map(({ id, fullName }) => {
        // Looked up for the day of this request, so the same colleague can be away for one request
        // and free for the next.
        const own = list.filter(({ userId, confirmedAt }) => userId === id && confirmedAt);
        const away = absenceOn(own, day);
        // Counts open requests on all days, planned or not, to show how much the colleague already
        // has.
        const open = world.requests.filter(
          ({ assignedTo, status }) => assignedTo?.id === id && isOpen(status),
        );
        return {
          userId: id,
          fullName,
          note: `открытых заявок: ${open.length}`,
          absence: away && absenceLabel(away, day),
        };
      });
      return { ...briefOf(request), suggestedId: suggestedAssignee(options), options };
    });
    return c.json({ absence, requests } satisfies AbsenceReassignment);
  });
});

/**
 * Being a type guard, it also narrows the status for the compiler where it is called.
 */
const isOpen = (status: RequestRecord["status"]): status is "ASSIGNED" | "IN_PROGRESS" =>
  status === "ASSIGNED" || status === "IN_PROGRESS";

/** What an engineer would have to do while he is away. */
function requestsDuring(world: World, { userId, startsOn, endsOn }: Absence): RequestRecord[] {
  return world.requests.filter(({ company, assignedTo, status, plannedAt }) => {
    // A request without a planned time has no day to compare, so it isn't listed.
    if (assignedTo?.id !== userId || !isOpen(status) || !plannedAt) return false;
    const day = dayIn(company, plannedAt);
    // Both ends count: for an absence from the 9th to the 13th, a request on the 13th is included.
    return startsOn <= day && day <= endsOn;
  });
}

/**
 * The cast of status holds only for requests that passed isOpen, as those from requestsDuring
 * have.
 */
const briefOf = ({ id, number, title, status, plannedAt, equipment }: RequestRecord) => ({
  id,
  number,
  title,
  status: status as "ASSIGNED" | "IN_PROGRESS",
  plannedAt,
  equipment: { inventoryNumber: equipment.inventoryNumber, model: equipment.model },
});
