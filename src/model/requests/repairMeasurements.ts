import type { Tolerance } from "./tolerances";

/** What one control step measured at one repair of a machine. */
export interface RepairMeasurement {
  templateId: string;
  step: string;
  tolerance: Tolerance;
  before: number | null;
  after: number | null;
  beforeOutside: boolean;
  afterOutside: boolean;
  repairedAt: string;
}

/** With the number of the request that it belongs to. */
export interface MeasurementRow extends RepairMeasurement {
  number: string;
}

export interface MeasurementSeries {
  key: string;
  step: string;
  unit: string;
  /** Oldest first. */
  rows: MeasurementRow[];
  /** Over all readings and tolerance bounds of the series. */
  min: number;
  max: number;
}

function compareTexts(a: string, b: string): number {
  if (a === b) return 0;
  return a < b ? -1 : 1;
}

/** The readings of each control step from repair to repair. */
export function repairMeasurementSeries(
  repairs: readonly { number: string; measurements?: readonly RepairMeasurement[] }[],
): MeasurementSeries[] {
  const groups = new Map<string, MeasurementRow[]>();
  for (const { number, measurements = [] } of repairs) {
    for (const measurement of measurements) {
      const key = JSON.stringify([measurement.templateId, measurement.step, measurement.tolerance.unit]);
      const row = { ...measurement, number };
      groups.set(key, [...(groups.get(key) ?? []), row]);
    }
  }
  return [...groups].map(([key, rows]) => seriesOf(key, rows));
}

function seriesOf(key: string, rows: MeasurementRow[]): MeasurementSeries {
  const { step, tolerance } = rows[0]!;
  const values = rows
    .flatMap((row) => [row.before, row.after, row.tolerance.min, row.tolerance.max])
    .filter((value) => value !== null);
  return {
    key,
    step,
    unit: tolerance.unit,
    rows: rows.sort((a, b) => compareTexts(a.repairedAt, b.repairedAt) || compareTexts(a.number, b.number)),
    min: Math.min(...values),
    max: Math.max(...values),
  };
}

/** Where a value stands between two bounds, in per cent. */
export function repairMeasurementPosition(value: number, min: number, max: number): number {
  // Dividing first keeps the difference of very large bounds finite.
  const scale = Math.max(Math.abs(max), Math.abs(min), 1);
  const range = max / scale - min / scale;
  if (range === 0) return 50;
  return Math.min(100, Math.max(0, ((value / scale - min / scale) / range) * 100));
}
