/*
 * Checks which month a report opens on, which machines are flagged for replacement, and what the
 * tiles, branch figures and put-off steps say. The tile tests share one report of October 2026 and
 * one set of shift figures, and `tilesOf` lays a small change over the report, so a case states
 * just what differs. Expected texts are compared whole, down to the non-breaking spaces in a sum
 * of money.
 */
import { expect, it, test } from "vitest";
import { branchDetails, branchLines } from "./branchTexts";
import { reasonGroupTitle, shiftSummary } from "./deadlineTexts";
import type { BranchFigures, DeadlineShiftRow, FleetMonthReport } from "./indicatorRecords";
import { indicatorTiles, type ShiftFigures } from "./indicatorTexts";
import { defaultFleetMonthOffset, rankReplacement, trendMonths } from "./reportRules";

it("opens on the previous month while the new one is young", () => {
  // `Date` counts months from zero, so 9 is October. The last minute of day 5 still opens the
  // month before, and the first of day 6 the current one.
  const offsets = [new Date(2026, 9, 5, 23, 59), new Date(2026, 9, 6)].map(defaultFleetMonthOffset);
  expect(offsets).toEqual([1, 0]);
  // Five months back from February crosses the new year; a length of 1 leaves just the given
  // month.
  expect(trendMonths("2027-02")).toEqual(["2026-09", "2026-10", "2026-11", "2026-12", "2027-01", "2027-02"]);
  expect(trendMonths("2027-02", 1)).toEqual(["2027-02"]);
});

// Two known costs are fewer than the three needed, so nothing is flagged. The null is not counted
// either: three known costs allow min(5, 3 - 1) = 2 flags, for 9 and 7. Seven known costs reach
// the cap of five, which spares 2 and 1.
it.each([
  [[5, 9], []],
  [
    [5, null, 9, 7],
    [9, 7],
  ],
  [
    [1, 2, 3, 4, 5, 6, 7],
    [7, 6, 5, 4, 3],
  ],
])("of machines that cost %j an hour the worst are %j", (costs, worst) => {
  const ranked = rankReplacement(costs.map((perHour) => ({ perHour, ownership: 0 })));
  expect(ranked.filter((row) => row.worst).map(({ perHour }) => perHour)).toEqual(worst);
  // The last place belongs to the cheapest machine or to one of unknown cost, and neither may be
  // flagged.
  expect(ranked.at(-1)?.worst).toBe(false);
});

it("ranks equal machines by what it costs to own them", () => {
  // With no hourly cost known the first comparison gives 0 for every pair, so ownership alone
  // decides.
  const rows = [3, 8, 5].map((ownership) => ({ perHour: null, ownership }));
  expect(rankReplacement(rows).map(({ ownership }) => ownership)).toEqual([8, 5, 3]);
});

const report: FleetMonthReport = {
  partial: true,
  to: "2026-10-10",
  readiness: { machines: 3, average: 94.5, today: null },
  downtime: { cost: 48_000, days: 21 },
  costs: { rentalIncome: 0, service: 1200.5, ownershipPerHour: null },
};
const utilization = {
  daysInMonth: 31,
  machines: [
    { days: 10, shifts: 12, engineHours: 80.1 },
    { days: 5, shifts: 5, engineHours: 40.2 },
  ],
};
/**
 * The change replaces whole top-level fields: a caller who alters one number of `readiness` has to
 * spread the rest of it. Tiles are looked up by label, so their order is not checked.
 */
const tilesOf = (shifts: ShiftFigures, change: Partial<FleetMonthReport> = {}) =>
  Object.fromEntries(
    indicatorTiles({ ...report, ...change }, shifts).map(({ label, value, note }) => [label, [value, note]]),
  );

