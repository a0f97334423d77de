/*
 * Checks the input formats of the commercial warranty steps and the pure rules beside them. Bodies
 * go through `outcome`, which gives the parsed body when the format accepts it and a list of
 * "path: message" texts when it doesn't. The cases vary a few valid bodies by one detail, so a
 * refusal can come only from that detail. The remaining tests call the rules directly, with no
 * server or stored data.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import {
  commercialActReviewInputSchema,
  commercialMatchReviewInputSchema,
  commercialRowDecisionInputSchema,
  commercialWarrantyInputSchema,
  commercialWarrantyMarkInputSchema,
} from "./commercialBodies";
import {
  canExtractCommercialWarranty,
  canMarkCommercialWarranty,
  sameCommercialRow,
  warrantyFieldPhotoChoices,
  warrantyFieldPhotoInput,
} from "./commercialWarranty";

const id = "00000000-0000-4000-8000-000000000001";
/**
 * Adding 10 keeps the suffix at two digits, 10 to 22, so that each id stays a well-formed UUID.
 */
const photos = Array.from({ length: 13 }, (_, n) => `00000000-0000-4000-8000-0000000000${10 + n}`);
/**
 * 64 lower-case hex digits, as the version format wants; the letter is needed for the upper-case
 * variant below to differ and be refused.
 */
const version = "0a".repeat(32);
const at = "2026-12-24T09:00:00.000Z";
const NO_PHOTOS = "photoIds: Выберите фото из заявки";

const mark = { version, rowIds: ["w1"], photoIds: [id], description: "Течь по штоку цилиндра" };
/**
 * Zero engine hours are the lowest accepted value, so the valid draft covers that limit too.
 */
const draft = {
  sourceVersion: version,
  claimVersion: null,
  rowIds: ["w1", "p1"],
  photoIds: [id],
  description: mark.description,
  failedUnit: "Гидроцилиндр",
  failureCause: "UNDETERMINED",
  engineHours: 0,
};
const decided = { rowId: "w1", decision: "ACCEPTED", note: "Дефект уплотнения" };

// A text is the one expected message, true means accepted, and false means refused for whatever
// reason. In the case of 13 photos, 12 ids pass the limit of their own list, and only the sum 12 +
// 1 is too many. The 19 letters have 21 characters with their blanks, so they are refused only
// because trimming comes before the length check.
test.each([
  ["a mark", commercialWarrantyMarkInputSchema, mark, true],
  ["a mark of no photo", commercialWarrantyMarkInputSchema, { ...mark, photoIds: [] }, NO_PHOTOS],
  [
    "a mark of a waiting photo alone",
    commercialWarrantyMarkInputSchema,
    { ...mark, photoIds: [], photoUploadKeys: ["photo-01"] },
    true,
  ],
  [
    "a mark of 13 photos",
    commercialWarrantyMarkInputSchema,
    { ...mark, photoIds: photos.slice(1), photoUploadKeys: ["photo-01"] },
    NO_PHOTOS,
  ],
  [
    "19 characters between blanks",
    commercialWarrantyMarkInputSchema,
    { ...mark, description: ` ${"х".repeat(19)} ` },
    "description: Опишите дефект и работы — не меньше 20 знаков",
  ],
  ["a mark with more than that", commercialWarrantyMarkInputSchema, { ...mark, claimVersion: at }, false],
  ["another token", commercialWarrantyMarkInputSchema, { ...mark, version: version.toUpperCase() }, false],
  ["a claim", commercialWarrantyInputSchema, draft, true],
  [
    "a claim of one row twice",
    commercialWarrantyInputSchema,
    { ...draft, rowIds: ["w1", "w1"] },
    "rowIds: Каждую строку можно выбрать один раз",
  ],
  [
    "a claim of one photo twice",
    commercialWarrantyInputSchema,
    { ...draft, photoIds: [id, id] },
    "photoIds: Каждое фото можно выбрать один раз",
  ],
  ["a claim of no photo", commercialWarrantyInputSchema, { ...draft, photoIds: [] }, NO_PHOTOS],
  ["a million hours", commercialWarrantyInputSchema, { ...draft, engineHours: 1_000_000 }, true],
  ["more hours", commercialWarrantyInputSchema, { ...draft, engineHours: 1_000_001 }, false],
  ["half an hour", commercialWarrantyInputSchema, { ...draft, engineHours: 12.5 }, false],
  ["no hours", commercialWarrantyInputSchema, { ...draft, engineHours: null }, false],
  ["decisions", commercialRowDecisionInputSchema, { version: at, rows: [decided] }, true],
  [
    "two decisions on a row",
    commercialRowDecisionInputSchema,
    { version: at, rows: [decided, decided] },
    "rows: У каждой позиции должно быть одно решение",
  ],
  [
    "the service's part of a decision",
    commercialRowDecisionInputSchema,
    { version: at, rows: [{ ...decided, decision: "INFO_PROVIDED" }] },
    false,
  ],
  [
    "a machine to find",
    commercialMatchReviewInputSchema,
    { action: "ASSIGN", version: null, note: "Шильдик", assigneeId: id, photoId: null },
    true,
  ],
  [
    "an answer to nothing",
    commercialMatchReviewInputSchema,
    { action: "ANSWER_FACTORY", version: null, note: "Наша" },
    false,
  ],
])("%s", (_, format, body, expected) => {
  const result = outcome(format, body);
  // Comparing with a list of one also proves that the format reports nothing else.
  if (typeof expected === "string") expect(result).toEqual([expected]);
  else expect(Array.isArray(result)).toBe(!expected);
});

