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
  /** What own saves would have made of it, as `unitText`: the answer of one may be lost. */
  sent?: readonly string[];
}

/** All that the form holds. */
export interface TypedUnits {
  rows: UnitRow[];
  texts: Typed<string>;
  /** What the record had of the units that the user has removed, as `unitText`. Early drafts don't tell. */
  removed?: readonly string[];
}

export const nameOf = ({ key }: UnitRow, field: UnitField) => `${field}-${key}`;

export function textsOf(row: UnitRow): Record<string, string> {
  return Object.fromEntries(UNIT_FIELDS.map(({ field }) => [nameOf(row, field), row.unit?.[field] ?? ""]));
}

const writtenOf = (unit: ReplacedUnit) => [
  ...UNIT_FIELDS.map(({ field }) => unit[field].trim()),
  unit.photoId,
];

/** All that a user writes of a unit. Units have no ids: this is what tells them apart. */
const unitText = (unit: ReplacedUnit): string => JSON.stringify(writtenOf(unit));

/** All that is saved of the units, to compare it with what the server has. */
export const unitsText = (units: readonly ReplacedUnit[]): string =>
  JSON.stringify(
    units.map((unit) => [...writtenOf(unit), unit.transferFrom?.number, unit.transferTo?.number]),
  );

function unitOf(row: UnitRow, typed: Typed<string>): ReplacedUnit {
  const texts = Object.fromEntries(UNIT_FIELDS.map(({ field }) => [field, typed[nameOf(row, field)] ?? ""]));
  return { ...row.unit, ...(texts as Record<UnitField, string>), photoId: row.photoId };
}

const unitsOf = (rows: readonly UnitRow[], typed: Typed<string>): ReplacedUnit[] =>
  rows.map((row) => unitOf(row, typed));

export const newRow = (rows: readonly UnitRow[]): UnitRow => ({
  key: Math.max(-1, ...rows.map(({ key }) => key)) + 1,
  photoId: null,
});

/** The rows as they are once this list has been sent. */
export const sentRows = (rows: readonly UnitRow[], typed: Typed<string>): UnitRow[] =>
  rows.map((row) => ({ ...row, sent: [...(row.sent ?? []), unitText(unitOf(row, typed))] }));

/** All that the record may have had of a row, each once. */
const hadTexts = ({ unit, sent = [] }: UnitRow): string[] => [
  ...new Set([...(unit ? [unitText(unit)] : []), ...sent]),
];

/** The form without this row. */
export const withoutRow = ({ rows, removed = [], ...form }: TypedUnits, gone: UnitRow): TypedUnits => ({
  ...form,
  rows: rows.filter(({ key }) => key !== gone.key),
  removed: [...removed, ...hadTexts(gone)],
});

/**
 * What is typed, on the units that the request has now. Those that the user has not touched become as they are there, a
 * colleague's new one joins, and a removed one stays away. What both have changed stands there twice.
 */
export function unitsOver(typed: TypedUnits, now: readonly ReplacedUnit[]): TypedUnits {
  const left = typed.rows.map((row) => ({ row, text: unitText(unitOf(row, typed.texts)) }));
  const removed = [...(typed.removed ?? [])];
  let next = newRow(typed.rows).key;
  const rows = now.flatMap((unit): UnitRow[] => {
    const text = unitText(unit);
    const known =
      takeOut(left, (one) => one.text === text) ?? takeOut(left, ({ row }) => hadTexts(row).includes(text));
    if (known) return [{ ...known.row, unit }];
    if (takeOut(removed, (one) => one === text)) return [];
    return [{ key: next++, photoId: unit.photoId, unit }];
  });
  const joined = rows.filter(({ key }) => !typed.rows.some((row) => row.key === key));
  const own = left.filter(({ row, text }) => !row.unit || unitText(row.unit) !== text).map(({ row }) => row);
  // They keep their places among the others: a field that moves loses the keyboard.
  let place = rows.length;
  for (const row of [...typed.rows].reverse()) {
    const there = rows.findIndex(({ key }) => key === row.key);
    if (there >= 0) place = there;
    else if (own.includes(row)) rows.splice(place, 0, row);
  }
  return { ...typed, rows, texts: Object.assign({}, typed.texts, ...joined.map(textsOf)) };
}

function takeOut<T>(list: T[], is: (one: T) => boolean): T | undefined {
  const place = list.findIndex(is);
  return place < 0 ? undefined : list.splice(place, 1)[0];
}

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
