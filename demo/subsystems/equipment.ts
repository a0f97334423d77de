/*
 * Seeds the demo world with machines and serves the list, branches, single machine, creation and
 * editing of them. Samples, new machines and edited ones all pass through machineOf, which fills
 * in defaults and settles the inventory number. Requests carry equipment objects of their own, so
 * meter and service readings go through showMachine, which updates the machine and those objects
 * together. Answers pass through shown, which drops the fields kept for the server. The exported
 * lookups decide which company may reach a machine.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { isUnderWarranty } from "@/equipment/warranty";
import {
  createEquipmentSchema,
  type Equipment,
  updateEquipmentSchema,
} from "@/model/equipment/equipmentBodies";
import type { EQUIPMENT_KINDS } from "@/model/equipment/equipmentKinds";
import { AppError } from "@/model/server/errors";
import { DEMO_OPERATOR_EMAIL } from "@/platform/account/demoAccounts";
import { bodyOf, type Env, notFound } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import type { RequestRecord } from "./requestRecords";
import { assertMay } from "./requestRules";
import type { Site } from "./sites";
import { licenceLack } from "./staffDocuments";
import type { Person } from "./users";

/**
 * Only hex digits and dashes match, so "/equipment/branches" is not taken for a machine's id.
 */
const MACHINE = "/equipment/:id{[0-9a-f-]+}";

/** A machine as the server keeps it. */
export interface Machine extends Equipment {
  /**
   * The owner. Lookups compare it with the caller's company, and shown leaves it out of answers.
   */
  company: CompanyKey;
  /** Where the sample requests find it. */
  site: Site | null;
}

/**
 * The order matters, as sample unpacks a row by position. The last entry must equal the name of a
 * site in the world exactly, because sample reads that site without checking that it was found.
 */
type Row = [
  inventoryNumber: string,
  kind: (typeof EQUIPMENT_KINDS)[number],
  manufacturer: string,
  model: string,
  year: number,
  engineHours: number,
  site: string,
];

/**
 * A row's position gives the machine its id and decides whether its location is known. A row
 * inserted in the middle therefore changes both for the rows after it; new ones are better added
 * at the end.
 */
const ROWS: Row[] = [
  ["Э-14", "Экскаватор", "Горан", "ЭГ-380", 2021, 6420, "Карьер «Сосновый»"],
  ["Б-03", "Бульдозер", "Тайгар", "Т-16Б", 2019, 9875, "Карьер «Сосновый»"],
  ["П-21", "Фронтальный погрузчик", "Ладвик", "ФП-60", 2023, 2110, "Карьер «Сосновый»"],
  ["К-07", "Гусеничный кран", "Ладвик", "ГК-80", 2020, 5040, "Мост через Сестру"],
  ["Э-02", "Мини-экскаватор", "Горан", "МГ-35", 2022, 1890, "Мост через Сестру"],
  ["ТР-1", "Трактор", "Тайгар", "ТК-240", 2018, 7300, "Ферма «Заречье»"],
  ["ЭП-5", "Экскаватор-погрузчик", "Горан", "ЭП-90", 2021, 4120, "Ферма «Заречье»"],
  ["ИСП-1", "Экскаватор", "Горан", "ЭГ-500", 2026, 310, "Испытательный полигон"],
  ["ИСП-2", "Фронтальный погрузчик", "Горан", "ФГ-75", 2026, 145, "Испытательный полигон"],
  ["КК-11", "Экскаватор", "Горан", "ЭГ-380", 2021, 6380, "Карьер «Красный Камень»"],
  ["КК-12", "Экскаватор", "Горан", "ЭГ-380", 2022, 5480, "Карьер «Красный Камень»"],
  ["КК-30", "Карьерный самосвал", "Горан", "СГ-45", 2020, 11200, "Карьер «Красный Камень»"],
  ["КК-31", "Карьерный самосвал", "Горан", "СГ-45", 2020, 10950, "Карьер «Красный Камень»"],
  ["БЛ-101", "Карьерный самосвал", "Горан", "СГ-45", 2021, 9320, "Белый Лог, северный борт"],
  ["БЛ-102", "Карьерный самосвал", "Горан", "СГ-45", 2021, 9015, "Белый Лог, северный борт"],
  ["БЛ-201", "Экскаватор", "Горан", "ЭГ-380", 2021, 6425, "Белый Лог, южный борт"],
  ["БЛ-301", "Бульдозер", "Тайгар", "Т-25Б", 2020, 8760, "Белый Лог, южный борт"],
  // The fleet is large: lists of machines are tried on it.
  ...Array.from({ length: 296 }, (_, index): Row => {
    // The remainder keeps the hours between 500 and 9499 and spreads them without chance, so each
    // start gives the same fleet. Index 1 becomes БЛ-1001 of 2016 with 637 hours on the northern
    // side; index 66 has wrapped round to 542.
    const hours = 500 + ((index * 137) % 9000);
    const site = index % 2 ? "Белый Лог, северный борт" : "Белый Лог, южный борт";
    return [`БЛ-${1000 + index}`, "Карьерный самосвал", "Горан", "СГ-45", 2015 + (index % 10), hours, site];
  }),
];

