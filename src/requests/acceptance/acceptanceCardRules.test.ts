/*
 * Checks the texts on an acceptance card, the warnings about what would go unbilled, the snapshots
 * that tell whether a request has changed since it was read, and the order of works on the screen.
 * The cases vary one small request by spreading changes over it, so each shows the effect of the
 * fields it names.
 */
import { expect, test } from "vitest";
import type { RequestDetail } from "@/model/requests/requestDetail";
import {
  acceptedIn,
  acceptedOnCard,
  effort,
  handedIn,
  joined,
  judgedIn,
  unbilled,
} from "./acceptanceCardRules";

/**
 * Has just the fields that these rules read, hence the cast. There is no `client` or `source`, so
 * `unbilled` asks for no part prices until a test adds one of them.
 */
const request = {
  type: "REPAIR",
  equipment: { inventoryNumber: "Э-12" },
  site: { name: "Карьер" },
  assignedTo: { fullName: "Орлов Игорь" },
  contractor: null,
  completedAt: "2026-06-01T09:00:00Z",
  engineerHours: 2.5,
  parts: [],
} as unknown as RequestDetail;
const contractor = { company: { name: "Техно" } } as RequestDetail["contractor"];

test("a card says who handed in what", () => {
  // The time is stored in UTC and shown three hours ahead: 09:00Z reads as 12:00.
  expect(handedIn(request)).toBe("Э-12 · Карьер · Орлов Игорь · сдал 01.06.2026, 12:00");
  // The contractor's company is named only when no engineer is assigned.
  expect(handedIn({ ...request, assignedTo: null, contractor })).toContain("Карьер · Техно · сдал");
  expect(effort(request)).toBe("Нормо-часы: 2 ч 30 мин · без запчастей");
  const parts = [
    { name: "Рукав", quantity: 1.5, unit: "м" },
    { name: "Хомут", quantity: 2, unit: "шт" },
  ] as RequestDetail["parts"];
  expect(effort({ ...request, parts })).toBe("Нормо-часы: 2 ч 30 мин · Рукав — 1.5 м; Хомут — 2 шт");
  // Null hours mean no report by an own engineer, so the parts aren't told either.
  expect(effort({ ...request, engineerHours: null })).toBeNull();
});

test.each([
  [{}, null],
  [{ contractor }, "Приёмка по акту — в карточке"],
  [{ type: "WARRANTY", contractor }, "Гарантия — в карточке"],
] as const)("works with %j are accepted here or on the card: %s", (change, button) => {
  expect(acceptedOnCard({ ...request, ...change })).toBe(button);
});

test("a card names what would go out for nothing, but for the customer's own parts and a price agreed on", () => {
  // Only two of the four are to be named. A suggested price is no price, so "Рукав" counts as
  // unpriced; a price of 0 is a decision, and the customer's own "Масло" is not billed.
  const parts = [
    { name: "Рукав", unitPrice: null, suggestedPrice: 500 },
    { name: "Хомут", unitPrice: 0 },
    { name: "Масло", unitPrice: null, source: "CUSTOMER" },
    { name: "Штуцер", unitPrice: null },
  ];
  const handed = { ...request, client: {}, additions: [], parts } as unknown as RequestDetail;
  expect(unbilled(handed)).toContainEqual({ text: "Без цены: Рукав, Штуцер", tone: "warn" });
  const source = { price: 500 } as RequestDetail["source"];
  // Agreed on but without a price, so it has to be named even where the request's own price is
  // settled.
  const additions = [{ seq: 1, status: "APPROVED", priced: false }] as RequestDetail["additions"];
  expect(unbilled({ ...handed, client: null, source, additions })).toContainEqual({
    text: "Без цены: дополнение № 1",
    tone: "warn",
  });
  // Each change alone silences the warning: nobody to bill, a price agreed on for the whole, or no
  // parts at all.
  for (const change of [{ client: null }, { source }, { parts: [] }]) {
    // `unbilled` leaves a falsy entry where a warning doesn't apply, so these are dropped before
    // comparing.
    expect(unbilled({ ...handed, ...change }).filter(Boolean)).toEqual([]);
  }
});

test("an addition that has begun to wait since the card was read refuses the press", () => {
  const source = { price: 500 } as RequestDetail["source"];
  const read = { ...request, source, additions: [] };
  const waiting = [{ status: "PENDING" }] as RequestDetail["additions"];
  expect(judgedIn({ ...read, additions: waiting }).sent).not.toEqual(judgedIn(read).sent);
});

test("an addition agreed on since the card was read refuses the acceptance, and no return", () => {
  const read = { ...request, source: null, additions: [] };
  const additions = [{ status: "APPROVED", total: 36_600 }] as unknown as RequestDetail["additions"];
  // `acceptedIn` adds the lines of `unbilled` to the snapshot, and an agreed addition shows up
  // among them.
  expect(acceptedIn({ ...read, additions }).sent).not.toEqual(acceptedIn(read).sent);
  expect(judgedIn({ ...read, additions }).sent).toEqual(judgedIn(read).sent);
});

test("a work that is late joins those on the screen at their end", () => {
  // A work that isn't known counts as still loading here.
  const works = (...known: string[]) =>
    ["a", "b", "c"].map((id) => ({ id, isKnown: known.includes(id), isLoading: !known.includes(id) }));
  // "b" is still loading, so "c" waits behind it although it is known.
  expect(joined([], works("a", "c"), false)).toEqual(["a"]);
  expect(joined(["a"], works("a", "c"), true)).toEqual(["a", "c"]);
  // "b" comes after "c" now, not between the two: what is already on the screen must not move.
  expect(joined(["a", "c"], works("a", "b", "c"), true)).toEqual(["a", "c", "b"]);
  // "a" is no longer among the works and drops out; the rest keep their order.
  expect(joined(["a", "c", "b"], works("a", "b", "c").slice(1), true)).toEqual(["c", "b"]);
});
