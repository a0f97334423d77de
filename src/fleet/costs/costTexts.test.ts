/*
 * Checks the Russian wording of the cost screen: the totals, the lines of one machine and the list
 * of what breaks. A helper reduces the lines to plain strings and drops the empty ones, so kinds
 * and tones are not compared.
 */
import { expect, test } from "vitest";
import type { Line } from "@/ui/Lines";
import type { FleetFailureReport, MachineCostRow } from "./costRecords";
import { failureLines, machineLines, totalLines } from "./costTexts";

const texts = (lines: readonly Line[]) =>
  lines.flatMap((line) => (line ? [typeof line === "string" ? line : line.text] : []));

test("what the machines cost", () => {
  // 149 kopecks round to 1 rouble and 150 to 2, while -150 gives −1: halves go up, also below
  // zero.
  const totals = {
    total: -150,
    materials: 123_456_700,
    labor: 149,
    contractor: 150,
    failures: 1200,
    repairDays: 3.5,
  };
  expect(texts(totalLines({ totals, rows: [] })).map((text) => text.replaceAll("\u00A0", " "))).toEqual([
    "−1 ₽",
    "запчасти 1 234 567 ₽ · работы 1 ₽ · исполнители 2 ₽",
    "Отказов 1 200 · в ремонте 3,5 сут",
  ]);
  // Only the fields that machineLines reads are given, hence the cast.
  const row = {
    failures: 3,
    maintenance: 2,
    repairDays: 1,
    mtbfHours: 400,
    recentFailures: 3,
  } as MachineCostRow;
  expect(texts(machineLines(row))).toEqual([
    "отказов 3 · ТО 2 · в ремонте 1 сут · на отказ 400 мото·ч",
    "часто отказывает: 3 за 90 дней",
  ]);
  expect(texts(machineLines({ ...row, mtbfHours: null, recentFailures: 2 }))).toEqual([
    "отказов 3 · ТО 2 · в ремонте 1 сут",
  ]);
});

test("what breaks most", () => {
  const model = { manufacturer: "Горан", model: "СГ-45", perMachine: 1.5, machines: 4 };
  const unit = { unit: "Насос", count: 3, causes: { NORMAL_WEAR: 2, UNDETERMINED: 1 } };
  const report: FleetFailureReport = {
    total: 9,
    byModel: Array(6).fill(model),
    byUnit: [unit, ...Array(6).fill({ ...unit, causes: {} })],
  };
  // Six models and seven units are cut to five each, so the slice below takes the last model and
  // the first two units.
  const lines = failureLines(report);
  expect(lines).toHaveLength(10);
  expect(lines.slice(4, 7)).toEqual([
    "Горан СГ-45: 1,5 отказа на машину (машин 4)",
    "Насос — 3: естественный износ 2, не установлена 1",
    "Насос — 3",
  ]);
});
