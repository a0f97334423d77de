/*
 * Serves what surrounds a machine's record: repair history, documents, operators, location, and
 * the maintenance plan with the requests made from it. `machineOf` demands that the machine
 * belongs to the user's company, while `readableMachine` is used for history and past repairs,
 * where a contractor may come in too. Documents and past repairs live in `world.machineCards`,
 * operators and location on the machine itself, and maintenance among `world.requests`. Whatever
 * depends on the current day is worked out at reading time. The plan and the creation of requests
 * share `openMaintenance`, so they agree on which machines are taken.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import type { EquipmentHistory, EquipmentHistoryRow } from "@/equipment/card/historyRecords";
import {
  documentState,
  EQUIPMENT_DOCUMENT_KINDS,
  type EquipmentDocument,
} from "@/equipment/documents/documentRules";
import { maintenanceStatus } from "@/equipment/maintenance";
import { forecastDate, MAINTENANCE_PLAN, type MaintenancePlanRow } from "@/equipment/plan/planRules";
import { pastRepairSchema } from "@/model/equipment/pastRepairBodies";
import { equipmentLocationSchema, equipmentOperatorSchema } from "@/model/fleet/machineBodies";
import { STATUS_META } from "@/model/requests/requestCodes";
import { AppError } from "@/model/server/errors";
import { addDaysIso } from "@/model/time/days";
import { bodyOf, checked, type Env, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { CompanyKey } from "./companies";
import { type Machine, readableMachine } from "./equipment";
import { type RequestRecord, requestRecord } from "./requestRecords";
import { assertMay } from "./requestRules";
import { licenceLack } from "./staffDocuments";

/**
 * `state` and `daysLeft` change with the day, so they aren't stored; `shownDocument` adds them to
 * the answer.
 */
type StoredDocument = Omit<EquipmentDocument, "state" | "daysLeft"> & { equipmentId: string };

interface PastRepair {
  equipmentId: string;
  /** Who recorded it. */
  company: CompanyKey;
  /**
   * Kept in the shape that the history returns, so it needs no conversion when read.
   */
  row: EquipmentHistoryRow;
}

/**
 * A function and not a constant, because a process that runs past midnight would go on with
 * yesterday's date. The day is UTC.
 */
const today = () => new Date().toISOString().slice(0, 10);
/**
 * A cleared date field arrives as an empty string, which has to pass here; `writeDocument` turns
 * it into null.
 */
const dayOrNone = z.union([z.literal(""), z.iso.date("Дата в формате ГГГГ-ММ-ДД")]).default("");

/**
 * Form fields arrive as text, so the flags are the words "true" and "false" and not booleans.
 */
const documentForm = z.object({
  kind: z.enum(EQUIPMENT_DOCUMENT_KINDS),
  title: z.string().max(200, "Не более 200 символов").default(""),
  number: z.string().max(100, "Не более 100 символов").default(""),
  issuedAt: dayOrNone,
  validUntil: dayOrNone,
  inPassport: z.enum(["true", "false"]).optional(),
  removeFile: z.literal("true").optional(),
  file: z.file().optional(),
});

function sample({ equipment, users }: World) {
  const author = users.find(({ email }) => email === "dispatcher@fleet.example.com");
  // `daysLeft` counts from today, which keeps the sample equally fresh on whatever day it is
  // built. With -5 the document ran out five days ago and was issued 370 days ago, as its term is
  // 365 days.
  const document = (
    machine: string,
    kind: StoredDocument["kind"],
    daysLeft: number,
    more: Partial<StoredDocument> = {},
  ): StoredDocument => ({
    id: randomUUID(),
    equipmentId: equipment.find(({ inventoryNumber }) => inventoryNumber === machine)?.id ?? "",
    kind,
    title: null,
    number: null,
    issuedAt: addDaysIso(today(), daysLeft - 365),
    validUntil: addDaysIso(today(), daysLeft),
    file: null,
    inPassport: false,
    createdById: author?.id ?? "",
    ...more,
  });
  const documents = [
    document("БЛ-201", "INSURANCE", -5, { title: "КАСКО", number: "ХХХ 0123456789" }),
    document("БЛ-101", "INSPECTION", -12),
    document("БЛ-1000", "INSURANCE", 6),
    document("БЛ-1000", "INSPECTION", 20),
  ];
  return { documents, pastRepairs: [] as PastRepair[] };
}

