/*
 * Lays out a week of a fleet's work by days: planned requests, engineers' visits, and a paged
 * queue of requests with no date yet. Everything starts from openRequests, which leaves out
 * finished requests and those outside the user's company or branch. Instants are turned into the
 * fleet's local time before they are compared with days, so work at night lands on the day its
 * people would name. The second route uses the same list to find other work planned for a machine
 * on a day.
 */
import type {
  FleetCalendarEntry,
  FleetCalendarVisit,
  FleetCalendarWeek,
  FleetUnscheduledJob,
} from "@/fleet/calendar/calendarRecords";
import { fleetCalendarConflictQuerySchema, fleetCalendarQuerySchema } from "@/model/fleet/dispatchBodies";
import { FLEET_CALENDAR_PAGE_SIZE } from "@/model/fleet/fleetCodes";
import { STATUS_META } from "@/model/requests/requestCodes";
import { addDaysIso } from "@/model/time/days";
import { toZonedInput } from "@/model/time/timeZones";
import { queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES } from "./companies";
import { inWorkingBranch, workingBranch } from "./fleetCovers";
import { machineBranch } from "./fleetDay";
import type { RequestRecord } from "./requestRecords";
import { may } from "./requestRules";
import type { Person } from "./users";

const wallTime = (instant: string | Date) => toZonedInput(instant, COMPANIES.fleet.timeZone);

/** The Monday of a day's week. */
function mondayOf(day: string): string {
  // getUTCDay counts from Sunday as 0, so the shift makes Monday 0 and Sunday 6. Wednesday
  // 2027-03-03 gives 2 and goes back to 2027-03-01; Sunday 2027-03-07 gives 6 and goes back to the
  // same Monday.
  const weekday = (new Date(`${day}T00:00:00Z`).getUTCDay() + 6) % 7;
  return addDaysIso(day, -weekday);
}

/** The engineers' trips to a machine; those to come are at risk until its site is known to be ready. */
function visitsOf(world: World, { id, number, equipment }: RequestRecord): FleetCalendarVisit[] {
  const common = {
    requestId: id,
    number,
    equipment: `${equipment.inventoryNumber} ${equipment.model}`,
    permitWarnings: [],
  };
  const window = ({ startsAt, endsAt }: { startsAt: string; endsAt: string }) => {
    return { ...common, startsAt, endsAt, date: wallTime(startsAt).slice(0, 10) };
  };
  const further = world.visits
    .filter(({ requestId, cancelledAt }) => requestId === id && !cancelledAt)
    .map((visit): FleetCalendarVisit => {
      // No reply yet counts as PENDING, so a further visit always has a state to show.
      const followUpReply = visit.reply?.action ?? "PENDING";
      return { ...window(visit), id: visit.id, followUpPurpose: visit.purpose, followUpReply };
    });
  const work = world.fieldWork.find(({ requestId }) => requestId === id);
  if (!work?.visit) return further;
  const { visit, siteReadiness: site } = work;
  // Once the window has begun the risk is dropped, whatever the site check said. The times are
  // compared as text, which follows time for ISO strings in the same UTC form.
  const isReady = site?.status === "READY" || visit.startsAt <= new Date().toISOString();
  const { assignee, dueAt, reportedAt } = site?.task ?? {};
  // A site nobody has checked is WAITING; one checked and not ready is BLOCKED. The obstacle is
  // added only when its task has both an assignee and a due time.
  const risk: FleetCalendarVisit["risk"] = {
    status: site ? "BLOCKED" : "WAITING",
    note: site?.note ?? "",
    ...(assignee && dueAt && { obstacle: { reported: !!reportedAt, assignee, dueAt } }),
  };
  return [{ ...window(visit), ...(!isReady && { risk }) }, ...further];
}

