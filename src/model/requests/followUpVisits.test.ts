/*
 * Tests the follow-up visit schemas at their limits and the rules that work on an engineer's
 * drafts. The table sends one body per row through a schema and looks only at whether it passes.
 * The checklist test plays the engineer's part: it enters drafts step by step, collects them and
 * watches the valid flag change. The remaining tests cover late or refused replies and the key of
 * a part row.
 */
import { expect, test } from "vitest";
import { newUuid } from "../server/ids";
import {
  followUpVisitChangeSchema,
  followUpVisitQuerySchema,
  followUpVisitReportSchema,
  followUpVisitSchema,
  visitReplySchema,
} from "./followUpBodies";
import {
  collectVisitChecks,
  followUpNeedsReplacement,
  followUpPartKey,
  updateVisitCheckDraft,
  type VisitCheckDrafts,
} from "./followUpRules";

const id = newUuid();
const now = "2026-05-01T10:00:00Z";
const visit = { engineerId: id, startsAt: now, endsAt: now, purpose: " Проверить " };
/**
 * Each call makes a new partId, so parts(40) has no repeated rows and parts(41) can fail only by
 * its count.
 */
const part = () => ({ partId: newUuid(), warehouseId: id, lotId: null, quantity: 1.15 });
const parts = (n: number) => ({ plannedParts: Array.from({ length: n }, part) });
const photos = (n: number) => ({ handover: { photoIds: Array.from({ length: n }, newUuid) } });
/**
 * The type is unknown because a query string brings minutes as text, while other callers may pass
 * a number.
 */
const search = (minutes: unknown) => ({ engineerId: id, from: "2026-05-01", minutes });
/**
 * Made once and used twice, so both rows have the same key. With a lot added to one of them the
 * keys differ and both are accepted.
 */
const repeated = part();

// A search length must be a multiple of 30 from 30 to 480: 100 fails the step and 510 the upper
// bound. The broken JSON in the last row has to end as a failed parse, not as an exception.
test.each([
  [true, followUpVisitSchema, { ...visit, ...parts(40), ...photos(6) }],
  [false, followUpVisitSchema, { ...visit, ...parts(41) }],
  [false, followUpVisitSchema, { ...visit, ...photos(7) }],
  [false, followUpVisitSchema, { ...visit, plannedParts: [repeated, repeated] }],
  [true, followUpVisitSchema, { ...visit, plannedParts: [repeated, { ...repeated, lotId: id }] }],
  [false, followUpVisitSchema, { ...visit, handover: { photoIds: [id, id] } }],
  [true, followUpVisitQuerySchema, search("120")],
  [true, followUpVisitQuerySchema, search(480)],
  [false, followUpVisitQuerySchema, search(0)],
  [false, followUpVisitQuerySchema, search(100)],
  [false, followUpVisitQuerySchema, search("510")],
  [true, followUpVisitChangeSchema, { action: "CANCEL", revision: 0, reason: "Дождь" }],
  [false, followUpVisitChangeSchema, { action: "CANCEL", revision: 0, reason: "Дождь", purpose: "Дождь" }],
  [true, followUpVisitChangeSchema, { action: "MOVE", revision: 0, reason: "Дождь", ...visit }],
  [true, visitReplySchema, { action: "CONFIRMED", revision: 1 }],
  [false, visitReplySchema, { action: "CONFIRMED", revision: 1, reason: "Дождь" }],
  [false, followUpVisitReportSchema, { report: "Готово", revision: "-1" }],
  [false, followUpVisitReportSchema, { report: "Готово", revision: "1.5" }],
  [false, followUpVisitReportSchema, { report: "Готово", revision: "" }],
  [false, followUpVisitReportSchema, { report: "Готово", results: "[{" }],
])("%s: %#", (accepted, schema, body) => {
  expect(schema.safeParse(body).success).toBe(accepted);
});

test("a report that comes as a form is read like any other", () => {
  const results = [{ status: "DONE", note: "Сухо" }];
  const form = { report: "Готово", revision: "12", results: JSON.stringify(results) };
  expect(followUpVisitReportSchema.parse(form)).toEqual({ report: "Готово", revision: 12, results });
});

test("each result brings what its item asks for", () => {
  const kinds = ["RESULT", "PHOTO", "MEASUREMENT", "PHOTO", "PHOTO"] as const;
  const checklist = kinds.map((kind) => ({ label: kind, kind }));
  let drafts: VisitCheckDrafts<string> = {};
  const enter = (index: number, draft: Parameters<typeof updateVisitCheckDraft<string>>[2]) => {
    // The update returns a new map, so it has to be assigned back. Fields entered earlier for an
    // item stay unless the new draft names them.
    drafts = updateVisitCheckDraft(drafts, index, { note: " Сухо ", ...draft });
  };
  // A measurement on an item that asks only for a description is left out of the result and
  // doesn't make it invalid.
  enter(0, { measurement: "12 бар" });
  enter(1, { skipped: true, photo: "a" });
  enter(2, { measurement: " " });
  enter(3, { photo: "b" });
  enter(4, { photo: "c" });
  // The blank measurement at place 2 is dropped, so that item lacks what it asks for.
  expect(collectVisitChecks(checklist, drafts).valid).toBe(false);
  enter(2, { measurement: " 12 бар " });
  const done = { status: "DONE", note: "Сухо" };
  // photoIndex counts the files sent, not the places in the checklist: items 3 and 4 get 0 and 1.
  // Photo "a" stays behind because its item was skipped.
  expect(collectVisitChecks(checklist, drafts)).toEqual({
    results: [
      done,
      { status: "SKIPPED", note: "Сухо" },
      { ...done, measurement: "12 бар" },
      { ...done, photoIndex: 0 },
      { ...done, photoIndex: 1 },
    ],
    files: ["b", "c"],
    valid: true,
  });
  // Trimmed, the note has two characters, one short of the minimum.
  enter(0, { note: " да " });
  expect(collectVisitChecks(checklist, drafts).valid).toBe(false);
  expect(collectVisitChecks([], {})).toEqual({ results: [], files: [], valid: true });
});

// A deadline equal to now has already passed, and one second later has not. Once there is a reply
// the deadline no longer counts, and only BLOCKED calls for somebody else.
test.each([
  [true, { replyDueAt: now }],
  [false, { replyDueAt: "2026-05-01T10:00:01Z" }],
  [false, { replyDueAt: now, reply: { action: "CONFIRMED" } }],
  [true, { reply: { action: "BLOCKED" } }],
  [false, {}],
])("somebody else has to go: %s for %o", (needed, state) => {
  expect(followUpNeedsReplacement(state, new Date(now))).toBe(needed);
});

test("a part without a lot is another row than one with it", () => {
  expect(followUpPartKey({ partId: "p", warehouseId: "w", lotId: null })).toBe("p/w/");
});
