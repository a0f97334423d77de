/*
 * Holds the operators' side of the fleet: their machines, breakdown messages, inspections and
 * confirmations of repairs. A message goes through `report`, which puts it among the world's
 * intakes for the dispatchers, remembers who sent it, ends a repair check it refers to and may
 * open a downtime. An inspection with failed items takes the same path. The machine view is
 * computed from this state and the shared world at each request, so changes made by other
 * subsystems show at once.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import { repairCheckSteps } from "@/fleet/repairChecks";
import { operatorHoursSchema } from "@/model/fleet/machineBodies";
import { repairCheckTarget } from "@/model/fleet/repairCheckSchedule";
import type { DowntimeCategory } from "@/model/operator/downtimes";
import { operatorReportSchema, repairCheckInputSchema } from "@/model/operator/reportBodies";
import { STATUS_META } from "@/model/requests/requestCodes";
import { fromJson } from "@/model/server/bodyFields";
import { uuid } from "@/model/server/fields";
import { displayTimeZone } from "@/model/time/timeZones";
import {
  INSPECTION_ITEMS,
  inspectionReportText,
  type PreShiftInspection,
} from "@/operator/inspection/inspectionRules";
import type { OperatorMachine, OperatorReportItem } from "@/operator/operatorRecords";
import { belowCardText } from "@/operator/shiftReadings";
import { downtimeDays } from "@/platform/operator/downtimeDays";
import { bodyOf, checked, notFound, wrongField } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { companyMachine, type Machine } from "./equipment";
import { documentCounts } from "./machineCards";
import { canSee } from "./requestRules";
import { licenceLack } from "./staffDocuments";
import type { Person } from "./users";

/** The time in which a machine stood, or stands. */
export interface Downtime {
  id: string;
  equipmentId: string;
  category: DowntimeCategory;
  startedAt: string;
  /**
   * Null while the machine still stands; `openDowntime` goes by this.
   */
  endedAt: string | null;
  reason: string;
}

const HOUR = 3_600_000;
const hoursAgo = (hours: number) => new Date(Date.now() - hours * HOUR).toISOString();

function sample({ equipment, users, requests }: World) {
  const machine = (inventoryNumber: string) =>
    equipment.find((known) => known.inventoryNumber === inventoryNumber)!;
  const operator = users.find(({ email }) => email === "operator@fleet.example.com")!;
  const bulldozer = machine("БЛ-301");
  // The bulldozer needs a closed request in the sample: its number is shown with the repair check
  // and its title picks the checklist.
  const repaired = requests.find(
    ({ equipment, status }) => equipment.id === bulldozer.id && status === "CLOSED",
  )!;
  const stop = (number: number, { id }: Machine, startedAt: string, endedAt: string | null): Downtime => ({
    id: sampleId("downtime", number),
    equipmentId: id,
    category: "REPAIR",
    startedAt,
    endedAt,
    reason: "Течь гидравлики",
  });
  const standing = machine("БЛ-101");
  // Stood for 40 hours and has run for 20 since. The same object goes into both `downtimes` and
  // `checks`, so a change to it shows in both.
  const checked = stop(1, bulldozer, hoursAgo(60), hoursAgo(20));
  return {
    downtimes: [
      checked,
      stop(2, standing, hoursAgo(26), null),
      { ...stop(3, machine("БЛ-201"), hoursAgo(60), null), category: "CONTRACTOR" } satisfies Downtime,
    ],
    /** Repairs that their operators have not confirmed yet. */
    checks: [{ downtime: checked, repaired }],
    /** The downtimes whose operators have confirmed the repair, or reported the fault again. */
    checked: new Set<string>(),
    /** Which messages of the dispatchers' list an operator has sent. */
    reports: [] as { userId: string; intakeId: string }[],
    inspections: [
      {
        equipmentId: bulldozer.id,
        id: randomUUID(),
        createdAt: hoursAgo(24),
        operator: operator.fullName,
        issues: 1,
        items: INSPECTION_ITEMS.map(({ code }) =>
          code === "LEAKS" ? { code, ok: false, note: "Запотел шланг отвала" } : { code, ok: true },
        ),
      },
    ] as (PreShiftInspection & { equipmentId: string })[],
    readings: new Map<string, string>(),
  };
}

