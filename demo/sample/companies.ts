/*
 * Holds the four sample companies under short keys and fixed ids. Sites refer to a company by its
 * key, and the absence calls use the key to find its mode and time zone.
 */
import type { CompanyMode } from "@/model/company/companies";
import type { TimeZoneId } from "@/model/time/timeZones";
import { sampleId } from "./ids";

export interface Company {
  id: string;
  mode: CompanyMode;
  name: string;
  /**
   * Calendar days are counted in this zone, so one instant can fall on different dates in two
   * companies.
   */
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
 * Taken from the table, whose exact keys survive because it uses satisfies and not a type
 * annotation.
 */
export type CompanyKey = keyof typeof COMPANIES;
