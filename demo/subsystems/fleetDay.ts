/*
 * Holds the events that need the attention of a fleet's office, with the history of steps taken on
 * them, and serves the overview, the tasks and several smaller reports. An event stays stored
 * after it is over; openEvents decides at each read, from downtimes and requests, whether it still
 * counts. A step lives in its event's followUp: the follow-up route assigns or changes it,
 * complete ends it, and both then record the change through note. The overview and the
 * clarifications are narrowed to the user's working branch, while a person's tasks go by assignee.
 */
import type { Context } from "hono";
import type { FleetAttentionItem } from "@/fleet/attentionRules";
import type {
  FleetBudget,
  FleetDataReadiness,
  FleetOverview,
  FleetReplacement,
  FleetStoppedMachine,
} from "@/fleet/home/fleetRecords";
import type { FleetMyTask, FleetTaskHistoryEntry } from "@/fleet/steps/stepRecords";
import { fleetFollowUpSchema, fleetTaskHistoryQuerySchema } from "@/model/fleet/dispatchBodies";
import { FLEET_TASK_ROLES } from "@/model/fleet/fleetCodes";
import { STATUS_META } from "@/model/requests/requestCodes";
import { addDaysIso } from "@/model/time/days";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { isCancelled } from "./deals";
import { lengthOf } from "./downtimes";
import type { Machine } from "./equipment";
import { inWorkingBranch } from "./fleetCovers";
import { documentCounts } from "./machineCards";
import { assertMay, canSee } from "./requestRules";
import type { Person } from "./users";

/**
 * A history entry with the ids of the request and machine it concerns. The history route selects
 * by these ids and strips them from its answer.
 */
type Change = FleetTaskHistoryEntry & Pick<FleetAttentionItem, "requestId" | "equipmentId">;

const HOUR = 3_600_000;
const hoursFromNow = (hours: number) => new Date(Date.now() + hours * HOUR).toISOString();
const now = () => new Date().toISOString();

function sample({ equipment, requests }: World) {
  // Describes one event of a machine. If no request has the given title, sourceId and number fall
  // back on the machine's id and number. The machine itself must exist, and whatever is passed in
  // more overrides the defaults, because it is spread last.
  const event = (
    kind: FleetAttentionItem["kind"],
    machineNumber: string,
    title: string | null,
    more: Partial<FleetAttentionItem>,
  ): FleetAttentionItem => {
    const machine = equipment.find(({ inventoryNumber }) => inventoryNumber === machineNumber)!;
    // The company is compared too, because a title alone might also match another company's
    // request.
    const request = requests.find((known) => known.title === title && known.company === "fleet");
    return {
      kind,
      sourceId: request?.id ?? machine.id,
      requestId: request?.id ?? null,
      equipmentId: machine.id,
      number: request?.number ?? machineNumber,
      branchName: machine.branchName ?? null,
      equipment: `${machineNumber} ${machine.model}`,
      responsible: request?.assignedTo?.fullName ?? "Главный механик",
      deadlineAt: null,
      since: null,
      followUp: null,
      ...more,
    };
  };
  // The overdue repairs get no deadline here, since openEvents takes it from the request at each
  // read. The other times are counted back from the moment the sample is made: the downtime began
  // 26 hours before it, and the maintenance was due 50 hours before it.
  return {
    events: [
      event("DOWNTIME", "БЛ-101", "Стук в заднем мосту", { since: hoursFromNow(-26) }),
      event("REPAIR_OVERDUE", "БЛ-102", "Не держит стояночный тормоз", {}),
      event("REPAIR_OVERDUE", "БЛ-201", "Ремонт поворотного редуктора", {}),
      event("MAINTENANCE_OVERDUE", "БЛ-301", null, { deadlineAt: hoursFromNow(-50) }),
    ],
    history: pastSteps(requests),
  };
}