/** One machine, as its owner, the service that repairs it and its maker have entered it. */
const SERIALS: Record<string, string> = {
  "Э-14": "ГР-380-2204",
  "БЛ-201": "гр 380 2204",
  "КК-11": "ГР-380-2204",
  "П-21": "ЛФ-60-0412",
  "ЭП-5": "ГР-90-0152",
};

/** Engine hours since the last maintenance, of machines that are due for the next one. */
const SINCE_SERVICE: Record<string, number> = { "П-21": 470, "Б-03": 620, "БЛ-101": 500, "БЛ-301": 520 };

/** The fleet's branches, by the ends of its sites' names. */
const BRANCHES = { "северный борт": "Север", "южный борт": "Юг" };

/** Who drives which of the fleet's machines. */
const DRIVERS = [
  { email: "operator@fleet.example.com", drives: ["БЛ-301", "БЛ-101", "БЛ-1000"] },
  { email: DEMO_OPERATOR_EMAIL, drives: ["БЛ-102", "БЛ-1001"] },
];

/**
 * These five fields must be given; machineOf has a default for the others that need one.
 */
type Given = Pick<Equipment, "id" | "kind" | "manufacturer" | "model" | "engineHours"> & Partial<Equipment>;

/**
 * The order of the spread matters: defaults first, then what was given, then the fields worked out
 * here, which win over both. Without an inventory number the plate number stands in, then the
 * serial number, then an empty string, and the flag tells that the number is a substitute.
 */
const machineOf = (company: CompanyKey, machine: Given, site: Site | null = null): Machine => {
  const { inventoryNumber, plateNumber, serialNumber } = machine;
  return {
    year: null,
    plateNumber: null,
    serialNumber: null,
    serviceIntervalHours: null,
    lastServiceHours: null,
    warrantyUntil: null,
    commissionedAt: null,
    clientId: null,
    branchName: null,
    downtimeCostPerDay: null,
    permitCategory: null,
    isActive: true,
    ...machine,
    inventoryNumber: inventoryNumber || plateNumber || serialNumber || "",
    inventoryNumberIsFallback: !inventoryNumber,
    company,
    site,
  };
};

