/*
 * Turns a listing's times, status and offers into short Russian texts for lists and cards, and
 * finds the city in a free-form address. The time labels share one helper that counts whole
 * minutes, and they take the current moment as an argument so that the result can be repeated.
 * Nothing here keeps state.
 */
import type { RequestListItem } from "../requests/requestList";
import { formatDateTime } from "../time/dates";
import type { Instant } from "../time/timeZones";
import type { ListingSummary } from "./exchangeDeals";
import type { CustomerOffer } from "./listings";

type Now = Instant | number;

const MINUTE = 60_000;

/**
 * Rounds down, also below zero: half a minute past the end gives -1, and 0.9 minutes left give 0,
 * which offersLeftLabel shows as expired.
 */
function wholeMinutes(from: Now, to: Now): number {
  return Math.floor((new Date(to).getTime() - new Date(from).getTime()) / MINUTE);
}

/** How long a listing still takes offers. */
export function offersLeftLabel(until: Instant, now: Now): string {
  const minutes = wholeMinutes(now, until);
  if (minutes <= 0) return "срок вышел";
  if (minutes < 60) return `ещё ${minutes} мин`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `ещё ${hours} ч`;
  const days = `ещё ${Math.floor(hours / 24)} дн`;
  return hours % 24 === 0 ? days : `${days} ${hours % 24} ч`;
}

/** На бирже 2 ч 0 мин · отклики до 05.03.2024, 18:00 */
export function exchangeWaitingLabel(
  { publishedAt, offersUntil }: NonNullable<RequestListItem["exchangeWaiting"]>,
  now: Now = Date.now(),
): string {
  // A publishing time ahead of `now`, as with clocks that differ, counts as 0 minutes.
  const minutes = Math.max(0, wholeMinutes(publishedAt, now));
  const waited = minutes < 60 ? `${minutes} мин` : `${Math.floor(minutes / 60)} ч ${minutes % 60} мин`;
  return `На бирже ${waited} · отклики до ${formatDateTime(offersUntil)}`;
}

/** What the customer of an open listing waits for or should do; `offers` once they are loaded. */
export function exchangeCustomerNextStep(
  { status, offersCount, priority, open }: ListingSummary,
  offers?: readonly Pick<CustomerOffer, "status">[],
): string | null {
  if (status !== "OPEN") return null;
  // Only active offers count once the list is loaded; until then offersCount has to do. An empty
  // loaded list therefore means no answer, whatever the count says.
  const answered = offers ? offers.some((offer) => offer.status === "ACTIVE") : offersCount > 0;
  if (answered) return "Ждёт вашего выбора. Выберите исполнителя из откликов.";
  if (priority) return "Ждём отклик приоритетного сервиса.";
  if (open) return "Ждём отклики исполнителей.";
  return "Откликов нет. Снимите заявку и передайте заново, если нужно ещё время.";
}

export function isListingOpen(
  { status, offersUntil }: { status: string; offersUntil: Instant },
  now: Now,
): boolean {
  return status === "OPEN" && new Date(offersUntil).getTime() > new Date(now).getTime();
}

/**
 * The dot or space is required, or the first letter of Гороховец would pass for a prefix.
 */
const CITY_PREFIX = /^(?:г\.|г\s|город\s)\s*/i;

/** "Омская обл., г. Омск, ул. Мира, 1" names Омск. */
export function cityFromAddress(address: string | null | undefined): string {
  const pieces = (address ?? "")
    .split(",")
    .map((piece) => piece.trim())
    .filter(Boolean);
  // A piece marked as a city wins wherever it stands; otherwise the first non-empty piece is
  // taken, and a missing address gives "".
  const city = pieces.find((piece) => CITY_PREFIX.test(piece)) ?? pieces[0] ?? "";
  return city.replace(CITY_PREFIX, "").trim();
}
