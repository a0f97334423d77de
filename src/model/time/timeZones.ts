/** A point in time: a date value, or ISO 8601 text as the server sends it. */
export type Instant = Date | string;

/** The zones that a company can choose, with their hours from Moscow time. */
export const TIME_ZONES = [
  { id: "Europe/Kaliningrad", city: "Калининград", msk: -1 },
  { id: "Europe/Moscow", city: "Москва", msk: 0 },
  { id: "Europe/Samara", city: "Самара", msk: 1 },
  { id: "Asia/Yekaterinburg", city: "Екатеринбург", msk: 2 },
  { id: "Asia/Omsk", city: "Омск", msk: 3 },
  { id: "Asia/Novosibirsk", city: "Новосибирск", msk: 4 },
  { id: "Asia/Krasnoyarsk", city: "Красноярск", msk: 4 },
  { id: "Asia/Irkutsk", city: "Иркутск", msk: 5 },
  { id: "Asia/Yakutsk", city: "Якутск", msk: 6 },
  { id: "Asia/Vladivostok", city: "Владивосток", msk: 7 },
  { id: "Asia/Magadan", city: "Магадан", msk: 8 },
  { id: "Asia/Kamchatka", city: "Камчатка", msk: 9 },
] as const;
export type TimeZoneId = (typeof TIME_ZONES)[number]["id"];
export const TIME_ZONE_IDS = TIME_ZONES.map((zone) => zone.id);
export const DEFAULT_TIME_ZONE: TimeZoneId = "Europe/Moscow";

const supported = (zone: string) => TIME_ZONES.find(({ id }) => id === zone);

let displayZone: string = DEFAULT_TIME_ZONE;

/** The zone in which the app shows and reads times: the company's, Moscow when none is known. */
export function displayTimeZone(): string {
  return displayZone;
}

export function setDisplayTimeZone(zone?: string | null): void {
  displayZone = zone || DEFAULT_TIME_ZONE;
}

/** The zone's offset from Moscow time: "МСК", "МСК+2", "МСК−1". */
export function mskLabel(zone: string): string {
  const hours = supported(zone)?.msk ?? Math.round((offsetMinutes(zone, new Date()) - 180) / 60);
  if (hours === 0) return "МСК";
  return hours > 0 ? `МСК+${hours}` : `МСК−${-hours}`;
}

export function timeZoneLabel(zone: string): string {
  const known = supported(zone);
  return known ? `${known.city} (${mskLabel(zone)})` : zone;
}

/** The zone of the list whose clocks show the same as those of the given one. */
export function supportedTimeZone(zone: string | null | undefined, now: Instant = new Date()): TimeZoneId {
  if (!zone) return DEFAULT_TIME_ZONE;
  const offset = offsetMinutes(zone, now);
  const found = supported(zone) ?? TIME_ZONES.find(({ id }) => offsetMinutes(id, now) === offset);
  return found?.id ?? DEFAULT_TIME_ZONE;
}

/** The zone that the phone itself is set to. */
export const phoneTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;

const clocks = new Map<string, Intl.DateTimeFormat>();

function makeClock(timeZone: string): Intl.DateTimeFormat {
  return new Intl.DateTimeFormat("en-GB", {
    timeZone,
    hourCycle: "h23",
    year: "numeric",
    month: "2-digit",
    day: "2-digit",
    hour: "2-digit",
    minute: "2-digit",
  });
}

/** A zone that the phone's zone data lacks, from a newer server for instance, shows Moscow time. */
function clockOf(zone: string): Intl.DateTimeFormat {
  let clock = clocks.get(zone);
  if (!clock) {
    try {
      clock = makeClock(zone);
    } catch {
      clock = makeClock(DEFAULT_TIME_ZONE);
    }
    clocks.set(zone, clock);
  }
  return clock;
}

/** Since then the clocks of all listed zones have kept their distance from Moscow's, and Moscow's from UTC. */
const SETTLED = Date.UTC(2017, 0);
const MOSCOW_HOURS = 3;
const HOUR = 3_600_000;

const QUARTER_HOUR = 15 * 60_000;
const MAX_OFFSETS = 50_000;
const offsets = new Map<string, number>();

/**
 * The zone's offset from UTC in milliseconds. The first formatter takes a slow phone as long as drawing a screen, and
 * its zone data may be older than the clocks, so the listed zones do without. Of other zones it is asked once for each
 * quarter hour, at which alone clocks change: lists and calendars convert hundreds of instants per screen.
 */
function offsetAt(time: number, zone: string): number {
  const listed = time >= SETTLED && supported(zone);
  if (listed) return (MOSCOW_HOURS + listed.msk) * HOUR;
  const start = Math.floor(time / QUARTER_HOUR) * QUARTER_HOUR;
  const key = `${zone}|${start}`;
  let offset = offsets.get(key);
  if (offset === undefined) {
    const parts = clockOf(zone).formatToParts(start);
    const read = (type: string) => Number(parts.find((part) => part.type === type)?.value);
    // Some engines print midnight as 24.
    offset =
      Date.UTC(read("year"), read("month") - 1, read("day"), read("hour") % 24, read("minute")) - start;
    if (offsets.size > MAX_OFFSETS) offsets.clear();
    offsets.set(key, offset);
  }
  return offset;
}

/** A date whose UTC fields show what the zone's clocks show. */
function wallClock(time: number, zone: string): Date {
  return new Date(time + offsetAt(time, zone));
}

interface ZonedParts {
  year: number;
  /** 1 to 12. */
  month: number;
  day: number;
  hour: number;
  minute: number;
}

export function zonedParts(instant: Instant, zone: string): ZonedParts {
  const clock = wallClock(new Date(instant).getTime(), zone);
  return {
    year: clock.getUTCFullYear(),
    month: clock.getUTCMonth() + 1,
    day: clock.getUTCDate(),
    hour: clock.getUTCHours(),
    minute: clock.getUTCMinutes(),
  };
}

export function offsetMinutes(zone: string, instant: Instant): number {
  return offsetAt(new Date(instant).getTime(), zone) / 60_000;
}

/** The instant at which the zone's clocks show the parts. Parts out of range carry over. */
export function zonedToDate({ year, month, day, hour, minute }: ZonedParts, zone: string): Date {
  const asUtc = Date.UTC(year, month - 1, day, hour, minute);
  // The first offset may be that of the other side of a clock change.
  const near = asUtc - offsetAt(asUtc, zone);
  return new Date(asUtc - offsetAt(near, zone));
}

/** The zone's wall time as YYYY-MM-DDTHH:MM; nothing for an instant that is empty or no date. */
export function toZonedInput(instant: Instant | null | undefined, zone: string): string {
  const time = instant ? new Date(instant).getTime() : Number.NaN;
  return Number.isNaN(time) ? "" : wallClock(time, zone).toISOString().slice(0, 16);
}

/** Reads a wall time that begins with YYYY-MM-DDTHH:MM into ISO text in UTC. */
export function fromZonedInput(text: string, zone: string): string | null {
  const match = /^(\d{4})-(\d{2})-(\d{2})T(\d{2}):(\d{2})/.exec(text);
  if (!match) return null;
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = match.slice(1).map(Number);
  return zonedToDate({ year, month, day, hour, minute }, zone).toISOString();
}
