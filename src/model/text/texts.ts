/** The form of a Russian noun that follows the number: `plural(n, "день", "дня", "дней")`. */
export function plural(n: number, one: string, few: string, many: string): string {
  const rest = Math.abs(n) % 100;
  if (rest >= 11 && rest <= 14) return many;
  const digit = rest % 10;
  if (digit === 1) return one;
  return digit >= 2 && digit <= 4 ? few : many;
}

/** The surname with initials: "Фамилия И. О.". */
export function shortName(fullName: string | null | undefined): string {
  const [surname, ...others] = (fullName ?? "").trim().split(/\s+/);
  if (!surname) return "—";
  return [surname, ...others.map((name) => `${[...name][0]?.toUpperCase()}.`)].join(" ");
}

/** Joins what is there with " · ": `dots(site, client && client.name)`. */
export function dots(...parts: (string | 0 | false | null | undefined)[]): string {
  return parts.filter(Boolean).join(" · ");
}

/** Short words that belong to the next one, not to the number before them. */
const LEADING = "(?:без|в|во|до|за|и|из|к|на|от|по|с|со|у) ";
const TOGETHER = new RegExp(
  String.raw`(?<=\d| ч) (?=\d|/ \d|(?!${LEADING})\p{L}{1,5}(?!\p{L}))|(?<=№|\d /) |(?<=\d,) (?=\d\d:\d)| (?=[₽—·→])`,
  "gu",
);

/**
 * Where a line ends, a number stays with its sign or unit, a time with its date, and a phone number stays whole:
 * "1 ч 20 мин". No line begins with a dash, a dot or an arrow.
 */
export const unbroken = (text: string): string => text.replace(TOGETHER, "\u00A0");
