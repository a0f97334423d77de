/*
 * Checks the rules for credentials on partial records: how one is titled, how its state reads,
 * when it may be deleted, and when the form has enough to send.
 */
import { describe, expect, it } from "vitest";
import type { Credential } from "./credentialRecords";
import { credentialFields, credentialState, credentialTitle, isDeletable } from "./credentialRules";

/**
 * Confirmed and without a term unless changed. The cast hides the fields left out, which the rules
 * then read as undefined.
 */
const credential = (change: Partial<Credential>) =>
  ({ kind: "OEM_CERTIFIED", brand: "ЧТЗ", status: "CONFIRMED", validUntil: null, ...change }) as Credential;

it.each([
  [{}, "ЧТЗ · бессрочно"],
  [{ number: "7", validUntil: "2027-12-31" }, "ЧТЗ · № 7 · до 31.12.2027"],
  [{ kind: "PERMIT", title: null }, "Допуск · бессрочно"],
] as const)("the title of %o", (change, title) => {
  // Anchored at the end only, so the kind's label in front of the brand is not pinned down.
  expect(credentialTitle(credential(change))).toMatch(new RegExp(`${title}$`));
});

it("marks a renewal, and lets go only what no renewal stands on", () => {
  const renewal = { renewalOfId: "old" };
  expect(credentialState(credential({ ...renewal, expired: true }))).toEqual({
    text: "срок вышел · Продление",
    tone: "crit",
  });
  // In order: a plain one goes, a confirmed renewal stays, a refused renewal goes, and one with a
  // renewal sent or already replaced stays.
  const all = [
    {},
    renewal,
    { ...renewal, status: "REJECTED" },
    { renewalId: "new" },
    { replacedAt: "now" },
  ] as const;
  expect(all.map((change) => isDeletable(credential(change)))).toEqual([true, false, true, false, false]);
});

describe("what is sent", () => {
  // A blank number and an empty term are both allowed, so these texts alone never stop the
  // sending.
  const typed = { number: " ", validUntil: "" };
  const form = { kind: "OEM_CERTIFIED", brand: "ЧТЗ", title: "", hasPhoto: true } as const;
  it.each([
    ["an attestation", typed, form, true],
    ["without its photo", typed, { ...form, hasPhoto: false }, false],
    ["a permit without a photo", typed, { ...form, kind: "PERMIT", title: "Высота", hasPhoto: false }, true],
    ["a permit without a name", typed, { ...form, kind: "PERMIT" }, false],
    ["an impossible day", { ...typed, validUntil: "31.02.2027" }, form, false],
  ] as const)("%s", (_case, texts, chosen, isSent) => {
    expect(credentialFields(texts, chosen) !== null).toBe(isSent);
  });
});
