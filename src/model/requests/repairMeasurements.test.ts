/*
 * Checks how readings are grouped into sorted series with shared bounds, and how a value is placed
 * between two bounds.
 */
import { expect, test } from "vitest";
import {
  type RepairMeasurement,
  repairMeasurementPosition,
  repairMeasurementSeries,
} from "./repairMeasurements";

const measurement = (repairedAt: string, after: number | null, unit = "мм"): RepairMeasurement => ({
  templateId: "t",
  step: "Зазор",
  tolerance: { unit, min: 1, max: 2 },
  before: null,
  after,
  beforeOutside: false,
  afterOutside: false,
  repairedAt,
});

test("readings form one series for each step and unit, oldest first", () => {
  const series = repairMeasurementSeries([
    {
      number: "З-3",
      measurements: [measurement("2026-03-01T00:00:00Z", 5), measurement("2026-03-01T00:00:00Z", 1, "см")],
    },
    { number: "З-2", measurements: [measurement("2026-03-01T00:00:00Z", null)] },
    { number: "З-4", measurements: [measurement("2026-01-01T00:00:00Z", 1.5)] },
    { number: "З-5" },
  ]);
  // The reading 5 lies outside the tolerance of 1 to 2 and raises the maximum, while the null
  // reading keeps its row. З-2 and З-3 share a date, so the number orders them.
  expect(series.map(({ key, min, max, rows }) => [key, min, max, rows.map((row) => row.number)])).toEqual([
    ['["t","Зазор","мм"]', 1, 5, ["З-4", "З-2", "З-3"]],
    ['["t","Зазор","см"]', 1, 2, ["З-3"]],
  ]);
});

// In the last row, max minus min would overflow to Infinity without scaling.
test.each([
  [5, 5, 5, 50],
  [7.5, 5, 10, 50],
  [4, 5, 10, 0],
  [11, 5, 10, 100],
  [0, -1.5e308, 1.5e308, 50],
])("%d between %d and %d", (value, min, max, position) => {
  expect(repairMeasurementPosition(value, min, max)).toBe(position);
});
