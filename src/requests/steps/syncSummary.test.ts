/*
 * Feeds `syncSummary` one fixed request, varied per case, and checks which texts come out, in
 * which order, and whether a retry is offered. The helper flattens the result to plain texts, so
 * kind and tone stay out of the comparison.
 */
import { expect, test } from "vitest";
import { syncSummary } from "./syncSummary";

const request = {
  status: "ON_OBJECT",
  photos: [],
  customerSignature: null,
  additions: [],
  equipmentHoursAtWork: null,
} as unknown as Parameters<typeof syncSummary>[0];

/**
 * The report goes after the other lines, entries that are `false` are skipped, and `canRetry` ends
 * the list, which is why `at(-1)` reads it. A null summary stays null.
 */
const read = (...given: Parameters<typeof syncSummary>) => {
  const summary = syncSummary(...given);
  const lines =
    summary &&
    [...summary.lines, summary.report].flatMap((line) =>
      line ? [typeof line === "string" ? line : line.text] : [],
    );
  return lines && [...lines, summary?.canRetry];
};

test("what the server has and what still waits", () => {
  expect(syncSummary(request, [], [])).toBeNull();
  const photos = [{}, {}] as typeof request.photos;
  expect(read({ ...request, photos }, [{ status: "waiting" }, { status: "failed" }], [])).toEqual([
    "Фото получено сервером: 2",
    "Фото ждут отправки: 1",
    "Фото не приняты сервером: 1",
    true,
  ]);
  expect(read({ ...request, status: "CLOSED", equipmentHoursAtWork: 1250 }, [], [])).toEqual([
    "Фото получено сервером: 0",
    "Отчёт получен сервером · 1\u00A0250 мото·ч",
    false,
  ]);
  expect(read(request, [], [{ status: "failed" }])?.at(-1)).toBe(false);
  expect(read(request, [], [{ status: "pending" }])?.at(-1)).toBe(true);
});
