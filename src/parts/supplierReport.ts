/*
 * Turns a company's price requests into one row per supplier. `count` goes through each request
 * and adds its invitations, offers and order to tallies shared by the whole run; `rowOf` then
 * derives the counts, percentages and averages of a finished tally. Sorting and cutting come last,
 * so a limit never changes the figures of a row that stays. `supplierQuoteState` puts a single
 * request of such a row into words.
 */
import { formatRub } from "@/model/money/roubles";
import { round2 } from "@/model/money/rounding";
import { formatNumber } from "@/model/text/numbers";
import type { Instant } from "@/model/time/timeZones";
import { offerTotal } from "./offerRules";
import { partOrderDueAt } from "./orderRules";
import { medianHours, sharePercent } from "./supplierFigures";

// How each supplier served a company's price requests. The server applies `partsSuppliers`; the app shows its rows.

export const PARTS_SUPPLIER_QUOTES_LIMIT = 20;
export const PARTS_SUPPLIERS_LIMIT = 100;

const HOUR = 3_600_000;

interface ActivityOffer {
  id: string;
  supplierId: string;
  supplier: string;
  /** From one of the company's own suppliers. */
  own: boolean;
  /**
   * A withdrawn offer counts neither as an answer nor in the comparison of prices, yet an order
   * may still point at it.
   */
  withdrawn: boolean;
  createdAt: Instant;
  /**
   * Counted from the creation of the order when lateness is judged, not from the creation of the
   * offer.
   */
  deliveryDays: number;
  deliveryPrice: number | null;
  lines: readonly { quoteLineId: string; price: number | null }[];
}

interface ActivityOrder {
  offerId: string;
  cancelled: boolean;
  /**
   * The amount used for the supplier's total and the saving; it need not equal the total worked
   * out from the offer's lines.
   */
  total: number;
  createdAt: Instant;
  /**
   * While this is null, the current time stands in for it, so an overdue order counts as late
   * before it arrives.
   */
  receivedAt: Instant | null;
}

/** A price request with what has happened to it. */
export interface QuoteActivity {
  id: string;
  number: string;
  createdAt: Instant;
  lines: readonly { id: string; quantity: number }[];
  /** Links sent to the company's own suppliers. */
  invites: readonly { contactId: string; name: string }[];
  offers: readonly ActivityOffer[];
  order: ActivityOrder | null;
}

/** A supplier's part in one price request. */
export interface SupplierQuoteRef {
  id: string;
  number: string;
  createdAt: string;
  invited: boolean;
  offered: boolean;
  chosen: boolean;
  /**
   * Null until this supplier is chosen.
   */
  total: number | null;
  late: boolean;
  /** In whole roubles, against the mean of the full offers. */
  saved: number;
}

export interface PartsSupplierRow {
  id: string;
  name: string;
  own: boolean;
  /** None for suppliers that are not the company's own. */
  invited: number | null;
  offers: number;
  /**
   * Null as well for an own supplier who was never invited, since there is nothing to divide by.
   */
  offersPercent: number | null;
  medianHours: number | null;
  chosen: number;
  /**
   * The share of offers, not of invitations. It is null without offers, even if a withdrawn one
   * was chosen.
   */
  chosenPercent: number | null;
  total: number;
  /**
   * The mean of the days promised in the chosen offers, not of the days the deliveries took.
   */
  avgDeliveryDays: number | null;
  late: number;
  saved: number;
  /** The newest first. */
  quotes: SupplierQuoteRef[];
}

/** A row while it is being filled. */
interface Tally {
  id: string;
  name: string;
  own: boolean;
  invited: number;
  /**
   * Hours from request to offer, one entry for each offer that was not withdrawn. The length of
   * the list doubles as the number of offers.
   */
  hours: number[];
  chosen: number;
  total: number;
  deliveryDays: number[];
  quotes: SupplierQuoteRef[];
}

const newTally = (id: string, name: string, own: boolean): Tally => ({
  id,
  name,
  own,
  invited: 0,
  hours: [],
  chosen: 0,
  total: 0,
  deliveryDays: [],
  quotes: [],
});

const newPart = ({ id, number, createdAt }: QuoteActivity): SupplierQuoteRef => ({
  id,
  number,
  createdAt: new Date(createdAt).toISOString(),
  invited: false,
  offered: false,
  chosen: false,
  total: null,
  late: false,
  saved: 0,
});

const time = (instant: Instant) => new Date(instant).getTime();
const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

/**
 * `now` is fixed once for the whole run, so open orders are measured against the same moment. Rows
 * are ordered by total, then by offers, then by name.
 */
export function partsSuppliers(
  quotes: readonly QuoteActivity[],
  now: Instant = new Date(),
  limit = PARTS_SUPPLIERS_LIMIT,
): PartsSupplierRow[] {
  const tallies = new Map<string, Tally>();
  for (const quote of quotes) count(quote, now, tallies);
  return [...tallies.values()]
    .map(rowOf)
    .sort((a, b) => b.total - a.total || b.offers - a.offers || a.name.localeCompare(b.name, "ru"))
    .slice(0, limit);
}