/** What a machine's card shows besides its record, and the plan of its maintenance. */
export const machineCards = subsystem(sample, (routes, world) => {
  // The id comes from the path unless the caller passes one, as the document and batch routes do.
  // An unknown machine gives undefined, which differs from the user's company, so it gets the same
  // answer as a foreign one.
  const machineOf = (c: Context<Env>, id = c.req.param("id")): Machine => {
    const machine = world.equipment.find((known) => known.id === id);
    if (machine?.company !== c.var.user.company) throw notFound("Машина не найдена");
    return machine;
  };
  const documentOf = (c: Context<Env>) => {
    const document = world.machineCards.documents.find(({ id }) => id === c.req.param("id"));
    if (!document) throw notFound("Документ не найден");
    // Called for its check alone: a document has no company of its own, so access to it follows
    // from its machine.
    machineOf(c, document.equipmentId);
    return document;
  };
  // Serves both creation and editing. It changes the object that it is given, and the caller
  // decides whether that object is already in the list.
  const writeDocument = async (c: Context<Env>, document: StoredDocument) => {
    assertMay(c.var.user, "document:write");
    // Permission and form are checked before the first assignment, so a refused write leaves the
    // document as it was.
    const { file, removeFile, inPassport, ...fields } = checked(documentForm, await c.req.parseBody());
    // Text and dates are overwritten as a set: a title left out of the form defaults to an empty
    // string and becomes null. The file and `inPassport` behave differently and keep their old
    // value when the form says nothing about them. If both a new file and `removeFile` are sent,
    // the new file wins.
    Object.assign(document, {
      kind: fields.kind,
      title: fields.title || null,
      number: fields.number || null,
      issuedAt: fields.issuedAt || null,
      validUntil: fields.validUntil || null,
      file: file ? { name: file.name, mime: file.type } : removeFile ? null : document.file,
      inPassport: inPassport ? inPassport === "true" : document.inPassport,
    });
    return c.json(shownDocument(document));
  };

  routes.get("/equipment/:id/history", (c) => {
    const { id } = readableMachine(world, c);
    const { company: reader } = c.var.user;
    // Rows are those of the reader's company, so an owner and his contractor get different
    // histories for one machine.
    const requests = requestsOf(world, id, reader).map(historyRow);
    const past = world.machineCards.pastRepairs.filter(
      ({ equipmentId, company }) => equipmentId === id && company === reader,
    );
    return c.json({
      requests: [...requests, ...past.map(({ row }) => row)],
      topParts: [],
    } satisfies EquipmentHistory);
  });

  routes.post("/equipment/:id/past-repairs", async (c) => {
    const { id: equipmentId } = readableMachine(world, c);
    assertMay(c.var.user, "document:write");
    const { date, type, report, engineHours } = await bodyOf(c, pastRepairSchema);
    // The form gives a day but the row needs a moment. Creation and closing both get 09:00 UTC, so
    // the repair takes no time in the history.
    const at = `${date}T09:00:00.000Z`;
    const number = `ДО-${world.machineCards.pastRepairs.length + 1}`;
    // Entered as CLOSED, so it can't count as open work. `importedAt` sets it apart from a real
    // request, for which `historyRow` writes null.
    const row: EquipmentHistoryRow = {
      id: randomUUID(),
      number,
      title: report.slice(0, 60),
      type,
      status: "CLOSED",
      createdAt: at,
      closedAt: at,
      importedAt: new Date().toISOString(),
      createdById: c.var.user.id,
      engineer: null,
      equipmentHoursAtWork: engineHours ?? null,
      engineerReport: report,
      parts: [],
      archiveFiles: [],
      warranty: null,
    };
    world.machineCards.pastRepairs.push({ equipmentId, company: c.var.user.company, row });
    return c.json({ id: row.id, number }, 201);
  });

  routes.delete("/past-repairs/:id", (c) => {
    assertMay(c.var.user, "document:write");
    const { pastRepairs } = world.machineCards;
    // Matches the company that recorded the repair, not the machine's owner, so an owner can't
    // delete what his contractor wrote down.
    const place = pastRepairs.findIndex(
      ({ row, company }) => row.id === c.req.param("id") && company === c.var.user.company,
    );
    if (place < 0) throw notFound();
    pastRepairs.splice(place, 1);
    return c.body(null, 204);
  });

  routes.get("/equipment/:id/documents", (c) => {
    const { id } = machineOf(c);
    return c.json(
      world.machineCards.documents.filter(({ equipmentId }) => equipmentId === id).map(shownDocument),
    );
  });

  routes.post("/equipment/:id/documents", async (c) => {
    const { id: equipmentId } = machineOf(c);
    // The cast covers fields that `writeDocument` fills in next, such as `kind` and the dates.
    // `file` and `inPassport` have to be set already, because it falls back on their present
    // values.
    const document = {
      id: randomUUID(),
      equipmentId,
      file: null,
      inPassport: false,
      createdById: c.var.user.id,
    } as StoredDocument;
    const answer = await writeDocument(c, document);
    // Added after the write has succeeded; a form that fails its checks throws above and leaves no
    // half-filled document in the list.
    world.machineCards.documents.push(document);
    return answer;
  });

  routes.patch("/equipment-documents/:id", (c) => writeDocument(c, documentOf(c)));

  routes.delete("/equipment-documents/:id", (c) => {
    assertMay(c.var.user, "document:write");
    const { documents } = world.machineCards;
    // `documentOf` throws when nothing is found and otherwise returns an element of this same
    // array, so `indexOf` can't give -1, which would make `splice` remove the last document.
    documents.splice(documents.indexOf(documentOf(c)), 1);
    return c.body(null, 204);
  });

  routes.get("/equipment-documents/:id/file", (c) => {
    // A stored file is just a name and a type without content, so the answer is the sample PNG
    // whatever was uploaded.
    if (!documentOf(c).file) throw notFound();
    return c.body(SAMPLE_PICTURE, 200, { "Content-Type": "image/png" });
  });

  routes.post("/equipment/:id/operators", async (c) => {
    const machine = machineOf(c);
    assertMay(c.var.user, "operator:assign");
    const { userId } = await bodyOf(c, equipmentOperatorSchema);
    const user = world.users.find(({ id, role }) => id === userId && role === "OPERATOR");
    if (!user) throw new AppError("VALIDATION_ERROR", "Выберите оператора");
    const { id, fullName, phone } = user;
    // `permit` is worked out at the moment of assignment and stored with the operator.
    machine.operators = [
      ...(machine.operators ?? []),
      { id, fullName, phone, permit: licenceLack(world, id, machine) },
    ];
    return c.json(machine.operators);
  });

  routes.delete("/equipment/:id/operators/:userId", (c) => {
    const machine = machineOf(c);
    assertMay(c.var.user, "operator:assign");
    // An operator who isn't on the list is no error: the list keeps its members and the answer is
    // still 204.
    machine.operators = machine.operators?.filter(({ id }) => id !== c.req.param("userId"));
    return c.body(null, 204);
  });

  routes.put("/equipment/:id/location", async (c) => {
    const machine = machineOf(c);
    assertMay(c.var.user, "operator:assign");
    const { siteId } = await bodyOf(c, equipmentLocationSchema);
    const site = world.sites.find(({ id }) => id === siteId);
    // A site that isn't found clears the location. A found one is marked as MANUAL with the
    // current time.
    machine.location = site
      ? { site: { id: site.id, name: site.name }, source: "MANUAL", at: new Date().toISOString() }
      : null;
    return c.body(null, 204);
  });

  // None of the sample repairs replaced a unit with a number or gave a warranty.
  routes.get("/equipment/replaced-units", (c) => c.json([]));
  routes.get("/equipment/repair-warranties", (c) => c.json({ items: [], hasMore: false }));

  routes.get("/maintenance-plan", (c) => {
    // Both sides of the later comparison are YYYY-MM-DD strings, whose alphabetical order is also
    // their order in time. Without `days` the plan looks 30 days ahead.
    const limit = addDaysIso(today(), Number(c.req.query("days") ?? "30"));
    const rows = world.equipment
      .filter(({ company }) => company === c.var.user.company)
      .flatMap((machine) => planRow(world, machine))
      .filter(({ dueDate }) => dueDate <= limit);
    return c.json(rows);
  });

  routes.post("/maintenance-plan/requests", async (c) => {
    const { user } = c.var;
    assertMay(user, "request:create");
    const item = z.object({ equipmentId: z.uuid(), plannedAt: z.iso.datetime() });
    const { items } = await bodyOf(c, z.object({ items: z.array(item).max(MAINTENANCE_PLAN.MAX_BATCH) }));
    // Looks up the whole batch before anything is created, so one foreign machine fails the call
    // with no drafts left behind.
    const planned = items.map((item) => ({ ...item, machine: machineOf(c, item.equipmentId) }));
    const skipped: { reason: string }[] = [];
    const created = planned.flatMap(({ machine, plannedAt }) => {
      // Notes the reason and returns an empty array, which `flatMap` turns into no entry among the
      // created ones.
      const skip = (reason: string) => {
        skipped.push({ reason: `${machine.inventoryNumber}: ${reason}` });
        return [];
      };
      // Asked anew for each item, after earlier items have put their drafts into `world.requests`.
      // That is why a machine listed twice gets one request and one refusal.
      const open = openMaintenance(world, machine);
      if (open) return skip(`уже есть заявка ${open.number}`);
      if (!machine.site) return skip("нет объекта");
      const written = { title: "Плановое ТО", description: "ТО по регламенту.", workTypes: [], age: 0 };
      const codes = { type: "MAINTENANCE", priority: "NORMAL", status: "DRAFT" } as const;
      const place = { machine, site: machine.site };
      const request = requestRecord({ ...written, ...codes, ...place }, world.requests.length + 1, world);
      // The request has to go into the world within this pass, since the next item's check for
      // open maintenance and its number both depend on it.
      world.requests.push(Object.assign(request, { plannedAt }));
      return [{ id: request.id, number: request.number }];
    });
    return c.json({ created, skipped });
  });
});

