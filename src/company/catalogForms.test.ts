/*
 * Checks how typed texts become request bodies: what is trimmed, what turns into null and when
 * there is no body at all.
 */
import { expect, test } from "vitest";
import { clientBody } from "./clientFormRules";
import { siteBody } from "./siteFormRules";

test("a client is sent as typed, its KPP only for an organisation", () => {
  const typed = {
    kind: "LEGAL",
    name: " Ковш ",
    phone: "",
    address: "",
    inn: "7701234567",
    kpp: "770101001",
  };
  const nothing = { phone: null, address: null };
  // The name keeps its outer spaces, since `clientBody` trims only to measure it.
  expect(clientBody(typed)).toEqual({ ...typed, ...nothing });
  expect(clientBody({ ...typed, kind: "IP" })).toEqual({ ...typed, ...nothing, kind: "IP", kpp: null });
  expect(clientBody({ ...typed, name: " К " })).toBeNull();
});

test("a site goes by its address when it has no name", () => {
  const typed = { address: " Тверь, 1 ", name: " ", contactName: " ", contactPhone: " 8 900 " };
  const site = { name: "Тверь, 1", address: "Тверь, 1", contactName: null, contactPhone: "8 900" };
  // `toEqual` ignores undefined properties, so this accepts a `clientId` that is absent or
  // undefined, but not null.
  expect(siteBody(typed, null)).toEqual(site);
  expect(siteBody({ ...typed, name: "Карьер" }, "c")).toEqual({ ...site, name: "Карьер", clientId: "c" });
  expect(siteBody({ ...typed, address: " ул " }, null)).toBeNull();
});
