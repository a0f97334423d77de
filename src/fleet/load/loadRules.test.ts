/*
 * Checks the rows made for one machine and one operator over a month of four days.
 */
import { expect, test } from "vitest";
import type { ShiftLoadMonth } from "./loadRecords";
import { machineRow, operatorRow } from "./loadRules";

test("the days of machines and operators", () => {
  // The row makers read nothing of the month but its days, so the cast leaves out the rest.
  const month = { days: ["1", "2", "3", "4"] } as ShiftLoadMonth;
  // Days 3 and 4 have no entry. With three days begun they are unknown and ahead; with four begun
  // both are unknown.
  const machine = {
    equipment: { id: "m", inventoryNumber: "БЛ-1", model: "СГ-45" },
    idleDays: 3,
    byDay: { "1": { shifts: 2 }, "2": { shifts: 0 } },
    shiftDays: 1,
    hours: 11.5,
    downtimeDays: 1,
  };
  expect(machineRow(month, 3)(machine)).toMatchObject({
    warning: "без работы 3 рабочих дня",
    days: ["worked", "stood", "unknown", "ahead"],
    summary: "в сменах 1 дн. · 11,5 ч · простой 1 дн.",
  });
  expect(machineRow(month, 4)({ ...machine, idleDays: null, downtimeDays: 0 })).toMatchObject({
    warning: null,
    days: ["worked", "stood", "unknown", "unknown"],
    summary: "в сменах 1 дн. · 11,5 ч",
  });
  // On day 1 the shift outweighs the illness; on day 2 there is no shift, so the absence shows.
  const operator = {
    operator: { id: "o", fullName: "Медведев Тимур" },
    byDay: { "1": { shifts: 1, absence: "SICK" }, "2": { shifts: 0, absence: "SICK" }, "3": { shifts: 0 } },
    shifts: 1,
    hours: 8,
    absenceDays: 1,
  };
  expect(operatorRow(month, 3)(operator)).toMatchObject({
    days: ["worked", "absent", "worked", "ahead"],
    summary: "смен 1 · 8 ч · отсутствовал 1 дн.",
  });
});
