import { z } from "zod";
import { ALL_DOWNTIME_CATEGORIES } from "../operator/downtimes";
import {
  clearablePhone,
  clearableText,
  digitsText,
  fromText,
  maxSymbols,
  reasonSchema,
} from "../server/bodyFields";
import { typeErrors, vatRate } from "../server/fields";
import { pilotBaselineSchema } from "../templates/pilotBaseline";
import { TIME_ZONE_IDS } from "../time/timeZones";
import type { CompanyMode } from "./companies";
import { LEGAL_FORMS, type RequisiteKey } from "./requisites";

export const requestPrefixSchema = z
  .string()
  .trim()
  .toUpperCase()
  .regex(/^[A-Z]{2,6}$/, "Префикс — от 2 до 6 латинских букв");

const text = (max: number) => clearableText(max, maxSymbols(max)).nullish();
const digits = (max: number) => digitsText(max).nullish();

/** An amount from which, or up to which, an approval rule holds. */
const threshold = fromText(
  z
    .number(typeErrors({ invalid: "Сумма — числом" }))
    .min(0)
    .max(100_000_000),
).nullish();

export const companySettingsSchema = z.object({
  requestPrefix: requestPrefixSchema.optional(),
  name: z.string().trim().min(2, "Укажите название").max(200).optional(),
  legalForm: z.enum(LEGAL_FORMS).optional(),
  inn: text(12),
  kpp: text(9),
  address: text(500),
  /** None: the same as the legal address. */
  actualAddress: text(500),
  phone: clearablePhone(30, maxSymbols(30)).nullish(),
  ogrn: digits(15),
  bankName: text(200),
  bik: digits(9),
  bankAccount: digits(20),
  corrAccount: digits(20),
  /** Roubles per hour. */
  laborRate: fromText(z.number().min(0, "Ставка не может быть отрицательной").max(1_000_000)).nullish(),
  /** None: the company's prices carry no VAT. */
  vatRate: vatRate.nullish(),
  partsMarkupPercent: fromText(z.number().min(0, "Наценка не может быть отрицательной").max(500)).nullish(),
  timeZone: z.enum(TIME_ZONE_IDS, "Выберите часовой пояс из списка").optional(),
  pilotBaseline: pilotBaselineSchema.nullish(),
  /** How long an engineer may leave an assignment unopened. */
  assignNudgeMinutes: fromText(
    z.int("Целое число минут").min(15, "Не меньше 15 минут").max(480, "Не больше 480 минут"),
  ).nullish(),
  staffDocuments: z.boolean().optional(),
  /** A fleet owner with mechanics of its own. */
  fleetMechanics: z.boolean().optional(),
  operatorUnpaidDowntime: z
    .array(z.enum(ALL_DOWNTIME_CATEGORIES))
    .max(ALL_DOWNTIME_CATEGORIES.length)
    .optional(),
  estimateRequiredAbove: threshold,
  estimateApprovalLimit: threshold,
  additionMachinistLimit: threshold,
});

/** The company as the server returns it. */
export type CompanySettings = Required<z.infer<typeof companySettingsSchema>> & {
  id: string;
  mode: CompanyMode;
  /** What acts still lack. */
  missingRequisites: RequisiteKey[];
};

// What the platform's administrators change of a company.

export const blockCompanySchema = z.object({ reason: reasonSchema });
export const switchCompanyModeSchema = z.object({ mode: z.enum(["FACTORY", "FLEET_OWNER"]) });
export const companyPilotSchema = z.object({ isPilot: z.boolean() });
