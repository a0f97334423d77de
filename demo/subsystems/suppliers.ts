/*
 * Keeps the contacts of a buyer's own suppliers and everyone's price lists, and turns the lists
 * into price hints. Platform sellers and own suppliers share one array of lists, told apart by the
 * owner. Market hints leave out the lists of own suppliers, while own hints use just those of the
 * caller's contacts. Both skip lists that are too old, though the contact list still shows their
 * size and date. Articles are matched by a normalised key and not by their spelling.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { z } from "zod";
import type {
  ArticlePriceHint,
  ByArticle,
  OwnPriceHint,
  PriceSuggestion,
  SupplierContact,
} from "@/model/parts/priceRecords";
import { supplierContactSchema } from "@/model/parts/sellerBodies";
import { normalizeArticle, PRICE_HINTS_MAX_ARTICLES } from "@/parts/articles";
import { isPriceListStale } from "@/parts/priceListAge";
import { aggregatePriceHints, priceSuggestionFrom } from "@/platform/parts/priceListHints";
import { type PriceListItem, parsePriceListRow } from "@/platform/parts/priceListRows";
import { bodyOf, type Env, notFound, queryOf } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import type { CompanyKey } from "./companies";
import { assertMay } from "./requestRules";

interface PriceList {
  /** A company on the platform, or the id of an own supplier. */
  owner: string;
  updatedAt: string;
  items: PriceListItem[];
}

const DAY = 86_400_000;
const daysAgo = (days: number) => new Date(Date.now() - days * DAY).toISOString();

/**
 * Cells as text, as in a sheet: "12 400" and "1 890,50" are left for the row parser to read.
 */
type Row = [article: string, name: string, price: string, stockQty?: string, deliveryDays?: string];

const priceList = (owner: string, age: number, rows: Row[]): PriceList => ({
  owner,
  updatedAt: daysAgo(age),
  items: rows.map(([article, name, price, stockQty, deliveryDays]) => {
    // The sample relies on each row being accepted, since item is used without a check.
    return parsePriceListRow({ article, name, price, stockQty, deliveryDays }).item!;
  }),
});

/** Own suppliers of the service centre. The last one's price list is too old to count. */
export const [HYDRO, DIESEL, MARKET] = [1, 2, 3].map((number) => sampleId("supplierContact", number)) as [
  string,
  string,
  string,
];

/**
 * priceList stays null here; shown fills it in from the lists at each answer.
 */
const CONTACTS: SupplierContact[] = [
  {
    id: HYDRO,
    name: "Гидросила",
    city: "Тверь",
    brands: [],
    contactName: "Степан, отдел продаж",
    phone: "+7 900 555-04-01",
    email: "zakaz@gidrosila.example.com",
    inKalvor: false,
    priceList: null,
    stats: { invited: 9, offers: 7, chosen: 3, medianHours: 5 },
  },
  {
    id: DIESEL,
    name: "Дизель-Маркет",
    city: "Клин",
    brands: ["Горан", "Ладвик"],
    contactName: null,
    phone: "+7 900 555-04-02",
    email: null,
    inKalvor: false,
    priceList: null,
    stats: { invited: 2, offers: 0, chosen: 0, medianHours: null },
  },
  {
    id: MARKET,
    name: "Запчасти Горан Сервис",
    city: null,
    brands: ["Горан"],
    contactName: null,
    phone: null,
    email: "parts@goran-market.example.com",
    inKalvor: true,
    priceList: null,
    stats: { invited: 0, offers: 0, chosen: 0, medianHours: null },
  },
];

/**
 * DIESEL gets no list, so its contact is answered with priceList null; the other two get one each.
 */
const sample = () => ({
  contacts: CONTACTS.map((contact): SupplierContact & { company: CompanyKey } => ({
    ...contact,
    company: "service",
  })),
  priceLists: [
    priceList("solo", 12, [
      ["РВД-16-900", "Рукав высокого давления", "2150", "14"],
      ["РК-380", "Ремкомплект гидроцилиндра", "12 400", "2"],
      ["ФМ-0750", "Фильтр масляный", "1 890,50", "0", "5"],
    ]),
    priceList("factory", 63, [["ФМ-0750", "Фильтр масляный", "2100", "40"]]),
    priceList(HYDRO, 41, [
      ["РВД 16 900", "Рукав высокого давления", "1 980", "6", "1"],
      ["КП-25", "Клапан предохранительный", "8 700", "1"],
    ]),
    priceList(MARKET, 75, [["РК-380", "Ремкомплект гидроцилиндра", "11900"]]),
  ],
});

const freshLists = ({ suppliers }: World) =>
  suppliers.priceLists.filter(({ updatedAt }) => !isPriceListStale(updatedAt));

