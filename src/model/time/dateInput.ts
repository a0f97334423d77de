import { formatIsoDate, isRealDay } from "./days";
import { displayTimeZone, fromZonedInput, type Instant, mskLabel, toZonedInput } from "./timeZones";

// Dates as users type them: "ДД.ММ.ГГГГ" and "ДД.ММ.ГГГГ ЧЧ:ММ", in the display zone.

const TYPED = /^(\d{1,2})\.(\d{1,2})\.(\d{4})(?:\s+(\d{1,2}):(\d{2}))?$/;

function readTyped(text: string) {
  const match = TYPED.exec(text.trim());
  if (!match) return null;
  const [date = "", month = "", year = "", hour, minute] = match.slice(1);
  const typed = `${year}-${month.padStart(2, "0")}-${date.padStart(2, "0")}`;
  return year >= "0100" && isRealDay(typed) ? { day: typed, hour, minute } : null;
}

const DAY_GROUPS = [
  { size: 2, before: "" },
  { size: 2, before: "." },
  { size: 4, before: "." },
];
const ISO_GROUPS = [
  { size: 4, before: "" },
  { size: 2, before: "-" },
  { size: 2, before: "-" },
];
const TIME_GROUPS = [
  { size: 2, before: " " },
  { size: 2, before: ":" },
];
const GROUPS = {
  day: DAY_GROUPS,
  moment: [...DAY_GROUPS, ...TIME_GROUPS],
  month: [
    { size: 4, before: "" },
    { size: 2, before: "-" },
  ],
  iso: ISO_GROUPS,
  isoMoment: [...ISO_GROUPS, ...TIME_GROUPS],
};

/**
 * Puts a date into shape while it is typed, for keyboards that have digits alone: separators come with the digit
 * after them and go with it. Separators that were typed stay where they are, but for commas.
 */
export function shapeDateInput(kind: keyof typeof GROUPS, input: string, before: string): string {
  const typed = withoutCommas(kind, input);
  if (before.startsWith(typed)) return typed.replace(/\D+$/, "");
  const digits = (text: string) => text.replace(/\D/g, "");
  // Only a separator was deleted: it comes back, and the next press deletes the digit before it.
  if (typed.length < before.length && digits(typed) === digits(before)) return before;
  const [last = ""] = /\d*$/.exec(typed) ?? [];
  const head = typed.slice(0, typed.length - last.length);
  const groups = GROUPS[kind].slice(head.split(/\D+/).filter(Boolean).length);
  if (groups.length === 0) return typed;
  let rest = last;
  return groups.reduce((text, { size, before: separator }, index) => {
    if (!rest) return text;
    const group = rest.slice(0, size);
    rest = rest.slice(size);
    return text + (index > 0 ? separator : "") + group;
  }, head);
}

/** The app itself writes "24.12.2026, 16:00", and some number keyboards have a comma in place of the dot. */
function withoutCommas(kind: keyof typeof GROUPS, typed: string): string {
  let place = 0;
  return typed.replace(/\D+/g, (separator) => {
    place += 1;
    return /,|\s\s/.test(separator) ? (GROUPS[kind][place]?.before ?? "") : separator;
  });
}

/**
 * For fields that take the year first, as the server writes it. A day or month typed the usual way, as everywhere else
 * in the app, is turned round once it is whole.
 */
export function shapeYearFirst(kind: "iso" | "isoMoment" | "month", typed: string, before: string): string {
  const text = typed.includes(".") ? typed : shapeDateInput(kind, typed, before);
  const [, day = text, time = ""] = (kind === "isoMoment" && /^([^ ,]+),?( .*)$/.exec(text)) || [];
  const isMonth = kind === "month";
  const isRead = isRealDay(isMonth ? `${day}-01` : day);
  const usual = day.replace(/-/g, "").replace(/^(\d\d)?(\d\d)(\d{4})$/, isMonth ? "$2.$3" : "$1.$2.$3");
  const read = isRead ? day : parseDateInput(isMonth ? `01.${usual}` : usual)?.slice(0, isMonth ? 7 : 10);
  const isLonger = typed.length > before.length;
  return read ? read + (isLonger ? time.replace(/^ (\d:\d\d)$/, " 0$1") : time) : text;
}

/** A typed day as YYYY-MM-DD. */
export function parseDateInput(text: string): string | null {
  const typed = readTyped(text);
  return typed && typed.hour === undefined ? typed.day : null;
}

/** What a day field holds: null when it is empty, undefined when it can't be read as a day. */
export function readDay(text: string): string | null | undefined {
  return text.trim() === "" ? null : (parseDateInput(text) ?? undefined);
}

/** What stands under a field whose text is no day. */
export const dayError = (text: string): string | undefined =>
  readDay(text) === undefined ? NO_DATE : undefined;

const NO_DATE = "Введите дату в формате ДД.ММ.ГГГГ";

/** For fields that take a day as the server writes it. */
export const isoDayError = (text: string): string | undefined =>
  text.trim() && !(/^\d{4}-\d\d-\d\d$/.test(text.trim()) && isRealDay(text.trim()))
    ? "Введите дату в формате ГГГГ-ММ-ДД"
    : undefined;

/** A typed date and time as ISO text in UTC; without a time it is 18:00, the end of the working day. */
export function parseDateTimeInput(text: string, zone = displayTimeZone()): string | null {
  const typed = readTyped(text);
  if (!typed) return null;
  const { hour = "18", minute = "00" } = typed;
  if (Number(hour) > 23 || Number(minute) > 59) return null;
  return fromZonedInput(`${typed.day}T${hour.padStart(2, "0")}:${minute}`, zone);
}

/** What stands under a field whose text is neither a day nor a day with a time. */
export const dateTimeError = (text: string): string | undefined =>
  text.trim() && !parseDateTimeInput(text) ? NO_DATE : undefined;

export { formatIsoDate as formatDateInput };

export function formatDateTimeInput(instant: Instant | null | undefined, zone = displayTimeZone()): string {
  const wall = toZonedInput(instant, zone);
  return wall && `${formatIsoDate(wall)} ${wall.slice(11)}`;
}

/** Stands behind the label of a date-time field: "Плановый срок (МСК+2)". */
export function zoneHint(zone = displayTimeZone()): string {
  return ` (${mskLabel(zone)})`;
}