const sample = ({ sites, users }: World): Machine[] => {
  const at = new Date(Date.now() - 20 * 3_600_000).toISOString();
  return ROWS.map(([inventoryNumber, kind, manufacturer, model, year, engineHours, siteName], index) => {
    const driver = DRIVERS.find(({ drives }) => drives.includes(inventoryNumber));
    // A machine without a driver compares emails with undefined, finds nobody and gets an empty
    // list. The permit is left null here because shown works it out for each answer.
    const operators = users
      .filter(({ email }) => email === driver?.email)
      .map(({ id, fullName, phone }) => ({ id, fullName, phone, permit: null }));
    const site = sites.find(({ name }) => name === siteName)!;
    const serialNumber = SERIALS[inventoryNumber] ?? null;
    const machine = {
      id: sampleId("machine", index + 1),
      kind,
      manufacturer,
      model,
      year,
      engineHours,
      serialNumber,
    };
    // Machines not named in the table are 430 hours into an interval of 500, so 70 remain. Б-03
    // stands at 9875 with 620 since its service: the last one was at 9255, the next was due at
    // 9755, and it is 120 hours late.
    const sinceService = SINCE_SERVICE[inventoryNumber] ?? 430;
    const service = { serviceIntervalHours: 500, lastServiceHours: engineHours - sinceService };
    // "Белый Лог, южный борт" ends in "южный борт" and so belongs to "Юг". A site with neither
    // ending has no branch.
    const branch = Object.entries(BRANCHES).find(([end]) => siteName.endsWith(end))?.[1] ?? null;
    const clientId = site.client?.id ?? null;
    // Of some of the many nobody knows where they work.
    const isKnown = site.company === "fleet" && index % 5 !== 2;
    // The index counts all rows, not just the fleet's. БЛ-1000 stands at 17, which leaves 2 when
    // divided by 5, so it has no location.
    const location = isKnown
      ? { site: { id: site.id, name: site.name }, source: "SHIFT" as const, at }
      : null;
    return machineOf(
      site.company,
      {
        ...machine,
        ...service,
        inventoryNumber,
        clientId,
        branchName: branch,
        downtimeCostPerDay: site.company === "fleet" ? 48_000 : null,
        operators,
        permitCategory: inventoryNumber === "БЛ-1000" ? "D" : null,
        location,
      },
      site,
    );
  });
};

/** The machine that the call names. */
export function companyMachine({ equipment: all }: World, c: Context<Env>): Machine {
  const machine = all.find(({ id }) => id === c.req.param("id"));
  // An unknown id and another company's machine give the same answer, so the caller does not learn
  // that the latter exists.
  if (machine?.company !== c.var.user.company) throw notFound("Машина не найдена");
  return machine;
}

/** The machine that the call names, also for a company that works on it without owning it. */
export function readableMachine(world: World, c: Context<Env>): Machine {
  const { company } = c.var.user;
  const id = c.req.param("id");
  // One request of the caller's company for this machine is enough, whatever its status. Otherwise
  // the machine must be the company's own.
  const worksOnIt = world.requests.some(
    (request) => request.equipment.id === id && request.company === company,
  );
  const machine = worksOnIt && world.equipment.find((known) => known.id === id);
  return machine || companyMachine(world, c);
}

/** A machine's meter was read: whatever shows the machine shows the new hours. It never runs back. */
export function readHours(world: World, machineId: string, hours: number | null): void {
  const machine = world.equipment.find(({ id }) => id === machineId);
  // A missing reading, an unknown machine and a reading that is not higher are passed over
  // silently: at 6420 hours, 6400 changes nothing.
  if (!machine || hours === null || hours <= machine.engineHours) return;
  showMachine(world, machine, { engineHours: hours });
}

/** A maintenance is finished: the next one counts from the hours at which it was done. */
export function noteService(world: World, request: RequestRecord): void {
  const machine = world.equipment.find(({ id }) => id === request.equipment.id);
  if (!machine) return;
  // For a deal, the contractor reads them.
  const { equipmentHoursAtWork } = request.deal?.contractors ?? request;
  // If nobody read the meter during the works, the machine's present hours are taken instead.
  showMachine(world, machine, { lastServiceHours: equipmentHoursAtWork ?? machine.engineHours });
}

/**
 * The change is also written into every request for this machine, finished ones included. Setting
 * the fields on the machine alone would leave those requests showing the old hours.
 */
function showMachine(
  world: World,
  machine: Machine,
  change: Partial<Pick<Machine, "engineHours" | "lastServiceHours">>,
): void {
  Object.assign(machine, change);
  for (const { equipment } of world.requests)
    if (equipment.id === machine.id) Object.assign(equipment, change);
}

