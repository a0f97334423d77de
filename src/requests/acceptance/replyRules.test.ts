/*
 * Follows an engineer's answer to a remark from the first draft to the proof that it has arrived:
 * what it still lacks, what it starts from, which fields are sent, and whether a later read of the
 * reviews shows it. One remark and one typed answer are varied throughout.
 */
import { expect, test } from "vitest";
import { lastReply, replyFields, replyLacks, showsReply } from "./replyRules";
import type { AcceptanceRemark, AcceptanceReviewList } from "./reviews";

const remark = { key: "visit:1" } as AcceptanceRemark;
const typed = { note: "Поджал", visitMeasurement: "210 бар", remeasurement: "-1,5" };
const answered = { response: { note: "Да", at: "", photoId: "p" } };

// The columns are what the remark asks for, what is typed differently, whether a new photo is
// attached, and whether the answer may go. A remeasurement must read as a number, so "1,5 мм"
// fails, while a visit's measurement is free text such as "210 бар". In the last row the photo of
// the earlier answer is enough.
test.each<[Partial<AcceptanceRemark>, Partial<typeof typed>, boolean, boolean]>([
  [{}, {}, false, true],
  [{}, { note: " ок " }, false, false],
  [{ requiresRemeasurement: true }, {}, false, true],
  [{ requiresRemeasurement: true }, { remeasurement: "1,5 мм" }, false, false],
  [{ visitEvidence: "MEASUREMENT" }, {}, false, true],
  [{ visitEvidence: "MEASUREMENT" }, { visitMeasurement: " " }, true, false],
  [{ visitEvidence: "PHOTO" }, {}, false, false],
  [{ visitEvidence: "PHOTO" }, {}, true, true],
  [{ visitEvidence: "PHOTO", ...answered }, {}, false, true],
])("with %j the answer %j (photo: %s) may be sent: %s", (asked, change, hasPhoto, expected) => {
  expect(replyLacks({ ...remark, ...asked }, { ...typed, ...change }, hasPhoto).length === 0).toBe(expected);
});

test("an answer starts from the last one and sends what was asked for", () => {
  const response = { note: "Да", at: "", remeasurement: { value: 0.05, outsideTolerance: false } };
  expect(lastReply({ ...remark, response })).toEqual({
    note: "Да",
    visitMeasurement: "",
    remeasurement: "0.05",
  });
  // `toEqual` passes over undefined fields, and that is what the measurements become when the
  // remark didn't ask for them.
  expect(replyFields(remark, typed)).toEqual({ key: "visit:1", note: "Поджал" });
  // The text goes out as typed, comma and all; it is turned into a number only for comparing.
  expect(replyFields({ ...remark, requiresRemeasurement: true }, typed).remeasurement).toBe("-1,5");
});

test.each<[Partial<AcceptanceRemark["response"]>, boolean]>([
  [{ at: "2" }, true],
  // The same answer from before the line was returned again.
  [{ at: "1" }, false],
  [{ at: "2", note: "Заменил" }, false],
  [{ at: "2", remeasurement: { value: 1.5, outsideTolerance: false } }, false],
])("the answer sent shows in %j: %s", (change, expected) => {
  const response = { note: "Поджал", at: "1", remeasurement: { value: -1.5, outsideTolerance: false } };
  const listed = (more: object) =>
    ({ reviews: [{ id: "r", remarks: [{ ...remark, response: { ...response, ...more } }] }] }) as object;
  // `before` is the unchanged answer given at "1", so a row with that same time counts as the old
  // answer even though all its texts match.
  const [now, before] = [change ?? {}, {}].map((more) => listed(more) as AcceptanceReviewList);
  // The trailing space is on purpose: the kept note has none, and the answer must still be
  // recognised. Likewise "-1,5" has to match the stored -1.5.
  const fields = replyFields({ ...remark, requiresRemeasurement: true }, { ...typed, note: "Поджал " });
  expect(showsReply(now!, before, { reviewId: "r", fields, photo: undefined })).toBe(expected);
});
