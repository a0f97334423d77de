/*
 * Checks the rules behind the addition form without rendering it. The cases follow an addition
 * from typed rows to sent lines, through what is still lacking and how much of a reported part is
 * left to price, to the ways of agreeing and the closing message. Small builders make rows,
 * additions and queued steps; the casts let them carry only the fields the rules read. The
 * reported pump, three pieces of it, is the common example for quantities.
 */
import { describe, expect, test } from "vitest";
import type { Addition } from "@/model/requests/additions";
import type { RequestDetail, RequestPart } from "@/model/requests/requestDetail";
import type { QueuedAction } from "@/sync/queuedAction";
import {
  type AdditionRow,
  additionKept,
  additionLines,
  firstRows,
  missingInAddition,
  newRow,
  partsToAgree,
  rowToPrice,
  waysToAgree,
} from "./additionForm";
import { additionSignature } from "./additionSignature";

const PUMP = {
  id: "pump",
  name: "Насос",
  article: null,
  unit: "шт",
  quantity: 3,
  partId: null,
} as RequestPart;

/**
 * Starts from a new row, so hours and quantity are "1", the unit is "шт" and the rate is "2500"
 * unless a case changes them.
 */
const row = (kind: AdditionRow["kind"], change: Partial<AdditionRow>): AdditionRow => ({
  ...newRow(kind, { laborRate: 2500 }),
  name: "Рукав",
  ...change,
});
const dispatcher = { entersPrices: true, vatRate: 22 };
const engineer = { entersPrices: false, vatRate: 22 };

test("typed rows become lines; a row without a name is left out", () => {
  // The rows cover the clean-up of texts: spaces around a name go, a blank article becomes null,
  // an empty unit becomes "шт". The last name has one letter, below the two that a line needs.
  const rows = [
    row("WORK", { hours: "1 500,5", name: " Замена " }),
    row("PART", { article: " ", unit: "", price: "1840,5", partId: "p1" }),
    row("PART", { name: "х" }),
  ];
  expect(additionLines(rows, dispatcher)).toEqual([
    { kind: "WORK", name: "Замена", hours: 1500.5, rate: 2500 },
    { kind: "PART", name: "Рукав", article: null, quantity: 1, unit: "шт", price: 1840.5, partId: "p1" },
  ]);
  // The same rows give no money when the user does not enter prices, even though a rate and a
  // price stand in them.
  expect(additionLines(rows, engineer)).toMatchObject([{ rate: null }, { price: null }]);
});

test("the price of a reported part is typed with VAT and sent without", () => {
  // With VAT at 22 percent, 1220 / 1.22 = 1000. The conversion hangs on `fromReport`, which
  // `rowToPrice` sets; the ordinary part above keeps its 1840.5 as typed.
  const typed = { ...rowToPrice(PUMP), price: "1 220" };
  expect(additionLines([typed], dispatcher)).toMatchObject([{ price: 1000, quantity: 3 }]);
});

// A price of zero counts as set, because only null and negative values are lacking. An unreadable
// amount turns into 0 and is then reported, and a name of one letter drops its row, leaving no
// lines at all.
test.each<[string, AdditionRow[], missing: string[], forEngineers: string[]]>([
  ["a priced part", [row("PART", { price: "0" })], [], []],
  ["a part without a price", [row("PART", {})], ["цена"], []],
  ["a price in letters", [row("PART", { price: "договорная" })], ["цена"], []],
  ["a price below zero", [row("PART", { price: "-5" })], ["цена"], []],
  ["no quantity", [row("PART", { price: "5", quantity: "" })], ["количество"], ["количество"]],
  ["hours in letters", [row("WORK", { hours: "час" })], ["часы"], ["часы"]],
  ["one letter for a name", [row("WORK", { name: "Р" })], ["работа или запчасть"], ["работа или запчасть"]],
])("what an addition with %s still needs", (_what, rows, missing, forEngineers) => {
  expect(missingInAddition("Течёт", additionLines(rows, dispatcher), true)).toEqual(missing);
  // The reason is cut to three letters here, so its message comes first in each result. The
  // expected rest shows that amounts are still required while prices are not.
  const byEngineer = missingInAddition("Теч", additionLines(rows, engineer), false);
  expect(byEngineer).toEqual(["что вскрылось (от 5 знаков)", ...forEngineers]);
});

