/*
 * Checks the bodies that parties to a warranty visit send, and the key by which a machine is
 * recognised. A row of the table expects either a plain verdict or the exact message under the
 * note field, and one assertion serves both.
 */
import { expect, test } from "vitest";
import { normalizeStoredWarrantyEquipmentKey, warrantyVisitEquipmentKey } from "./machineKeys";
import {
  warrantyVisitActionSchema,
  warrantyVisitAnswerSchema,
  warrantyVisitMoveAnswerSchema,
  warrantyVisitProposalSchema,
} from "./visitBodies";

const id = "00000000-0000-4000-8000-000000000001";
const version = "2027-03-01T09:00:00.000Z";
/**
 * The start carries an offset, whereas a version must be written in UTC; the table swaps one for
 * the other to show it.
 */
const proposal = { startsAt: "2027-03-04T10:00:00+03:00", work: "Замена насоса", crewRequested: false };
const answer = { version, action: "DECLINE", allowCrew: false };
const accept = { action: "ACCEPT_REPORT", version, reportVersion: version };
const move = { action: "MOVE", version, startsAt: proposal.startsAt, note: "Нет детали" };
const REASON = "Укажите причину отказа";

// Length is counted after trimming: " ТО-2 " has six characters but keeps four, one below
// TEXT_MIN. A refused proposal needs any note that isn't blank, a refused move at least five
// characters. WITHDRAW fails here because it takes neither a start nor a note.
test.each([
  ["a proposal", warrantyVisitProposalSchema, proposal, true],
  ["too little work", warrantyVisitProposalSchema, { ...proposal, work: " ТО-2 " }, false],
  ["a proposal with more than that", warrantyVisitProposalSchema, { ...proposal, version }, false],
  ["a refusal of blanks", warrantyVisitAnswerSchema, { ...answer, note: "  " }, REASON],
  ["a consent without a word", warrantyVisitAnswerSchema, { ...answer, action: "APPROVE" }, true],
  [
    "a move refused in four characters",
    warrantyVisitMoveAnswerSchema,
    { version, decision: "DECLINE", note: "рано" },
    REASON,
  ],
  [
    "a move refused in five",
    warrantyVisitMoveAnswerSchema,
    { version, decision: "DECLINE", note: "рано!" },
    true,
  ],
  ["a report without photos", warrantyVisitActionSchema, { ...accept, photoIds: [] }, true],
  ["a report with 17 photos", warrantyVisitActionSchema, { ...accept, photoIds: Array(17).fill(id) }, false],
  ["a move in the company's time", warrantyVisitActionSchema, move, true],
  ["a version with an offset", warrantyVisitActionSchema, { ...move, version: proposal.startsAt }, false],
  ["a withdrawal with a reason", warrantyVisitActionSchema, { ...move, action: "WITHDRAW" }, false],
])("%s", (_, schema, body, outcome) => {
  const { success, error } = schema.safeParse(body);
  // An issue anywhere but on the note becomes false, so a row with a message passes only if that
  // message is the sole issue and sits on the right field.
  const said = error?.issues.map(({ path, message }) => path.join() === "note" && message);
  expect(typeof outcome === "string" ? said : success).toEqual(
    typeof outcome === "string" ? [outcome] : outcome,
  );
});

test("a machine is known by its brand and serial number, however they are written", () => {
  // The Cyrillic brand becomes its Latin name, and the serial number loses its hyphen and blank
  // and is put in capitals.
  expect(warrantyVisitEquipmentKey("комацу", "pc-200 8")).toBe('["komatsu","PC2008"]');
  expect(warrantyVisitEquipmentKey("", "PC2008")).toBeNull();
  // A serial number of signs alone has nothing left to compare, so it gives no key.
  expect(warrantyVisitEquipmentKey("Komatsu", " - ")).toBeNull();
  expect(normalizeStoredWarrantyEquipmentKey('["CAT","ab-1"]')).toBe('["caterpillar","AB1"]');
  // A stored key must be a JSON array of exactly two strings: these have one part, three parts, a
  // number, and no JSON at all.
  const wrong = ['["CAT"]', '["CAT","1","2"]', '["CAT",1]', "CAT"];
  expect(wrong.map(normalizeStoredWarrantyEquipmentKey)).toEqual([null, null, null, null]);
});
