/*
 * Checks the limits on remarks and photos, how drafts turn into what is sent, the hint under the
 * reason and the reading of a contractor's typed report. The drafts are plain objects by line key,
 * and their order decides the numbering of the photos.
 */
import { expect, test } from "vitest";
import type { PickedPhoto } from "@/media/takePhoto";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { externalReport } from "./externalCompleteRules";
import {
  mayHavePhoto,
  prepareAcceptanceReview,
  type RemarkDraft,
  type RemarkDrafts,
  remarkPhoto,
  remarksAreReady,
  returnHint,
} from "./returnRules";

const photo = (uri: string): PickedPhoto => ({ uri, mimeType: "image/png", takenAt: "" });
const drafts = (count: number, draft: RemarkDraft): RemarkDrafts =>
  Object.fromEntries(Array.from({ length: count }, (_, index) => [`visit:${index}`, draft]));

test("photos are numbered by the remarks that are sent", () => {
  // "visit:3" has a blank note and is dropped together with its photo. So photo "c" gets index 1,
  // not 2, and every index still points to the right file.
  const { remarks, files } = prepareAcceptanceReview({
    "visit:2": { note: " Нет фото ", photo: photo("a"), visitEvidence: "PHOTO" },
    "visit:3": { note: "  ", photo: photo("b") },
    "control:1": { note: "Мимо допуска", requiresRemeasurement: true },
    "visit:1": { note: "Не то", photo: photo("c"), requiresRemeasurement: false },
  });
  // A flag that is false isn't sent as such: "visit:1" goes out without it.
  expect(remarks).toEqual([
    { key: "visit:2", note: "Нет фото", photoIndex: 0, visitEvidence: "PHOTO" },
    { key: "control:1", note: "Мимо допуска", requiresRemeasurement: true },
    { key: "visit:1", note: "Не то", photoIndex: 1 },
  ]);
  // File names count from 1, while `photoIndex` counts from 0.
  expect(files.map(remarkPhoto)).toEqual([
    { uri: "a", name: "remark-1.jpg", type: "image/png" },
    { uri: "c", name: "remark-2.jpg", type: "image/png" },
  ]);
});

// The edges: a note needs three letters after trimming, so "Не " fails; 20 remarks pass and 21
// don't; four photos pass and five don't. No remarks at all is fine, but one ticked line with an
// empty note holds back the rest.
test.each([
  [{}, true],
  [{ a: { note: "Нет" } }, true],
  [{ a: { note: "Не " } }, false],
  [{ a: { note: "Нет фото" }, b: { note: "" } }, false],
  [drafts(20, { note: "Нет" }), true],
  [drafts(21, { note: "Нет" }), false],
  [drafts(4, { note: "Нет", photo: photo("a") }), true],
  [drafts(5, { note: "Нет", photo: photo("a") }), false],
])("remarks %# may be sent: %s", (remarks, expected) => {
  expect(remarksAreReady(remarks)).toBe(expected);
});

test("a line keeps its photo when there is no place for another", () => {
  // All four places for photos are taken, and "next" has none of them.
  const full = { ...drafts(4, { note: "Нет", photo: photo("a") }), next: { note: "" } };
  // "visit:0" may still replace its own photo, as that doesn't raise the count.
  expect([mayHavePhoto(full, "visit:0"), mayHavePhoto(full, "next")]).toEqual([true, false]);
});

const agreement = { external: true, name: "Редуктор" };

// Spaces at the ends don't count: "Течь   " has four letters of the ten needed, so six are
// missing. An external contractor gets no notification, so the hint promises none and asks the
// user to pass the word on.
test.each([
  ["Течь   ", {}, "Ещё 6 символов — причину увидит Орлов"],
  ["Течь осталась", {}, "Орлов получит уведомление, заявка вернётся к нему в работу"],
  [
    "Течь осталась",
    { contractor: { company: { name: "Техно" } } },
    "Техно и его инженер получат уведомление",
  ],
  ["", { assignedTo: null }, "Ещё 10 символов — причину увидит Инженер"],
  ["Течь", { assignedTo: null, agreement }, "Ещё 6 символов"],
  ["Течь осталась", { assignedTo: null, agreement }, "Сообщите подрядчику сами: Редуктор"],
])("after the reason %j with %j: %s", (reason, change, hint) => {
  const request = { contractor: null, assignedTo: { fullName: "Орлов" }, ...change };
  expect(returnHint(reason, request as unknown as RequestDetail)).toBe(hint);
});

// Spaces between digits, the non-breaking one included, are skipped and a comma marks the
// decimals. Zero, an empty field and anything that isn't one finite number give no report, and
// neither does too short a text, whatever the price.
test.each([
  ["Заменили рукав", "18 500,50", 18500.5],
  ["Заменили рукав", "18\u00a0500", 18500],
  [" Заменили ", "1", undefined],
  ["Заменили рукав", "0", undefined],
  ["Заменили рукав", "", undefined],
  ["Заменили рукав", "Infinity", undefined],
  ["Заменили рукав", "1,5,0", undefined],
])("a contractor's report %j for %j costs %s", (engineerReport, typed, price) => {
  expect(externalReport({ engineerReport, price: typed })?.price).toBe(price);
});
