/*
 * Checks the rules behind the form for replaced units: who may do what, what is sent, what is
 * worth a draft, and how typed rows are merged with a record that has changed meanwhile. The merge
 * tests write units as short names in one string, such as `aa bb`; `unitsNamed` turns it into
 * units, and `namesIn` reads the form back as such a string through `unitsBody`. The editing
 * helpers return a new form and leave the old one as it was, so steps can be nested.
 */
import { expect, test } from "vitest";
import type { ReplacedUnit } from "@/model/requests/replacedUnits";
import {
  hasSerial,
  nameOf,
  returnParams,
  sentRows,
  type TypedUnits,
  textsOf,
  type UnitRow,
  unitRights,
  unitsBody,
  unitsChanged,
  unitsOver,
  withoutRow,
} from "./replacementRules";

const request = { status: "ON_OBJECT", contractor: null, assignedTo: { id: "me" } };
const engineer = { id: "me", role: "ENGINEER" };
const dispatcher = { id: "other", role: "DISPATCHER" };

// Each case changes the base request, then gives the user, the permissions and the rights
// expected. An engineer may edit as the assignee, whatever `request:assign` says. A contractor on
// the request rules out editing and linking, and a closed request leaves linking alone.
test.each<[string, object, typeof engineer, string[], string[]]>([
  ["its engineer", {}, engineer, ["request:photo"], ["edit", "photograph"]],
  [
    "its engineer after the works",
    { status: "COMPLETED_BY_ENGINEER" },
    engineer,
    ["request:photo"],
    ["edit"],
  ],
  ["another engineer", {}, { ...engineer, id: "other" }, ["request:photo"], []],
  ["a dispatcher", {}, dispatcher, ["request:assign"], ["edit", "link"]],
  ["a dispatcher after the act", { status: "CLOSED" }, dispatcher, ["request:assign"], ["link"]],
  ["a dispatcher whose request a contractor has", { contractor: {} }, dispatcher, ["request:assign"], []],
  ["a manager", {}, { ...dispatcher, role: "MANAGER" }, [], []],
])("%s", (_who, change, user, permissions, expected) => {
  const rights = unitRights({ ...request, ...change } as never, user, (right) => permissions.includes(right));
  // Keeps the names of the rights that are true, in the order in which `unitRights` returns them.
  expect(Object.entries(rights).flatMap(([name, may]) => (may ? [name] : []))).toEqual(expected);
});

test("a saved list keeps what the form does not show, and every unit needs both names", () => {
  const transferFrom = { number: "KV-7", branch: null, at: "2026-05-01T10:00:00Z" };
  const unit = {
    removed: "Насос",
    removedSerial: "A 1",
    installed: "Насос",
    installedSerial: "",
    transferFrom,
  };
  const row = { key: 1, photoId: "plate", unit: unit as ReplacedUnit };
  // Names end with the row's key, 1 here, so this replaces the empty serial number from `textsOf`.
  const typed = { ...textsOf(row), "installedSerial-1": "B-2" };
  // `transferFrom` has no field in the form; it survives because the typed texts are laid over the
  // row's `unit`.
  expect(unitsBody([row], typed)).toEqual({ items: [{ ...unit, installedSerial: "B-2", photoId: "plate" }] });
  // The second row has no installed name, and that holds back the whole list, not just the row.
  expect(unitsBody([row, { key: 2, photoId: null }], { ...typed, "removed-2": "Мотор" })).toBeNull();
  // An empty list is a body and not null, so the last unit can be removed and the result saved.
  expect(unitsBody([], {})).toEqual({ items: [] });
});

test("only what the request lacks is worth a draft", () => {
  const unit = {
    removed: "Насос",
    removedSerial: "A 1",
    installed: "Насос",
    installedSerial: "",
    photoId: null,
  };
  const row = { key: 0, photoId: null, unit };
  const blank = { key: 1, photoId: null };
  const texts = textsOf(row);
  const changed = (rows: UnitRow[], typed: object = {}) =>
    unitsChanged({ rows, texts: { ...texts, ...typed } }, { replacedUnits: [unit] });
  // Neither a lone space, which is trimmed, nor a row with nothing in it counts as a change.
  expect([changed([row]), changed([row, blank], { "installedSerial-0": " " })]).toEqual([false, false]);
  const serial = { "removedSerial-1": "7" };
  // A unit taken away, another photo, and a serial number in a row without names: the last can't
  // be saved yet but is worth keeping.
  expect([changed([]), changed([{ ...row, photoId: "p" }]), changed([row, blank], serial)]).toEqual([
    true,
    true,
    true,
  ]);
});

test("blanks and hyphens are no serial number", () => {
  expect([hasSerial(" - "), hasSerial("a-1")]).toEqual([false, true]);
});

test("a unit without a serial number goes back to the factory by its name alone", () => {
  const unit = {
    removed: "Насос",
    removedSerial: "",
    installed: "Насос",
    installedSerial: "",
    photoId: null,
  };
  const request = { id: "1", updatedAt: "2026-05-01T10:00:00Z" };
  // With no serial number the label is the bare name, without the separator.
  expect(returnParams(unit, 2, request)).toMatchObject({
    unitIndex: "2",
    unitLabel: "Насос",
    unitPhoto: "0",
  });
  expect(returnParams({ ...unit, removedSerial: "A 1" }, 2, request).unitLabel).toBe("Насос · № A 1");
});

/** Units by their names, with a space between them. */
const unitsNamed = (names: string): ReplacedUnit[] =>
  names
    .split(" ")
    .flatMap((name) =>
      name ? [{ removed: name, removedSerial: "", installed: name, installedSerial: "", photoId: null }] : [],
    );
