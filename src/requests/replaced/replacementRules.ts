import type { ReplacedUnit } from "@/model/requests/replacedUnits";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { warrantyVisitSerialKey } from "@/model/warranty/machineKeys";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";

type Can = (permission: "request:assign" | "request:photo") => boolean;

const EDITABLE = ["ON_OBJECT", "COMPLETED_BY_ENGINEER"];

/** What a user may do about a request's replaced units. */
export function unitRights(
  { status, contractor, assignedTo }: Pick<RequestDetail, "status" | "contractor" | "assignedTo">,
  user: { id: string; role: string } | null,
  can: Can,
) {
  const isAssignee = !!user && assignedTo?.id === user.id;
  const isEditable = !contractor && EDITABLE.includes(status);
  return {
    edit: isEditable && (user?.role === "ENGINEER" ? isAssignee : can("request:assign")),
    link: !contractor && (isEditable || status === "CLOSED") && can("request:assign"),
    photograph: status === "ON_OBJECT" && isAssignee && can("request:photo"),
  };
}

export const hasSerial = (serial: string) => warrantyVisitSerialKey(serial) !== "";

/** What the form for a removed unit's way back to the factory is told of it. */
export const returnParams = (
  { removed, removedSerial, photoId }: ReplacedUnit,
  index: number,
  { updatedAt }: Pick<RequestDetail, "updatedAt">,
) => ({
  kind: "ship",
  unitIndex: String(index),
  unitVersion: updatedAt,
  unitLabel: [removed, removedSerial].filter(Boolean).join(" · № "),
  unitPhoto: photoId ? "1" : "0",
});

export const UNIT_FIELDS = [
  { field: "removed", label: "Сняли", maxLength: 200 },
  { field: "removedSerial", label: "Серийный номер снятого узла", maxLength: 100, check: "REMOVED" },
  { field: "installed", label: "Установили", maxLength: 200 },
  { field: "installedSerial", label: "Серийный номер нового узла", maxLength: 100, check: "INSTALLATION" },
] as const;
type UnitField = (typeof UNIT_FIELDS)[number]["field"];

/** A unit being edited. Its texts stand in the form, under names that begin with its key. */
export interface UnitRow {
  key: number;
  photoId: string | null;
  /** As it was read; a new one has none. */
  unit?: ReplacedUnit;
}

/** All that the form holds. */
export interface TypedUnits {
  rows: UnitRow[];
  texts: Typed<string>;
}

export const nameOf = ({ key }: UnitRow, field: UnitField) => `${field}-${key}`;

export function textsOf(row: UnitRow): Record<string, string> {
  return Object.fromEntries(UNIT_FIELDS.map(({ field }) => [nameOf(row, field), row.unit?.[field] ?? ""]));
}

/** All that is saved of the units, to compare it with what the server has. */
export const unitsText = (units: readonly ReplacedUnit[]): string =>
  JSON.stringify(
    units.map((unit) => [
      ...UNIT_FIELDS.map(({ field }) => unit[field].trim()),
      unit.photoId,
      unit.transferFrom?.number,
      unit.transferTo?.number,
    ]),
  );

const unitsOf = (rows: readonly UnitRow[], typed: Typed<string>): ReplacedUnit[] =>
  rows.map((row) => {
    const texts = Object.fromEntries(
      UNIT_FIELDS.map(({ field }) => [field, typed[nameOf(row, field)] ?? ""]),
    );
    return { ...row.unit, ...(texts as Record<UnitField, string>), photoId: row.photoId };
  });

/** The whole list as it is saved; nothing while a unit lacks a name. */
export const unitsBody = (
  rows: readonly UnitRow[],
  typed: Typed<string>,
): { items: ReplacedUnit[] } | null =>
  unitsLack(rows, typed).some(Boolean) ? null : { items: unitsOf(rows, typed) };

/** Whether the form holds anything that the request does not: a row without a word is nothing. */
export function unitsChanged(
  { rows, texts }: TypedUnits,
  { replacedUnits = [] }: Pick<RequestDetail, "replacedUnits">,
): boolean {
  const isWritten = (unit: ReplacedUnit) =>
    !!unit.photoId || UNIT_FIELDS.some(({ field }) => unit[field].trim());
  return unitsText(unitsOf(rows, texts).filter(isWritten)) !== unitsText(replacedUnits);
}

/** What the list still needs before it can be saved, in words. */
export function unitsLack(rows: readonly UnitRow[], typed: Typed<string>): (string | false)[] {
  const lack = (field: UnitField, name: string) =>
    rows.map((row) => tooShort(typed[nameOf(row, field)], 2, name)).find(Boolean) ?? false;
  return [lack("removed", "что сняли"), lack("installed", "что установили")];
}
