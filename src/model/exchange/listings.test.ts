/*
 * Parses one complete offer and one with broken nested objects to show how far
 * customerOffersSchema looks into a contractor. The valid offer also sits at the edges of its
 * ranges, with a price of 0 and half an hour of work.
 */
import { expect, test } from "vitest";
import { customerOffersSchema } from "./listings";

const AT = "2026-05-01T10:00:00Z";
const CONTRACTOR = {
  id: null,
  name: "Сервис",
  mode: "SERVICE_CENTER",
  phone: null,
  inn: null,
  requisitesComplete: false,
  since: AT,
  closedJobs: 0,
  rating: { average: 4.5, later: 1 },
  profile: {},
  specialization: {
    about: null,
    foundedYear: null,
    brands: [],
    equipmentKinds: [],
    workKinds: [],
    cities: [],
  },
};
const OFFER = {
  id: "0b8f5a1e-6c1d-4f7a-9a53-1d2e3f405162",
  price: 0,
  startAt: AT,
  durationHours: 0.5,
  comment: null,
  status: "ACTIVE",
  updatedAt: AT,
  contractorRequest: null,
};

test("a contractor's rating and figures may hold anything, but are objects", () => {
  const offers = [{ ...OFFER, contractor: CONTRACTOR }];
  expect(customerOffersSchema.parse(offers)).toEqual(offers);
  // JavaScript reports "object" as the type of both null and an array, so each needs its own
  // exclusion in the check.
  const { error } = customerOffersSchema.safeParse([
    { ...OFFER, contractor: { ...CONTRACTOR, rating: null, profile: [] } },
  ]);
  expect(error?.issues.map(({ message }) => message)).toEqual(["объект", "объект"]);
});
