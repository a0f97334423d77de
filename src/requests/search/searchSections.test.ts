/*
 * Pins when a search runs, which sections a user gets and in what order, and where a request's hit
 * leads. The users are partial objects cast to SessionUser, with just the fields that the
 * conditions of the sections read.
 */
import { expect, test } from "vitest";
import type { SessionUser } from "@/model/account/sessionUser";
import { isSearching, searchSections } from "./searchSections";

// Spaces around the typed text don't stop a search. One more letter does, until the term catches
// up, and a single letter is too short even when both agree.
test.each([
  ["ЭК", "ЭК", true],
  ["ЭК", "  ЭК ", true],
  ["ЭК", "ЭКС", false],
  ["Э", "Э", false],
])("for the term %j with %j in the field the search runs: %s", (term, typed, runs) => {
  expect(isSearching(term, typed)).toBe(runs);
});

// The order counts as well: moving a row of SECTIONS breaks these cases.
test.each([
  ["DISPATCHER", "SERVICE_CENTER", ["Заявки", "Техника", "Клиенты", "Запчасти", "Исходящие рекламации"]],
  ["DISPATCHER", "FLEET_OWNER", ["Заявки", "Техника", "Запчасти", "Исходящие рекламации"]],
  ["ENGINEER", "SERVICE_CENTER", ["Заявки", "Техника"]],
])("%s of a %s looks through what he may read", (role, companyMode, titles) => {
  expect(searchSections({ role, companyMode } as SessionUser).map(({ title }) => title)).toEqual(titles);
});

test("who has got claims, or whose brands are known, looks through those as well", () => {
  const titles = (more: Partial<SessionUser>) =>
    searchSections({ role: "MANAGER", companyMode: "FACTORY", ...more } as SessionUser).map(
      ({ title }) => title,
    );
  const title = "Входящие рекламации";
  // An empty list of brands counts as none, since its length of 0 is falsy.
  expect(titles({ manufacturerBrands: [] })).not.toContain(title);
  expect(titles({ manufacturerBrands: ["Горан"] })).toContain(title);
  expect(titles({ hasIncomingClaims: true })).toContain(title);
});

test("a request found by its act is named after it and opens at its document", () => {
  const user = { role: "DISPATCHER", companyMode: "SERVICE_CENTER" } as SessionUser;
  const [requests] = searchSections(user);
  const item = { id: "r", number: "З-1", title: "Течёт насос", status: "CLOSED" };
  const hits = requests?.hits({ items: [item, { ...item, matchedAct: "А-7" }] });
  expect(hits).toMatchObject([
    { title: "З-1 · Течёт насос", note: "Закрыта", to: "/request/r" },
    { title: "А-7 · Течёт насос", to: "/request/r?approval=DOCUMENT" },
  ]);
});
