/*
 * Checks which choices and times make a body to send, when the order of two times is called wrong,
 * and how the number of events decides what can be done with a substitute.
 */
import { expect, test } from "vitest";
import type { Substitution } from "./substitutionRecords";
import { endsTooEarly, isCancellable, isOnSite, substitutionBody } from "./substitutionRules";

const lists = { candidates: [{ id: "m1", number: "БЛ-7" }], sites: [{ id: "s1", name: "Борт" }] };
const typed = { equipmentId: "m1", siteId: "s1", startsAt: "01.03.2027", endsAt: "02.03.2027 08:00" };

// Each row changes the valid base above. The start has no time and is read as 18:00, so an end at
// 18:00 that day leaves an empty window and nothing is sent.
test.each([
  ["a day without a time ends at 18:00", {}, true],
  ["no machine", { equipmentId: "" }, false],
  ["a machine that works elsewhere by now", { equipmentId: "m2" }, false],
  ["a day that does not exist", { startsAt: "31.02.2027" }, false],
  ["an end at the start", { endsAt: "01.03.2027 18:00" }, false],
])("what is sent for %s", (_what, change, isSent) => {
  const body = substitutionBody({ ...typed, ...change }, lists);
  // Only the day is compared; a null body gives undefined.
  expect(body?.startsAt.slice(0, 10)).toBe(isSent ? "2027-03-01" : undefined);
});

test("only two times that read can be in the wrong order", () => {
  // Equal times count as a wrong order too.
  expect(endsTooEarly({ startsAt: "01.03.2027 09:00", endsAt: "01.03.2027 09:00" })).toBe(true);
  expect(endsTooEarly({ startsAt: "01.03.2027 09:00", endsAt: "" })).toBe(false);
});

test.each([
  ["planned", true, 0, { cancellable: true, onSite: false }],
  ["received", true, 1, { cancellable: false, onSite: true }],
  ["returned", true, 2, { cancellable: false, onSite: false }],
  ["cancelled", false, 0, { cancellable: false, onSite: false }],
])("a substitute that is %s", (_state, active, events, expected) => {
  // The rules look at the length alone, so empty slots will do for events.
  const substitution = { active, events: Array(events) } as unknown as Substitution;
  expect({ cancellable: isCancellable(substitution), onSite: isOnSite(substitution) }).toEqual(expected);
});
