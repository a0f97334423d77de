/*
 * Holds the rules for pass data that need neither screen nor server. passForm and passBody are the
 * two directions of the form: stored records become flat text fields, and the fields become the
 * nested request body. Dates change on the way between the day as people write it and YYYY-MM-DD.
 * The other functions build the display texts and bring plates to one spelling.
 */
import { addDaysIso, formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import type { PassData, Passport, PassVehicle } from "./passRecords";

export const PASS_LIMITS = { MAX_PEOPLE: 10, MAX_VISIT_DAYS: 31, MAX_LEAD_DAYS: 30, PURGE_DAYS: 30 } as const;
export const PASS_LEAD_DAYS_DEFAULT = 1;

/**
 * Blanks are dropped at both levels, so no stray space or comma is left. Lada, Largus, no colour
 * and А123АА 69 give "Lada Largus, А123АА 69"; a car with nothing filled gives an empty string.
 */
export function vehicleLine({ make, model, color, plate }: PassVehicle): string {
  return [[make, model].filter(Boolean).join(" "), color, plate].filter(Boolean).join(", ");
}

/** The last day on which a pass for a visit can be asked for. */
export const passDueDay = (day: string | null, leadDays: number): string | null =>
  day && addDaysIso(day, -leadDays);

/**
 * Cuts after the second character and expects the series without a space: "2810" becomes "28 10".
 */
const seriesText = (series: string) => `${series.slice(0, 2)} ${series.slice(2)}`;

export const passportText = ({ series, number }: Pick<Passport, "series" | "number">) =>
  `${seriesText(series)} ${number}`;

/** What everybody may see of a passport. */
export const maskPassport = (series: string, number: string) =>
  `${seriesText(series)} •••${number.slice(-3)}`;

/** Latin letters that look like those of Russian plates. */
const PLATE_LETTERS: Record<string, string> = {
  A: "А",
  B: "В",
  E: "Е",
  K: "К",
  M: "М",
  H: "Н",
  O: "О",
  P: "Р",
  C: "С",
  T: "Т",
  Y: "У",
  X: "Х",
};

/** A plate in the one form that guards compare. */
export const normalizePlate = (text: string) =>
  text
    .toUpperCase()
    .replace(/\s/g, "")
    .replace(/[A-Z]/g, (letter) => PLATE_LETTERS[letter] ?? letter);

/**
 * Without a date of issue only the issuer is left, with no comma after it.
 */
export const issuedText = ({ issuedBy, issuedAt }: Passport) =>
  [issuedBy, issuedAt && formatIsoDate(issuedAt)].filter(Boolean).join(", ");

/** A whole date as the server takes it; anything else as typed, for the server to judge. */
function dateOf(typed: string): string {
  const text = typed.trim();
  // A text that does not match leaves all three parts empty, and the empty year then sends it back
  // as typed. "1.2.2025" becomes "2025-02-01". Only the shape is tested: "45.13.2025" gives
  // "2025-13-45".
  const [, day = "", month = "", year = ""] = /^(\d{1,2})\.(\d{1,2})\.(\d{4})$/.exec(text) ?? [];
  return year ? `${year}-${month.padStart(2, "0")}-${day.padStart(2, "0")}` : text;
}

/**
 * PassTyped makes its field names from these two lists, such as "passport.series" and
 * "vehicle.plate". The dates are named there separately because they need converting.
 */
const PASSPORT = ["series", "number", "issuedBy", "divisionCode"] as const;
const VEHICLE = ["make", "model", "color", "plate"] as const;

export type PassTyped = Typed<
  | "birthDate"
  | "passport.issuedAt"
  | `passport.${(typeof PASSPORT)[number]}`
  | `vehicle.${(typeof VEHICLE)[number]}`
  | "consent"
>;

const dayText = (day: string | null | undefined) => (day ? formatIsoDate(day) : "");

/**
 * Any missing level, be it the data, the passport or a single date, ends as an empty string, so
 * each field starts with text.
 */
export function passForm(data: PassData | null): PassTyped {
  const { passport, vehicle } = data ?? {};
  return {
    birthDate: dayText(data?.birthDate),
    "passport.series": passport?.series ?? "",
    "passport.number": passport?.number ?? "",
    "passport.issuedBy": passport?.issuedBy ?? "",
    "passport.issuedAt": dayText(passport?.issuedAt),
    "passport.divisionCode": passport?.divisionCode ?? "",
    "vehicle.make": vehicle?.make ?? "",
    "vehicle.model": vehicle?.model ?? "",
    "vehicle.color": vehicle?.color ?? "",
    "vehicle.plate": vehicle?.plate ?? "",
    consent: "",
  };
}

/**
 * The passport is sent even when its fields are blank, whereas a car with four blank fields
 * becomes null. Any text in consent counts as yes.
 */
export function passBody(typed: PassTyped) {
  const vehicle = {
    make: typed["vehicle.make"],
    model: typed["vehicle.model"],
    color: typed["vehicle.color"],
    plate: typed["vehicle.plate"],
  };
  return {
    birthDate: dateOf(typed.birthDate),
    passport: {
      series: typed["passport.series"],
      number: typed["passport.number"],
      issuedBy: typed["passport.issuedBy"],
      issuedAt: dateOf(typed["passport.issuedAt"]),
      divisionCode: typed["passport.divisionCode"],
    },
    vehicle: Object.values(vehicle).some(Boolean) ? vehicle : null,
    consent: !!typed.consent,
  };
}
export type PassBody = ReturnType<typeof passBody>;
