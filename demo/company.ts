/*
 * Answers read-only calls about a company: its settings, staff and machines, plus fixed empty
 * answers for notifications and intakes. Whatever belongs to a company is picked by the signed-in
 * user in the context, so a sign-in step has to run before these routes. Staff come from the world
 * handed in, companies and machines from the sample constants.
 */
import { Hono } from "hono";
import type { CompanySettings } from "@/model/company/companyBodies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { listUsersSchema, type StaffUser } from "@/model/staff/userBodies";
import { type Env, notFound, queryOf } from "./http";
import { COMPANIES, type CompanyKey } from "./sample/companies";
import { MACHINES, type Machine } from "./sample/machines";
import type { Person } from "./sample/people";
import type { World } from "./world";

/** The company, its people and its machines, for looking at. */
export function companyRoutes(world: World): Hono<Env> {
  const routes = new Hono<Env>();

  routes.get("/company", (c) => c.json(settingsOf(c.var.user.company)));

  routes.get("/users", (c) => {
    const { role, search = "", isActive = true } = queryOf(c, listUsersSchema);
    // Every person shown here counts as active, as staffUser also answers, so a query for inactive
    // users gives an empty list.
    const staff = world.users.filter(
      (user) =>
        isActive &&
        user.company === c.var.user.company &&
        (!role || user.role === role) &&
        user.fullName.toLowerCase().includes(search.toLowerCase()),
    );
    return c.json(staff.map(staffUser));
  });

  // A machine names no company itself; it belongs to the one that owns its site.
  const machinesOf = ({ company }: Person) => MACHINES.filter(({ site }) => site.company === company);

  routes.get("/equipment", (c) => {
    const items = machinesOf(c.var.user).map(equipment);
    return c.json({ items, total: items.length });
  });

  routes.get("/equipment/:id", (c) => {
    // The search covers the user's own machines alone, so the id of another company's machine gets
    // the same 404 as an unknown one.
    const machine = machinesOf(c.var.user).find(({ id }) => id === c.req.param("id"));
    if (!machine) throw notFound("Машина не найдена");
    return c.json(equipment(machine));
  });

  routes.get("/notifications", (c) => c.json({ items: [], unreadCount: 0 }));
  routes.get("/intakes", (c) => c.json([]));

  return routes;
}

/**
 * The mode decides two fields: SOLO_ENGINEER gives "IP" and no fleet mechanics, FLEET_OWNER gives
 * "LEGAL" and fleet mechanics. The list missingRequisites is fixed text, so whoever fills in inn
 * or address here must also take its name out of that list.
 */
function settingsOf(company: CompanyKey): CompanySettings {
  const { id, mode, name, timeZone, requestPrefix } = COMPANIES[company];
  return {
    id,
    mode,
    name,
    timeZone,
    requestPrefix,
    legalForm: mode === "SOLO_ENGINEER" ? "IP" : "LEGAL",
    inn: null,
    kpp: null,
    ogrn: null,
    address: null,
    actualAddress: null,
    phone: "+7 900 555-00-00",
    bankName: null,
    bik: null,
    bankAccount: null,
    corrAccount: null,
    missingRequisites: ["inn", "address"],
    laborRate: 2500,
    vatRate: 22,
    partsMarkupPercent: 15,
    pilotBaseline: null,
    assignNudgeMinutes: 60,
    staffDocuments: false,
    fleetMechanics: mode === "FLEET_OWNER",
    operatorUnpaidDowntime: [],
    estimateRequiredAbove: null,
    estimateApprovalLimit: null,
    additionMachinistLimit: null,
  };
}

/**
 * Picks the fields by name, so the person's company and whatever else the record holds stay out of
 * the answer.
 */
function staffUser({ id, email, fullName, phone, role }: Person): StaffUser {
  return {
    id,
    email,
    fullName,
    phone,
    role,
    isActive: true,
    fleetBranchName: null,
    equipmentIds: [],
    workHoursPerDay: 8,
    anonymizedAt: null,
    lastLoginAt: null,
    appVersion: null,
    appSeenAt: null,
    notifyCheckedAt: null,
  };
}

/**
 * Takes the site out before the spread and passes on just its client's id, or null for a site
 * without a client. A machine with 6420 engine hours shows its last service at 5990, which is 430
 * hours into an interval of 500.
 */
function equipment({ site, ...machine }: Machine): Equipment {
  return {
    ...machine,
    inventoryNumberIsFallback: false,
    isActive: true,
    plateNumber: null,
    serialNumber: null,
    serviceIntervalHours: 500,
    lastServiceHours: machine.engineHours - 430,
    warrantyUntil: null,
    commissionedAt: null,
    clientId: site.client?.id ?? null,
    branchName: null,
    downtimeCostPerDay: null,
    permitCategory: null,
  };
}
