/*
 * Checks the pure rules on user records: which differences count as another account, what part of
 * a profile is saved, and which saved values can be shown again.
 */
import { expect, test } from "vitest";
import type { SessionUser } from "@/model/account/sessionUser";
import { accountChanged, cachedProfile, profileForDisk } from "./sessionRules";

const anna: SessionUser = {
  id: "1",
  email: "anna@example.ru",
  fullName: "Анна Белова",
  role: "DISPATCHER",
  companyMode: "FLEET_OWNER",
  mustChangePassword: false,
};

// A missing branch and a null one compare as equal, and company ids count only when both are
// known.
test.each<[string, Partial<SessionUser>, Partial<SessionUser>, boolean]>([
  ["another role", {}, { role: "ADMIN" }, true],
  ["another branch", {}, { fleetBranchName: "Север" }, true],
  ["no branch, said in two ways", {}, { fleetBranchName: null }, false],
  ["a company that was not known before", {}, { companyId: "c" }, false],
  ["another company", { companyId: "b" }, { companyId: "c" }, true],
  ["a new name", {}, { fullName: "Анна Чернова" }, false],
])("a change of account: %s", (_case, before, after, changed) => {
  expect(accountChanged({ ...anna, ...before }, { ...anna, ...after })).toBe(changed);
});

test("the saved profile holds a cover whole or not at all, and never the platform's administrator", () => {
  const cover = { fleetCoverBranchName: "Юг", fleetCoverEndsAt: "2026-12-24T10:00:00Z" };
  // A cover without its end is dropped, and platformAdmin is not among the saved fields.
  expect(profileForDisk({ ...anna, platformAdmin: true, fleetCoverBranchName: "Юг" })).toEqual(anna);
  expect(profileForDisk({ ...anna, ...cover })).toEqual({ ...anna, ...cover, fleetHomeBranchName: null });
});

// An unreadable e-mail becomes empty and a flag other than true becomes false, but a missing name
// or an empty role rejects the whole profile.
test.each([
  [
    { ...anna, email: 5, mustChangePassword: "yes" },
    { ...anna, email: "" },
  ],
  [{ ...anna, fullName: undefined }, null],
  [{ ...anna, role: "" }, null],
  ["text", null],
  [null, null],
])("a saved profile is shown only when it can be: %#", (saved, shown) => {
  expect(cachedProfile(saved)).toEqual(shown);
});
