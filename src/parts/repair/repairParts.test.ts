/*
 * Checks the rules and texts for a repair's parts: who may mark them received, how stock and
 * purchases are described, and how a customer's approval is titled, asked about and decided. Each
 * group starts from a small base record, and its cases override the fields they are about. The
 * records are partial and cast to the full types, so a function that starts reading another field
 * may need that field added here.
 */
import { describe, expect, test } from "vitest";
import type { CustomerPartApproval, RepairPurchase } from "@/model/parts/marketRecords";
import type { RequestDetail } from "@/model/requests/requestDetail";
import {
  type ApprovalStep,
  approvalLines,
  approvalOf,
  approvalQuestion,
  approvalTitle,
  canMarkPaid,
  isBuyingOver,
  isOfferOpen,
  offerLines,
  rejection,
} from "./approvalRules";
import { comesInParts, purchaseText, readyPartLines } from "./repairPartTexts";
import { canReceiveOnSite } from "./siteReceiveRules";

describe("who may receive parts at the machine", () => {
  // On its own this wait is allowed: it is shipped to the site and names the engineer as receiver.
  // The rows below change one aspect at a time.
  const wait = {
    stage: "SHIPPED",
    quoteId: "q",
    deliveryKind: "SITE",
    pickupBy: null,
    receiverId: "me",
  } as const;
  const engineer = { id: "me", mayBook: false };
  // Holds a receipt for quote "q". It blocks the wait for "q" but not the row whose quote is
  // "other".
  const queued = [{ code: "PART_RECEIVED", body: { quoteId: "q" } }] as const;
  // The columns are the case name, changes to the wait, changes to the viewer, the queued actions
  // and the expected answer.
  test.each<[string, object, object, readonly (typeof queued)[number][], boolean]>([
    ["its receiver", {}, {}, [], true],
    ["a colleague", { receiverId: "other" }, {}, [], false],
    ["the assignee", { receiverId: null }, { id: "assignee" }, [], true],
    ["who keeps the stock", {}, { id: "other", mayBook: true }, [], true],
    ["nobody while offers are awaited", { stage: "QUOTING" }, {}, [], false],
    ["nobody at a warehouse", { deliveryKind: "WAREHOUSE" }, {}, [], false],
    ["who collects them", { deliveryKind: "PICKUP", pickupBy: "SERVICE" }, {}, [], true],
    ["not for the customer", { deliveryKind: "PICKUP", pickupBy: "CUSTOMER" }, {}, [], false],
    ["once", {}, {}, queued, false],
    ["another order", { quoteId: "other" }, {}, queued, true],
  ])("%s", (_, more, viewer, steps, may) => {
    // The assignee is fixed as "assignee". The assignee row clears `receiverId` and takes that id
    // as the viewer's, so it passes through the assignee and not the receiver.
    expect(canReceiveOnSite({ ...wait, ...more }, "assignee", { ...engineer, ...viewer }, steps)).toBe(may);
  });
});

describe("parts of a repair", () => {
  const purchase = {
    received: 1,
    ordered: 3,
    remaining: 2,
    unit: "шт",
    status: "IN_TRANSIT",
    expectedOn: "2027-02-01",
  } as RepairPurchase;
  const ready = { name: "Рукав", warehouse: "Главный", lot: null, unit: "шт", canIssue: true } as never;
  // Quantities above zero in two states and zero in the third show that a state without stock gets
  // no line.
  const part = { ...(ready as object), reserved: 2, beingIssued: 0, withEngineer: 1 } as Parameters<
    typeof readyPartLines
  >[0];

  test("what has come of a purchase", () => {
    expect(purchaseText(purchase)).toBe("Получено 1 из 3 шт · В пути · осталось 2 шт · до 01.02.2027");
    // With nothing remaining and no expected date, the last two pieces go and no separator is left
    // behind.
    const whole = { ...purchase, received: 3, remaining: 0, status: "RECEIVED", expectedOn: null } as const;
    expect(purchaseText(whole)).toBe("Получено 3 из 3 шт · Получено");
  });

  test("where stock parts are", () => {
    // Keeps the text of object lines. The heading is a plain string and the empty amount is
    // `false`, so neither appears in the expected list.
    const texts = readyPartLines(part).flatMap((line) => (line && typeof line === "object" ? line.text : []));
    expect(texts).toEqual(["Можно выдать 2 шт", "У инженера 1 шт"]);
  });

  test("works are planned in two goes when only some parts are there", () => {
    expect(comesInParts([part], [purchase])).toBe(true);
    // Nothing is left to come, so there is no second delivery to plan around.
    expect(comesInParts([part], [{ ...purchase, remaining: 0 }])).toBe(false);
    // The single piece is still being issued, which doesn't count as being there, although the
    // purchase has 2 remaining.
    expect(comesInParts([{ ...part, reserved: 0, withEngineer: 0, beingIssued: 1 }], [purchase])).toBe(false);
  });
});

