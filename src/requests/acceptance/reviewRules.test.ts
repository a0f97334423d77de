/*
 * Checks the pure rules for remarks to an act. One base remark is spread into variants for the
 * status table, and two reviews built from such remarks feed the display modes. Text builders are
 * compared through a helper that reduces their lines to bare strings, and the comparison of acts
 * is checked for order as well as content.
 */
import { expect, test } from "vitest";
import {
  acceptanceReviewChanges,
  answerLines,
  pendingVisitRemarks,
  remarkLines,
  shownReviews,
  visitRemarkNeedsResponse,
  visitRemarkStatus,
} from "./reviewRules";
import type { AcceptanceRemark, AcceptanceReviewList } from "./reviews";

/**
 * A visit line with an unchanged value and no answer or decision, so its status is WAITING until a
 * case adds more.
 */
const remark: AcceptanceRemark = {
  key: "visit:1",
  identity: "v1",
  label: "Выезд 1",
  note: "Нет давления",
  value: "180 бар",
  current: { value: "180 бар" },
  canReply: false,
  canDecide: true,
};
const answer = { note: "Поджал клапан", at: "2026-06-02T10:00:00Z" };
const decided = (status: "CONFIRMED" | "REOPENED", at: string) => ({ status, note: "Мало", at });

// Each row holds the fields laid over `remark`, the expected status and whether an answer is still
// due. TO_REVIEW together with true means that an answer exists but lacks the photo or measurement
// asked for.
test.each<[Partial<AcceptanceRemark>, ReturnType<typeof visitRemarkStatus>, boolean]>([
  [{}, "WAITING", true],
  [{ response: answer }, "TO_REVIEW", false],
  [{ response: answer, decision: decided("REOPENED", "2026-06-03T10:00:00Z") }, "WAITING", true],
  // Written with and without milliseconds.
  [{ response: answer, decision: decided("REOPENED", "2026-06-02T09:59:59.999Z") }, "TO_REVIEW", false],
  [{ response: answer, decision: decided("CONFIRMED", "2026-06-03T10:00:00Z") }, "CONFIRMED", false],
  [{ response: answer, visitEvidence: "PHOTO" }, "TO_REVIEW", true],
  [{ response: { ...answer, photoId: "p" }, visitEvidence: "PHOTO" }, "TO_REVIEW", false],
  [{ response: answer, visitEvidence: "MEASUREMENT" }, "TO_REVIEW", true],
  [
    { response: { ...answer, visitMeasurement: "210 бар" }, visitEvidence: "MEASUREMENT" },
    "TO_REVIEW",
    false,
  ],
])("a remark with %j is %s; it needs an answer: %s", (change, status, needs) => {
  expect(visitRemarkStatus({ ...remark, ...change })).toBe(status);
  expect(visitRemarkNeedsResponse({ ...remark, ...change })).toBe(needs);
});

const answered = { ...remark, key: "visit:2", identity: "v2", response: answer };
const control = { ...remark, key: "control:1", identity: "c1" };
const change = (identity: string) => ({ identity, label: identity, before: null, after: "2" });
/**
 * "v1" is both remarked and changed in the newest review, so its change must stay hidden; "x" has
 * no remark and must show.
 */
const list: AcceptanceReviewList = {
  reviews: [
    {
      id: "new",
      createdAt: "2026-06-01T10:00:00Z",
      remarks: [remark, answered, control],
      changes: [change("v1"), change("x")],
    },
    { id: "old", createdAt: "2026-05-01T10:00:00Z", remarks: [remark], changes: [] },
  ],
  lines: [],
};
/**
 * Flattens a shown review to its id, remark keys and change identities, so that one string checks
 * content and order.
 */
const shown = (...mode: [Parameters<typeof shownReviews>[1]]) =>
  shownReviews(list, ...mode).map(({ review, remarks, changes }) =>
    [review.id, ...remarks.map(({ key }) => key), ...changes.map(({ identity }) => identity)].join(" "),
  );

// With both flags set `resubmitting` wins over `signing`: visit:2 already has its answer and drops
// out, visit:1 stays.
test("each place shows the remarks that matter there", () => {
  expect(pendingVisitRemarks(undefined)).toEqual([]);
  expect(shown({})).toEqual(["new visit:1 visit:2 control:1 x", "old visit:1"]);
  expect(shown({ signing: true })).toEqual(["new visit:1 visit:2"]);
  expect(shown({ signing: true, resubmitting: true })).toEqual(["new visit:1"]);
  expect(shown({ focus: { reviewId: "new", key: "visit:2" } })).toEqual(["new visit:2"]);
  // Answered again, returned meanwhile, or of a return that a later one replaced.
  expect(shown({ focus: { reviewId: "new", key: "visit:1" } })).toEqual([]);
  // visit:2 does await a check in the newest review, but the focus names the older one, so nothing
  // may show.
  expect(shown({ focus: { reviewId: "old", key: "visit:2" } })).toEqual([]);
});

const texts = (lines: ReturnType<typeof remarkLines>) =>
  lines.flatMap((line) => (line ? [typeof line === "string" ? line : line.text] : []));

test.each([
  [{ value: "180 бар" }, "180 бар"],
  [{ value: "" }, "Было 180 бар · сейчас —"],
  [undefined, "Было 180 бар · сейчас строка убрана"],
])("a line that now holds %j reads %s", (current, expected) => {
  // The line's value is the last entry that remarkLines returns, hence `at(-1)`.
  expect(texts(remarkLines({ ...remark, current })).at(-1)).toBe(expected);
});

// 1.2 lies above the maximum of 1, yet the expected warning comes from `outsideTolerance` in the
// response, not from a comparison in the rules.
test("a measurement is asked for, then answered", () => {
  const tolerance = { unit: "мм", min: 0.5, max: 1 };
  const asked = { ...remark, requiresRemeasurement: true, measurement: { value: 1.5, tolerance } } as const;
  const before = "Исходный замер · 1,5 мм · допуск от 0,5 до 1 мм";
  expect(texts(answerLines(asked))).toEqual([before, "Запрошен повторный замер"]);
  const response = { ...answer, remeasurement: { value: 1.2, outsideTolerance: true } };
  expect(texts(answerLines({ ...asked, response }))).toEqual([
    before,
    "Повторный замер · 1,2 мм · Вне допуска",
    "Ответ исполнителя · Поджал клапан",
  ]);
});

// "same" moves from first to last and is not reported; "named" keeps its value 3 but is reported
// for its new label. Identities from the old act come first, then the added one.
test("an act's lines are compared by what they are, not by where they stand", () => {
  const line = (identity: string, value: string, label = identity) => ({ identity, label, value });
  expect(
    acceptanceReviewChanges(
      [line("same", "1"), line("gone", "2"), line("named", "3")],
      [line("new", "4"), line("named", "3", "Новое имя"), line("same", "1")],
    ),
  ).toEqual([
    { identity: "gone", label: "gone", before: "2", after: null },
    { identity: "named", label: "Новое имя", before: "3", after: "3" },
    { identity: "new", label: "new", before: null, after: "4" },
  ]);
});
