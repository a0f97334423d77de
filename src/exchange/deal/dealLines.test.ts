/*
 * Checks which arrival lines appear for a given status, promise and arrival, and which company
 * modes have the contractor's contacts hidden.
 */
import { expect, test } from "vitest";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { arrivalLines, hidesContacts } from "./dealLines";

const at = "2026-10-04T08:00:00.000Z";
/**
 * Builds only the fields `arrivalLines` reads, hence the cast. Falsy entries are dropped, and each
 * text is cut to its first two words, so the expectations don't depend on how dates are formatted
 * or on the time zone.
 */
const texts = (status: string, promisedAt: string | null, arrivedAt: string | null) =>
  arrivalLines({ status, arrivedAt, contractor: { promisedAt } } as RequestDetail)
    .flatMap((line) => (line ? [typeof line === "string" ? line : line.text] : []))
    .map((text) => text.split(" ").slice(0, 2).join(" "));

// The second row guards the ON_OBJECT case: no arrival time is recorded, yet the "not marked"
// caption must not appear.
test.each([
  ["ASSIGNED", at, null, ["Обещанный выезд", "Прибытие на"]],
  ["ON_OBJECT", at, null, ["Обещанный выезд"]],
  ["IN_PROGRESS", null, null, []],
  ["CLOSED", at, at, ["Обещанный выезд", "Прибыл на"]],
])("the arrival while %s, promised %s, arrived %s", (status, promisedAt, arrivedAt, lines) => {
  expect(texts(status, promisedAt, arrivedAt)).toEqual(lines);
});

test("only services and engineers on their own see the contractor's contacts", () => {
  // Undefined stands for a viewer whose mode is unknown, for whom contacts must be hidden.
  const modes = [undefined, "FACTORY", "FLEET_OWNER", "SERVICE_CENTER", "SOLO_ENGINEER"] as const;
  expect(modes.map(hidesContacts)).toEqual([true, true, true, false, false]);
});
