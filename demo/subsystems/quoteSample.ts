/*
 * Builds the demo's price requests by calling the quote and order functions step by step instead
 * of writing out finished records. Local helpers make the lines, the quote and its offers; take
 * chooses an offer and relies on the quote then having an order, which the shipping, receipt,
 * discrepancy and closing calls work on. These steps change the quote in place, so an offer has to
 * come before take, and take before the rest. Dates are counted from the present moment, so the
 * samples keep their relative ages. Users, requests, warehouses and the catalogue are read from
 * the world, which must hold them already.
 */
import type { z } from "zod";
import type { partOfferSchema } from "@/model/parts/sellerBodies";
import { addDaysIso } from "@/model/time/days";
import { supplierLinkPath } from "@/platform/parts/partLinks";
import { sampleId } from "../sampleId";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import { closeShort, decideResolution, noteDiscrepancies, openResolution, receive, ship } from "./quoteOrder";
import {
  choose,
  newQuote,
  type OfferRecord,
  offer,
  type QuoteRecord,
  type Supplier,
  today,
} from "./quoteRecord";
import { DIESEL, HYDRO } from "./suppliers";

const HOUR = 3_600_000;
/**
 * Gives UTC ISO text, computed at the call, so two calls with the same hours may differ by
 * milliseconds.
 */
const hoursAgo = (hours: number) => new Date(Date.now() - hours * HOUR).toISOString();

const companyOf = (company: CompanyKey): Supplier => ({
  name: COMPANIES[company].name,
  company,
  contactId: null,
});
const HYDRO_SUPPLIER: Supplier = { name: "Гидросила", company: null, contactId: HYDRO };

type Terms = z.output<typeof partOfferSchema>;
/** A price, or a price and an analog. */
type Price = number | null | [price: number, analogArticle: string, analogCompatibility: string];

