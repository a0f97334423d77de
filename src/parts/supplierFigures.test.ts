/*
 * Pins down how supplier response times and activity are worded, and how medians and top suppliers
 * are worked out. The cases sit at the boundaries where the wording or the result changes.
 */
import { expect, test } from "vitest";
import {
  medianHours,
  responseHoursText,
  responseMedianHours,
  responseSpeedText,
  supplierContactStatsText,
  topSuppliers,
} from "./supplierFigures";

test.each([
  [0.99, "меньше часа"],
  [1, "1 ч"],
  [47.5, "48 ч"],
  [48, "2 дн."],
  [60, "3 дн."],
])("answers within %d hours", (hours, text) => {
  expect(responseHoursText(hours)).toBe(text);
});

test.each([
  [{ medianHours: null, offers90: 0 }, "Первое предложение за 90 дн."],
  [{ medianHours: null, offers90: 2 }, "2 предложения за 90 дн."],
  [{ medianHours: 5, offers90: 7 }, "Отвечает обычно за 5 ч · 7 предл. за 90 дн."],
])("a supplier with %j", (stats, text) => {
  expect(responseSpeedText(stats)).toBe(text);
});

// One offer without any invitation is enough to get the figures instead of the "no requests" text.
test.each([
  [{ invited: 0, offers: 0, chosen: 0 }, "за 90 дн. запросов не было"],
  [{ invited: 0, offers: 1, chosen: 0 }, "за 90 дн.: запросов 0, ответил на 1, выбрали 0"],
  [
    { invited: 4, offers: 3, chosen: 1, medianHours: 60 },
    "за 90 дн.: запросов 4, ответил на 3, выбрали 1, отвечает за ~3 сут",
  ],
])("an own supplier with %j", (stats, text) => {
  expect(supplierContactStatsText(stats)).toBe(text);
});

test("the platform's figures", () => {
  // The unsorted list has 2 and 4 in the middle once ordered, hence 3. Two answers are too few for
  // `responseMedianHours`, though three suffice.
  expect([medianHours([]), medianHours([10, 1, 4, 2]), responseMedianHours([5, 1])]).toEqual([null, 3, null]);
  expect(responseMedianHours([5, 1, 3])).toBe(3);
  // Adding 0.1 and 0.2 in floating point doesn't give exactly 0.3, so the expected total requires
  // rounding. The two suppliers then tie, and "Ан" must come first although it appears later in
  // the input.
  const orders = [
    { supplierId: "1", supplier: "Яр", total: 0.1 },
    { supplierId: "2", supplier: "Ан", total: 0.3 },
    { supplierId: "1", supplier: "Яр", total: 0.2 },
  ];
  expect(topSuppliers(orders).map(({ name, total }) => [name, total])).toEqual([
    ["Ан", 0.3],
    ["Яр", 0.3],
  ]);
});