/** The next step of a repair that is over. It was put off twice. */
function pastSteps(requests: World["requests"]): Change[] {
  // The sample requests must contain this title; otherwise the destructuring throws while the
  // sample is being built.
  const { id: requestId, equipment } = requests.find(
    ({ title, company }) => title === "Ремонт гидромотора хода" && company === "fleet",
  )!;
  const names = { actorName: "Соколова Ирина Олеговна", assigneeName: "Барсуков Олег Никитич" };
  // Both numbers are hours back from now: change(62, 34) is a change made 62 hours ago that set
  // the due time to 34 hours ago. Fields in more replace the defaults.
  const change = (hoursAgo: number, due: number, more: Partial<Change>): Change => ({
    id: crypto.randomUUID(),
    action: "UPDATED",
    kind: "REPAIR_OVERDUE",
    requestId,
    equipmentId: equipment.id,
    at: hoursFromNow(-hoursAgo),
    ...names,
    previousAssigneeName: names.assigneeName,
    dueAt: hoursFromNow(-due),
    previousDueAt: null,
    reasonCategory: null,
    reason: null,
    ...more,
  });
  const parts = { reasonCategory: "PARTS", reason: "Гидромотор едет из Красноярска" } as const;
  // Newest first, the order that note keeps. Read from the bottom, the step was assigned with a
  // due time 96 hours ago, moved to 60, then to 34, and completed 36 hours ago, two hours before
  // it was due. Each move names as its previous due time the one set by the entry below it.
  return [
    change(36, 34, { action: "COMPLETED" }),
    change(62, 34, { previousDueAt: hoursFromNow(-60), reasonCategory: "SITE_ACCESS" }),
    change(98, 60, { previousDueAt: hoursFromNow(-96), ...parts }),
    change(120, 96, { action: "ASSIGNED", previousAssigneeName: null }),
  ];
}

