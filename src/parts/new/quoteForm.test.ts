/*
 * Checks the rules of the price request form without rendering it. The first group follows typed
 * lines into the body and the server's errors back to their rows. The second feeds quotePrefill
 * from its different sources and looks at the first line and the flags that result. The last test
 * covers the key under which prices are asked for and the suppliers ticked from the answer.
 */
import { describe, expect, test } from "vitest";
import type { SupplierContact } from "@/model/parts/priceRecords";
import type { CatalogPart } from "@/model/parts/stockRecords";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { WorkType } from "@/model/templates/templates";
import type { PartNeed } from "@/requests/partNeeds/partNeedRecords";
import { askedOf, hintKey, likelySuppliers } from "./hintKey";
import {
  buildQuoteBody,
  canSendQuote,
  emptyQuoteLine,
  lineErrors,
  mapQuoteErrors,
  neededByError,
  quoteFormFromRequest,
  quoteSentMessage,
} from "./quoteFormRules";
import { type QuoteParams, quotePrefill } from "./quotePrefill";

/**
 * The client's address names another town than the site's, so a city taken from the wrong one
 * would be noticed.
 */
const request = {
  id: "r1",
  number: "З-7",
  equipment: { manufacturer: "Горан", model: "МГ-35" },
  site: { name: "Карьер", address: "Тверская обл., г. Клин, ул. Мира, 1" },
  client: { address: "г. Омск" },
  parts: [{ partId: "p1", article: null, name: "Рукав", unit: "шт", quantity: 2.5 }],
  source: { estimateExpected: true },
} as unknown as RequestDetail;
const need = {
  id: "n1",
  status: "PENDING",
  lines: [{ article: null, name: "Насос", unit: "шт", quantity: 1 }],
} as unknown as PartNeed;
const line = (article: string, more = {}) => ({ ...emptyQuoteLine(), article, ...more });
/**
 * Begins from a request, so cases about days or delivery change only the fields they are about.
 */
const form = { ...quoteFormFromRequest(request, null), lines: [line("А-1")] };

describe("what is sent", () => {
  test("blank lines stay behind, and errors find the lines that went", () => {
    // The first line has a quantity but neither article nor name, and the third only a space: both
    // count as blank. A name alone is enough to be sent.
    const lines = [
      line("", { quantity: "5" }),
      line(" А-1 ", { unit: " " }),
      line(" "),
      line("", { name: "Б" }),
    ];
    const { body, lineIndex } = buildQuoteBody({ ...form, lines });
    expect(body.lines).toMatchObject([{ article: "А-1", unit: "шт" }, { name: "Б" }]);
    // Position in the body leads to position in the form: the second line sent, index 1, is row 3.
    expect(lineIndex).toEqual([1, 3]);
    // An index the body never had, 7, has no row to go to and stays as it is, as does an error of
    // the lines as a whole.
    const errors = mapQuoteErrors({ "lines.1.quantity": "x", "lines.7.name": "y", lines: "z" }, lineIndex);
    expect(errors).toEqual({ "lines.3.quantity": "x", "lines.7.name": "y", lines: "z" });
    expect(lineErrors(errors, 3)).toEqual({ quantity: "x" });
    // The row number must match up to its dot, or row 3 would also get the errors of row 31.
    expect(lineErrors({ "lines.31.name": "x" }, 3)).toEqual({});
  });

  // An empty quantity is sent as 0 and doesn't hold the form back, while a word becomes NaN and
  // does.
  test.each([
    [" 1 000,5 ", 1000.5, true],
    ["", 0, true],
    ["много", Number.NaN, false],
  ])("quantity %j", (quantity, sent, isReady) => {
    const typed = { ...form, lines: [line("А-1", { quantity })] };
    expect(buildQuoteBody(typed).body.lines[0]!.quantity).toBe(sent);
    expect(canSendQuote(typed)).toBe(isReady);
  });

  test.each([
    ["WAREHOUSE", null, null],
    ["SITE", "Карьер", null],
    ["PICKUP", null, "SERVICE"],
  ] as const)("delivery %s", (deliveryKind, deliveryAddress, pickupBy) => {
    // The address is typed in the three cases but goes only with SITE, and the collector only with
    // PICKUP. The day is sent as 2027-02-01 though it was typed without leading zeros, and a model
    // of spaces becomes null.
    const typed = { ...form, deliveryKind, deliveryAddress: " Карьер ", model: " ", neededBy: "1.2.2027" };
    const sent = { deliveryAddress, pickupBy, model: null, neededBy: "2027-02-01" };
    expect(buildQuoteBody(typed).body).toMatchObject(sent);
  });

  // An empty day is allowed. 31 February has the right form but doesn't exist, and the ISO form is
  // refused because the field takes days with dots.
  test.each([
    ["", null],
    ["30.09.2027", null],
    ["31.02.2027", "Формат: 30.09.2027"],
    ["2027-02-01", "Формат: 30.09.2027"],
  ])("needed by %j", (text, error) => expect(neededByError(text)).toBe(error));

  test("who was asked", () => {
    const quote = { number: "ЗЦ-1", brand: "Горан", city: "Клин", toAll: true };
    expect(quoteSentMessage(quote)).toContain("ушёл всем поставщикам города");
    expect(quoteSentMessage({ ...quote, toAll: false })).toBe(
      "Запрос ЗЦ-1 отправлен поставщикам Горан — предложения придут уведомлением",
    );
  });
});