function count(quote: QuoteActivity, now: Instant, tallies: Map<string, Tally>): void {
  const { invites, offers, order } = quote;
  const parts = new Map<string, SupplierQuoteRef>();
  // Finds or creates the supplier's tally and his part in this request. The same part object sits
  // in `parts` and in `tally.quotes`, so fields set on it later show up in the report. An
  // invitation, an offer and an order of one supplier therefore share a single entry. Name and
  // ownership are fixed at first sight and ignored afterwards.
  const partOf = (supplierId: string, name: string, own: boolean) => {
    const tally = tallies.get(supplierId) ?? newTally(supplierId, name, own);
    tallies.set(supplierId, tally);
    const known = parts.get(supplierId);
    const part = known ?? newPart(quote);
    if (!known) {
      parts.set(supplierId, part);
      tally.quotes.push(part);
    }
    return { tally, part };
  };

  // Invitations go first so that an invited supplier not met in an earlier request is recorded as
  // own, under the name from the invitation, whatever his offer says.
  for (const { contactId, name } of invites) {
    const { tally, part } = partOf(contactId, name, true);
    tally.invited += 1;
    part.invited = true;
  }
  for (const offer of offers) {
    // Skipped before `partOf`, so a withdrawn offer by itself creates no row.
    if (offer.withdrawn) continue;
    const { tally, part } = partOf(offer.supplierId, offer.supplier, offer.own);
    // An offer made at 18:00 to a request of 12:00 adds 6. Two offers of one supplier add two
    // entries here but leave one part.
    tally.hours.push((time(offer.createdAt) - time(quote.createdAt)) / HOUR);
    part.offered = true;
  }
  // Searches the withdrawn offers too, because one may have been chosen before. A missing or
  // cancelled order, or an unknown offer id, ends the count here with the invitations and offers
  // kept.
  const chosen = order && !order.cancelled && offers.find((offer) => offer.id === order.offerId);
  if (!chosen) return;
  const { tally, part } = partOf(chosen.supplierId, chosen.supplier, chosen.own);
  tally.chosen += 1;
  // Rounded at each step so that floating-point remainders do not pile up over many orders.
  tally.total = round2(tally.total + order.total);
  tally.deliveryDays.push(chosen.deliveryDays);
  part.chosen = true;
  part.total = order.total;
  // Strictly later than due: a receipt at the very moment is in time.
  part.late = time(order.receivedAt ?? now) > partOrderDueAt(order.createdAt, chosen.deliveryDays).getTime();
  part.saved = savedBy(chosen, order, quote);
}

/** Only offers that have a price for every line can be compared. */
function savedBy(chosen: ActivityOffer, order: ActivityOrder, { offers, lines }: QuoteActivity): number {
  // Keeps the offer beside its computed total, so that the chosen one can be recognised below by
  // identity.
  const full = offers
    .filter(({ withdrawn }) => !withdrawn)
    .map((offer) => ({ offer, ...offerTotal(offer.lines, lines, offer.deliveryPrice) }))
    .filter(({ priced }) => priced === lines.length);
  // A saving needs a second full offer, and the chosen one must itself be among them. A withdrawn
  // or partly priced choice gives 0.
  if (full.length < 2 || !full.some(({ offer }) => offer === chosen)) return 0;
  const mean = sum(full.map(({ total }) => total)) / full.length;
  // The mean includes the chosen offer. Totals of 10 000, 12 000 and 14 000 against an order of 10
  // 000 give 2000; an order of 20 000 would give a negative number and is held at 0.
  return Math.max(0, Math.round(mean - order.total));
}

function rowOf({ id, name, own, hours, deliveryDays, quotes, ...tally }: Tally): PartsSupplierRow {
  const invited = own ? tally.invited : null;
  const offers = hours.length;
  const { chosen, total } = tally;
  // `late` and `saved` are summed over the supplier's full list of requests, while `quotes`
  // carries the newest 20 at most. The sums can therefore exceed what the listed requests add up
  // to.
  return {
    id,
    name,
    own,
    invited,
    offers,
    offersPercent: invited === null ? null : sharePercent(offers, invited),
    medianHours: medianHours(hours),
    chosen,
    chosenPercent: sharePercent(chosen, offers),
    total,
    avgDeliveryDays:
      deliveryDays.length > 0 ? Math.round((sum(deliveryDays) / deliveryDays.length) * 10) / 10 : null,
    late: quotes.filter(({ late }) => late).length,
    saved: sum(quotes.map(({ saved }) => saved)),
    quotes: quotes
      .sort((a, b) => time(b.createdAt) - time(a.createdAt))
      .slice(0, PARTS_SUPPLIER_QUOTES_LIMIT),
  };
}

/** What became of a price request with this supplier. */
export function supplierQuoteState(ref: SupplierQuoteRef): string {
  const { invited, offered, chosen, total, late, saved } = ref;
  // Tested before `offered`, because a chosen offer that was withdrawn leaves `offered` false.
  if (chosen) {
    // A fact that does not apply becomes `false` and is dropped before joining, so no stray commas
    // appear.
    const facts = [
      "выбрали",
      total !== null && formatRub(total),
      late && "позже срока",
      saved > 0 && `экономия ${formatNumber(saved)} ₽`,
    ];
    return facts.filter(Boolean).join(", ");
  }
  if (offered) return "ответил";
  return invited ? "по ссылке, не ответил" : "—";
}
