/*
 * Pins the permission tables from several sides: totals for each role and mode, single permissions
 * that differ between modes, input outside the known codes, and the flags given to screens. The
 * totals catch a grant added or lost by accident through a shared table; the other tables show
 * where it happened.
 */
import { expect, test } from "vitest";
import { COMPANY_MODES, type CompanyMode, type Role } from "../company/companies";
import { abilitiesOf, can, isScopedToOwn, PERMISSIONS, type Permission } from "./rights";

// The four numbers follow the order of `COMPANY_MODES`. For a DISPATCHER in FLEET_OWNER, 26
// general grants lose 3 and gain 8, which gives 31.
test.each<[Role, number[], number[]]>([
  // granted, and of these only for own records, by company mode
  ["DISPATCHER", [26, 28, 28, 31], [0, 0, 0, 0]],
  ["ENGINEER", [9, 9, 9, 10], [7, 7, 7, 7]],
  ["MANAGER", [10, 11, 11, 14], [0, 0, 0, 0]],
  ["ADMIN", [31, 33, 33, 37], [0, 0, 0, 0]],
  ["OWNER", [0, 0, 34, 0], [0, 0, 0, 0]],
  ["OPERATOR", [0, 0, 0, 7], [0, 0, 0, 7]],
])("number of permissions: %s", (role, granted, own) => {
  const count = (check: typeof can) =>
    COMPANY_MODES.map((mode) => PERMISSIONS.filter((permission) => check(role, permission, mode)).length);
  // `can` accepts "own" grants too, so the second list is a part of the first: an ENGINEER in
  // FACTORY has 9, 7 of them for own records.
  expect(count(can)).toEqual(granted);
  expect(count(isScopedToOwn)).toEqual(own);
});

test.each<[Role, Permission, CompanyMode[]]>([
  ["DISPATCHER", "exchange:offer", ["FACTORY", "SERVICE_CENTER", "SOLO_ENGINEER"]],
  ["MANAGER", "client:read", ["SERVICE_CENTER", "SOLO_ENGINEER", "FLEET_OWNER"]],
  ["MANAGER", "client:write", []],
  ["ENGINEER", "document:write", ["FLEET_OWNER"]],
  ["DISPATCHER", "agreement:write", []],
  ["ADMIN", "agreement:write", ["FLEET_OWNER"]],
  ["OWNER", "request:create", ["SOLO_ENGINEER"]],
  ["OWNER", "request:return", []],
])("%s holds %s in %j", (role, permission, modes) => {
  // `filter` keeps the order of `COMPANY_MODES`, so the expected modes must be written in that
  // order.
  expect(COMPANY_MODES.filter((mode) => can(role, permission, mode))).toEqual(modes);
});

test("unknown permissions are not granted, unknown roles and modes are refused", () => {
  // Each object literal inherits "constructor", so the lookup finds a function here; it is neither
  // `true` nor "own" and grants nothing.
  expect(can("ADMIN", "constructor" as Permission, "FACTORY")).toBe(false);
  expect(() => can("GUEST" as Role, "request:read", "FACTORY")).toThrow("GUEST");
  expect(() => isScopedToOwn("ADMIN", "request:read", "constructor" as CompanyMode)).toThrow("constructor");
});

test.each<[Role, CompanyMode, string]>([
  [
    "OWNER",
    "SOLO_ENGINEER",
    "createRequests addCatalog owner withClients exchangePublish exchangeOffer dashboard claims claimWrite",
  ],
  ["ADMIN", "FLEET_OWNER", "createRequests assign addCatalog exchangePublish dashboard claims claimWrite"],
  ["ENGINEER", "SERVICE_CENTER", "engineer withClients"],
  ["OPERATOR", "FLEET_OWNER", "operator"],
])("abilities: %s in %s", (role, companyMode, expected) => {
  const abilities = Object.entries(abilitiesOf({ role, companyMode }));
  // The names come out in the order in which `abilitiesOf` writes its flags, so reordering them
  // there breaks these strings.
  expect(abilities.flatMap(([name, has]) => (has ? [name] : [])).join(" ")).toBe(expected);
});

test("nobody signed in can do nothing", () => {
  // The set holds the single value `false` only if each flag is a real boolean; an `undefined`
  // among them would fail.
  expect(new Set(Object.values(abilitiesOf(null)))).toEqual(new Set([false]));
});
