/*
 * Checks how a week's answer is split into the lists of a day, and how a gap and its reason are
 * worded.
 */
import { expect, it } from "vitest";
import type { AbsenceKind } from "@/model/staff/absenceKinds";
import type { Schedule } from "@/model/staff/schedule";
import { gapReason, gapTitle, scheduleByDay } from "./scheduleRules";

/**
 * 9 hours planned against 8 available, which is an overload.
 */
const load = { count: 0, planned: 9, unknown: 0, extra: 0, capacity: 8, dayOff: false, entry: null };
/**
 * The lists have one entry each because the schedule below has one day. An empty `hours` stands
 * for a day without a load.
 */
const engineer = (fullName: string, count: number, absent: AbsenceKind | null = null, hours = [load]) => ({
  id: fullName,
  fullName,
  counts: [count],
  total: count,
  absent: [absent],
  workHoursPerDay: 8,
  load: hours,
});

it("sorts the engineers of a day into busy, free and away", () => {
  const engineers = [
    engineer("Юдин Олег Ильич", 2, "SICK", []),
    engineer("Зуев Максим", 2),
    engineer("Ким Ян", 5),
    engineer("Орлов Игорь", 0),
    engineer("Чижов Роман", 0, "VACATION"),
  ];
  const schedule = { days: [{ date: "2026-12-24" }], engineers, unassigned: [] } as unknown as Schedule;
  const [day] = scheduleByDay(schedule);
  // Five requests come first, and the tie at two is settled by name. Юдин has no load, so no hours
  // are expected of him.
  expect(day?.busy.map(({ id: _, ...shown }) => shown)).toEqual([
    { name: "Ким Я.", count: 5, away: null, hours: "9 / 8 ч", overload: true },
    { name: "Зуев М.", count: 2, away: null, hours: "9 / 8 ч", overload: true },
    { name: "Юдин О. И.", count: 2, away: "больничный" },
  ]);
  // Чижов has no requests but is on vacation, so he isn't free.
  expect(day).toMatchObject({
    label: "чт 24.12",
    free: ["Орлов И."],
    away: ["Юдин О. И. — больничный", "Чижов Р. — отпуск"],
    unassigned: 0,
  });
});

it("names the requests that nobody suits", () => {
  // `as const` makes the candidates read-only, hence the copy below.
  const request = { id: "1", number: "KV-1", title: "", reason: "NO_HOURS", candidates: ["Ким Я."] } as const;
  expect(gapTitle({ day: "2026-12-24", brand: "Горан", permits: [], requests: [] })).toBe("24.12 · Горан");
  expect(gapReason({ ...request, candidates: [...request.candidates] })).toBe(
    "У подходящих инженеров нет свободных часов · Ким Я.",
  );
});