/** How many of the machines' documents have expired or soon will. */
export function documentCounts({ machineCards }: World, machines: readonly Machine[]) {
  // Documents of machines that weren't passed in are left out, so the caller decides whose papers
  // are counted. A state other than EXPIRED or SOON goes into neither number.
  const states = machineCards.documents
    .filter(({ equipmentId }) => machines.some(({ id }) => id === equipmentId))
    .map(({ validUntil }) => documentState(validUntil, today()).state);
  const count = (wanted: string) => states.filter((state) => state === wanted).length;
  return { expired: count("EXPIRED"), soon: count("SOON") };
}

const shownDocument = ({ equipmentId: _, ...document }: StoredDocument): EquipmentDocument => ({
  ...document,
  ...documentState(document.validUntil, today()),
});

/** One company's: a customer and his contractor each have requests of their own for the same works. */
const requestsOf = ({ requests }: World, machineId: string, company: CompanyKey): RequestRecord[] =>
  requests.filter((request) => request.equipment.id === machineId && request.company === company);

/**
 * Looks at requests of the machine's own company. Maintenance that a contractor keeps in his own
 * books doesn't block the owner's plan, and neither does a request in a terminal status.
 */
const openMaintenance = (world: World, { id, company }: Machine) =>
  requestsOf(world, id, company).find(
    ({ type, status }) => type === "MAINTENANCE" && !STATUS_META[status].terminal,
  );

