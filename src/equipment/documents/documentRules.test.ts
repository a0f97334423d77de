/*
 * Pins the rules for a document's term, its reminders, the fields that the form sends and the
 * check that a save arrived. The day is passed in as a constant, so the results don't depend on
 * the clock.
 */
import { describe, expect, it } from "vitest";
import { type DocumentInput, documentFields, isSaved } from "./documentBody";
import { documentNoticeDue, documentState, documentTerm, type EquipmentDocument } from "./documentRules";

const TODAY = "2026-12-23";
/**
 * Goes through documentState first, so the wording is tested with the state and days that really
 * belong to the date.
 */
const termOn = (validUntil: string | null) =>
  documentTerm({ validUntil, ...documentState(validUntil, TODAY) });

describe("the term of a document", () => {
  // Only the first ten characters of a date count, so a time late in the evening doesn't move the
  // day. 30 days left still counts as SOON; 31 gives the plain date.
  it.each([
    ["2026-12-22", "истёк 1 день назад"],
    ["2026-12-23", "сегодня последний день"],
    ["2026-12-23T21:00:00Z", "сегодня последний день"],
    ["2026-12-25", "осталось 2 дня"],
    ["2027-01-22", "осталось 30 дней"],
    ["2027-01-23", "до 23.01.2027"],
    [null, "бессрочный"],
  ])("%s: %s", (validUntil, text) => {
    expect(termOn(validUntil)).toBe(text);
  });
});

it.each([
  ["2027-01-12", null, 30],
  ["2027-01-12", 30, null],
  ["2026-12-30", 30, 7],
  ["2026-12-28", null, 7],
  ["2026-12-23", 7, null],
  ["2026-12-22", 7, 0],
  ["2026-12-22", 0, null],
  ["2027-12-22", null, null],
  [null, null, null],
])("valid until %s, reminded at %s: the reminder of %s is due", (validUntil, sent, due) => {
  // 2026-12-28 is 5 days away, so the reminder of 7 is due. On the last day 7 is still the
  // nearest, and having been sent, it isn't repeated. A day later 0 is due.
  expect(documentNoticeDue(validUntil, sent, TODAY)).toBe(due);
});

describe("what the form sends", () => {
  // The blank title is allowed for insurance; changing only the kind to OTHER makes the same
  // fields unsendable.
  const typed = {
    kind: "INSURANCE",
    title: " ",
    number: " 12 ",
    issuedAt: "1.2.2026",
    validUntil: "",
    passport: "",
  };
  it("clears an emptied date, and takes days and months of one digit", () => {
    expect(documentFields(typed)).toEqual({
      kind: "INSURANCE",
      title: "",
      number: "12",
      issuedAt: "2026-02-01",
      validUntil: "",
    });
  });
  it.each([{ issuedAt: "31.02.2026" }, { validUntil: "завтра" }, { kind: "OTHER" }])(
    "nothing for %o",
    (change) => {
      expect(documentFields({ ...typed, ...change })).toBeNull();
    },
  );
});

it("finds a saved document by what it says and by its scan", () => {
  // The stored nulls must match the empty strings that the form sends.
  const known = { kind: "OTHER", title: "Акт", number: null, issuedAt: null, validUntil: null, file: null };
  const before = known as EquipmentDocument;
  const scanned = { ...before, file: { name: "document.jpg", mime: "image/jpeg" } };
  const sent = { kind: "OTHER", title: "Акт", number: "", issuedAt: "", validUntil: "" } as DocumentInput;
  const scan = { uri: "file:///1.jpg", mimeType: "image/jpeg", takenAt: "" } as const;
  expect(isSaved(sent, before, scanned)).toBe(true);
  expect(isSaved({ ...sent, title: "Наряд" }, before)).toBe(false);
  expect(isSaved({ ...sent, scan }, scanned, before)).toBe(true);
  // Nobody can tell whether it is the new one.
  expect(isSaved({ ...sent, scan }, scanned, scanned)).toBe(false);
  // The scan is still there, so its removal hasn't arrived.
  expect(isSaved({ ...sent, removeFile: true }, scanned, scanned)).toBe(false);
});
