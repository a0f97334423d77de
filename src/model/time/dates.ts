import { type RequestStatus, STATUS_META } from "../requests/requestCodes";
import { plural } from "../text/texts";
import { formatIsoDate } from "./days";
import { displayTimeZone, type Instant, mskLabel, toZonedInput } from "./timeZones";

// Instants as screens show them, in the company's zone whatever zone the phone is set to. The texts are built
// from the zone's wall time, because the engines differ in the spaces and signs of whole formatted dates.

type MaybeInstant = Instant | null | undefined;

/** 05.03.2024 */
export function formatDate(instant: MaybeInstant, zone = displayTimeZone()): string {
  const wall = toZonedInput(instant, zone);
  return wall ? formatIsoDate(wall) : "—";
}

/** 09:07 */
export function formatTime(instant: MaybeInstant, zone = displayTimeZone()): string {
  return toZonedInput(instant, zone).slice(11) || "—";
}

/** 05.03.2024, 09:07 */
export function formatDateTime(instant: MaybeInstant, zone = displayTimeZone()): string {
  const wall = toZonedInput(instant, zone);
  return wall ? `${formatIsoDate(wall)}, ${wall.slice(11)}` : "—";
}

/** The date and time in a zone that is named when it is not the one the app shows: 05.03.2024, 11:07 (МСК+2) */
export function formatDateTimeIn(instant: MaybeInstant, zone: string): string {
  const text = formatDateTime(instant, zone);
  return text === "—" || zone === displayTimeZone() ? text : `${text} (${mskLabel(zone)})`;
}

/** 05.03 09:07, with the year when it is not the current one: 05.03.23 09:07 */
export function formatDateTimeShort(
  instant: MaybeInstant,
  now: Instant = new Date(),
  zone = displayTimeZone(),
): string {
  const date = formatDate(instant, zone);
  if (date === "—") return date;
  const year = date.slice(-4) === formatDate(now, zone).slice(-4) ? "" : `.${date.slice(-2)}`;
  return `${date.slice(0, 5)}${year} ${formatTime(instant, zone)}`;
}

interface DeadlineLabel {
  text: string;
  overdue: boolean;
}

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

function inLargestUnit(time: number): string {
  const days = Math.floor(time / DAY);
  if (days > 0) return `${days} ${plural(days, "день", "дня", "дней")}`;
  const hours = Math.floor(time / HOUR);
  if (hours > 0) return `${hours} ${plural(hours, "час", "часа", "часов")}`;
  const minutes = Math.floor(time / MINUTE);
  return `${minutes} ${plural(minutes, "минута", "минуты", "минут")}`;
}

/** How long a request has left or is late; nothing without a deadline or when no more work happens on it. */
export function deadlineLabel(
  due: MaybeInstant,
  status: RequestStatus,
  now: Instant = new Date(),
): DeadlineLabel | null {
  if (!due || STATUS_META[status].terminal) return null;
  const left = new Date(due).getTime() - new Date(now).getTime();
  const amount = inLargestUnit(Math.abs(left));
  return left < 0
    ? { text: `Просрочена на ${amount}`, overdue: true }
    : { text: `Осталось ${amount}`, overdue: false };
}

export function isOverdue(due: MaybeInstant, status: RequestStatus, now: Instant = new Date()): boolean {
  return deadlineLabel(due, status, now)?.overdue ?? false;
}