/** What a fleet's office sees at one glance, and who does what about it. */
export const fleetDay = subsystem(sample, (routes, world) => {
  // One downtime without an end is enough for the machine not to count as working.
  const works = (equipmentId: string) =>
    !world.operators.downtimes.some((downtime) => downtime.equipmentId === equipmentId && !downtime.endedAt);
  /** Those that are not over. A repair's deadline is that of its request, and ends with it. */
  const openEvents = () =>
    world.fleetDay.events.flatMap((event): FleetAttentionItem[] => {
      const { kind, equipmentId, requestId } = event;
      // A downtime event goes by the machine: it closes when the machine has no unfinished
      // downtime left.
      if (kind === "DOWNTIME") return works(equipmentId) ? [] : [event];
      // The kinds other than these two have no closing condition here, so their events stay open.
      if (kind !== "REPAIR_OVERDUE") return [event];
      // The request must still be in the list, or this throws. The deadline goes onto a copy, so a
      // changed plannedAt shows at the next read while the stored event stays as it was.
      const { status, plannedAt } = world.requests.find(({ id }) => id === requestId)!;
      return STATUS_META[status].terminal ? [] : [{ ...event, deadlineAt: plannedAt }];
    });
  const eventsFor = (user: Person) =>
    openEvents().filter(({ branchName }) => inWorkingBranch(world, user, branchName));
  const eventOf = (c: Context<Env>): FleetAttentionItem => {
    const { kind, sourceId } = c.req.param();
    // Searches the stored events and not the result of openEvents, which may hold copies: callers
    // write followUp onto what they get, and on a copy that would be lost. The company is part of
    // the condition, so people of other companies get the same answer as for an unknown event.
    const found = world.fleetDay.events.find(
      (event) => event.kind === kind && event.sourceId === sourceId && c.var.user.company === "fleet",
    );
    if (!found) throw notFound("Событие уже закрыто");
    return found;
  };
  // Serves both the list of possible assignees and the check of the chosen one, so a person who
  // was not offered cannot be assigned.
  const staffOf = ({ company }: Person) =>
    world.users.filter(
      (user) => user.company === company && !user.demo && FLEET_TASK_ROLES.some((role) => role === user.role),
    );

  // Call it after followUp has been changed, because the assignee and due time are read from the
  // event. The fields in change win over the defaults. Entries are put at the front, and the later
  // reversal in the report of moved deadlines relies on that order.
  function note(event: FleetAttentionItem, by: Person, change: Partial<Change>) {
    const { kind, requestId, equipmentId, followUp } = event;
    world.fleetDay.history.unshift({
      id: crypto.randomUUID(),
      action: "UPDATED",
      kind,
      requestId,
      equipmentId,
      at: now(),
      actorName: by.fullName,
      assigneeName: followUp?.assigneeName ?? null,
      previousAssigneeName: null,
      dueAt: followUp?.dueAt ?? now(),
      previousDueAt: null,
      reasonCategory: null,
      reason: null,
      ...change,
    });
  }
  const complete = (event: FleetAttentionItem, by: Person) => {
    if (!event.followUp) throw notFound("Шаг не назначен");
    // Completing a finished step again succeeds quietly: the first completion time stays and no
    // second history entry is added.
    if (event.followUp.doneAt) return;
    event.followUp = { ...event.followUp, doneAt: now(), overdue: false };
    note(event, by, { action: "COMPLETED" });
  };

  routes.get("/fleet/overview", (c) => {
    const { user } = c.var;
    const machines = world.equipment.filter(
      ({ company, branchName }) =>
        company === user.company && inWorkingBranch(world, user, branchName ?? null),
    );
    // stoppedMachines looks at the whole world, so its result is cut down here to the company and
    // branch already applied to machines.
    const stopped = stoppedMachines(world).filter(({ id }) => machines.some((machine) => machine.id === id));
    // stoppedMachines also returns a machine that still works, with a null downtime. With ten
    // machines, two of them standing and one such entry, stopped has three rows, but down is 2 and
    // working is 8.
    const down = stopped.filter(({ downtime }) => downtime);
    // Machines without a branch share the single entry null.
    const names = new Set(machines.map(({ branchName }) => branchName ?? null));
    // Machines with no known downtime cost add 0 to the daily sum.
    const overview: FleetOverview = {
      total: machines.length,
      working: machines.length - down.length,
      down: down.length,
      downCostPerDay: machines
        .filter(({ id }) => down.some((machine) => machine.id === id))
        .reduce((sum, { downtimeCostPerDay }) => sum + (downtimeCostPerDay ?? 0), 0),
      estimatesPending: waitingEstimates(world, machines),
      documents: documentCounts(world, machines),
      idle: machines
        .filter(({ inventoryNumber }) => inventoryNumber === "БЛ-1001")
        .map(({ id, inventoryNumber }) => ({ id, inventoryNumber, days: 3 })),
      stopped,
      attention: eventsFor(user).map((event) => {
        const { followUp } = event;
        // The stored flag is written as false, so lateness is worked out here from the clock. A
        // finished step is not overdue, and a step due at this very moment is.
        const overdue = !!followUp && !followUp.doneAt && followUp.dueAt <= now();
        return { ...event, followUp: followUp && { ...followUp, overdue } };
      }),
      branches: [...names].map((branchName) => ({ branchName })),
      pendingHandovers: world.fleetHandovers
        .filter(
          ({ acknowledgedAt, branchName }) => !acknowledgedAt && inWorkingBranch(world, user, branchName),
        )
        .map(({ id, branchName, recipient, createdAt, ackDueAt }) => {
          return { id, branchName, recipient, createdAt, ackDueAt };
        }),
      repairCheckQueue: repairChecks(world).filter((check) => inWorkingBranch(world, user, check.branchName)),
    };
    return c.json(overview);
  });

  routes.get("/fleet/budget", (c) => {
    const month = now().slice(0, 7);
    // Day 28 exists in each month, and five days later it is the next one: 28 January gives 2
    // February, 28 December gives 2 January of the following year. Starting from day 31 could skip
    // a short month.
    const next = (from: string) => addDaysIso(`${from}-28`, 5).slice(0, 7);
    const maintenance = [420_000, 380_000, 510_000];
    const repairs = [1_250_000, 900_000, 700_000];
    // Each array has one amount per month, in the order of months below. Maintenance comes to
    // 1,310,000 and repairs to 2,850,000, so the total is 4,160,000.
    const all = [...maintenance, ...repairs].reduce((sum, amount) => sum + amount, 0);
    const months = [month, next(month), next(next(month))];
    return c.json({ months, totals: { all, maintenance, repairs } } satisfies FleetBudget);
  });

  routes.get("/fleet/replacement", (c) => {
    // The position in the list drives the figures: the first machine gets 2140 per hour, a trend
    // of 18 and the worst mark; the second gets 940 and -12.
    const rows = ["БЛ-301", "БЛ-102"].map((number, index) => {
      const { id, inventoryNumber, model } = machineOf(world, number);
      const equipment = { id, inventoryNumber, model };
      return { equipment, perHour: 2140 - 1200 * index, trendPercent: 18 - 30 * index, worst: index === 0 };
    });
    return c.json({ rows } satisfies FleetReplacement);
  });

  routes.get("/fleet/data-readiness", (c) => c.json({ percent: 86 } satisfies FleetDataReadiness));

  const EVENT = "/fleet/attention/:kind/:sourceId";
  routes.get(`${EVENT}/assignees`, (c) => {
    // Called for its failure alone: an unknown event ends the request here with "not found" before
    // any names are listed.
    eventOf(c);
    return c.json(staffOf(c.var.user).map(({ id, fullName }) => ({ id, fullName })));
  });

  routes.put(`${EVENT}/follow-up`, async (c) => {
    const { user } = c.var;
    // Comes before the event lookup, so a user without this right is refused in the same way
    // whether or not the event exists.
    assertMay(user, "request:assign");
    const event = eventOf(c);
    const body = await bodyOf(c, fleetFollowUpSchema);
    // The body has two forms, told apart by the presence of this key. The one with done finishes
    // the step; the other names an assignee and a due time.
    if ("done" in body) {
      complete(event, user);
      return c.body(null, 204);
    }
    const assignee = staffOf(user).find(({ id }) => id === body.assigneeId);
    if (!assignee) throw notFound("Сотрудник не найден");
    // Must be read before the assignment below, as the history entry needs the former assignee and
    // due time.
    const before = event.followUp;
    // The step is replaced as a whole. Assigning again after a completion therefore opens it anew,
    // with doneAt back to null.
    event.followUp = {
      assigneeId: assignee.id,
      assigneeName: assignee.fullName,
      dueAt: body.dueAt,
      doneAt: null,
      overdue: false,
    };
    // The first step on an event is recorded as assigned, later ones as updated. previousDueAt is
    // what lets the reports recognise a moved deadline.
    note(event, user, {
      action: before ? "UPDATED" : "ASSIGNED",
      previousAssigneeName: before?.assigneeName ?? null,
      previousDueAt: before?.dueAt ?? null,
      reasonCategory: body.reasonCategory ?? null,
      reason: body.reason ?? null,
    });
    return c.body(null, 204);
  });

  routes.get("/fleet/my-tasks", (c) => {
    // Starts from the open events, so a task also disappears when its downtime ends or its request
    // is over, even if nobody completed it.
    const own = openEvents().flatMap((event): FleetMyTask[] => {
      const { kind, sourceId, requestId, equipmentId, number, branchName, followUp } = event;
      // An event without a step drops out here as well, since undefined equals no user's id.
      if (followUp?.assigneeId !== c.var.user.id || followUp.doneAt) return [];
      const { dueAt } = followUp;
      const overdue = dueAt <= now();
      return [
        {
          kind,
          sourceId,
          requestId: requestId ?? undefined,
          equipmentId,
          number,
          branchName,
          dueAt,
          overdue,
        },
      ];
    });
    return c.json(own);
  });

  routes.put("/fleet/my-tasks/:kind/:sourceId/complete", (c) => {
    complete(eventOf(c), c.var.user);
    return c.body(null, 204);
  });

  routes.get("/fleet/attention/history", (c) => {
    const target = queryOf(c, fleetTaskHistoryQuerySchema);
    // The query names either a request or a machine, and the key that is present decides which id
    // is compared.
    const found = world.fleetDay.history.filter((entry) =>
      "requestId" in target ? entry.requestId === target.requestId : entry.equipmentId === target.equipmentId,
    );
    return c.json(found.map(({ requestId: _, equipmentId: __, ...entry }) => entry));
  });

  routes.get("/fleet/clarifications", (c) => {
    const { user } = c.var;
    const asked = world.clarifications.flatMap((question) => {
      const request = world.requests.find(({ id }) => id === question.requestId)!;
      const branchName = machineBranch(world, request.equipment.id);
      // A question leaves the list once it has been reviewed. It is also left out if the user may
      // not see its request or works in a branch other than the machine's.
      if (question.reviewedAt || !canSee(user, request) || !inWorkingBranch(world, user, branchName))
        return [];
      const { id, requestId, dueAt, answeredAt } = question;
      // An answer outweighs a missed date: a question answered late is "ANSWERED", not "OVERDUE".
      // Without a due time it stays "WAITING".
      const status = answeredAt ? "ANSWERED" : dueAt && dueAt <= now() ? "OVERDUE" : "WAITING";
      return [
        { id, requestId, number: request.number, status, question: question.question, branchName, dueAt },
      ];
    });
    return c.json(asked);
  });
});

