/*
 * Holds the fixed identities of the demo's companies and the settings that each of them can
 * change. The identities are constants that other tables refer to by key. The settings are built
 * from them for every new world, served from there, and changed in place by the route that patches
 * the company.
 */
import type { CompanyMode } from "@/model/company/companies";
import type { CompanySettings } from "@/model/company/companyBodies";
import type { TimeZoneId } from "@/model/time/timeZones";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";

export interface Company {
  id: string;
  mode: CompanyMode;
  name: string;
  timeZone: TimeZoneId;
  requestPrefix: string;
}

/** One company of each mode. The factory is the large one, with 1,000 requests. */
export const COMPANIES = {
  factory: {
    id: sampleId("company", 1),
    mode: "FACTORY",
    name: "Завод «Горан»",
    timeZone: "Asia/Yekaterinburg",
    requestPrefix: "GR",
  },
  service: {
    id: sampleId("company", 2),
    mode: "SERVICE_CENTER",
    name: "Сервисный центр «Ковш»",
    timeZone: "Europe/Moscow",
    requestPrefix: "KV",
  },
  solo: {
    id: sampleId("company", 3),
    mode: "SOLO_ENGINEER",
    name: "ИП Ершов П. С.",
    timeZone: "Europe/Samara",
    requestPrefix: "PE",
  },
  fleet: {
    id: sampleId("company", 4),
    mode: "FLEET_OWNER",
    name: "Карьер «Белый Лог»",
    timeZone: "Asia/Krasnoyarsk",
    requestPrefix: "BL",
  },
} as const satisfies Record<string, Company>;
/**
 * Adding a company widens this type, and every Record keyed by it then fails to compile until it
 * has an entry for the newcomer.
 */
export type CompanyKey = keyof typeof COMPANIES;

/**
 * A function, so that each world gets its own settings and edits in one do not reach another.
 */
const sample = (): Record<CompanyKey, CompanySettings> => ({
  factory: settingsOf("factory"),
  service: settingsOf("service"),
  solo: settingsOf("solo"),
  fleet: settingsOf("fleet"),
});

/** What each company has set for itself. */
export const companies = subsystem(sample, (routes, world) => {
  routes.get("/company", (c) => c.json(world.companies[c.var.user.company]));
});

/**
 * The mode decides the defaults: SOLO_ENGINEER gets the legal form IP, and FLEET_OWNER gets staff
 * documents, its own mechanics and an approval limit of 100,000. The others get LEGAL, false and
 * null.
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
    staffDocuments: mode === "FLEET_OWNER",
    fleetMechanics: mode === "FLEET_OWNER",
    operatorUnpaidDowntime: [],
    estimateRequiredAbove: null,
    estimateApprovalLimit: mode === "FLEET_OWNER" ? 100_000 : null,
    additionMachinistLimit: null,
  };
}
