import { expect, test } from "vitest";
import { lastReply, replyFields, replyIsReady } from "./replyRules";
import type { AcceptanceRemark } from "./reviews";

const remark = { key: "visit:1" } as AcceptanceRemark;
const typed = { note: "Поджал", visitMeasurement: "210 бар", remeasurement: "-1,5" };
const answered = { response: { note: "Да", at: "", photoId: "p" } };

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
  expect(replyIsReady({ ...remark, ...asked }, { ...typed, ...change }, hasPhoto)).toBe(expected);
});

test("an answer starts from the last one and sends what was asked for", () => {
  const response = { note: "Да", at: "", remeasurement: { value: 0.05, outsideTolerance: false } };
  expect(lastReply({ ...remark, response })).toEqual({
    note: "Да",
    visitMeasurement: "",
    remeasurement: "0.05",
  });
  expect(replyFields(remark, typed)).toEqual({ key: "visit:1", note: "Поджал" });
  expect(replyFields({ ...remark, requiresRemeasurement: true }, typed).remeasurement).toBe("-1,5");
});
