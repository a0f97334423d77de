/*
 * Puts figures about suppliers into short Russian phrases and works out the medians, shares and
 * totals behind such figures. The phrase functions take ready records, and those that accept
 * missing stats answer with null or a fixed sentence. The calculations keep no state and leave
 * their input as it was. `medianHours` gives the plain median, and `responseMedianHours` puts a
 * minimum number of answers in front of it.
 */
import { round2 } from "@/model/money/rounding";
import type { SupplierContact } from "@/model/parts/priceRecords";
import { SUPPLIER_CONTACT_STATS_DAYS } from "@/model/parts/quoteCodes";
import type { DeliveryQuality, SupplierStats } from "@/model/parts/quoteRecords";
import { dots } from "@/model/text/texts";

// How suppliers answer and deliver.

const DAY_HOURS = 24;
/**
 * Both callers come here from 48 hours on, so the result is at least 2. Halves go up: 60 hours are
 * 2.5 days and read as 3.
 */
const wholeDays = (hours: number) => Math.round(hours / DAY_HOURS);

export function responseHoursText(hours: number): string {
  if (hours < 1) return "меньше часа";
  // The limit is tested before rounding, so 47.6 hours still read "48 ч", while 48 hours read "2
  // дн.".
  return hours < 2 * DAY_HOURS ? `${Math.round(hours)} ч` : `${wholeDays(hours)} дн.`;
}

export function responseSpeedText(stats: SupplierStats | null | undefined): string | null {
  if (!stats) return null;
  const { medianHours, offers90 } = stats;
  if (medianHours != null)
    return `Отвечает обычно за ${responseHoursText(medianHours)} · ${offers90} предл. за 90 дн.`;
  return offers90 <= 1 ? "Первое предложение за 90 дн." : `${offers90} предложения за 90 дн.`;
}

export function supplierDeliveryQualityText(quality: DeliveryQuality): string {
  const { days, orders, onTime, inFull, shortages, returns } = quality;
  return dots(
    `Ваши заказы за ${days} дней`,
    `в срок ${onTime}/${orders}`,
    `полностью ${inFull}/${orders}`,
    `недопоставок ${shortages}`,
    `возвратов ${returns}`,
  );
}

export function similarDeliveryQualityText(quality: DeliveryQuality | null | undefined): string {
  const similar = quality?.similar;
  // One test covers a missing quality, a missing `similar` and zero orders, so the fractions below
  // never read "0/0".
  if (!similar?.orders) return "Похожих заказов за 90 дней пока нет";
  const { orders, onTime, partial } = similar;
  return dots("Похожие заказы за 90 дней", `в срок ${onTime}/${orders}`, `частями ${partial}/${orders}`);
}

function answersWithin(hours: number): string {
  if (hours < 1) return "отвечает меньше чем за час";
  return `отвечает за ~${hours < 2 * DAY_HOURS ? `${Math.round(hours)} ч` : `${wholeDays(hours)} сут`}`;
}

export function supplierContactStatsText(stats: SupplierContact["stats"]): string | null {
  if (!stats) return null;
  const { invited, offers, chosen, medianHours } = stats;
  const period = `за ${SUPPLIER_CONTACT_STATS_DAYS} дн.`;
  // An offer without an invitation still gets the full figures; this sentence needs both counts to
  // be zero.
  if (invited === 0 && offers === 0) return `${period} запросов не было`;
  const figures = [`${period}: запросов ${invited}`, `ответил на ${offers}`, `выбрали ${chosen}`];
  if (medianHours != null) figures.push(answersWithin(medianHours));
  return figures.join(", ");
}

// The figures themselves are the platform's.

export function medianHours(hours: readonly number[]): number | null {
  // Sorted in a copy, because `sort` works in place and the caller's array is read-only. Without
  // the comparator numbers would be ordered as text, 10 before 9.
  const sorted = [...hours].sort((a, b) => a - b);
  // Takes one middle value of an odd count and two of an even one: 5 values give `slice(2, 3)`, 4
  // values give `slice(1, 3)`. An empty list gives an empty slice, hence the null below.
  const middle = sorted.slice(Math.ceil(sorted.length / 2) - 1, Math.floor(sorted.length / 2) + 1);
  if (middle.length === 0) return null;
  // The mean of the middle values, to one decimal: 6 and 6.5 give 6.25, which becomes 6.3.
  return Math.round((middle.reduce((sum, value) => sum + value, 0) / middle.length) * 10) / 10;
}

const FEWEST_ANSWERS = 3;

/** How soon a supplier usually answers; unknown after one or two answers. */
export const responseMedianHours = (hours: readonly number[]): number | null =>
  hours.length < FEWEST_ANSWERS ? null : medianHours(hours);

/**
 * Null stands for "nothing to measure against", which is not the same as 0 percent. The result is
 * not capped at 100.
 */
export const sharePercent = (part: number, whole: number): number | null =>
  whole <= 0 ? null : Math.round((part / whole) * 100);

interface SupplierTotal {
  id: string;
  name: string;
  orders: number;
  total: number;
}

/** The suppliers with the largest orders. */
export function topSuppliers(
  orders: readonly { supplierId: string; supplier: string; total: number }[],
  limit = 5,
): SupplierTotal[] {
  const suppliers = new Map<string, SupplierTotal>();
  for (const { supplierId: id, supplier: name, total } of orders) {
    // The name comes from the supplier's first order in the list; later spellings under the same
    // id are ignored.
    const known = suppliers.get(id) ?? { id, name, orders: 0, total: 0 };
    suppliers.set(id, { ...known, orders: known.orders + 1, total: round2(known.total + total) });
  }
  // Equal totals are ordered by name, so the cut at `limit` does not depend on the order of the
  // input.
  return [...suppliers.values()]
    .sort((a, b) => b.total - a.total || a.name.localeCompare(b.name, "ru"))
    .slice(0, limit);
}