/**
 * Callers use the result without a check, so the number must belong to an existing machine. The
 * constant may stand below the routes because they call it while handling a request, after the
 * module has loaded.
 */
const machineOf = ({ equipment }: World, number: string) =>
  equipment.find(({ inventoryNumber }) => inventoryNumber === number)!;

/**
 * An unknown machine and one without a branch both give null, which inWorkingBranch lets through
 * just for users not bound to a branch.
 */
export const machineBranch = ({ equipment }: World, machineId: string): string | null =>
  equipment.find(({ id }) => id === machineId)?.branchName ?? null;

/** How many estimates for these machines' repairs have no answer yet. */
function waitingEstimates({ requests, estimates }: World, machines: readonly Machine[]): number {
  // Estimates carry no machine, so they are reached through requests: first the uncancelled
  // requests of these machines, then the sent estimates whose deal equals the number of one of
  // them.
  const own = requests.filter(
    (request) => !isCancelled(request) && machines.some(({ id }) => id === request.equipment.id),
  );
  return estimates.estimates.filter(
    ({ deal, status }) => status === "SENT" && own.some(({ number }) => number === deal),
  ).length;
}

/** The machines that stand, and one that works on until its repair. */
function stoppedMachines(world: World): FleetStoppedMachine[] {
  // Builds a row from the machine and the first of its fleet requests that is not over. Without
  // such a request, repair is null and partsOrders is empty.
  const stopped = (machine: Machine, downtime: FleetStoppedMachine["downtime"]): FleetStoppedMachine => {
    const { id, inventoryNumber, model } = machine;
    const request = world.requests.find(
      ({ company, equipment, status }) =>
        company === "fleet" && equipment.id === id && !STATUS_META[status].terminal,
    );
    const repair = request && {
      requestId: request.id,
      number: request.number,
      status: request.status,
      who: request.assignedTo?.fullName ?? request.contractorName,
    };
    const wait = request?.partsWait;
    // Exists just while the request waits for parts. If the quote is no longer in the list, the
    // order is still shown, with no parts.
    const order = wait && {
      quoteId: wait.quoteId,
      quoteNumber: wait.quoteNumber,
      overdue: wait.overdue,
      closedShort: false,
      expectedBy: wait.expectedBy,
      originalExpectedBy: null,
      parts: world.partQuotes.list.find((quote) => quote.id === wait.quoteId)?.lines ?? [],
    };
    const partsOrders = order ? [order] : [];
    return { id, inventoryNumber, model, downtime, repair: repair ?? null, partsOrders };
  };
  // Downtimes that have ended, or whose machine is not found, give no row.
  const standing = world.operators.downtimes.flatMap((downtime) => {
    const machine = world.equipment.find(({ id }) => id === downtime.equipmentId);
    if (!machine || downtime.endedAt) return [];
    return [stopped(machine, { category: downtime.category, ...lengthOf(downtime, machine) })];
  });
  // The null downtime marks this machine as still working, which keeps it out of the overview's
  // count and cost of standing machines.
  return [...standing, stopped(machineOf(world, "БЛ-102"), null)];
}

/** The repairs that their operators have not confirmed yet. */
function repairChecks(world: World): NonNullable<FleetOverview["repairCheckQueue"]> {
  // The due time is computed at each read, so it stays four hours ahead. The branch is looked up
  // from the machine so that the overview can filter the queue by it.
  return world.operators.checks.map(({ repaired: { id, number, equipment } }) => ({
    id: `check-${id}`,
    status: "READY",
    equipment: `${equipment.inventoryNumber} ${equipment.model}`,
    equipmentId: equipment.id,
    branchName: machineBranch(world, equipment.id),
    operators: ["Медведев Тимур Рашидович"],
    dueAt: hoursFromNow(4),
    hours: { current: 8760, target: 8750 },
    request: { id, number },
  }));
}
