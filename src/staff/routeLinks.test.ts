/*
 * Checks the map links by their query, decoded so that the stops can be read, for one site and for
 * a whole day.
 */
import { expect, test } from "vitest";
import { dayRouteUrl, routeUrl } from "./routeLinks";

const site = (name: string, address: string | null = null) => ({ name, address });
const stops = (link: string | null) => link && decodeURIComponent(new URL(link).search);

test("a site is found by its address, else by its name", () => {
  expect(routeUrl(site("Площадка 3", " "))).toMatch(/\?rtext=~%D0%9F[%\w]+%203&rtt=auto$/);
  expect(stops(routeUrl(site("Карьер", " Омск, ул. Мира, 1 ")))).toBe("?rtext=~Омск, ул. Мира, 1&rtt=auto");
  expect(routeUrl(site(" "))).toBeNull();
});

// Each character is a site. Blank names go before neighbours are compared, so "A  AB" leaves A and
// B.
test.each([
  ["A  AB", "?rtext=~A~B&rtt=auto"],
  ["ABA", "?rtext=~A~B~A&rtt=auto"],
  ["AA", null],
  ["ABCDEFGHIJ", "?rtext=~A~B~C~D~E~F~G~H&rtt=auto"],
])("the day's route through %s", (names, link) => {
  expect(stops(dayRouteUrl([...names].map((name) => site(name))))).toBe(link);
});
