import { formatDateTimeInput, parseDateTimeInput } from "@/model/time/dateInput";

/**
 * A typed date and time: null when the text is blank, undefined when it can't be read. A text that still shows the
 * `known` moment gives that one back, with its seconds.
 */
export function readMoment(text: string, zone?: string, known?: string | null): string | null | undefined {
  if (text.trim() === "") return null;
  if (known && text === formatDateTimeInput(known, zone)) return known;
  return parseDateTimeInput(text, zone) ?? undefined;
}

/** What stands under a field whose text is no date and time. */
export const momentError = (text: string, zone?: string): string | undefined =>
  readMoment(text, zone) === undefined ? "Формат: 01.10.2026 09:00" : undefined;

/** The server may write a moment otherwise than it was sent. */
export const isSameMoment = (one: string | null, other: string | null): boolean =>
  one === other || Date.parse(one ?? "") === Date.parse(other ?? "");
