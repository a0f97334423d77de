/*
 * Checks the planning rules by laying typed and chosen changes over the values a form starts with
 * and looking at what planBody makes of them. One board and one existing visit are the base for
 * the tests. Bodies are parsed by the request schemas or compared with the visit as the server has
 * it; part rows and window searches are tested directly.
 */
import { expect, test } from "vitest";
import {
  followUpVisitChangeSchema,
  followUpVisitQuerySchema,
  followUpVisitSchema,
} from "@/model/requests/followUpBodies";
import type { FollowUpVisit, FollowUpVisitBoard } from "@/model/requests/followUpVisits";
import { newUuid } from "@/model/server/ids";
import {
  type Chosen,
  firstChosen,
  firstTexts,
  hasWrongQuantity,
  holdsPlan,
  partLabel,
  partName,
  partRows,
  placesLeft,
  planBody,
  windowKey,
  windowQuery,
} from "./planRules";

const [engineer, other, earlier, warehouse] = [newUuid(), newUuid(), newUuid(), newUuid()];
const window = { startsAt: "2027-05-03T06:00:00Z", endsAt: "2027-05-03T08:00:00Z" };
const hose = {
  partId: newUuid(),
  warehouseId: warehouse,
  lotId: null,
  name: "Рукав",
  unit: "м",
  warehouse: "Склад",
  lot: null,
};
const check = { label: "Проверить течь", kind: "RESULT" as const };
const carried = { ...check, visitId: earlier, index: 0, reason: "Дождь", report: "Не успел" };

const board: FollowUpVisitBoard = {
  editable: true,
  engineers: [
    { id: engineer, name: "Орлов" },
    { id: other, name: "Зуев" },
  ],
  visits: [],
  openChecks: [{ ...carried, index: 1 }],
  partOptions: [{ ...hose, available: 3, plannedElsewhere: 0 }],
};
/**
 * The checklist holds two equal items, and carried ones count as its tail: 2 less 1 in
 * carriedChecks leaves one item of the visit's own. Its engineer is second on the board, so
 * falling back to the first would show.
 */
const visit = {
  id: newUuid(),
  purpose: "Поставить рукав",
  replyDueAt: "2027-05-01T15:00:00Z",
  edit: { revision: 4, engineerId: other },
  handover: {
    note: "Ключ у охраны",
    photoIds: [],
    photos: [],
    checklist: [check, check],
    carriedChecks: [carried],
  },
  plannedParts: [{ ...hose, quantity: 1.5 }],
} as unknown as FollowUpVisit;

const hoseField = partName({ ...hose, available: 3, plannedElsewhere: 0 });
const NEW = { engineerId: engineer, window: windowKey(window), purpose: " Поставить рукав " };
/**
 * The fixed clock stands before the visit's deadline, so that deadline is filled in. The revision
 * goes along only with a visit, which planBody refuses without one.
 */
const body = (typed: object, planned = {}, chosen?: Partial<Chosen>) => {
  const all = { board, ...planned };
  const texts = { ...firstTexts(all, Date.parse("2027-04-30T00:00:00Z")), ...typed };
  return planBody(
    texts,
    { ...firstChosen(all), ...chosen },
    all,
    [window],
    "visit" in planned ? 4 : undefined,
  );
};

test("a new visit takes open items and parts along", () => {
  const sent = body({ ...NEW, [hoseField]: "1,5" }, {}, { carried: [`${earlier}/1`] });
  expect(followUpVisitSchema.parse(sent)).toMatchObject({
    purpose: "Поставить рукав",
    handover: { carryChecks: [{ visitId: earlier, index: 1 }] },
    plannedParts: [{ quantity: 1.5 }],
  });
  // toMatchObject lets extra keys pass, so this shows separately that an empty deadline leaves its
  // key out.
  expect(sent).not.toHaveProperty("replyDueAt");
});