/** The works of a fleet by days. They follow the requests' own dates. */
export const fleetCalendar = subsystem(
  () => ({}),
  (routes, world) => {
    const openRequests = (user: Person, branch: string | undefined) =>
      world.requests.filter(({ company, status, equipment }) => {
        if (company !== user.company || STATUS_META[status].terminal) return false;
        const branchName = machineBranch(world, equipment.id);
        // No branch means no filter, while an empty one asks for the machines that belong to no
        // branch.
        return (
          inWorkingBranch(world, user, branchName) && (branch === undefined || (branchName ?? "") === branch)
        );
      });
    // Types other than MAINTENANCE and WARRANTY are shown as REPAIR, a BREAKDOWN for example.
    const jobOf = ({ id, type, equipment, number }: RequestRecord) => ({
      requestId: id,
      kind: type === "MAINTENANCE" || type === "WARRANTY" ? type : ("REPAIR" as const),
      equipment: `${equipment.inventoryNumber} ${equipment.model}`,
      number,
      branchName: machineBranch(world, equipment.id),
    });

    routes.get("/fleet/calendar", (c) => {
      const { user } = c.var;
      const {
        start = mondayOf(wallTime(new Date()).slice(0, 10)),
        branch,
        queuePage = 1,
      } = queryOf(c, fleetCalendarQuerySchema);
      const requests = openRequests(user, branch);
      // Taken from all open requests, not from the week's: without a date they belong to no week.
      const unscheduled = requests
        .filter(({ plannedAt }) => !plannedAt)
        .map((request): FleetUnscheduledJob => {
          const { equipment, updatedAt } = request;
          const canPlan = may(user, "request:update");
          return { ...jobOf(request), partsReady: true, canPlan, equipmentId: equipment.id, updatedAt };
        });
      // A user bound to a branch gets that one to choose from. Others get each branch of their
      // company's machines once, with null for machines without one.
      const own = workingBranch(world, user);
      const machines = world.equipment.filter(({ company }) => company === user.company);
      // Pages count from 1, so page 1 starts at 0 and page 2 skips one page size. The count sent
      // along is that of the whole queue.
      const first = (queuePage - 1) * FLEET_CALENDAR_PAGE_SIZE;
      const week: FleetCalendarWeek = {
        start,
        branches: own ? [own] : [...new Set(machines.map(({ branchName }) => branchName ?? null))],
        entries: requests
          .flatMap((request): FleetCalendarEntry[] => {
            const [date = "", time = ""] = request.plannedAt ? wallTime(request.plannedAt).split("T") : [];
            // Days are compared as text: from 2027-03-01 the week takes in 2027-03-07 and leaves
            // out 2027-03-08. An unplanned request has an empty date, which sorts before any start
            // and drops out here.
            if (date < start || date >= addDaysIso(start, 7)) return [];
            return [{ ...jobOf(request), id: request.id, date, time, waitingForParts: !!request.partsWait }];
          })
          .sort((a, b) => a.time.localeCompare(b.time)),
        visits: requests
          .flatMap((request) => visitsOf(world, request))
          .filter(({ date }) => date >= start && date < addDaysIso(start, 7)),
        unscheduledCount: unscheduled.length,
        unscheduled: unscheduled.slice(first, first + FLEET_CALENDAR_PAGE_SIZE),
      };
      return c.json(week);
    });

    routes.get("/fleet/calendar/conflicts", (c) => {
      const { equipmentId, date, requestId } = queryOf(c, fleetCalendarConflictQuerySchema);
      // The request being planned is left out, or it would conflict with itself when moved within
      // its day. The branch filter is off, but the user's own branch still limits the list.
      const conflicts = openRequests(c.var.user, undefined).filter(
        ({ id, equipment, plannedAt }) =>
          equipment.id === equipmentId &&
          id !== requestId &&
          plannedAt &&
          wallTime(plannedAt).startsWith(date),
      );
      return c.json(conflicts.map(({ id, number, plannedAt }) => ({ requestId: id, number, plannedAt })));
    });
  },
);
