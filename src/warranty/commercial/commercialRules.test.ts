/*
 * Checks the pure rules behind the commercial warranty screens: the lines shown for works and act
 * changes, the ticks of both forms, the queue that blocks a mark, and the way from a mark to a
 * claim draft. The mark and the field data are shared by several tests and differ from each other
 * on purpose, so changing one row there moves the results of more than one test.
 */
import { expect, test } from "vitest";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import type { CommercialWarrantyRow, CommercialWarrantySnapshot } from "@/model/warranty/commercialBodies";
import type { CommercialWarrantyData, CommercialWarrantyFieldData } from "@/model/warranty/commercialRecords";
import type { QueuedAction } from "@/sync/queuedAction";
import { reconciliationLines, reviewLine, workLines } from "./commercialRules";
import { extraction, firstTexts, firstTicks, isUnsaved, leftBy, seenByForm } from "./extractionRules";
import { isMarkBlocked, markBody, markedTicks, restoredTicks, withRow } from "./fieldMarkRules";
import { shownTicks, type Ticks } from "./ticks";

/**
 * The title repeats the id, so the expected lines can be read by the id alone.
 */
const row = (id: string, change: Partial<CommercialWarrantyRow> = {}): CommercialWarrantyRow => ({
  id,
  kind: "PART",
  title: id,
  quantity: null,
  unit: null,
  act: "IN_ACT",
  ...change,
});

test("rows are listed with what the factory says to them", () => {
  const rows = [row("Насос", { quantity: 2 }), row("Замена", { act: "TO_BE_INCLUDED" })];
  const work = { rows, actNumber: "А-7" } as CommercialWarrantySnapshot;
  const decision = { rowId: "Замена", status: "INFO_PROVIDED", note: "Фото есть" } as const;
  // workLines leaves falsy places, such as for a row without a decision; Lines takes them, and the
  // test drops them.
  expect(workLines(work, [decision]).filter(Boolean)).toEqual([
    "Коммерческий акт · А-7",
    "Насос · 2  · В коммерческом акте",
    "Замена · Включается при формировании акта",
    { text: "Ответ получен · Фото есть", kind: "caption" },
  ]);
});

// Three ways for an act to change: made since sending, when nothing was compared yet; replaced by
// another number since the last comparison; and the same number in a new revision, which takes one
// line instead of two.
test.each([
  [null, "А-7", false, ["Акт при отправке · не оформлен", "Текущий акт · А-7"]],
  ["А-7", "А-8", true, ["Акт при последней сверке · А-7", "Текущий акт · А-8"]],
  ["А-7", "А-7", true, ["Обновилась редакция акта А-7"]],
])("an act that was %s and is %s", (before, current, wasReviewed, lines) => {
  const changes = {
    version: "",
    before,
    current,
    rows: [{ id: "w", title: "Насос", change: "REMOVED" as const }],
  };
  const rest = [
    "Проверьте, какие позиции учтены к оплате по коммерческому акту.",
    "Насос · Строка отсутствует в текущей заявке",
  ];
  expect(reconciliationLines({ ...changes, actChanged: true }, wasReviewed)).toEqual([...lines, ...rest]);
  // With the act unchanged only its lines go; the changed rows are still told.
  expect(reconciliationLines({ ...changes, actChanged: false }, wasReviewed)).toEqual(rest);
});

test("the last comparison is shown with its note, if it has one", () => {
  const review = { by: "Белова", at: "2026-12-24T09:00:00Z", actNumber: null, actRevision: null } as const;
  // Compared with the line of an empty note, so the test doesn't depend on how name and time are
  // written.
  const said = (note: string) => reviewLine({ ...review, note, rows: [], rowRevisions: {} });
  expect(said("Сверено")).toBe(`${said("")} · Сверено`);
});

/**
 * Against the field data below, w1 differs only in its act, w2 has quantity 1 instead of 2, and
 * the last row isn't there at all.
 */
const mark = {
  photoIds: ["p1"],
  description: "Задир на штоке",
  rows: [row("w1"), row("w2", { quantity: 1 }), row("gone")],
  by: "Зуев",
  at: "2026-12-24T09:00:00Z",
};
const field: CommercialWarrantyFieldData = {
  version: "new",
  rows: [row("w1", { act: "TO_BE_INCLUDED" }), row("w2", { quantity: 2 }), row("w3")],
  photos: [],
  mark,
};
/**
 * The first upload has already become p1 but keeps its upload key; the second has no id yet.
 */
const choices = [
  { key: "upload:local-1", photoId: "p1" },
  { key: "upload:local-2", photoId: null },
];
const offered = { rows: field.rows, photos: choices.map(({ key }) => key) };

test("a saved mark opens with the rows that haven't changed since", () => {
  // Only w1 stays ticked: a change of act doesn't count, a change of quantity does. The saved p1
  // turns up under its upload key.
  expect(markedTicks(field, choices)).toEqual({ version: "new", rowIds: ["w1"], photos: ["upload:local-1"] });
});