describe("the form opens with the part whose price is to be agreed", () => {
  // The name is in lower case on purpose: an addition's line must cover the reported "Насос"
  // regardless of case.
  const approved = (quantity: number) =>
    [
      { id: "a", status: "APPROVED", total: 100, lines: [{ kind: "PART", name: "насос", quantity }] },
    ] as unknown as Addition[];
  // Three pieces reported and two approved leave one. The fraction case guards the rounding: 1.2 -
  // 1 is 0.19999999999999996 in floating point, and the form must read "0.2".
  const request = {
    parts: [PUMP],
    source: { price: 90_000 },
    additions: approved(2),
  } as unknown as RequestDetail;

  test.each([
    ["what additions leave open", request, false, ["1"]],
    ["what approved additions leave open", request, true, ["1"]],
    [
      "what is left of a fraction",
      { ...request, parts: [{ ...PUMP, quantity: 1.2 }], additions: approved(1) },
      true,
      ["0.2"],
    ],
    ["nothing once all is approved", { ...request, additions: approved(3) }, true, []],
    [
      "nothing when the price of the exchange includes it",
      { ...request, includedActParts: ["pump"] },
      true,
      [],
    ],
    [
      "all of what the customer supplied",
      { ...request, parts: [{ ...PUMP, source: "CUSTOMER" as const }] },
      true,
      ["3"],
    ],
    ["all of it without a price of the exchange", { ...request, source: null }, true, ["3"]],
  ])("%s", (_what, from, reconciles, quantities) => {
    // Quantities are compared as texts, since the form opens with rows as typed. The whole 3 comes
    // back where reconciling has nothing to go by: without an exchange price, or for a part the
    // customer supplied, which is left out of the reconciled parts.
    expect(firstRows(from, "pump", reconciles, []).map(({ quantity }) => quantity)).toEqual(quantities);
  });
});

describe("the price of a reported part is asked for once", () => {
  const addition = (status: string, quantity: number) =>
    ({ status, total: null, lines: [{ kind: "PART", name: "насос", quantity }] }) as unknown as Addition;
  // Without a signature the queued addition counts as asked; only an explicit refusal takes it
  // out.
  const queued = (quantity: number, signature?: { agree: boolean }) =>
    ({
      code: "ADDITION",
      status: "waiting",
      body: { lines: [{ kind: "PART", name: "Насос", quantity }], signature },
    }) as unknown as QueuedAction;

  test.each<[string, Addition[], QueuedAction[], left: number[]]>([
    ["nothing asked", [], [], [3, 1]],
    ["some of it waiting", [addition("PENDING", 2)], [], [1, 1]],
    ["the first row covered", [addition("PENDING", 2), addition("APPROVED", 1)], [], [1]],
    ["both rows covered", [addition("APPROVED", 3)], [queued(1)], []],
    ["a refusal and a withdrawal", [addition("REJECTED", 4), addition("WITHDRAWN", 4)], [], [3, 1]],
    ["a refusal on the phone", [], [queued(4, { agree: false })], [3, 1]],
    // As an earlier version may have kept it.
    ["a step that can't be read", [], [{ code: "ADDITION" } as QueuedAction], [3, 1]],
  ])("%s", (_what, additions, steps, left) => {
    // Two rows of the same part, 3 and 1. Coverage is used up from the first row on: 2 asked
    // leaves 1 and 1, 3 asked removes the first row, and 3 on the server plus 1 on the phone
    // removes both.
    const parts = [PUMP, { ...PUMP, id: "second", quantity: 1 }];
    expect(partsToAgree({ parts, additions }, steps).map(({ quantity }) => quantity)).toEqual(left);
  });
});

test.each<
  [
    total: number,
    inApp: boolean,
    completed: boolean,
    signs: boolean,
    said: RegExp | null,
    keep: string | false,
  ]
>([
  [50_000, true, false, true, null, "Сохранить — подпишут позже"],
  [50_001, true, false, false, /, согласует заказчик в приложении$/, false],
  [50_001, false, false, false, /принимается\. Согласуйте письменно и впишите работы в отчёт$/, "Сохранить"],
  [50_001, false, true, false, null, "Сохранить"],
  [50_000, false, true, false, null, "Сохранить — подпишут позже"],
])(
  "%s ₽ up to 50 000, customer in the app: %s, works done: %s",
  (total, customerInKalvor, completed, signs, said, keep) => {
    // The limit itself may still be signed: 50 000 passes and 50 001 does not. Once the work is
    // done nobody signs here and nothing is said about the limit, but a customer outside the app
    // still leaves the button that keeps the addition.
    const ways = waysToAgree(total, { signLimit: 50_000, customerInKalvor }, completed);
    expect(ways).toEqual({ signs, aboveLimit: said ? expect.stringMatching(said) : false, keep });
  },
);

test.each([
  [
    { send: true as const },
    true,
    /^Уйдёт, как только будет связь\. Заказчик получит .* до него эти работы не выполняйте$/,
  ],
  [{}, true, /^Пока заказчик не подпишет, /],
  [{}, false, /^Пока заказчик не согласует, /],
])("an addition kept on the phone with %j, may be signed: %s", (leaving, mayBeSigned, text) => {
  // Prices are entered in each case, so the text for a sent addition speaks of the customer being
  // notified, not of the dispatcher.
  expect(additionKept(leaving, true, mayBeSigned)).toEqual(["Сохранено", expect.stringMatching(text)]);
});

test("a dot is no signature", () => {
  const typed = { name: "Лобанов", position: "Механик", reason: "" };
  // A single stroke that goes nowhere gives null, so no answer can be built from it even with the
  // name and position filled in. The next path, with seven line segments, is enough.
  expect(additionSignature(typed, true, "M1 1 L1 1")).toBeNull();
  expect(additionSignature(typed, true, `M1 1${" L9 9".repeat(7)}`)).not.toBeNull();
});