/**
 * The form's fields arrive as text, so `items` is parsed from JSON before its shape is checked,
 * and `machineDown` stays a word that the route compares with "true". The list must have as many
 * answers as there are inspection items; a partial one is refused.
 */
const inspectionForm = z.object({
  equipmentId: uuid,
  items: z.preprocess(
    fromJson,
    z
      .array(
        z.object({
          code: z.enum(INSPECTION_ITEMS.map(({ code }) => code)),
          ok: z.boolean(),
          note: z.string().min(3).optional(),
        }),
      )
      .length(INSPECTION_ITEMS.length),
  ),
  machineDown: z.enum(["true", "false"]),
});

/** What the operators of the fleet's machines see and tell. */
export const operators = subsystem(sample, (routes, world) => {
  const data = world.operators;
  // A machine without an `operators` list belongs to nobody.
  const machinesOf = ({ id: userId }: Person) =>
    world.equipment.filter(({ operators = [] }) => operators.some(({ id }) => id === userId));
  // Gives the same error for an unknown machine and for one assigned to someone else, so the
  // answer doesn't tell which it was.
  const ownMachine = (user: Person, wanted: string | undefined): Machine => {
    const machine = machinesOf(user).find(({ id }) => id === wanted);
    if (!machine) throw notFound("Машина за вами не закреплена");
    return machine;
  };

  // Takes the check off the waiting list and records its downtime as dealt with. `data.checks`
  // gets a new array, so read it through `data` each time instead of holding on to the old one.
  const endCheck = (check: (typeof data.checks)[number]) => {
    data.checks = data.checks.filter((other) => other !== check);
    data.checked.add(check.downtime.id);
  };

  // Files an operator's message and returns its intake id. The machine is looked up first, so a
  // message about a machine that isn't the user's throws before anything is stored.
  function report(user: Person, given: z.output<typeof operatorReportSchema>, files: unknown): string {
    const machine = ownMachine(user, given.equipmentId);
    const id = randomUUID();
    const { inventoryNumber, manufacturer, model, clientId } = machine;
    // Found only while the check is waiting. After a confirmation or an earlier report of the same
    // fault, the message is still filed, but without a previous repair.
    const check = data.checks.find(({ downtime }) => downtime.id === given.repeatForDowntimeId);
    const previous = check?.repaired;
    // Needed to put labels on the answers, which carry step ids; an id that matches no step is
    // shown as its own label.
    const steps = repairCheckSteps(previous?.title);
    // `files` may be missing, a single value or an array. Wrapping and flattening makes one list
    // of all three, and the test drops the undefined of a form without files, as well as plain
    // text.
    const photos = [files].flat().filter((file) => file instanceof File);
    world.intakes.unshift({
      company: user.company,
      id,
      createdAt: new Date().toISOString(),
      name: user.fullName,
      phone: user.phone,
      location: null,
      description: given.description,
      equipment: { id: machine.id, inventoryNumber, manufacturer, model, clientId },
      photos: photos.map((photo) => {
        const id = randomUUID();
        // The file is kept under the same id that the photo's URL carries.
        world.photoFiles.set(id, photo);
        return { id, url: `/api/v1/intakes/photos/${id}` };
      }),
      status: "NEW",
      request: null,
      dismissReason: null,
      statusToken: null,
      machineDown: given.machineDown,
      previousRepair: previous && { id: previous.id, number: previous.number },
      repairCheckAnswers: given.checkAnswers?.map(({ id, passed }) => ({
        id,
        passed,
        label: steps.find((step) => step.id === id)?.label ?? id,
      })),
    });
    // Keeps just the ids: the intake itself lives in the world, so what a dispatcher does to it
    // reaches the operator's list.
    data.reports.unshift({ userId: user.id, intakeId: id });
    if (check) endCheck(check);
    // A machine that already stands gets no second downtime: the new message is filed and the
    // first start time stays.
    if (given.machineDown && !openDowntime(machine)) {
      const startedAt = new Date().toISOString();
      data.downtimes.push({
        id: randomUUID(),
        equipmentId: machine.id,
        category: "REPAIR",
        startedAt,
        endedAt: null,
        reason: given.description,
      });
    }
    return id;
  }

  // Defined after `report`, which uses it; this works because `report` runs on a request, when the
  // setup has finished.
  const openDowntime = ({ id }: Machine) =>
    data.downtimes.find(({ equipmentId, endedAt }) => equipmentId === id && !endedAt);
  // Lists the user's messages, newest first, as they are now. An intake that is gone from the
  // world becomes an empty array and drops out, and a linked request shows its current status, or
  // "ASSIGNED" if it can't be found.
  const reportsOf = ({ id }: Person): OperatorReportItem[] =>
    data.reports
      .filter(({ userId }) => userId === id)
      .flatMap(({ intakeId }) => world.intakes.find((intake) => intake.id === intakeId) ?? [])
      .map(({ id, createdAt, equipment, description, status, dismissReason, request }) => ({
        id,
        createdAt,
        equipment: { inventoryNumber: equipment?.inventoryNumber ?? "" },
        description,
        status,
        dismissReason,
        request: request && {
          ...request,
          status: world.requests.find((known) => known.id === request.id)?.status ?? "ASSIGNED",
        },
      }));

  // For a downtime that hasn't ended, the present moment stands in for its end. `world.downtimes`
  // is a separate store from `data.downtimes`, read here by the downtime's id.
  const targetOf = ({ id, endedAt }: Downtime, { engineHours }: Machine) =>
    repairCheckTarget(world.downtimes.get(id), endedAt ?? new Date(), engineHours, new Date());

  // Builds the operator's card of one machine, with null for each part that has nothing to show.
  const shown = (machine: Machine, user: Person): OperatorMachine => {
    const { id, inventoryNumber, manufacturer, model, kind, engineHours } = machine;
    const downtime = openDowntime(machine);
    // Skips finished requests and those the user may not see, so a machine can be under repair and
    // still show none.
    const repair = world.requests.find(
      (request) =>
        request.equipment.id === id && !STATUS_META[request.status].terminal && canSee(user, request),
    );
    // Compares inventory numbers because `reportsOf` leaves out the machine's id. Once the intake
    // is no longer "NEW", the card stops showing it as pending.
    const pending = reportsOf(user).find(
      ({ equipment, status }) => equipment.inventoryNumber === inventoryNumber && status === "NEW",
    );
    const check = data.checks.find(({ downtime }) => downtime.equipmentId === id);
    // Compares the first ten characters, the UTC date: an inspection made at 23:30 UTC no longer
    // counts at 00:10. The sample's one is 24 hours old and so falls on an earlier day.
    const inspection = data.inspections.find(
      ({ equipmentId, createdAt }) =>
        equipmentId === id && createdAt.slice(0, 10) === hoursAgo(0).slice(0, 10),
    );
    // `dueAt` is four hours from the moment of the request, so it moves along with the clock and
    // the check doesn't become overdue.
    return {
      id,
      inventoryNumber,
      manufacturer,
      model,
      kind,
      engineHours,
      hoursAt: data.readings.get(id) ?? null,
      downtime: downtime
        ? { id: downtime.id, days: downtimeDays(downtime.startedAt, null, new Date(), displayTimeZone()) }
        : null,
      repair: repair
        ? {
            requestId: repair.id,
            number: repair.number,
            status: repair.status,
            who: repair.assignedTo?.fullName ?? repair.contractorName,
            plannedAt: repair.plannedAt,
          }
        : null,
      pendingReport: pending ? { createdAt: pending.createdAt } : null,
      permit: licenceLack(world, user.id, machine),
      documents: documentCounts(world, [machine]),
      repairCheck: check
        ? {
            downtimeId: check.downtime.id,
            number: check.repaired.number,
            dueAt: hoursAgo(-4),
            checklist: [...repairCheckSteps(check.repaired.title)],
            target: targetOf(check.downtime, machine),
          }
        : null,
      inspectedAt: inspection?.createdAt ?? null,
    };
  };

  routes.get("/operator/machines", (c) =>
    c.json(machinesOf(c.var.user).map((machine) => shown(machine, c.var.user))),
  );

  routes.post("/operator/machines/:id/hours", async (c) => {
    const machine = ownMachine(c.var.user, c.req.param("id"));
    const { engineHours } = await bodyOf(c, operatorHoursSchema);
    // The meter can't run back. With 1200 on the card, 1199 is refused and 1200 is accepted, and
    // the refusal comes before anything is written.
    if (engineHours < machine.engineHours)
      throw wrongField("engineHours", belowCardText(machine.engineHours));
    // Changes the shared record in `world.equipment`, so other subsystems that read it see the new
    // hours too.
    machine.engineHours = engineHours;
    data.readings.set(machine.id, new Date().toISOString());
    return c.body(null, 204);
  });

  routes.get("/operator/reports", (c) => c.json(reportsOf(c.var.user)));
  routes.post("/operator/reports", async (c) => {
    // With `all`, a repeated field gives an array; without it, just the last of several photos
    // would be kept.
    const form = await c.req.parseBody({ all: true });
    return c.json({ id: report(c.var.user, checked(operatorReportSchema, form), form.files) }, 201);
  });

  routes.get("/equipment/:id/inspections", (c) => {
    const machine = companyMachine(world, c);
    const own = data.inspections.filter(({ equipmentId }) => equipmentId === machine.id);
    return c.json(own.map(({ equipmentId: _, ...inspection }) => inspection));
  });
  routes.post("/operator/inspections", async (c) => {
    const form = await c.req.parseBody({ all: true });
    const { equipmentId, items, machineDown } = checked(inspectionForm, form);
    const { fullName } = c.var.user;
    const failed = items.filter(({ ok }) => !ok);
    // Failed items turn into a message to the dispatchers. When every item is fine there is no
    // message, `reportId` is undefined and JSON leaves it out, so the answer is an empty object.
    const reportId =
      failed.length > 0
        ? report(
            c.var.user,
            {
              equipmentId,
              description: inspectionReportText(items),
              machineDown: machineDown === "true",
            },
            form.files,
          )
        : undefined;
    const inspection = { id: randomUUID(), createdAt: new Date().toISOString(), operator: fullName };
    // Stored after the report, so a report that throws leaves no inspection behind. The newest
    // goes first, which is also the one the machine's card finds.
    data.inspections.unshift({ ...inspection, equipmentId, issues: failed.length, items });
    return c.json({ reportId }, 201);
  });

  // Nobody asks an operator anything in the sample; a question that a dispatcher asks shows.
  routes.get("/operator/clarifications", (c) => {
    const asked = world.clarifications.filter(({ answeredAt }) => !answeredAt);
    // Goes through the requests and not the questions, so a request with two open questions is
    // listed once.
    const own = world.requests.filter(
      ({ id, createdBy, status }) =>
        createdBy.id === c.var.user.id &&
        !STATUS_META[status].terminal &&
        asked.some(({ requestId }) => requestId === id),
    );
    return c.json(own.map(({ id, number, title }) => ({ id, number, title })));
  });

  routes.put("/operator/repair-checks/:id/confirm", async (c) => {
    await bodyOf(c, repairCheckInputSchema);
    // A check that was confirmed, or ended by a report of the same fault, is off the list, so
    // confirming it again ends in this error.
    const check = data.checks.find(({ downtime }) => downtime.id === c.req.param("id"));
    if (!check) throw notFound("Проверка уже отмечена");
    endCheck(check);
    return c.body(null, 204);
  });
});