/** What the sellers on the platform ask, for a buyer: his own price list does not count. */
export function marketHints(
  world: World,
  buyer: CompanyKey,
): (article: string) => ArticlePriceHint | undefined {
  // Ids from all companies' contacts, not just the buyer's: a private supplier's prices are no
  // market offer to anybody.
  const contacts = world.suppliers.contacts.map(({ id }) => id);
  const rows = freshLists(world)
    .filter(({ owner }) => owner !== buyer && !contacts.includes(owner))
    .flatMap(({ owner, items }) => items.map((item) => ({ ...item, supplierId: owner })));
  // The rows are aggregated once, and the returned function just looks up. It normalises the
  // article itself, so callers may pass it as written.
  const hints = aggregatePriceHints(rows);
  return (article) => hints[normalizeArticle(article)];
}

export const priceListOf = ({ suppliers }: World, owner: string) =>
  suppliers.priceLists.find((list) => list.owner === owner);

export function suggestionFor(
  world: World,
  seller: CompanyKey,
  lines: readonly { id: string; article: string }[],
): PriceSuggestion | null {
  // No list, or one too old, gives null instead of a suggestion.
  const list = freshLists(world).find(({ owner }) => owner === seller);
  return list ? priceSuggestionFrom(lines, list.items) : null;
}

/**
 * An empty piece fails the check, so "a,,b" and an empty parameter are both refused, as are more
 * articles than the limit.
 */
const articlesQuery = z.object({
  articles: z
    .string()
    .transform((text) => text.split(","))
    .pipe(z.array(z.string().min(1)).max(PRICE_HINTS_MAX_ARTICLES)),
});

/** The articles that a query names, as they are compared. */
export const articlesOf = (c: Context<Env>): string[] => queryOf(c, articlesQuery).articles;

/** The buyer's own suppliers, and everybody's price lists. */
export const suppliers = subsystem(sample, (routes, world) => {
  // Also used for removal, so another company's contact id is simply not found.
  const contactsOf = (c: Context<Env>) =>
    world.suppliers.contacts.filter(({ company }) => company === c.var.user.company);

  // Takes off the company, which is kept for filtering, and sums up the price list: HYDRO's two
  // rows give a count of 2.
  const shown = ({ company: _, ...contact }: SupplierContact & { company: CompanyKey }): SupplierContact => {
    const list = priceListOf(world, contact.id);
    return { ...contact, priceList: list ? { count: list.items.length, updatedAt: list.updatedAt } : null };
  };

  routes.get("/supplier-contacts", (c) => {
    assertMay(c.var.user, "stock:read");
    return c.json(contactsOf(c).map(shown));
  });

  routes.post("/supplier-contacts", async (c) => {
    const { note: _, ...body } = await bodyOf(c, supplierContactSchema);
    assertMay(c.var.user, "stock:write");
    const more = { id: randomUUID(), inKalvor: false, priceList: null, stats: null };
    const contact = { ...body, ...more, company: c.var.user.company };
    world.suppliers.contacts.push(contact);
    return c.json(shown(contact), 201);
  });

  routes.delete("/supplier-contacts/:id", (c) => {
    assertMay(c.var.user, "stock:write");
    const removed = contactsOf(c).find(({ id }) => id === c.req.param("id"));
    if (!removed) throw notFound("Поставщика уже убрали");
    // A new array is put into the world; handlers read it from there at each call, so none holds
    // an old one.
    world.suppliers.contacts = world.suppliers.contacts.filter((contact) => contact !== removed);
    return c.body(null, 204);
  });

  routes.get("/supplier-contacts/price-hints", (c) => {
    const articles = articlesOf(c);
    const lists = freshLists(world);
    // The key is compared as it came, so the client has to send articles in normalised form, and
    // the answer uses the same key.
    const hints = articles.map((key): [string, OwnPriceHint[]] => [
      key,
      contactsOf(c).flatMap(({ id: contactId, name }) => {
        const item = lists
          .find(({ owner }) => owner === contactId)
          ?.items.find(({ articleKey }) => articleKey === key);
        // flatMap drops the empty array, so a contact without the article adds no row; a missing
        // delivery time below becomes 0 days.
        if (!item) return [];
        const { price, stockQty, deliveryDays } = item;
        return { contactId, name, price, stockQty, deliveryDays: deliveryDays ?? 0 };
      }),
    ]);
    // Articles that no supplier lists are left out, not answered with an empty array.
    return c.json(
      Object.fromEntries(hints.filter(([, known]) => known.length > 0)) satisfies ByArticle<OwnPriceHint[]>,
    );
  });

  routes.get("/part-quotes/price-hints", (c) => {
    const hintFor = marketHints(world, c.var.user.company);
    const hints = articlesOf(c).flatMap((key) => {
      const hint = hintFor(key);
      // Wrapped twice because flatMap takes off one level and fromEntries needs the pair.
      return hint ? [[key, hint] as const] : [];
    });
    return c.json(Object.fromEntries(hints) satisfies ByArticle<ArticlePriceHint>);
  });
});
