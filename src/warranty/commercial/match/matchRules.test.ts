/*
 * Checks when the typed texts make a step for a colleague or for the factory, and how a step is
 * recognised in a review that is read later.
 */
import { expect, test } from "vitest";
import type { CommercialMatchReview } from "@/model/warranty/commercialBodies";
import { askStep, assignStep, matchTexts, shows } from "./matchRules";

/**
 * The spaces around the note are there to show that a saved, trimmed note still matches.
 */
const typed = { assigneeId: "kim", photoId: "plate", note: " Номер " };

// Asking the factory needs all that assigning does and a photo besides. " Да " fails, as spaces
// don't count towards the length.
test.each([
  [typed, true, true],
  [{ ...typed, photoId: "" }, true, false],
  [{ ...typed, note: " Да " }, false, false],
  [{ ...typed, assigneeId: "" }, false, false],
])("%j can be assigned: %j, and asked of the factory: %j", (texts, assigns, asks) => {
  expect([!!assignStep(texts), !!askStep(texts)]).toEqual([assigns, asks]);
});

test("a step whose answer was lost is known by the new review that says the same", () => {
  const review: CommercialMatchReview = {
    version: "2",
    status: "AWAITING_FACTORY",
    assignee: { id: "kim", name: "Ким" },
    photoId: "plate",
    note: "Номер",
    answer: null,
    factoryId: null,
    manufacturer: "Горан",
    serialNumber: null,
  };
  const step = askStep(typed)!;
  expect(matchTexts(review)).toEqual({ ...typed, note: "Номер" });
  expect(shows(review, null, step)).toBe(true);
  // The same version before and after means that nothing new came, even though the texts agree.
  expect(shows(review, review, step)).toBe(false);
  // Assigning expects IN_REVIEW, and this review is AWAITING_FACTORY.
  expect(shows(review, null, assignStep(typed)!)).toBe(false);
  expect(shows({ ...review, note: "Двигатель" }, null, step)).toBe(false);
});