test("ticked rows keep the version that they were ticked against, until none is left", () => {
  const ticks = { version: "old", rowIds: ["w1"], photos: [] };
  // w3 joins a choice made against "old", so the version stays "old": taking "new" would claim
  // that w1 had been seen in the newer data.
  expect(withRow(ticks, "w3", field)).toMatchObject({ version: "old", rowIds: ["w1", "w3"] });
  // Unticking w1 empties the choice, and the next row starts over with the version of the field.
  const none = withRow(ticks, "w1", field);
  expect(withRow(none, "w3", field)).toMatchObject({ version: "new", rowIds: ["w3"] });
});

test("what has left the request counts no longer, and a saved choice gives way to the record that it made", () => {
  const own = { rowIds: ["gone", "w3"], photos: ["upload:failed", "upload:local-2"] };
  const saved: Ticks = { rowIds: ["w1"], photos: [] };
  const left = { rowIds: ["w3"], photos: ["upload:local-2"] };
  // Own ticks hold without replaces, and with it while the record is still "1". At "2" the saved
  // choice takes over whole, even though w3 is still offered.
  expect(shownTicks(own, saved, "1", offered)).toMatchObject(left);
  expect(shownTicks({ ...own, replaces: "1" }, saved, "1", offered)).toMatchObject(left);
  expect(shownTicks({ ...own, replaces: "1" }, saved, "2", offered)).toMatchObject(saved);
});

test("a refused mark comes back with its photos, and without rows", () => {
  const body = markBody(
    { version: "old", rowIds: ["w1"], photos: ["upload:local-2", "p9"] },
    "",
    "warranty-1",
  );
  // The prefix decides the list: "upload:local-2" goes to the upload keys as "local-2", while "p9"
  // is a photo id as it stands.
  expect(body).toMatchObject({ photoIds: ["p9"], photoUploadKeys: ["local-2"] });
  // Both kinds of photo find their choice again, p1 through its photoId and local-2 through its
  // key. The row is dropped although w1 is still offered.
  expect(restoredTicks({ ...body, photoIds: ["p1"] }, field, choices)).toEqual({
    version: "new",
    rowIds: [],
    photos: ["upload:local-1", "upload:local-2"],
  });
});

test.each([
  ["", false],
  ["WARRANTY_MARK waiting", true],
  ["WARRANTY_MARK failed, COMPLETE pending", false],
  ["COMPLETE pending", true],
])("with %s in the queue", (queued, blocked) => {
  // An empty text still gives one step, with an empty code and no status, so the first case checks
  // a step that blocks nothing rather than an empty queue.
  const steps = queued.split(", ").map((step) => {
    const [code, status] = step.split(" ");
    return { code, status } as QueuedAction;
  });
  expect(isMarkBlocked(steps)).toBe(blocked);
});

test("a claim starts from the mark, goes on from its draft, and tells what isn't saved", () => {
  const data = {
    rows: [row("w1"), row("w2")],
    mark,
    engineHours: 6420,
    claim: null,
  } as unknown as CommercialWarrantyData;
  const texts = firstTexts(data);
  expect(texts).toEqual({
    description: mark.description,
    failedUnit: "",
    failureCause: "UNDETERMINED",
    engineHours: "6420",
  });
  // firstTicks keeps even the row that has left the request; dropping it is up to shownTicks.
  expect(firstTicks(data)).toEqual({ rowIds: ["w1", "w2", "gone"], photos: ["p1"] });

  // Differs from the mark in each text and tick, so values left over from the mark would show. The
  // photos stand in an order of their own, and zero hours must open as "0", not as an empty field.
  const claim = {
    description: "Брак",
    photoIds: ["p2", "p1"],
    commercialWork: { rows: [row("w2")] },
    fields: { failedUnit: "Насос", failureCause: "NORMAL_WEAR", engineHours: 0 },
  } as ManufacturerClaim;
  const drafted = { ...data, claim };
  const saved = firstTexts(drafted);
  const ticks = firstTicks(drafted);
  expect([saved.engineHours, ticks]).toEqual(["0", { rowIds: ["w2"], photos: ["p2", "p1"] }]);
  // Spaces at the end are no change, but emptied hours are, and so is another order of the same
  // photos.
  expect(isUnsaved(claim, { ...saved, failedUnit: "Насос " }, ticks)).toBe(false);
  expect(isUnsaved(claim, { ...saved, engineHours: "" }, ticks)).toBe(true);
  expect(isUnsaved(claim, saved, { ...ticks, photos: ["p1", "p2"] })).toBe(true);

  // After a lost answer the form knows its own draft again.
  const draft = extraction({ ...saved, failedUnit: " Насос" }, ticks)!;
  // Compared as JSON text, so the order of the keys counts too: leftBy and seenByForm have to
  // build their objects alike.
  expect(JSON.stringify(leftBy(draft, drafted))).toBe(JSON.stringify(seenByForm(drafted).sent));

  // Blank hours are allowed and become null. "12,5" isn't, and neither is a claim without rows:
  // both give null for the whole draft, which keeps the save button disabled.
  expect(extraction({ ...saved, engineHours: " " }, ticks)).toMatchObject({ engineHours: null });
  expect(extraction({ ...saved, engineHours: "12,5" }, ticks)).toBeNull();
  expect(extraction(saved, { ...ticks, rowIds: [] })).toBeNull();
});
