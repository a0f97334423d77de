/*
 * Checks that an invitation token is taken only from the end of the text, standing bare or right
 * after "#", and that a decline reason must be a listed code.
 */
import { expect, test } from "vitest";
import { isPriorityDeclineReason, priorityInviteToken } from "./exchange";

const TOKEN = "0123456789abcdef".repeat(3);

test.each([
  [` ${TOKEN}\n`, TOKEN],
  [`https://example.org/invite#${TOKEN}`, TOKEN],
  [`https://example.org/invite/${TOKEN}`, ""],
  [`0${TOKEN}`, ""],
  [TOKEN.toUpperCase(), ""],
])("invitation %j", (text, token) => {
  expect(priorityInviteToken(text)).toBe(token);
});

test("a reason to decline is one of the list", () => {
  expect(["OTHER", "toString", null].map(isPriorityDeclineReason)).toEqual([true, false, false]);
});
