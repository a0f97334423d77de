import { expect, test } from "vitest";
import type { ReplacedUnit } from "@/model/requests/replacedUnits";
import {
  hasSerial,
  returnParams,
  textsOf,
  type UnitRow,
  unitRights,
  unitsBody,
  unitsChanged,
} from "./replacementRules";

const request = { status: "ON_OBJECT", contractor: null, assignedTo: { id: "me" } };
const engineer = { id: "me", role: "ENGINEER" };
const dispatcher = { id: "other", role: "DISPATCHER" };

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
  const typed = { ...textsOf(row), "installedSerial-1": "B-2" };
  expect(unitsBody([row], typed)).toEqual({ items: [{ ...unit, installedSerial: "B-2", photoId: "plate" }] });
  expect(unitsBody([row, { key: 2, photoId: null }], { ...typed, "removed-2": "Мотор" })).toBeNull();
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
  expect([changed([row]), changed([row, blank], { "installedSerial-0": " " })]).toEqual([false, false]);
  const serial = { "removedSerial-1": "7" };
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
  expect(returnParams(unit, 2, request)).toMatchObject({
    unitIndex: "2",
    unitLabel: "Насос",
    unitPhoto: "0",
  });
  expect(returnParams({ ...unit, removedSerial: "A 1" }, 2, request).unitLabel).toBe("Насос · № A 1");
});
