/*
 * Checks which first steps each kind of company gets, in what order, and how hints name what is
 * missing. Each test starts from the same empty counts and overrides only those it is about, so a
 * failure points to them.
 */
import { expect, it } from "vitest";
import { type OnboardingCounts, onboardingSteps } from "./onboardingSteps";

/**
 * Nothing is set up, yet the counts of engineers without the app and machines without an operator
 * are 0 as well.
 */
const NOTHING: OnboardingCounts = {
  mode: "SERVICE_CENTER",
  missingRequisites: ["inn", "phone"],
  engineers: 0,
  engineersWithoutApp: 0,
  clients: 0,
  equipment: 0,
  operators: 0,
  equipmentWithoutOperator: 0,
  sites: 0,
  requests: 0,
  closedRequests: 0,
  profile: { brands: 0, equipmentKinds: 0, cities: 0, inCatalog: false },
};
const codes = (counts: Partial<OnboardingCounts>) =>
  onboardingSteps({ ...NOTHING, ...counts }).map(({ code }) => code);

it.each([
  ["FACTORY", "requisites engineers app equipment sites request act"],
  ["SERVICE_CENTER", "requisites engineers app clients equipment sites request act profile"],
  ["SOLO_ENGINEER", "requisites clients equipment sites request act profile"],
  ["FLEET_OWNER", "requisites equipment operators machineOperators sites request act"],
] as const)("the steps of a %s", (mode, steps) => {
  expect(codes({ mode })).toEqual(steps.split(" "));
});

it("tells what is still missing", () => {
  // The code must belong to a step of the chosen mode; otherwise find gives undefined and the test
  // breaks on reading it.
  const step = (code: string, counts: Partial<OnboardingCounts>) =>
    onboardingSteps({ ...NOTHING, ...counts }).find((known) => known.code === code)!;
  expect(step("requisites", {}).hint).toBe("Для актов не хватает: ИНН, телефон");
  expect(step("app", { engineers: 3, engineersWithoutApp: 2 }).hint).toMatch(
    /^Ещё не входили из приложения: 2\./,
  );
  // Brands and cities are filled in, so the hint may name only the two remaining gaps.
  const profile = { brands: 1, equipmentKinds: 0, cities: 2, inCatalog: false };
  expect(step("profile", { profile }).hint).toMatch(/: виды техники, включите «Показывать в каталоге»$/);
  const bound = { mode: "FLEET_OWNER", operators: 2, equipment: 0 } as const;
  // With no machines, none lacks an operator, but that must not count as done; one machine with an
  // operator makes the step complete.
  expect([0, 1].map((equipment) => step("machineOperators", { ...bound, equipment }).done)).toEqual([
    false,
    true,
  ]);
});
