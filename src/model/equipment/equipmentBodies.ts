import { z } from "zod";
import { DOWNTIME_COST_MAX } from "../operator/downtimes";
import { clearable, clearableText, fromText, idSchema } from "../server/bodyFields";
import { typeErrors } from "../server/fields";
import { PERMIT_CATEGORIES } from "../staff/permits";
import { EQUIPMENT_NUMBER_REQUIRED, equipmentNumber } from "./equipmentNumber";

const dayText = z.string().regex(/^\d{4}-\d{2}-\d{2}$/, "Дата в формате ГГГГ-ММ-ДД");

const machine = z.object({
  inventoryNumber: z.string().trim().max(50).nullish(),
  plateNumber: z
    .string()
    .trim()
    .toUpperCase()
    .pipe(clearableText(20, "Госномер — не более 20 знаков"))
    .nullish(),
  manufacturer: z.string().trim().min(1, "Укажите производителя").max(100),
  model: z.string().trim().min(1, "Укажите модель").max(100),
  kind: z.string().trim().min(1, "Укажите тип техники").max(100),
  year: fromText(z.int().min(1950).max(2100)).nullish(),
  serialNumber: z.string().trim().max(100).nullish(),
  engineHours: fromText(z.int().min(0)),
  serviceIntervalHours: fromText(
    z.int().min(10, "Интервал ТО — не меньше 10 моточасов").max(20_000),
  ).nullish(),
  lastServiceHours: fromText(z.int().min(0)).nullish(),
  warrantyUntil: clearable(dayText).optional(),
  commissionedAt: clearable(dayText).optional(),
  clientId: idSchema.nullish(),
  branchName: clearableText(120).nullish(),
  /** Roubles. */
  downtimeCostPerDay: clearable(
    fromText(
      z
        .number(typeErrors({ invalid: "Введите сумму" }))
        .min(0, "Не меньше нуля")
        .max(DOWNTIME_COST_MAX, "Не больше 10 000 000 ₽"),
    ),
  ).optional(),
  /** The licence that an operator needs for the machine. */
  permitCategory: clearable(z.enum(PERMIT_CATEGORIES, "Категория — буква от A до F")).optional(),
});

const newMachine = machine.extend({ engineHours: machine.shape.engineHours.default(0) });

const hasNumber = (numbers: Parameters<typeof equipmentNumber>[0]) => equipmentNumber(numbers) !== null;
const numberRequired = { path: ["inventoryNumber"], message: EQUIPMENT_NUMBER_REQUIRED };

export const createEquipmentSchema = newMachine.refine(hasNumber, numberRequired);

/** A machine that a service adds for its client. */
export const createClientEquipmentSchema = newMachine
  .omit({ clientId: true })
  .refine(hasNumber, numberRequired);

export const updateEquipmentSchema = machine.extend({ isActive: z.boolean() }).partial();

/** The machine as the server returns it. */
export type Equipment = Required<z.infer<typeof machine>> & {
  id: string;
  isActive: boolean;
  inventoryNumber: string;
  /** `inventoryNumber` holds the plate or serial number in place of a missing one. */
  inventoryNumberIsFallback: boolean;
  photos?: { id: string; url: string }[];
  /** Only of a fleet owner's machine. `permit` warns that the operator's licence does not fit it. */
  operators?: { id: string; fullName: string; phone?: string | null; permit?: string | null }[];
  location?: {
    site: { id: string; name: string };
    /** A running shift, the last shift, or a dispatcher's mark. */
    source: "SHIFT_OPEN" | "SHIFT" | "MANUAL";
    at: string;
  } | null;
};
