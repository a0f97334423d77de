/*
 * Covers who may ask for parts, how typed rows turn into a body or a single error, and how a need
 * reads as a notification. The form cases run through the real `partNeedSchema`, so rewording one
 * of its messages breaks the expectations here.
 */
import { describe, expect, test } from "vitest";
import type { PartNeed } from "./partNeedRecords";
import { buildPartNeedBody, canAskParts, emptyPartNeedRow, partNeedText } from "./partNeedRules";

const engineer = { id: "me", role: "ENGINEER" } as const;
const owner = { id: "boss", role: "OWNER" } as const;
/**
 * Both the engineer and the owner may ask on this request, so each refusal in the table comes from
 * the one thing its row changes.
 */
const mine = {
  status: "ON_OBJECT",
  contractor: null,
  assignedTo: { id: "me", fullName: "Орлов Игорь", phone: null, isActive: true },
} as const;

test.each([
  ["its engineer", mine, engineer, true],
  ["an owner on anybody's request", mine, owner, true],
  ["a colleague", mine, { ...engineer, id: "other" }, false],
  ["nobody", mine, null, false],
  ["its engineer once the works are done", { ...mine, status: "COMPLETED_BY_ENGINEER" }, engineer, false],
  ["an owner whose contractor does the works", { ...mine, contractor: {} }, owner, false],
])("parts may be asked for by %s", (_who, request, user, expected) => {
  // The fixtures hold only what the function reads, hence the cast.
  expect(canAskParts(request as Parameters<typeof canAskParts>[0], user)).toBe(expected);
});

/**
 * An empty row already has quantity "1" and a unit; only a name or an article makes it count as
 * filled.
 */
const row = (change: object) => ({ ...emptyPartNeedRow(), ...change });

describe("the form for parts", () => {
  test("sends the filled rows, cleaned", () => {
    // The second row has a quantity but neither name nor article, so it is dropped rather than
    // reported.
    const rows = [
      row({ name: " Рукав ", article: "  ", quantity: "1 000,5", unit: "м" }),
      row({ quantity: "7" }),
    ];
    expect(buildPartNeedBody(rows, " ")).toEqual({
      body: { comment: null, lines: [{ name: "Рукав", article: null, quantity: 1000.5, unit: "м" }] },
    });
  });

  // Positions are numbered as the user sees them: in the third case the blank second row is
  // filtered out, the schema faults index 1, and the text still says 3. An empty quantity is read
  // as 0 and fails as not positive, whereas "два" fails as not a number. Too many rows or a long
  // comment belong to no row, so they get no position.
  test.each([
    [[row({}), row({})], "", "Добавьте хотя бы одну позицию"],
    [[row({ article: "Т16-077", quantity: "" })], "", "Позиция 1: укажите наименование"],
    [[row({ name: "Рукав" }), row({}), row({ article: "Т16-077" })], "", "Позиция 3: укажите наименование"],
    [[row({ name: "Рукав", quantity: "" })], "", "Позиция 1: количество больше нуля"],
    [[row({ name: "Рукав", quantity: "два" })], "", "Позиция 1: укажите количество числом"],
    [[row({ name: "Рукав", unit: "ящик" })], "", "Позиция 1: выберите единицу"],
    [Array.from({ length: 21 }, () => row({ name: "Рукав" })), "", "Не больше 20 позиций"],
    [[row({})], "о".repeat(501), "Не более 500 символов"],
  ])("tells the first thing wrong: %#", (rows, comment, error) => {
    expect(buildPartNeedBody(rows, comment)).toEqual({ error });
  });
});

test("a notification names five positions and counts the rest", () => {
  const need = {
    status: "PENDING",
    comment: "Срочно",
    createdBy: { fullName: "Орлов Игорь" },
    lines: [
      { name: "Рукав", article: "Р-1", quantity: 1.5, unit: "м" },
      ...Array.from({ length: 6 }, () => ({ name: "Болт", article: null, quantity: 2, unit: "шт" })),
    ],
  } as PartNeed;
  // Five of the seven lines are named, the hose and four bolts, which leaves 7 − 5 = 2 for the
  // closing count.
  const bolts = "Болт — 2 шт; ".repeat(4);
  expect(partNeedText(need, "З-7")).toEqual({
    title: "Инженер просит запчасти: З-7 · 7 поз.",
    body: `Орлов Игорь: Рукав Р-1 — 1.5 м; ${bolts}и ещё 2. Срочно`,
  });
});
