/** Minutes between the reminder and the start of an event. */
export const CALENDAR_ALARM_MIN = 60;

/** Octets of a line in the file, without its line break. */
const LINE_OCTETS = 74;

export interface CalendarEvent {
  uid: string;
  start: Date;
  minutes: number;
  title: string;
  location: string;
  description: string;
}

/** 20261020T073000Z */
function utcTime(instant: Date): string {
  return instant.toISOString().replace(/[-:]|\.\d+/g, "");
}

function escapeText(text: string): string {
  return text.replace(/[\\;,]/g, "\\$&").replace(/\r?\n/g, "\\n");
}

function octets(character: string): number {
  const code = character.codePointAt(0) ?? 0;
  if (code < 0x80) return 1;
  if (code < 0x800) return 2;
  return code < 0x10000 ? 3 : 4;
}

/** Breaks a long line between characters; each further line begins with a blank. */
function fold(line: string): string {
  let folded = "";
  let length = 0;
  for (const character of line) {
    const size = octets(character);
    if (length + size > LINE_OCTETS) {
      folded += "\r\n ";
      length = 1;
    }
    folded += character;
    length += size;
  }
  return folded;
}

function eventLines({ uid, start, minutes, title, location, description }: CalendarEvent, stamp: string) {
  const end = new Date(start.getTime() + minutes * 60_000);
  return [
    "BEGIN:VEVENT",
    `UID:${uid}`,
    `DTSTAMP:${stamp}`,
    `DTSTART:${utcTime(start)}`,
    `DTEND:${utcTime(end)}`,
    `SUMMARY:${escapeText(title)}`,
    ...(location ? [`LOCATION:${escapeText(location)}`] : []),
    ...(description ? [`DESCRIPTION:${escapeText(description)}`] : []),
    "BEGIN:VALARM",
    "ACTION:DISPLAY",
    `DESCRIPTION:${escapeText(title)}`,
    `TRIGGER:-PT${CALENDAR_ALARM_MIN}M`,
    "END:VALARM",
    "END:VEVENT",
  ];
}

/** The text of an iCalendar file (RFC 5545). */
export function buildIcs(events: readonly CalendarEvent[], now = new Date()): string {
  const stamp = utcTime(now);
  const lines = [
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//KALVOR//Выезды//RU",
    "CALSCALE:GREGORIAN",
    "METHOD:PUBLISH",
    ...events.flatMap((event) => eventLines(event, stamp)),
    "END:VCALENDAR",
  ];
  return lines.map((line) => `${fold(line)}\r\n`).join("");
}