export const equipment = subsystem(sample, (routes, world) => {
  // Company and site are unpacked only to be left out. Permits are worked out anew each time, so
  // they follow the operator's current documents and the machine's current data.
  const shown = ({ company: _, site: _site, ...machine }: Machine): Equipment => ({
    ...machine,
    operators: machine.operators?.map((one) => ({ ...one, permit: licenceLack(world, one.id, machine) })),
  });
  const machinesOf = ({ company }: Person) =>
    world.equipment.filter((machine) => machine.company === company);
  const named = (c: Context<Env>) => companyMachine(world, c);
  // Numbers need to be unique only within one company, and an absent or empty one is not compared.
  // Passing the machine's own id lets an edit send its unchanged number; a new machine passes
  // null.
  const assertOwnNumber = (user: Person, id: string | null, number?: string | null) => {
    if (number && machinesOf(user).some((other) => other.id !== id && other.inventoryNumber === number))
      throw new AppError("DUPLICATE", "Инвентарный номер занят");
  };

  routes.get("/equipment", (c) => {
    const { clientId, search = "", branchName, warranty, page = "1", pageSize = "20" } = c.req.query();
    // A filter that is absent or empty lets everything through. For the warranty, any value but
    // ACTIVE selects the machines that are not under one.
    const found = machinesOf(c.var.user).filter(
      (machine) =>
        (!clientId || machine.clientId === clientId) &&
        (!branchName || machine.branchName === branchName) &&
        (!warranty || isUnderWarranty(machine.warrantyUntil, new Date()) === (warranty === "ACTIVE")) &&
        [machine.inventoryNumber, machine.manufacturer, machine.model]
          .join(" ")
          .toLowerCase()
          .includes(search.toLowerCase()),
    );
    // Pages count from 1: page 2 of 20 takes positions 20 to 39. The total is that of all matches,
    // not of the page.
    const items = found.slice((Number(page) - 1) * Number(pageSize), Number(page) * Number(pageSize));
    return c.json({ items: items.map(shown), total: found.length });
  });

  routes.get("/equipment/branches", (c) => {
    // Machines without a branch add an empty list and so vanish; the set then keeps each name
    // once, in the order of first appearance.
    const names = machinesOf(c.var.user).flatMap(({ branchName }) => branchName ?? []);
    return c.json([...new Set(names)]);
  });

  routes.get(MACHINE, (c) => {
    const machine = readableMachine(world, c);
    const { id: ownerId } = COMPANIES[machine.company];
    // To a company that only works on the machine, the owner is the client, so the owner's id
    // replaces the stored clientId.
    const isOwn = machine.company === c.var.user.company;
    return c.json({ ...shown(machine), ...(!isOwn && { clientId: ownerId }) });
  });

  routes.post("/equipment", async (c) => {
    const body = await bodyOf(c, createEquipmentSchema);
    assertMay(c.var.user, "catalog:write");
    assertOwnNumber(c.var.user, null, body.inventoryNumber);
    const machine = machineOf(c.var.user.company, { ...body, id: randomUUID() } as Given);
    world.equipment.push(machine);
    return c.json(shown(machine), 201);
  });

  routes.patch(MACHINE, async (c) => {
    const body = await bodyOf(c, updateEquipmentSchema);
    assertMay(c.var.user, "catalog:write");
    const machine = named(c);
    assertOwnNumber(c.var.user, machine.id, body.inventoryNumber);
    // Company and site are taken out because machineOf receives them separately. The body comes
    // after the known values, so fields it omits keep theirs, and assigning into the same object
    // keeps its place in the world's list.
    const { company, site, ...known } = machine;
    Object.assign(machine, machineOf(company, { ...known, ...body } as Given, site));
    return c.json(shown(machine));
  });

  routes.post(`${MACHINE}/photos`, (c) => {
    named(c);
    return c.body(null, 204);
  });
});