function historyRow(request: RequestRecord): EquipmentHistoryRow {
  const { id, number, title, type, status, createdAt, closedAt, createdBy, assignedTo } = request;
  const { equipmentHoursAtWork, engineerReport, parts } = request;
  const known = {
    id,
    number,
    title,
    type,
    status,
    createdAt,
    closedAt,
    equipmentHoursAtWork,
    engineerReport,
  };
  // Persons and parts are cut down to the fields that a history row has. Without an assignee
  // `engineer` passes the empty value on instead of failing on its `id`.
  return {
    ...known,
    importedAt: null,
    createdById: createdBy.id,
    engineer: assignedTo && { id: assignedTo.id, fullName: assignedTo.fullName },
    parts: parts.map(({ name, quantity, unit }) => ({ name, quantity, unit })),
    archiveFiles: request.repairMedia,
    warranty: null,
  };
}

export function planRow(world: World, machine: Machine): MaintenancePlanRow[] {
  const maintenance = maintenanceStatus(machine);
  // A machine without a maintenance status gives no row, and `flatMap` in the plan route then
  // drops it.
  if (!maintenance) return [];
  const { id, inventoryNumber, manufacturer, model, site } = machine;
  const rate = MAINTENANCE_PLAN.DEFAULT_HOURS_PER_DAY;
  const open = openMaintenance(world, machine);
  // The due date is a forecast from the hours that remain at the default daily rate, counted from
  // now; no meter readings go into it, hence ESTIMATE and the null `lastReadingAt`. An
  // `openMaintenance` in the row means that a batch with this machine would skip it.
  const row: MaintenancePlanRow = {
    equipment: { id, inventoryNumber, manufacturer, model },
    dueDate: forecastDate(maintenance.remaining, rate, new Date()).toISOString().slice(0, 10),
    maintenance,
    hoursPerDay: rate,
    rateSource: "ESTIMATE",
    // The platform knows a machine's site from its requests.
    site: site && requestsOf(world, id, machine.company).length > 0 ? { name: site.name } : null,
    lastReadingAt: null,
    expectedCost: 4_250_000,
    openMaintenance: open ? { id: open.id, number: open.number } : null,
  };
  return [row];
}
