/*
 * Compares the Russian texts of the month and correction rules word for word, with one shared
 * engineer's row as the input, and checks how months are counted back and named.
 */
import { describe, expect, it } from "vitest";
import { monthLabel } from "@/model/time/months";
import type { ActCorrections, EngineerMonthRow } from "./workRecords";
import { closingNote, correctedText, monthBack, monthFigures } from "./workRules";

const row: EngineerMonthRow = {
  place: 2,
  closed: 4,
  byType: { REPAIR: 4 },
  hours: 12.5,
  tripDays: 0,
  machines: 3,
  absence: { SICK: 2, VACATION: 0 },
  corrected: 1,
  withDeadline: 8,
  onTime: 3,
};

it("shows an engineer's month", () => {
  const figures = monthFigures(row, 7).map(({ label, value }) => `${label}: ${value}`);
  // Sick leave shows while vacation at 0 does not, yet 0 trip days stay. The shares are (4 - 1) /
  // 4 = 75 % and 3 / 8 = 37.5, rounded to 38 %.
  expect(figures).toEqual([
    "Место среди инженеров: 2 из 7",
    "Закрыто заявок: 4",
    "Коммерческий ремонт: 4",
    "Нормо-часы в актах: 12,5 ч",
    "Дней в командировке: 0",
    "Машин отремонтировано: 3",
    "Больничный: 2 дн.",
    "Актов без правок: 75 %",
    "Сдано в срок: 38 %",
  ]);
  const idle = monthFigures({ ...row, place: null, closed: 0, byType: {}, withDeadline: 0 }, 7);
  expect(idle.map(({ label }) => label)).not.toEqual(expect.arrayContaining(["Актов без правок"]));
});

it("says what was corrected", () => {
  // The cast lets the object hold just the fields that the two functions read.
  const work = { closed: 21, correctedHours: 2, correctedParts: 0, correctedReport: 1 } as ActCorrections;
  expect(correctedText(work)).toBe("нормо-часы — 2, отчёт — 1");
  expect(correctedText({ ...work, correctedHours: 0, correctedReport: 0 })).toBe("только цены");
  expect(closingNote(work)).toMatch(/^Заявка — где вы/);
});

describe("months", () => {
  it("turn back over the year's end", () => {
    // Both dates are a 31st: keeping that day would turn 31 February into a day in March.
    expect(monthBack(new Date(2027, 0, 31), 1)).toBe("2026-12");
    expect(monthBack(new Date(2026, 2, 31), 1)).toBe("2026-02");
    expect(monthLabel("2027-03")).toBe("март 2027");
  });
});