test("texts go out without the blanks at their ends", () => {
  expect(
    outcome(commercialWarrantyMarkInputSchema, { ...mark, description: ` ${mark.description}\n` }),
  ).toEqual(mark);
  // A missing note becomes an empty string, so later code needn't handle its absence.
  expect(outcome(commercialActReviewInputSchema, { version })).toEqual({ version, note: "" });
});

// Marking and extracting never overlap: an empty third value means that neither is possible, be it
// for the status or for the type.
test.each([
  ["REPAIR", "IN_PROGRESS", "marked"],
  ["REPAIR", "ON_OBJECT", "marked"],
  ["DIAGNOSTICS", "COMPLETED_BY_ENGINEER", "extracted"],
  ["REPAIR", "CLOSED", "extracted"],
  ["REPAIR", "ASSIGNED", ""],
  ["REPAIR", "CANCELLED", ""],
  ["WARRANTY", "IN_PROGRESS", ""],
  ["WARRANTY", "CLOSED", ""],
] as const)("the rows of a request that is %s and %s can be: %s", (type, status, can) => {
  expect(canMarkCommercialWarranty(type, status)).toBe(can === "marked");
  expect(canExtractCommercialWarranty(type, status)).toBe(can === "extracted");
});

test("a row is the same in another act, and another one with another quantity", () => {
  const row = { id: "w1", kind: "WORK", title: "Замена", quantity: 2, unit: "ч", act: "IN_ACT" } as const;
  // Only kind, title, quantity and unit are compared, so a new id or act state doesn't count as a
  // change.
  expect(sameCommercialRow(row, { ...row, id: "w2", act: "TO_BE_INCLUDED" })).toBe(true);
  expect(sameCommercialRow(row, { ...row, quantity: null })).toBe(false);
});

test("a photo keeps its key when it is uploaded, and goes out by it", () => {
  // The first photo has no upload key and goes by its id. The second is still in the queue below
  // as well, and must be offered once, with its id.
  const sent = [{ id }, { id: "second", uploadKey: "photo-01" }];
  const choices = warrantyFieldPhotoChoices({ photos: sent }, ["photo-01", "photo-02"]);
  expect(choices).toEqual([
    { key: id, photoId: id },
    { key: "upload:photo-01", photoId: "second" },
    { key: "upload:photo-02", photoId: null },
  ]);
  // Each key ends up in just one of the lists, so the mark's photo limit counts no photo twice.
  expect(warrantyFieldPhotoInput(choices.map(({ key }) => key))).toEqual({
    photoIds: [id],
    photoUploadKeys: ["photo-01", "photo-02"],
  });
});
