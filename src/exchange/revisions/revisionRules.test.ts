/*
 * Checks the rules of act revisions on plain objects, without a screen or a server. Small builders
 * make the rows, typed sums and revisions, so each case states just what matters to it. The cases
 * follow a proposal from typed texts to body and total, then the present revision, and at the end
 * how a step is recognised in a list read later.
 */
import { expect, test } from "vitest";
import type { ActRevision, ActRevisionBasis } from "./revisionRecords";
import {
  agreedSums,
  isProposedSo,
  revisionBody,
  revisionHead,
  revisionTexts,
  showsStep,
  sumField,
  totalText,
} from "./revisionRules";

const row = (key: string, amount: number) => ({ key, label: key, amount });
/**
 * The rows add up to 51 000,10, the left side of each total below. The pump is in `sourceChanges`
 * alone, so it stands for a position that the act lacks.
 */
const basis: ActRevisionBasis = {
  rows: [row("work", 50_000), row("parts", 1000.1)],
  sourceChanges: [row("pump", 7000)],
  sourceVersion: "a".repeat(64),
  revisionId: null,
};
const reason = "Другой насос";
/**
 * Builds form texts under the names that the rules look up, so the cases can use bare row keys.
 */
const sums = (typed: Record<string, string>) =>
  Object.fromEntries(Object.entries(typed).map(([key, text]) => [sumField(key), text]));

// A null means that nothing can be sent, and the total then repeats the old sum. In the second
// case 48 000,50 + 1 000,10 gives 49 000,60, and its day passes because just the form of a day is
// checked. The last case has a good sum, yet its day in another form discards it.
test.each([
  ["sums as they are", { work: "50 000", parts: "1 000,10" }, "", null, "51 000,10 ₽"],
  ["another sum", { work: "48 000,5" }, "2026-13-45", [{ key: "work", after: 48_000.5 }], "49 000,60 ₽"],
  ["a row struck out", { parts: "0" }, "", [{ key: "parts", after: 0 }], "50 000 ₽"],
  ["a position that the act lacks", { pump: "7000" }, "", [{ key: "pump", after: 7000 }], "58 000,10 ₽"],
  ["an unreadable sum beside a good one", { work: "48 000", parts: "около" }, "", null, "51 000,10 ₽"],
  ["a sum below nothing", { work: "-1" }, "", null, "51 000,10 ₽"],
  ["a sum beyond the limit", { work: "100000000,01" }, "", null, "51 000,10 ₽"],
  ["a day in another form", { work: "1" }, "04.10.2026", null, "51 000,10 ₽"],
])("a proposal with %s", (_case, typed, dueOn, lines, total) => {
  const texts = { reason, dueOn, ...sums(typed) };
  expect(revisionBody(basis, texts)?.lines ?? null).toEqual(lines);
  // Formatted sums contain no-break spaces, replaced here so that the expected texts can be
  // written with plain ones.
  expect(totalText(basis, texts).replace(/\u00A0/g, " ")).toBe(`Итого · 51 000,10 ₽ → ${total}`);
});

test("an act of 31 changed rows is too long for one proposal", () => {
  const rows = Array.from({ length: 31 }, (_, index) => row(`r${index}`, 1));
  const typed = { reason, dueOn: "", ...sums(Object.fromEntries(rows.map(({ key }) => [key, "2"]))) };
  expect(revisionBody({ ...basis, rows }, typed)).toBeNull();
  // Dropping the first row leaves 30 changes, the largest number allowed. The typed text for `r0`
  // then has no row and is ignored.
  expect(revisionBody({ ...basis, rows: rows.slice(1) }, typed)?.lines).toHaveLength(30);
});

const revision = (id: string, fields: Partial<ActRevision> = {}) =>
  ({
    id,
    seq: 1,
    status: "PENDING",
    reason,
    remindedAt: null,
    lines: [],
    beforeTotal: 0,
    afterTotal: 0,
    ...fields,
  }) as ActRevision;

test("a new revision begins with the sums of an old one, or with those agreed since", () => {
  // The second line has no key, so no field can take its sum and it is left out. The old answer
  // day isn't carried over either.
  const lines = [
    { key: "work", label: "", before: 1, after: 900.5 },
    { label: "Выезд", before: 0, after: 5 },
  ];
  expect(revisionTexts(revision("a", { lines, dueOn: "2026-10-04" }))).toEqual({
    reason,
    dueOn: "",
    ...sums({ work: "900,5" }),
  });
  expect(agreedSums(basis)).toEqual(sums({ pump: "7000" }));
});

test("the first approved revision is the present act", () => {
  const all = [revision("a"), revision("b", { status: "APPROVED" }), revision("c", { status: "APPROVED" })];
  // The heading comes first and its parts are joined by " · ", so the second part is the state.
  const states = all.map((one) => JSON.stringify(revisionHead(one, all)[0]).split(" · ")[1]);
  expect(states).toEqual(["Ждёт подтверждения", "Действующая редакция", "Согласована"]);
});

test("a proposal is known by its texts and sums", () => {
  // The trailing space in the reason must not keep the sent proposal from being recognised.
  const sent = { reason: `${reason} `, revisionId: null, lines: [{ key: "work", after: 900.5 }] };
  const lines = [{ key: "work", label: "Работы", before: 1, after: 900.5 }];
  expect(isProposedSo(revision("a", { lines, dueOn: null }), sent)).toBe(true);
  expect(isProposedSo(revision("a", { lines, dueOn: "2026-10-04" }), { ...sent, dueOn: "2026-10-05" })).toBe(
    false,
  );
  expect(isProposedSo(revision("a", { lines: [{ ...lines[0]!, after: 900 }] }), sent)).toBe(false);
});

const body = {};
// Each case gives the step, the list now, the list at the press and the expected answer.
test.each([
  [
    "a reminder",
    { name: "remind", id: "a", body },
    [revision("a", { remindedAt: "x" })],
    [revision("a")],
    true,
  ],
  ["no reminder", { name: "remind", id: "a", body }, [revision("a")], [revision("a")], false],
  [
    "a refusal",
    { name: "decide", id: "a", body: { approve: false, note: "" } },
    [revision("a", { status: "REJECTED" })],
    [revision("a")],
    true,
  ],
  [
    "the other answer",
    { name: "decide", id: "a", body: { approve: true, note: "" } },
    [revision("a", { status: "REJECTED" })],
    [revision("a")],
    false,
  ],
] as const)("%s shows in the list after a lost answer", (_what, step, now, before, shows) => {
  expect(showsStep(step as never, now, before)).toBe(shows);
});
