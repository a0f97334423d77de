/*
 * Pins which wording wins when a request is on the exchange, with a contractor, or in a status
 * without contractor wording.
 */
import { expect, test } from "vitest";
import { requestStatusLabel } from "./statusTexts";

test.each([
  ["ASSIGNED", {}, "Назначен"],
  ["ASSIGNED", { viaContractor: true }, "У исполнителя"],
  ["ASSIGNED", { viaContractor: true, onExchange: true }, "На бирже"],
  ["CLOSED", { viaContractor: true }, "Закрыта"],
] as const)("%s with %j", (status, options, label) => {
  expect(requestStatusLabel(status, options)).toBe(label);
});
