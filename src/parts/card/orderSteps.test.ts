/*
 * Checks which steps `orderSteps` offers for typical orders, one table row per situation. A row
 * gives its name, the fields of the quote, the order, the user's rights and the expected steps as
 * one string. The steps are joined in the order of the keys that `orderSteps` returns, so moving a
 * key there changes the strings here.
 */
import { expect, test } from "vitest";
import type { PartOrder, PartQuote } from "@/model/parts/quoteRecords";
import { orderSteps } from "./orderSteps";

/**
 * Of 3 ordered 1 came and none went back: 1 can be given back, and 2 are lacking once the order is
 * closed short.
 */
const line = { ordered: 3, received: 1, returned: 0 };
const order = { status: "PARTIAL", lines: [line], closedShort: false };
const short = { ...order, status: "RECEIVED", closedShort: true };
const site = { delivery: { kind: "SITE" }, request: { number: "1", status: "ON_OBJECT" } };
const buyer = { editable: true, mayReorder: true };

test.each<[string, object, object, object, string]>([
  ["on the way", {}, { ...order, status: "SHIPPED" }, buyer, "pay receive repeat"],
  ["not sent yet", {}, { ...order, status: "ORDERED" }, buyer, "pay receive cancel repeat"],
  ["here in part", site, order, buyer, "pay takeToRequest receive closeShort repeat giveBack"],
  [
    "here in part for a closed repair",
    { ...site, request: { status: "CLOSED" } },
    order,
    buyer,
    "pay receive closeShort repeat giveBack",
  ],
  [
    "paid by the customer, also of a closed repair",
    { delivery: { kind: "WAREHOUSE" }, request: { status: "CLOSED" }, customer: { approval: "APPROVED" } },
    order,
    buyer,
    "takeToRequest repeat giveBack",
  ],
  ["paid through the platform", {}, { ...short, payment: {} }, buyer, "repeat reorder giveBack"],
  ["asked for anew", { shortageFollowUp: {} }, { ...short, paidAt: "1" }, buyer, "repeat giveBack"],
  [
    "short for a closed repair",
    { request: { status: "CLOSED" } },
    { ...short, paidAt: "1" },
    buyer,
    "repeat giveBack",
  ],
  ["seen by a branch of the fleet", {}, short, { editable: false, mayReorder: true }, "reorder"],
  ["cancelled", {}, { ...order, status: "CANCELLED" }, buyer, ""],
])("an order %s", (_, quote, of, rights, expected) => {
  // The row's quote is spread last, so its own `delivery` replaces the warehouse default. The
  // casts let the rows name only the fields that matter.
  const given = { delivery: { kind: "WAREHOUSE" }, ...quote } as PartQuote;
  const steps = orderSteps(given, of as PartOrder, rights as typeof buyer);
  const offered = Object.entries(steps).flatMap(([step, isOffered]) => (isOffered ? step : []));
  expect(offered.join(" ")).toBe(expected);
});