describe("a customer's approval", () => {
  const line = { id: "a", article: "А-1", name: "Насос", quantity: 2, unit: "шт" };
  // Prices line "a" with an analog and leaves out "b", so this one offer exercises both the
  // replacement and the missing-part texts. `priced` is 1 to agree with that.
  const offer = {
    id: "o",
    supplier: { name: "Гидросила" },
    lines: [{ quoteLineId: "a", price: 1234.567, analogArticle: "А-2" }],
    total: 2469.13,
    deliveryDays: 3,
    priced: 1,
    updatedAt: "2027-02-01T10:00:00Z",
  } as unknown as CustomerPartApproval["offers"][number];
  // The second line differs from the first by id alone, so article and name are equal and matching
  // has to go by `quoteLineId`.
  const quote = {
    number: "ЗЦ-1",
    contractor: "Ковш",
    approval: "PENDING",
    delivery: { kind: "PICKUP", pickupBy: "CUSTOMER" },
    lines: [line, { ...line, id: "b" }],
    offers: [offer],
  } as unknown as CustomerPartApproval;

  test("an offer with an analog names its version twice", () => {
    const step = approvalOf(offer, quote.lines);
    const version = offer.updatedAt;
    expect(step.body).toEqual({ offerId: "o", offerUpdatedAt: version, analogOfferVersion: version });
    // Without `analogArticle` there is no replacement to agree to, and the body must lack
    // `analogOfferVersion`.
    const original = { ...offer, lines: [{ quoteLineId: "a", price: 1 }] };
    const plain: ApprovalStep = approvalOf(original, quote.lines);
    expect(plain.body).toEqual({ offerId: "o", offerUpdatedAt: version });
  });

  // The first row meets all the conditions; each later one breaks a single condition, so every
  // check is shown to close the offer by itself.
  test.each([
    ["an offer that holds", {}, "ACTIVE", false, true],
    ["a repair that is over", {}, "ACTIVE", true, false],
    ["a withdrawn offer", {}, "WITHDRAWN", false, false],
    ["a decided request", { approval: "REJECTED" }, "ACTIVE", false, false],
  ] as const)("what can still be bought: %s", (_, more, status, isOver, may) => {
    expect(isOfferOpen({ ...quote, ...more }, { status }, isOver)).toBe(may);
  });

  // A closed status is enough without a contractor's request. For a finished engineer's visit the
  // act decides: `null` leaves buying open and a numbered act ends it.
  test.each([
    ["ON_OBJECT", null, false],
    ["CLOSED", null, true],
    ["COMPLETED_BY_ENGINEER", { act: null }, false],
    ["COMPLETED_BY_ENGINEER", { act: { number: "7" } }, true],
  ])("whether the buying is over: %s, the contractor's %o", (status, request, isOver) => {
    expect(isBuyingOver({ status, contractor: { request } } as unknown as RequestDetail)).toBe(isOver);
  });

  test("what is asked before a decision", () => {
    // Turns a `false` question into an empty string, so a case without a question would fail on
    // the text comparison.
    const textOf = (step: ApprovalStep, more: object = {}, isOver = false) => {
      const question = approvalQuestion(step, { ...quote, ...more }, isOver);
      return question ? question.text : "";
    };
    const takes = approvalOf(offer, quote.lines);
    // The non-breaking space in the amount is written as an escape because it can't be told from
    // an ordinary space in the source.
    expect(textOf(takes)).toBe(
      "Гидросила · 2\u00A0469.13 ₽\nЗамена: А-1 → А-2\nНет в предложении: Насос. Их нужно заказать отдельно",
    );
    const whole = { ...offer, lines: [{ quoteLineId: "a", price: 1 }] };
    // The step was made from the offer with an analog, but the text follows the offer in the quote
    // passed here. That one has the same id, no analog and a price for the only line, so just the
    // supplier and total remain.
    expect(textOf(takes, { lines: [line], offers: [whole] })).toBe("Гидросила · 2\u00A0469.13 ₽");
    expect(textOf(rejection(false))).toBe("Подрядчик закажет запчасти сам и включит в акт");
    expect(textOf(rejection(true), {}, true)).toBe("Подрядчик узнает, что запчасти больше не нужны");
    expect(rejection(true).body).toEqual({ reason: "Запчасти больше не нужны" });
  });

  test("what an offer has", () => {
    const texts = offerLines(offer, quote.lines).map((shown) =>
      typeof shown === "object" ? shown?.text : shown,
    );
    // The unit price 1234.567 is shown to two decimals, and the unpriced line "b" still has a row.
    expect(texts).toEqual([
      "А-1 Насос: 1\u00A0234.57 ₽ × 2 шт (аналог А-2)",
      "А-1 Насос: нет",
      "Итого 2\u00A0469.13 ₽ · 3 дн. · не все позиции",
    ]);
  });

  // The third column is whether payment can be marked. The shipped order has no sign of payment,
  // so it can; the ordered one is refused because of its empty `payment` object.
  test.each<[object, string, boolean]>([
    [{}, "Запчасти на утверждение · ЗЦ-1", false],
    [{ approval: "APPROVED", order: { status: "SHIPPED" } }, "Заберите запчасти · ЗЦ-1", true],
    [{ approval: "APPROVED", order: { status: "ORDERED", payment: {} } }, "Запчасти · ЗЦ-1", false],
    [{ approval: null, order: null }, "Запчасти · ЗЦ-1", false],
  ])("state %j", (more, title, mayPay) => {
    const known = { ...quote, ...more } as CustomerPartApproval;
    expect([approvalTitle(known), canMarkPaid(known)]).toEqual([title, mayPay]);
  });

  test("who pays and who collects", () => {
    // The lines are a mix of strings and objects, and serialising them lets one search cover both.
    // A `null` approval selects the wording in which the contractor picks and pays.
    const text = JSON.stringify(approvalLines({ ...quote, approval: null }));
    expect(text).toContain("Ковш · самовывоз · подбирает и оплачивает подрядчик");
    // The quote has no order, hence no pickup address, and the notice about a later message is
    // expected.
    expect(text).toContain("Забираете вы — адрес придёт уведомлением");
  });
});
