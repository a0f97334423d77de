/*
 * Pins the arithmetic and the wording of the maintenance plan with small literal inputs. Rows are
 * cast from partial objects, so they hold only the fields that the function under test reads.
 */
import { describe, expect, it } from "vitest";
import {
  createdFor,
  creationNote,
  forecastDate,
  hoursPerDay,
  type MaintenancePlanRow,
  maintenanceItems,
  roundedAmount,
} from "./planRules";

/**
 * Months count from zero, so at(1) is 1 January 2026 in UTC, and the difference of two arguments
 * is the number of days between them.
 */
const at = (day: number) => new Date(Date.UTC(2026, 0, day));

describe("the rate of engine hours", () => {
  it.each([
    ["a single reading", [{ at: at(1), hours: 10 }], null],
    [
      "too short a time",
      [
        { at: at(1), hours: 0 },
        { at: at(14), hours: 100 },
      ],
      null,
    ],
    [
      "a new counter",
      [
        { at: at(1), hours: 900 },
        { at: at(20), hours: 3 },
      ],
      null,
    ],
    [
      "in any order",
      [
        { at: at(15), hours: 135 },
        { at: at(8), hours: 999 },
        { at: at(1), hours: 0 },
      ],
      9.6,
    ],
    [
      "never above a day's hours",
      [
        { at: at(1), hours: 0 },
        { at: at(15), hours: 5000 },
      ],
      24,
    ],
  ])("%s", (_case, readings, rate) => {
    // Only the earliest and latest readings count. Sorted, the unordered case runs from 0 to 135
    // hours over 14 days, 9.64 rounded to 9.6, and the 999 between them is ignored. 13 days are
    // too short, and 5000 / 14 is cut to 24.
    expect(hoursPerDay(readings)).toBe(rate);
  });
});

it("forecasts whole days, and today for what is overdue", () => {
  // 17 / 8 is 2.125 days, rounded up to 3, so 1 January becomes 4 January.
  expect(forecastDate(17, 8, at(1))).toEqual(at(4));
  expect(forecastDate(-5, 8, at(1))).toEqual(at(1));
});

it("rounds an estimate to whole roubles", () => {
  // 12345.5 roubles round up to 12346; the non-breaking spaces are replaced so that the expected
  // text can be typed plainly.
  expect(roundedAmount(1_234_550).replaceAll("\u00A0", " ")).toBe("12 346 ₽");
});

it("plans maintenance for ten in the morning, of the machines still on the screen", () => {
  const row = { equipment: { id: "a" }, dueDate: "2027-03-14" } as MaintenancePlanRow;
  // 10:00 comes out as 07:00 UTC, three hours earlier, and "gone" yields no item because no row
  // has that id.
  expect(maintenanceItems([row], ["gone", "a"])).toEqual([
    { equipmentId: "a", plannedAt: "2027-03-14T07:00:00.000Z" },
  ]);
});

it.each([
  [
    { created: [{ number: "З-1" }, { number: "З-2" }], skipped: [{ reason: "А-3: уже есть заявка" }] },
    ["Готово", "Создано заявок на ТО: 2 (З-1, З-2). Назначьте инженеров.\nА-3: уже есть заявка"],
  ],
  [{ created: [], skipped: [{ reason: "Нет объекта" }] }, ["Не создано", "Нет объекта"]],
])("tells what was created", (answer, note) => {
  expect(creationNote(answer)).toEqual(note);
});

it("finds new requests once every machine has one that was not there before", () => {
  const row = (id: string, number?: string) =>
    ({ equipment: { id }, openMaintenance: number ? { number } : null }) as MaintenancePlanRow;
  const now = [row("a", "З-1"), row("b", "З-2"), row("c")];
  // Both machines had no request before and have one now, so both numbers come back in the order
  // of the ids.
  expect(createdFor(["a", "b"], now, [row("a"), row("b")])?.created).toEqual([
    { number: "З-1" },
    { number: "З-2" },
  ]);
  // Machine c still has none: one request for two ids is not enough, so there is no result.
  expect(createdFor(["a", "c"], now)).toBeUndefined();
  // The request of a was there before, so it doesn't count as new.
  expect(createdFor(["a"], now, now)).toBeUndefined();
});