/** Price requests in every state that a screen shows differently. */
export function sampleQuotes(world: World): QuoteRecord[] {
  const { requests, users, stock } = world;
  // A world without a CENTRAL warehouse makes this destructuring throw. Only the id and name go on
  // to receive.
  const { id: warehouseId, name: warehouseName } = stock.warehouses.find(({ kind }) => kind === "CENTRAL")!;
  const warehouse = { id: warehouseId, name: warehouseName };

  // The catalogue wins: the name argument counts only for an article that is not in stock.catalog,
  // and such a line gets a null partId and the unit "шт".
  const lineOf = (number: number, article: string, quantity: number, name?: string) => {
    const known = stock.catalog.find((part) => part.article === article);
    const { id = null, name: title = name ?? "", unit = "шт" } = known ?? {};
    return { id: sampleId("quoteLine", number), article, name: title, quantity, unit, partId: id };
  };

  // Links the quote to a repair request by exact title within the same company. Without a match,
  // requestId and model are null and the brand is "Горан". The title serves only for this search,
  // while the other extra fields are spread last and so replace the defaults. The company needs a
  // DISPATCHER among the users, or reading the author's id throws.
  const quoteOf = (
    number: number,
    company: CompanyKey,
    lines: QuoteRecord["lines"],
    { title, age = 30, ...more }: Partial<QuoteRecord> & { title?: string; age?: number } = {},
  ): QuoteRecord => {
    const request = requests.find((known) => known.title === title && known.company === company);
    return newQuote({
      id: sampleId("quote", number),
      number: `ЗЦ-${number}`,
      company,
      authorId: users.find((user) => user.company === company && user.role === "DISPATCHER")!.id,
      brand: request?.equipment.manufacturer ?? "Горан",
      model: request?.equipment.model ?? null,
      city: company === "fleet" ? "Красноярск" : "Тверь",
      createdAt: hoursAgo(age),
      requestId: request?.id ?? null,
      lines,
      ...more,
    });
  };

  // Prices pair with the quote's lines by position, and a missing one counts as null. The terms
  // are spread after the defaults, so a caller can replace, for example, the nine-day validity.
  const offerOf = (
    quote: QuoteRecord,
    supplier: Supplier,
    prices: readonly Price[],
    terms: Partial<Terms> & Pick<Terms, "deliveryDays">,
    figures: Partial<OfferRecord> = {},
  ): OfferRecord => {
    const made = offer(quote, supplier, {
      deliveryPrice: null,
      comment: null,
      pickupAddress: null,
      validUntil: addDaysIso(today(), 9),
      lines: quote.lines.map(({ id }, index) => {
        // A bare number becomes [price, null, null]. With deliveryDays 1, [38_900, "ПП-35А", …]
        // gives origin ANALOG and availability STOCK; a plain 41_000 with 3 days gives ORIGINAL
        // and ORDER. A null price leaves both null, since the supplier does not offer that line.
        const given = prices[index] ?? null;
        const [price, analogArticle, analogCompatibility] = Array.isArray(given)
          ? given
          : [given, null, null];
        const origin = price === null ? null : analogArticle ? "ANALOG" : "ORIGINAL";
        const availability = price === null ? null : terms.deliveryDays > 2 ? "ORDER" : "STOCK";
        return { quoteLineId: id, price, analogArticle, analogCompatibility, availability, origin };
      }),
      ...terms,
    });
    // Writes the statistics into the same record that offer returned, not into a copy, so whoever
    // already holds that record sees them too.
    return Object.assign(made, figures);
  };

  // Passes the offer's own updatedAt as the version being accepted. The order is read only after
  // choose, and its time is then moved into the past, because the choice itself happens now.
  const take = (quote: QuoteRecord, { id: offerId, updatedAt }: OfferRecord, orderedAt: string) => {
    choose(quote, { offerId, analogOfferVersion: updatedAt });
    return Object.assign(quote.order!, { orderedAt });
  };

  const quick = { supplierStats: { medianHours: 3.5, offers90: 14 } };
  const reliable = {
    ...quick,
    deliveryQuality: {
      days: 180,
      orders: 6,
      onTime: 5,
      inFull: 6,
      shortages: 0,
      returns: 1,
      similar: { orders: 3, onTime: 3, partial: 0 },
    },
  };
  const careless = {
    supplierStats: { medianHours: null, offers90: 2 },
    deliveryQuality: { days: 180, orders: 4, onTime: 1, inFull: 3, shortages: 1, returns: 0, similar: null },
  };

  // Three offers to compare, one of them with an analog, one by link, one too old.
  const open = quoteOf(
    121,
    "service",
    [
      lineOf(1, "РВД-16-900", 2),
      lineOf(2, "РК-380", 1),
      lineOf(3, "ПП-35", 1, "Подшипник поворотной платформы"),
    ],
    { title: "Скрипит поворотная платформа", comment: "Можно аналог, нужен сертификат" },
  );
  // Shared start of both invitations: no mail error and no answer yet. The first was mailed 29
  // hours ago, one hour after the quote's default age of 30; the second has no email, so its
  // emailedAt is null.
  const invite = { emailError: null, answered: false };
  open.invites = [
    {
      ...invite,
      id: sampleId("invite", 1),
      contactId: HYDRO,
      name: "Гидросила",
      email: "zakaz@gidrosila.example.com",
      emailedAt: hoursAgo(29),
      path: supplierLinkPath("gidrosila-121"),
    },
    {
      ...invite,
      id: sampleId("invite", 2),
      contactId: DIESEL,
      name: "Дизель-Маркет",
      email: null,
      emailedAt: null,
      path: supplierLinkPath("dizel-121"),
    },
  ];
  offerOf(
    open,
    companyOf("solo"),
    [2150, 12_400, [38_900, "ПП-35А", "Горан МГ-35 с 2019 года"]],
    { deliveryDays: 1, deliveryCostMode: "INCLUDED", comment: "Привезём на базу до обеда" },
    reliable,
  );
  // The null stands at the second position, so РК-380 stays unpriced in this offer.
  offerOf(
    open,
    HYDRO_SUPPLIER,
    [1980, null, 41_000],
    { deliveryDays: 3, deliveryPrice: 900, deliveryCostMode: "SEPARATE" },
    careless,
  );
  // The validity date two days back replaces the default and makes this the offer that is too old.
  offerOf(
    open,
    companyOf("factory"),
    [2300, 11_800, 39_500],
    { deliveryDays: 6, validUntil: addDaysIso(today(), -2) },
    quick,
  );

  // On the way to the site, late.
  const late = quoteOf(
    118,
    "service",
    [lineOf(4, "КП-25", 1, "Клапан предохранительный"), lineOf(5, "МГ-46", 20)],
    {
      title: "Не поднимает стрелу крана",
      age: 120,
      deliveryKind: "SITE",
      deliveryAddress: "Клин, Набережная ул., опора 3",
    },
  );
  // The times must stay in order: created 120 hours ago, ordered 100, shipped 60. Three days of
  // delivery are 72 hours, so the order is already past its term.
  take(late, offerOf(late, HYDRO_SUPPLIER, [8700, 410], { deliveryDays: 3 }, careless), hoursAgo(100));
  const shipment = { waybill: "УПД 512", trackNumber: "4417-20", comment: null, pickupAddress: null };
  ship(late, { ...shipment, method: "CARRIER", carrier: "ПЭК" });
  // Set after ship, so that the dispatch does not appear to have happened just now.
  late.order!.shippedAt = hoursAgo(60);

  // Came in part, with broken pieces for which the seller promised others.
  const partial = quoteOf(109, "service", [lineOf(6, "РВД-16-900", 10), lineOf(7, "ФМ-0750", 6)], {
    age: 260,
  });
  take(
    partial,
    offerOf(partial, companyOf("solo"), [2090, 1890.5], { deliveryDays: 7 }, reliable),
    hoursAgo(240),
  );
  // Takes in 4 of 10 hoses and 5 of 6 of the other article, which leaves both lines incomplete.
  receive(
    partial,
    [
      { quoteLineId: sampleId("quoteLine", 6), quantity: 4 },
      { quoteLineId: sampleId("quoteLine", 7), quantity: 5 },
    ],
    { warehouse },
  );
  const broken = { quantity: 1, photoIndex: 0 };
  // The defect carries photoIndex 0, which fits the single photo path in the last argument. It is
  // also listed first, and the next step picks the first recorded discrepancy.
  noteDiscrepancies(
    partial,
    [
      { ...broken, quoteLineId: sampleId("quoteLine", 6), kind: "DEFECT", reason: "Трещина в обжиме" },
      { quoteLineId: sampleId("quoteLine", 7), kind: "SHORTAGE", quantity: 1, reason: "В коробке пять штук" },
    ],
    [`/api/v1/part-photos/${sampleId("partPhoto", 1)}`],
  );
  const [defect] = partial.order!.receiptDiscrepancies;
  openResolution(partial, defect!, { requested: "REPLACEMENT", note: "Нужен целый рукав до выезда" });
  // The promised day is yesterday, so a reader gets the promise as OVERDUE wherever its stored
  // status is UPCOMING.
  decideResolution(defect!, { outcome: "REPLACEMENT", promiseOn: addDaysIso(today(), -1), response: null });

  // Closed with one piece missing, by a supplier who is not on the platform.
  const short = quoteOf(103, "service", [lineOf(8, "РК-380", 4), lineOf(9, "РВД-16-900", 6)], { age: 900 });
  take(short, offerOf(short, HYDRO_SUPPLIER, [11_900, 2010], { deliveryDays: 4 }, careless), hoursAgo(880));
  // Three of four and six of six arrive, so exactly one piece is missing when closeShort runs.
  // Closing has to follow the receipt.
  receive(
    short,
    [
      { quoteLineId: sampleId("quoteLine", 8), quantity: 3 },
      { quoteLineId: sampleId("quoteLine", 9), quantity: 6 },
    ],
    { warehouse },
  );
  closeShort(short);
  // Payment falls 10 hours after the order of 880 hours ago, and its confirmation another 10 hours
  // later.
  Object.assign(short.order!, {
    paidAt: hoursAgo(870),
    paidBy: "Белова А. С.",
    paymentConfirmedAt: hoursAgo(860),
  });

  // A contractor's choice, which his customer has to approve.
  const approval = quoteOf(
    124,
    "service",
    [lineOf(10, "НШ-71", 1, "Насос шестерённый"), lineOf(11, "РК-380", 1)],
    {
      title: "Не держит давление гидросистема",
      customer: { approval: "PENDING", name: COMPANIES.fleet.name, rejectReason: null },
    },
  );
  // Kept in a variable because its id becomes the recommendation below. No offer is taken here:
  // the customer's approval is still PENDING, so the quote stays without a chosen one.
  const advised = offerOf(approval, companyOf("solo"), [46_500, 12_400], { deliveryDays: 2 }, reliable);
  offerOf(
    approval,
    HYDRO_SUPPLIER,
    [[39_900, "НШ-71М", "Т-25Б, кроме машин с реверсом"], null],
    { deliveryDays: 5 },
    careless,
  );
  approval.recommendedOfferId = advised.id;

  // The fleet's own order, which the service centre sells.
  const brakes = quoteOf(131, "fleet", [lineOf(12, "ТК-45", 4, "Колодка тормозная")], {
    title: "Не держит стояночный тормоз",
  });
  // Buyer and seller are both demo companies here, so the same record can be read from either
  // side.
  take(brakes, offerOf(brakes, companyOf("service"), [7300], { deliveryDays: 4 }, quick), hoursAgo(20));

  return [open, approval, late, partial, short, brakes];
}