describe("what the form begins with", () => {
  // Four are wanted and one is there, so the line made from low stock asks for 3.
  const low = {
    id: "p3",
    article: "Ф-3",
    name: "Фильтр",
    unit: "шт",
    isActive: true,
    minQuantity: 4,
    available: 1,
  };
  const sources = {
    request,
    needs: [need],
    workTypes: [
      { id: "w1", parts: [{ partId: null, article: null, name: "Хомут", unit: "шт", quantity: 3 }] },
    ],
    catalog: [low as unknown as CatalogPart],
    found: [{ ...low, id: "p4" } as unknown as CatalogPart],
  } as unknown as Parameters<typeof quotePrefill>[1] & { workTypes: WorkType[] };
  // The id is that of the part in found, not of the one in catalog, so the shortage has to be
  // looked up in the right list.
  const short = { shortagePartId: "p4", shortageQty: "2.5", shortageDate: "2027-03-04" };

  // The columns are the source, the route parameters that call for it, and what the first line
  // must hold. Quantities come out as texts with a comma, 2.5 as "2,5", and a null article as an
  // empty string.
  test.each<[keyof typeof sources | "nothing", QuoteParams, object]>([
    ["nothing", {}, { partId: null, name: "", quantity: "1" }],
    ["request", { requestId: "r1" }, { partId: "p1", article: "", quantity: "2,5" }],
    ["needs", { requestId: "r1", needId: "n1" }, { name: "Насос", partId: null }],
    ["workTypes", { requestId: "r1", workTypeId: "w1" }, { name: "Хомут", quantity: "3" }],
    ["catalog", { lowStock: "1" }, { partId: "p3", quantity: "3" }],
    ["found", { requestId: "r1", ...short }, { partId: "p4", quantity: "2,5" }],
  ])("from %s", (source, params, first) => {
    // Gives just the request, if one is named, and the source under test, so a line can't come
    // from another list by chance. For "nothing" the added key holds undefined.
    const given = { request: params.requestId ? request : undefined, [source]: sources[source as "request"] };
    const prefill = quotePrefill(params, given)!;
    expect(prefill.initial.lines).toMatchObject([first]);
    // Own shops are ticked automatically only for low stock, and a need id is passed on only when
    // a need was the source.
    expect(prefill.pickOwnShops).toBe(source === "catalog");
    expect(prefill.needId).toBe(source === "needs" ? "n1" : null);
    expect(prefill.initial.neededBy).toBe(source === "found" ? "04.03.2027" : "");
  });

  test("the machine and the place", () => {
    // The city is found inside the site's address, "г. Клин", and the address for delivery begins
    // with the name of the site.
    expect(quotePrefill({ requestId: "r1" }, { request })).toMatchObject({
      initial: { brand: "Горан", city: "Клин", deliveryAddress: expect.stringMatching(/^Карьер, /) },
      customerInKalvor: true,
    });
  });

  test("a short part that the catalog lacks, and one that can't be told", () => {
    // Without a part id the line is made from the name and article in the parameters, with "шт" as
    // its unit.
    const named = { shortageName: "Втулка", shortageArticle: "В-1", shortageQty: "2" };
    expect(quotePrefill(named, {})!.initial.lines).toMatchObject([{ name: "Втулка", unit: "шт" }]);
    // A quantity of zero, or a part id that the found parts lack, gives null and not a form with a
    // wrong line. The screen shows its message in that case.
    for (const params of [
      { ...short, shortageQty: "0" },
      { ...short, shortagePartId: "p9" },
    ])
      expect(quotePrefill({ requestId: "r1", ...params }, sources)).toBeNull();
  });
});

test("prices are asked once for each article, and likely suppliers are ticked", () => {
  // Two spellings of one article become a single 1R0750, and the line without an article adds
  // nothing.
  const lines = [line("1R-0750"), line("1r 0750"), line("")];
  expect(askedOf(hintKey({ brand: " Горан ", city: "", lines }))).toEqual({
    brand: "Горан",
    city: "",
    articles: "1R0750",
  });
  // Brand and city alone make no key, so there is nothing to ask prices for.
  expect(hintKey({ brand: "Горан", city: "Клин", lines: [line("")] })).toBe("");
  const contacts = [
    { id: "a", stats: { offers: 2 } },
    { id: "b", stats: { offers: 0 } },
    { id: "c", stats: { offers: 1 } },
  ] as unknown as SupplierContact[];
  const hint = { contactId: "c", name: "", price: 1 };
  // "c" lists the article and has also answered, yet it appears once and comes first. "a" follows
  // for its answers, and "b" with no offers is left out.
  expect(likelySuppliers({ "1R0750": [hint] }, contacts)).toEqual(["c", "a"]);
});