test("a visit is moved or prepared with what it had, without the items carried before", () => {
  const moved = followUpVisitChangeSchema.parse(body({ ...NEW, reason: "Дождь" }, { visit }));
  expect(moved).toMatchObject({ action: "MOVE", revision: 4, replyDueAt: "2027-05-01T15:00:00.000Z" });
  // No window is chosen here: preparation alone returns before window, purpose and reason are
  // looked at.
  const prepared = followUpVisitChangeSchema.parse(body({}, { visit, prepareOnly: true }));
  expect(prepared).toMatchObject({
    action: "PREPARE",
    handover: { note: "Ключ у охраны", checklist: [check], carryChecks: [] },
    plannedParts: [{ quantity: 1.5 }],
  });
  expect(firstTexts({ board, visit }).engineerId).toBe(other);
  expect(firstTexts({ board, visit }, Date.parse("2027-05-02T00:00:00Z")).due).toBe("");
  // One own item and one carried before are taken off the limit: 6 - 1 - 1 = 4.
  expect(placesLeft(firstChosen({ visit, board }), visit)).toBe(4);
});

// The body is built at revision 4 and the visit compared is at 5. The second case puts 4 back: an
// unchanged revision means not saved, even when the content is equal.
test.each([
  ["as it was sent", {}, true],
  ["at the version before", { edit: { revision: 4, engineerId: other } }, false],
  ["with another note", { handover: { ...visit.handover, note: "" } }, false],
  ["with fewer parts", { plannedParts: [] }, false],
])("a prepared visit that the server has %s", (_case, change, isHeld) => {
  const sent = body({}, { visit, prepareOnly: true })!;
  const now = { ...visit, edit: { revision: 5, engineerId: other }, ...change } as FollowUpVisit;
  expect(holdsPlan(now, sent)).toBe(isHeld);
});

// Each case spoils one thing. A typed zero is refused, while an empty field means no part. 1,005
// fits into the 3 available but not into hundredths: times 100 it is about 100.5, half away from a
// whole number. In the last case 1,5 stays planned with 0 available.
test.each<[string, object, object?, Partial<Chosen>?]>([
  ["without a window", { window: "" }],
  ["with a short purpose", { purpose: " П " }],
  ["with a day that does not exist", { due: "31.02.2027" }],
  ["with more than there is", { [hoseField]: "4" }],
  ["with nothing of a part", { [hoseField]: "0" }],
  ["with a thousandth of a part", { [hoseField]: "1,005" }],
  ["with an item that has no name", {}, {}, { checks: [{ key: 7, kind: "PHOTO" }] }],
  ["moved without a reason", {}, { visit }],
  ["moved with parts that are gone", { reason: "Дождь" }, { visit, board: { ...board, partOptions: [] } }],
])("no visit goes out %s", (_why, typed, planned, chosen) => {
  expect(body({ ...NEW, ...typed }, planned, chosen)).toBeNull();
});

test("a planned part that is gone shows as such, and only a wrong quantity is called wrong", () => {
  const rows = partRows({ board: { ...board, partOptions: [] }, visit });
  expect(rows.map(partLabel)).toEqual(["Рукав · Склад · доступно 0 м"]);
  expect(hasWrongQuantity(rows, { [hoseField]: "1,5" })).toBe(true);
  // Only the amount available counts here, so 1,005 of 3 passes, although planBody turns it down.
  expect(hasWrongQuantity(partRows({ board }), { [hoseField]: "1,005" })).toBe(false);
  expect(partLabel({ ...hose, lot: "П-1", available: 1200, plannedElsewhere: 2 })).toBe(
    "Рукав · Склад · П-1 · доступно 1\u00A0200 м · на других выездах 2 м",
  );
});

// 45 is within the bounds but no multiple of 30; 510 is a multiple but above 480.
test.each([
  ["30", "03.05.2027", true],
  ["480", "03.05.2027", true],
  ["45", "03.05.2027", false],
  ["510", "03.05.2027", false],
  ["120", "31.02.2027", false],
])("a search for %s minutes from %s: %s", (minutes, from, runs) => {
  const query = windowQuery({ engineerId: engineer, minutes, from });
  expect(query !== null).toBe(runs);
  if (query) expect(followUpVisitQuerySchema.safeParse(query).success).toBe(true);
});
