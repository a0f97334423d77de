import { readNumber } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { SHIFT_LIMITS } from "./shiftLimits";

/** Reads typed engine hours; none unless they are a whole number that is not negative. */
export const readEngineHours = (text: string): number | null => readNumber(text, { form: /^\d+$/ }) ?? null;

const NO_READING = "Моточасы — целым числом";

/** What stands under a field whose text is no reading. */
export const readingError = (text: string): string | undefined =>
  text.trim() && readEngineHours(text) === null ? NO_READING : undefined;

/** Why a reading below the one on the machine's card is refused: the counter only grows. */
export const belowCardText = (cardHours: number) =>
  `Меньше текущих ${formatNumber(cardHours)} — проверьте счётчик`;

/** Warns when the machine seems to have worked without a shift. */
export function startHoursWarning(cardHours: number, hoursStart: number): string | null {
  const more = hoursStart - cardHours;
  if (more <= SHIFT_LIMITS.HOURS_GAP_ALERT) return null;
  return `Больше, чем в карточке, на ${more} — машина работала без смены? Проверьте счётчик`;
}

/** Why the reading typed at the end of a shift is refused. */
export function endHoursError(hoursStart: number, text: string, max: number): string | null {
  const hoursEnd = readEngineHours(text);
  if (hoursEnd === null) return NO_READING;
  if (hoursEnd < hoursStart) return `Меньше, чем в начале смены (${hoursStart}) — проверьте счётчик`;
  if (hoursEnd - hoursStart > max) return `Больше ${max} мото·ч за смену — проверьте счётчик`;
  return null;
}

/** Warns when the counter ran longer than the shift, with an hour to spare. */
export function endHoursWarning(hoursStart: number, text: string, shiftMinutes: number): string | null {
  const hoursEnd = readEngineHours(text);
  const hours = Math.ceil(shiftMinutes / 60);
  if (hoursEnd === null || hoursEnd - hoursStart <= hours + 1) return null;
  return `Больше, чем идёт смена (${hours} ч) — проверьте счётчик`;
}
