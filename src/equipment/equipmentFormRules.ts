/*
 * Converts between a machine, the texts of its form and the body that is sent. A stored machine
 * becomes texts through equipmentTexts, and equipmentBody turns texts into a body only when
 * nothing required is lacking and the date and hours can be read. The saved check sends the stored
 * machine through both steps, so the two sides are compared in the same form, with the sent plate
 * put in capitals first. Suggestion chips for kind, brand and model come from the catalog and
 * depend only on the typed text.
 */
import { hasKept } from "@/core/taken";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { equipmentNumber } from "@/model/equipment/equipmentNumber";
import { readNumber } from "@/model/text/decimals";
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import { findCatalogBrand, suggestBrands, suggestKinds, suggestModels } from "./catalog/catalogSearch";
import { engineHoursError } from "./engineHoursError";
import { ownInventoryNumber } from "./inventoryNumber";
import { isUnderWarranty } from "./warranty";

/**
 * The list of fields and the type of the texts both derive from these names, so a new name here
 * makes equipmentTexts fail to compile until it fills the field.
 */
const NAMES = [
  "kind",
  "manufacturer",
  "model",
  "inventoryNumber",
  "plateNumber",
  "serialNumber",
  "branchName",
  "engineHours",
  "warrantyUntil",
] as const;
export const EQUIPMENT_FIELDS = NAMES;
export type EquipmentTexts = Record<(typeof NAMES)[number], string>;

/**
 * No machine gives a blank form. Hours are rounded because the form takes whole ones: 12.4 opens
 * as "12".
 */
export function equipmentTexts(machine: Equipment | undefined): EquipmentTexts {
  return {
    kind: machine?.kind ?? "",
    manufacturer: machine?.manufacturer ?? "",
    model: machine?.model ?? "",
    inventoryNumber: machine ? ownInventoryNumber(machine) : "",
    plateNumber: machine?.plateNumber ?? "",
    serialNumber: machine?.serialNumber ?? "",
    branchName: machine?.branchName ?? "",
    engineHours: machine ? String(Math.round(machine.engineHours)) : "",
    warrantyUntil: machine?.warrantyUntil ? formatDateInput(machine.warrantyUntil) : "",
  };
}

export function warrantyError({ warrantyUntil }: Pick<EquipmentTexts, "warrantyUntil">): string | undefined {
  // A blank field is valid and means no warranty; only text that does not parse as a date is an
  // error.
  return warrantyUntil.trim() && !parseDateInput(warrantyUntil) ? "Формат: 30.09.2027" : undefined;
}

export function warrantyHint({ warrantyUntil }: Pick<EquipmentTexts, "warrantyUntil">, now: Date): string {
  const day = parseDateInput(warrantyUntil);
  // An unreadable date gets the same hint as an empty field; warrantyError is what tells them
  // apart.
  if (!day) return "Пусто — гарантии нет";
  return isUnderWarranty(day, now)
    ? "На гарантии — заявка будет рекламацией"
    : "Гарантия закончилась — коммерческий ремонт";
}

/**
 * Has four entries at all times: false for what is filled in, a label for what is lacking. Callers
 * must drop the false ones or test with some(Boolean).
 */
export const equipmentLacks = (typed: EquipmentTexts) => [
  !typed.kind.trim() && "тип техники",
  !typed.manufacturer.trim() && "марка",
  !typed.model.trim() && "модель",
  !equipmentNumber(typed) && "номер машины",
];

/** What is sent; nothing while the machine has no name or no number. */
export function equipmentBody(typed: EquipmentTexts) {
  const { kind, manufacturer, model, inventoryNumber } = typed;
  if (equipmentLacks(typed).some(Boolean) || warrantyError(typed)) return null;
  // Blank hours count as 0, while text that is no number gives undefined and stops the body.
  const engineHours = readNumber(typed.engineHours, { empty: 0 });
  if (engineHours === undefined || engineHoursError(typed)) return null;
  // The first four go out as typed, spaces included; the optional texts are trimmed, and blank
  // ones become null.
  return {
    kind,
    manufacturer,
    model,
    inventoryNumber,
    branchName: typed.branchName.trim() || null,
    plateNumber: typed.plateNumber.trim() || null,
    serialNumber: typed.serialNumber.trim() || null,
    engineHours,
    warrantyUntil: parseDateInput(typed.warrantyUntil),
  };
}
export type EquipmentBody = NonNullable<ReturnType<typeof equipmentBody>>;

/** Whether the server has the machine as it was sent. */
export const isSaved = (machine: Equipment, { plateNumber, ...sent }: Partial<EquipmentBody>): boolean =>
  hasKept(equipmentBody(equipmentTexts(machine)), {
    ...sent,
    plateNumber: plateNumber === null ? null : plateNumber?.toUpperCase(),
  });

const SHOWN = 6;

/** Suggestions go away once the field says one of them. */
const open = (options: string[], typed: string) => (options.includes(typed.trim()) ? [] : options);

export const kindChips = (kind: string) => (kind.trim() ? open(suggestKinds(kind, SHOWN), kind) : []);
export const brandChips = (brand: string) => (brand.trim() ? open(suggestBrands(brand, SHOWN), brand) : []);
/**
 * Unlike the other two, an empty model still gets suggestions, since a known brand already narrows
 * them.
 */
export const modelChips = (brand: string, model: string) =>
  findCatalogBrand(brand) ? open(suggestModels(brand, model, SHOWN), model) : [];