test("the tiles of a month", () => {
  // The month is partial and ends on the 10th, so 3 machines × 10 days make 30 machine-days, of
  // which 10 + 5 = 15 were worked. Two timesheet rows give 7.5 + 8 = 15.5 hours.
  const tiles = tilesOf({ mayRead: true, utilization, timesheet: { rows: [{ total: 7.5 }, { total: 8 }] } });
  expect(tiles).toMatchObject({
    "Готовность парка": ["94,5 %", "сегодня —"],
    Простой: ["48\u00A0000\u00A0₽", "21 сутки"],
    "Загрузка техники": ["50 %", "15 из 30 машино-дней"],
    Наработка: ["120.3 мото·ч", "смен 17"],
    "Часы машинистов": ["15,5 ч", "машинистов 2"],
    "Владение на моточас": ["—", "обслуживание + простой"],
  });
  // A closed month counts all its 31 days: 15 of 3 × 31 = 93 is 16 %.
  const closed = tilesOf({ mayRead: true, utilization }, { partial: false });
  expect(closed["Загрузка техники"]).toEqual(["16 %", "15 из 93 машино-дней"]);
  // Without machines there is nothing to divide by, so the share is a dash while the note still
  // shows the zero.
  const nothing = tilesOf(
    { mayRead: true, utilization },
    { readiness: { ...report.readiness, machines: 0 } },
  );
  expect(nothing["Загрузка техники"]).toEqual(["—", "15 из 0 машино-дней"]);
});

// Figures that are still missing leave the note out, so the tile does not claim too early that
// there are no shifts. No right to read and an empty answer share one note.
test.each<[string, ShiftFigures, string | undefined]>([
  ["are being read", { mayRead: true }, undefined],
  ["are not the user's to read", { mayRead: false }, "смен нет — сменный рапорт"],
  [
    "do not exist",
    { mayRead: true, utilization: { daysInMonth: 31, machines: [] }, timesheet: { rows: [] } },
    "смен нет — сменный рапорт",
  ],
])("what the tiles say while shifts %s", (_what, shifts, note) => {
  const tiles = tilesOf(shifts);
  for (const label of ["Загрузка техники", "Наработка", "Часы машинистов"])
    expect(tiles[label]).toEqual(["—", note]);
});

test("steps that were put off", () => {
  const group = { branchName: null, category: null, entries: [] };
  expect(reasonGroupTitle(group)).toBe("Без филиала · Без категории · 0");
  // Two changes that add up to 0 hours bring the deadline back to where it began.
  const row = { changes: [{}, {}], shiftHours: 0 } as DeadlineShiftRow;
  expect(shiftSummary(row)).toBe("Переносов 2 · Итоговый срок совпал с первым");
});

test("a branch's figures and what stands behind them", () => {
  const work = { requestId: "r", number: "З-1", plannedAt: "2026-10-10T09:00:00Z", completedAt: null };
  // `slice(1)` drops the first of four works, leaving one on time, one finished late and one
  // unfinished: 1 of 3 is 33 %.
  const branch: BranchFigures = {
    branchName: "Север",
    downtimeHours: 7.25,
    maintenance: [
      { ...work, onTime: true },
      { ...work, onTime: true },
      { ...work, onTime: false, completedAt: "2026-10-11T09:00:00Z" },
      { ...work, onTime: false },
    ].slice(1),
    completedOnTime: 1,
    averageClaimHours: 12.25,
    downtime: [],
    claims: [],
  };
  expect(branchLines(branch)).toEqual([
    "Простой · 7,3 ч",
    "ТО в срок · 33 % · 1 из 3",
    "Первый ответ на рекламацию · 12,3 ч",
  ]);
  // With no maintenance the line is a dash, though `completedOnTime` is still 1 here.
  expect(branchLines({ ...branch, maintenance: [], averageClaimHours: null }).slice(1)).toEqual([
    "ТО в срок · —",
    "Первый ответ на рекламацию · —",
  ]);
  // A detail's line may be something other than an object with a text, so the type is narrowed
  // first. The expected 12:00 is 09:00 UTC in a zone three hours ahead.
  const outcomes = branchDetails(branch).map(([, line]) => line && typeof line === "object" && line.text);
  const due = "срок 10.10.2026, 12:00";
  expect(outcomes).toEqual([`В срок · ${due}`, `После срока · ${due}`, `Не завершено · ${due}`]);
});
