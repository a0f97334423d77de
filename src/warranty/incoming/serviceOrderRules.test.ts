/*
 * Checks when an order can be drafted and handed over, and how the lists of options are searched
 * and extended.
 */
import { expect, test } from "vitest";
import {
  FIRST_HAND_OVER,
  foundOptions,
  type HandOver,
  handOver,
  orderDraft,
  withSite,
} from "./serviceOrderRules";

const option = (id: string) => ({ id, label: `Объект ${id}` });

// Each case gives the target, the dealer's id, the hours as typed and what is sent. A dealer left
// over from an earlier choice is dropped for "public", one not among the known dealers stops the
// sending, and "024" goes out as 24. The hours added at the end fail by range or by form.
test.each<[string, string, string, Partial<HandOver> | null]>([
  ["public", "", "1", { dealerId: null, offersHours: 1 }],
  ["public", "known", "336", { dealerId: null, offersHours: 336 }],
  ["dealer", "known", "024", { dealerId: "known", offersHours: 24 }],
  ["dealer", "gone", "24", null],
  ["", "known", "24", null],
  ...["0", "337", "1.5", "24 ", ""].map(
    (hours) => ["public", "", hours, null] as [string, string, string, null],
  ),
])("an order goes to %j (%j) for %j hours: %j", (target, dealerId, offersHours, sent) => {
  const typed = { target, dealerId, city: "Томск", offersHours };
  expect(handOver(typed, { dealers: [option("known")] })).toEqual(sent && { city: "Томск", ...sent });
});

test("an order needs a city, and a draft needs a machine, a site and the works", () => {
  expect(handOver({ ...FIRST_HAND_OVER, target: "public", city: " Т " }, { dealers: [] })).toBeNull();
  const known = { machines: [option("m")], sites: [option("s")] };
  const typed = { equipmentId: "m", siteId: "s", description: "Замена" };
  expect(orderDraft(typed, known)).toEqual(typed);
  // Six characters as typed, but four without the outer spaces, which is below the five required.
  expect(orderDraft({ ...typed, description: " ТО 1 " }, known)).toBeNull();
  expect(orderDraft(typed, { ...known, machines: [] })).toBeNull();
});

test("a long list is searched, and a new site is in it at once", () => {
  const sites = Array.from({ length: 20 }, (_, index) => option(String(index)));
  expect(foundOptions(sites.slice(0, 8), "").isSearched).toBe(false);
  // All twenty labels contain the empty search, and the list is cut to fifteen.
  expect(foundOptions(sites, "")).toMatchObject({ isSearched: true, found: { length: 15 } });
  expect(foundOptions(sites, " ОБЪЕКТ 19 ").found).toEqual([option("19")]);
  const state = { available: true, order: null, machines: [], dealers: [], sites: [option("1")] };
  const made = { id: "1", name: "Полигон", address: null };
  // The new site has the id of one already there, so it replaces that one and does not stand
  // beside it.
  expect(withSite(state, made).sites).toEqual([{ id: "1", label: "Полигон" }]);
});