const typeInto = ({ rows, texts, ...form }: TypedUnits, place: number, name: string): TypedUnits => ({
  ...form,
  rows,
  texts: { ...texts, [nameOf(rows[place]!, "removed")]: name, [nameOf(rows[place]!, "installed")]: name },
});
/**
 * Keys from 90 up don't meet those of the units from the record, which count from 0.
 */
const add = ({ rows, texts, ...form }: TypedUnits, name: string): TypedUnits =>
  typeInto({ ...form, rows: [...rows, { key: 90 + rows.length, photoId: null }], texts }, rows.length, name);
const remove = (form: TypedUnits, place: number) => withoutRow(form, form.rows[place]!);
const send = (form: TypedUnits): TypedUnits => ({ ...form, rows: sentRows(form.rows, form.texts) });
const namesIn = ({ rows, texts }: TypedUnits) =>
  unitsBody(rows, texts)
    ?.items.map(({ removed }) => removed)
    .join(" ");

// Each case gives the units at opening, the user's edit, the units now on record and the names
// expected. Where both changed `aa`, `a1` matches no row and joins, `bb` is found, and `a2` goes
// in before `bb`, its old neighbour: `a1 a2 bb`. With three `aa` on record and one of two removed,
// the first goes to the remaining row, the second uses up the removal and the third joins.
test.each<[string, string, (form: TypedUnits) => TypedUnits, string, string]>([
  ["nothing new", "aa bb", (form) => add(typeInto(form, 0, "a2"), "cc"), "aa bb", "a2 bb cc"],
  ["a colleague's new unit", "aa", (form) => add(form, "cc"), "aa bb", "aa bb cc"],
  ["his first one", "", (form) => add(form, "cc"), "bb", "bb cc"],
  ["one that he changed", "aa bb", (form) => typeInto(form, 1, "b2"), "a1 bb", "a1 b2"],
  ["one that he removed", "aa bb", (form) => typeInto(form, 1, "b2"), "bb", "b2"],
  ["one that the user removed", "aa bb", (form) => remove(form, 0), "aa bb cc", "bb cc"],
  ["one that both changed", "aa bb", (form) => typeInto(form, 0, "a2"), "a1 bb", "a1 a2 bb"],
  ["one that he removed and the user changed", "aa bb", (form) => typeInto(form, 0, "a2"), "bb", "a2 bb"],
  ["one that both added", "aa", (form) => add(form, "cc"), "aa cc", "aa cc"],
  ["two equal ones", "aa aa", (form) => typeInto(form, 1, "a2"), "aa aa bb", "aa a2 bb"],
  ["two equal ones, of which both removed one", "aa aa", (form) => remove(form, 0), "aa", "aa"],
  ["a third equal one", "aa aa", (form) => remove(form, 0), "aa aa aa", "aa aa"],
  ["an own save", "aa", (form) => send(add(typeInto(form, 0, "a2"), "cc")), "a2 cc bb", "a2 cc bb"],
  [
    "an own save that was typed over since",
    "aa",
    (form) => remove(typeInto(send(add(typeInto(form, 0, "a2"), "cc")), 0, "a3"), 1),
    "a2 cc bb",
    "a3 bb",
  ],
  [
    "an own save that never arrived",
    "aa",
    (form) => send(add(typeInto(form, 0, "a2"), "cc")),
    "aa bb",
    "a2 bb cc",
  ],
])("the form takes in %s", (_what, began, edit, now, expected) => {
  // Merging into an empty form gives one row for each unit, as when the form opens without a
  // draft.
  const typed = edit(unitsOver({ rows: [], texts: {} }, unitsNamed(began)));
  const once = unitsOver(typed, unitsNamed(now));
  expect(namesIn(once)).toBe(expected);
  // The same record once more, as after a second refusal or a restart.
  expect(namesIn(unitsOver(JSON.parse(JSON.stringify(once)), unitsNamed(now)))).toBe(expected);
});

test("a second refusal takes in what has changed since the first", () => {
  const typed = add(typeInto(unitsOver({ rows: [], texts: {} }, unitsNamed("aa bb")), 0, "a2"), "cc");
  const first = unitsOver(typed, unitsNamed("a1 bb dd"));
  expect(namesIn(first)).toBe("a1 a2 bb dd cc");
  // The user never touched `a1` and `dd`, so they go when the record drops them; `a2` and `cc` are
  // the user's own and stay.
  expect(namesIn(unitsOver(first, unitsNamed("bb d1")))).toBe("a2 bb d1 cc");
  // A phone's copy may be older than the form: what it lacks comes back with the record.
  expect(namesIn(unitsOver(unitsOver(typed, unitsNamed("aa")), unitsNamed("aa bb")))).toBe("a2 bb cc");
});

test("a transfer that was linked meanwhile belongs to the unit, whatever the user has typed there", () => {
  const [unit] = unitsNamed("aa");
  const transferFrom = { number: "KV-7", branch: null, at: "2026-05-01T10:00:00Z" };
  const typed = typeInto(unitsOver({ rows: [], texts: {} }, [unit!]), 0, "a2");
  // `unitText` leaves transfers out, so the unit is still recognised as the `aa` that was read,
  // and the row takes the fresh unit with its transfer.
  const { rows, texts } = unitsOver(typed, [{ ...unit!, transferFrom }]);
  expect(unitsBody(rows, texts)?.items).toEqual([{ ...unitsNamed("a2")[0], transferFrom }]);
});
