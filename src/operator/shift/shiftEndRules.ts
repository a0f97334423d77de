/*
 * Turns what is typed on the end form into a ShiftEnd, and says what is missing or odd on the way.
 * unsignedEnd checks the reading and tidies the texts; signedEnd builds on it and adds the
 * foreman's name, position and drawn signature. endReading and shiftSummary only make texts to
 * show. Everything here works on its arguments, with the current time passed in where it counts.
 */
import { type SignaturePath, signatureError } from "@/model/requests/signatures";
import { dots } from "@/model/text/texts";
import { formatTime } from "@/model/time/dates";
import { tooShort } from "@/ui/tooShort";
import type { CurrentShift } from "../currentShift";
import { SHIFT_LIMITS } from "../shiftLimits";
import type { ShiftSignature } from "../shiftMarks";
import { endHoursError, endHoursWarning, readEngineHours } from "../shiftReadings";
import { durationText, minutesBetween } from "../shiftTexts";

interface TypedEnd {
  hours: string;
  workKind: string;
  volume: string;
  note: string;
  name: string;
  position: string;
}

/** What the operator says of his shift, signed by the customer's foreman or not. */
export interface ShiftEnd {
  hoursEnd: number;
  workKind: string | null;
  volume: string | null;
  note: string | null;
  /**
   * The time of signing is left out here, because it is stamped when the end mark is queued.
   */
  signature: Omit<ShiftSignature, "signedAt"> | null;
}

/** Nothing until the reading is there and fits the start of the shift. */
export function unsignedEnd(typed: TypedEnd, hoursStart: number): ShiftEnd | null {
  const hoursEnd = readEngineHours(typed.hours);
  if (hoursEnd === null || endHoursError(hoursStart, typed.hours, SHIFT_LIMITS.MAX_ENGINE_HOURS)) return null;
  // Blank text becomes null: "  " is stored as null and " песок " as "песок".
  const [workKind, volume, note] = [typed.workKind, typed.volume, typed.note].map(
    (text) => text.trim() || null,
  );
  return {
    hoursEnd,
    workKind: workKind ?? null,
    volume: volume ?? null,
    note: note ?? null,
    signature: null,
  };
}

/** A dot is no signature. */
const isDrawn = (path: SignaturePath | null): path is SignaturePath => !!path && !signatureError(path);

/** Nothing until the foreman has signed as well. */
export function signedEnd(typed: TypedEnd, hoursStart: number, path: SignaturePath | null): ShiftEnd | null {
  const end = unsignedEnd(typed, hoursStart);
  // The separate check of the path also tells the type checker that it is not null below; endLacks
  // alone could not.
  if (!end || !isDrawn(path) || endLacks(typed, hoursStart, path).some(Boolean)) return null;
  return {
    ...end,
    signature: { signerName: typed.name.trim(), signerPosition: typed.position.trim(), path },
  };
}

/**
 * Each place holds a text for what is missing or an empty value, so callers have to filter.
 * signedEnd relies on this list too: a new entry here also blocks signing.
 */
export const endLacks = (typed: TypedEnd, hoursStart: number, path: SignaturePath | null) => [
  !unsignedEnd(typed, hoursStart) && "моточасы на конец смены",
  tooShort(typed.name, 3, "ФИО прораба"),
  tooShort(typed.position, 2, "должность"),
  !isDrawn(path) && "подпись",
];

/** What is wrong with the typed reading, and else what is strange about it. */
export function endReading({ startedAt, hoursStart }: CurrentShift, typed: string, now: Date) {
  // An empty field is not reported as an error, so an untouched form shows no complaint.
  if (typed.trim() === "") return {};
  const error = endHoursError(hoursStart, typed, SHIFT_LIMITS.MAX_ENGINE_HOURS) ?? undefined;
  const warning = endHoursWarning(hoursStart, typed, minutesBetween(startedAt, now)) ?? undefined;
  return { error, warning: error ? undefined : warning };
}

/** The shift so far. */
export function shiftSummary(shift: CurrentShift, now: Date): string {
  const { startedAt, hoursStart, downtime, downtimeMinutes } = shift;
  // Finished downtimes plus the one still running: 20 minutes stored and a stop begun 15 minutes
  // ago make 35. At zero the part is left out.
  const stood = downtimeMinutes + (downtime ? minutesBetween(downtime.startedAt, now) : 0);
  return dots(
    `С ${formatTime(startedAt)}`,
    durationText(minutesBetween(startedAt, now)),
    stood > 0 && `простои ${durationText(stood)}`,
    `на начало ${hoursStart} мото·ч`,
  );
}
