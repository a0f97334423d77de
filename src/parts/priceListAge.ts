/*
 * Decides from the upload time whether a price list is fresh, due for a reminder or stale, and
 * words the notices about it. All limits come from one set of day counts, so the checks and the
 * numbers in the texts move together. The age checks take the current time as an optional
 * argument, while the reminder texts are given an age in days that the caller has already worked
 * out.
 */
import { formatNumber } from "@/model/text/numbers";
import { plural } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import type { Instant } from "@/model/time/timeZones";

// An old price list counts no more, and its owner is told in time.

const DAY = 86_400_000;

/** Days since the upload. A hidden list gives no prices any more. */
export const PRICE_LIST_STALE = { REMIND_DAYS: 30, WARN_DAYS: 55, HIDE_DAYS: 60 } as const;
const { REMIND_DAYS, WARN_DAYS, HIDE_DAYS } = PRICE_LIST_STALE;

/**
 * Also goes back in time when days is negative, which is how the cutoff is found.
 */
const daysFrom = (instant: Instant, days: number) => new Date(new Date(instant).getTime() + days * DAY);

/** Lists that were uploaded earlier are stale. */
export const priceListStaleCutoff = (now: Instant = new Date()): Date => daysFrom(now, -HIDE_DAYS);

export const priceListHiddenFrom = (updatedAt: Instant): Date => daysFrom(updatedAt, HIDE_DAYS);

/**
 * Null is never stale, as there is no upload to age. The comparison is strict: a list exactly 60
 * days old still counts, and one a millisecond older does not.
 */
export const isPriceListStale = (updatedAt: Instant | null, now: Instant = new Date()): boolean =>
  updatedAt !== null && new Date(updatedAt) < priceListStaleCutoff(now);

/**
 * Relies on formatDate putting the day and month into its first five characters.
 */
const dayMonthOf = (instant: Instant) => formatDate(instant).slice(0, 5);

export const priceListStaleText = (updatedAt: Instant): string =>
  `Прайс устарел (загружен ${dayMonthOf(updatedAt)}) — покупатели его цены не видят, подстановка выключена. Загрузите свежий`;

/** The mark on the price list of an own supplier. */
export function ownPriceListAge(
  updatedAt: Instant,
  now: Instant = new Date(),
): { level: "stale" | "warn"; text: string } | null {
  // Tested first, because a stale list is past the reminder age too and would otherwise get only
  // the warning.
  if (isPriceListStale(updatedAt, now))
    return { level: "stale", text: "устарел — цены не подсказываются, загрузите свежий" };
  if (daysFrom(updatedAt, REMIND_DAYS) > new Date(now)) return null;
  // The day on which the limit is reached: an upload on 1 January 2027 gives 2 March.
  const hidden = dayMonthOf(priceListHiddenFrom(updatedAt));
  return { level: "warn", text: `обновите — с ${hidden} цены не подсказываются` };
}

const daysText = (days: number) => `${days} ${plural(days, "день", "дня", "дней")}`;
/**
 * The word form follows the raw count, and shown only replaces the printed digits, so a formatted
 * number cannot upset the plural.
 */
const rowsText = (count: number, shown = String(count)) =>
  `В прайсе ${shown} ${plural(count, "позиция", "позиции", "позиций")}`;

interface Notice {
  title: string;
  body: string;
}

/** To a seller, about his own list. */
export function priceListReminderText(days: number, count: number): Notice {
  // Expects an age below 60 days, so that something is left: at 30 days it is 30, at 55 it is 5.
  const left = daysText(HIDE_DAYS - days);
  const title = `Прайс не обновлялся ${daysText(days)}`;
  // From day 55 the deadline moves up into the title; before that the title asks for a fresh list
  // and the deadline stays in the body.
  if (days >= WARN_DAYS) {
    return {
      title: `${title} — через ${left} цены перестанут показываться`,
      body: `${rowsText(count)}. После ${HIDE_DAYS} дней покупатели не видят его цен и подстановка в ответ выключается — загрузите свежий в «Запчасти — продажи».`,
    };
  }
  return {
    title: `${title} — загрузите свежий в «Запчасти — продажи»`,
    body: `${rowsText(count)}. Через ${left} без обновления покупатели перестанут видеть его цены, подстановка в ответ выключится.`,
  };
}

/** To a buyer, about the list of an own supplier. */
export function ownPriceListReminderText(
  name: string,
  days: number,
  count: number,
  shopNotified = false,
): Notice {
  const soon = `${rowsText(count)}. Через ${daysText(HIDE_DAYS - days)} его цены перестанут подсказываться в «Запросить цены»`;
  return {
    title: `Прайс «${name}» не обновлялся ${daysText(days)}`,
    body: shopNotified
      ? `${soon}. Магазину ушло письмо со ссылкой — свежий прайс он загрузит сам.`
      : `${soon} — попросите у магазина свежий и загрузите в «Моих поставщиках».`,
  };
}

/** To a buyer whose own supplier has uploaded a list himself. */
export function shopPriceUploadedText(
  name: string,
  count: number,
  previousCount: number,
  errorRows: number,
): Notice {
  // The earlier count appears only when it tells something: 120 rows after 100 add it, while a
  // first upload or an equal count adds nothing.
  const before = previousCount > 0 && previousCount !== count ? ` (было ${formatNumber(previousCount)})` : "";
  const errors = errorRows > 0 ? ` Строк с ошибками — ${formatNumber(errorRows)}, они не вошли.` : "";
  return {
    title: `Магазин «${name}» загрузил свежий прайс`,
    body: `${rowsText(count, formatNumber(count))}${before}. Его цены подсказываются в «Запросить цены» следующие ${HIDE_DAYS} дней.${errors}`,
  };
}
