/*
 * Checks how the offer form's texts become a request body and how a stored offer is matched
 * against what was sent. The cases share one listing and one set of valid texts, and each changes
 * just the part it is about.
 */
import { expect, test } from "vitest";
import type { ExchangeListing, Offer } from "@/model/exchange/listings";
import { holdsOffer, offerBody, offerTexts } from "./offerRules";

/**
 * Krasnoyarsk is seven hours ahead of UTC, so 02:00Z is typed as 09:00.
 */
const listing = {
  mode: "OFFERS",
  wantedStartAt: "2026-10-01T02:00:00.000Z",
  customer: { timeZone: "Asia/Krasnoyarsk" },
} as ExchangeListing;
const typed = { ...offerTexts(listing, null), price: "12 500,50", durationHours: "8" };

test("the start is typed in the customer's time", () => {
  expect(typed.startAt).toBe("01.10.2026 09:00");
  // A date without a time is read as 18:00 for the customer, which is 11:00Z.
  const body = offerBody({ ...typed, startAt: "02.10.2026" }, listing, null);
  expect(body).toMatchObject({ price: 12500.5, durationHours: 8, startAt: "2026-10-02T11:00:00.000Z" });
});

test.each([{ startAt: "31.02.2026 10:00" }, { durationHours: "" }, { price: "" }, { price: "много" }])(
  "nothing goes out with %j",
  (wrong) => expect(offerBody({ ...typed, ...wrong }, listing, null)).toBeNull(),
);

test("a customer's own price is not sent back to him", () => {
  const body = offerBody({ ...typed, price: "" }, { ...listing, mode: "FIXED_PRICE" }, null);
  expect(body).not.toHaveProperty("price");
});

test("an offer that is opened and saved stays as it was", () => {
  // The form's text holds no seconds, so the 31 seconds survive only because `offerBody` is also
  // given the offer's own start to compare with.
  const offer = {
    price: 7400.5,
    startAt: "2026-10-01T02:00:31.000Z",
    durationHours: 2.5,
    comment: null,
  } as Offer;
  const body = offerBody(offerTexts(listing, offer), listing, offer);
  expect(body).toMatchObject({ price: 7400.5, startAt: offer.startAt, durationHours: 2.5, comment: "" });
});

test.each([
  ["ACTIVE", 12500.5, true],
  ["ACCEPTED", 12500.5, true],
  ["ACTIVE", 12000, false],
  ["WITHDRAWN", 12500.5, false],
] as const)("an offer that is %s at %d stands as sent: %s", (status, price, stands) => {
  const body = offerBody(typed, listing, null)!;
  // This offer has neither a comment nor a scope, while the body carries empty texts for them: the
  // match must treat the two as equal.
  const offer = { status, price, durationHours: 8, startAt: listing.wantedStartAt } as Offer;
  expect(holdsOffer(offer, body)).toBe(stands);
});
