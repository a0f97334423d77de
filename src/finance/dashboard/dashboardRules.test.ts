/*
 * Checks the dashboard's pure rules: the window of a period, the tiles, the figures of the blocks
 * and the lines of a supplier. Nothing is rendered or fetched. Some records are partial and cast
 * to the full type, so they hold just the fields that the rule under test reads. Expected values
 * are the exact texts, so a change of wording, order or spacing fails here.
 */
import { expect, test } from "vitest";
import type { PartsSupplierRow } from "@/parts/supplierReport";
import { dashboardWindow } from "./dashboardPeriod";
import type { DashboardMetrics, DashboardParts, RatingsSummary } from "./dashboardRecords";
import { dashboardTiles, exchangeFigures, partsFigures, ratingFigures } from "./dashboardRules";
import { supplierLines } from "./supplierLines";

test("today begins with the phone's midnight, the other periods go back whole days", () => {
  // Months count from zero, so 9 is October. The date is built from local parts, as the window's
  // midnight is local too.
  const now = new Date(2026, 9, 12, 0, 30);
  const lengths = (["1", "7", "30"] as const).map((period) => {
    const { dateFrom, dateTo } = dashboardWindow(period, now);
    return (Date.parse(dateTo) - Date.parse(dateFrom)) / 3_600_000;
  });
  // Half an hour has passed since midnight, hence 0.5. The longer periods are counted back from
  // the moment itself in days of 24 hours, not from a midnight.
  expect(lengths).toEqual([0.5, 7 * 24, 30 * 24]);
});

// 80 is the lowest value that still counts as good and 79 the first below it. An unknown share
// shows a dash and raises no warning.
test.each([
  [80, "80 %", "safe"],
  [79, "79 %", "warn"],
  [null, "—", "safe"],
])("closed in time: %s", (onTimePercent, value, accent) => {
  const totals = { created: 0, closed: 0, active: 0 };
  // The tile is taken by its place, so this depends on the order of the tiles.
  expect(dashboardTiles({ totals, onTimePercent } as DashboardMetrics)[3]).toMatchObject({ value, accent });
});

test("each side of the exchange shows once the company has used it", () => {
  const none = { published: 0, awarded: 0, avgHoursToAward: null, contractTotal: 0, returned: 0 };
  const exchange = { ...none, offersSent: 0, offersWon: 0, wonTotal: 0 };
  expect(exchangeFigures(exchange)).toEqual([]);
  expect(exchangeFigures({ ...exchange, offersSent: 4, offersWon: 1, wonTotal: 900 })).toEqual([
    ["Откликов / выбрали нас", "4 / 1"],
    ["Взяли работ на", "900\u00A0₽"],
  ]);
  // Two requests were published and none awarded, so the row is there but its average is unknown.
  expect(exchangeFigures({ ...exchange, published: 2 })[1]).toEqual(["Исполнитель найден за", "—"]);
});

/**
 * No quotes but three needs: the base case in which only the last figure has something to tell.
 */
const parts: DashboardParts = {
  quotes: 0,
  withOffers: 0,
  withOffersPercent: null,
  firstOfferMedianHours: null,
  ordered: 0,
  orderedPercent: null,
  orderedTotal: 0,
  suppliers: [],
  savings: { orders: 0, total: 0 },
  needs: 3,
  needsResolved: 1,
};

// In the second case an unknown median and a sum without orders drop their rows, while the count
// of orders stays as 0, without its null percent.
test("figures of purchasing stay away while there is nothing to tell", () => {
  expect(partsFigures(parts)).toEqual([["Инженеры просили / решено", "3 / 1"]]);
  expect(partsFigures({ ...parts, quotes: 2, withOffers: 1, withOffersPercent: 50, needs: 0 })).toEqual([
    ["Запросов цен", "2"],
    ["С предложениями", "1 · 50 %"],
    ["Заказано", "0"],
  ]);
});

test("ratings: none yet, and at most three low ones", () => {
  const none: RatingsSummary = {
    closed: 4,
    rated: 0,
    average: null,
    ratedShare: 0,
    engineers: [],
    recentLow: [],
  };
  expect(ratingFigures(none)).toEqual([
    ["Средняя из 5", "—"],
    ["Оценили из закрытых", "0 из 4 · 0 %"],
  ]);
  // A null comment leaves the bare number as the label, which is what the filter below counts by.
  const low = { requestId: "r", number: "KV-1", score: 2, comment: null, createdAt: "", engineer: null };
  const rated = { ...none, average: 4, recentLow: Array.from({ length: 5 }, () => low) };
  expect(ratingFigures(rated).filter(([label]) => label === "KV-1")).toHaveLength(3);
  expect(ratingFigures(rated)[0]).toEqual(["Средняя из 5", "4,0"]);
});

// An `invited` of null leaves the part about the link out, while 0 is printed. The sum appears
// only with a chosen offer.
test.each<[Partial<PartsSupplierRow>, name: string, served: string]>([
  [{}, "Гидроснаб", "ответил 2 · выбрали 0"],
  [{ own: true, invited: 0 }, "Гидроснаб · мой", "по ссылке 0 · ответил 2 · выбрали 0"],
  [{ chosen: 1, total: 900, saved: 50 }, "Гидроснаб", "ответил 2 · выбрали 1 · 900\u00A0₽ · экономия 50 ₽"],
])("a supplier with %o", (change, name, served) => {
  const row = {
    name: "Гидроснаб",
    own: false,
    invited: null,
    offers: 2,
    chosen: 0,
    total: 0,
    saved: 0,
    late: 0,
  };
  // The last entry is false because nothing was late; it keeps its place in the array.
  expect(supplierLines({ ...row, ...change } as PartsSupplierRow)).toMatchObject([
    name,
    { text: served },
    false,
  ]);
});
