/*
 * Checks the pure rules behind the machine list: which branch applies, when another page exists,
 * why a list is empty and what a row says.
 */
import { describe, expect, it } from "vitest";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { nextEquipmentPage } from "./listQueries";
import { branchInForce, emptyListText, machineLines } from "./listRules";

describe("the branch that the list is narrowed to", () => {
  const branches = ["Север", "Юг"];
  // Own branches match in any letter case and come back in the server's spelling. An unknown
  // branch, or a list not loaded yet, gives "", and an explicit "" beats the user's own branch.
  it.each([
    [null, "СЕВЕР", branches, "Север"],
    [null, "Запад", branches, ""],
    [null, "Север", undefined, ""],
    ["", "Север", branches, ""],
    ["Юг", "Север", branches, "Юг"],
  ])("chosen %s, own %s", (chosen, own, known, name) => {
    expect(branchInForce(chosen, own, known)).toBe(name);
  });
});

it("offers a next page while machines are left", () => {
  // With 50 machines a page, two pages cover exactly 100, so only the 101st calls for page 3.
  expect([100, 101].map((total) => nextEquipmentPage({ items: [], total }, 2))).toEqual([undefined, 3]);
});

// Ordered by precedence: a failure outranks the search, and the search outranks the warranty
// filter.
it.each([
  [true, "ок", "", "Не удалось загрузить — проверьте связь"],
  [false, "ок", "ACTIVE", "Ничего не нашли по «ок»"],
  [false, "", "ACTIVE", "По фильтру техники нет"],
  [false, "", "", "Техники пока нет"],
])("an empty list says why", (failed, search, warranty, text) => {
  expect(emptyListText(failed, search, warranty)).toBe(text);
});

it("shows a fleet who drives a machine and where", () => {
  // Carries no engine hours, hence the dash in the expected line.
  const machine = { inventoryNumber: "Э-1", kind: "Экскаватор", warrantyUntil: "2020-01-01" } as Equipment;
  const lines = (isFleet: boolean, change?: Partial<Equipment>) =>
    machineLines({ ...machine, ...change }, isFleet, new Date()).flatMap((line) => (line ? [line.text] : []));
  expect(lines(false)).toEqual(["Э-1 · Экскаватор · — мото·ч", "Гарантия истекла · 01.01.2020"]);
  expect(lines(true).at(-1)).toBe("Оператор не закреплён");
});
