/*
 * Turns the facts about each engineer into points with a Russian reason beside them, then orders
 * the engineers for a request. The parts are weighed separately, and their sum becomes the score
 * while their texts become the reasons. An absence doesn't touch the score: it is put first among
 * reasons and warnings, and ranking moves the engineer behind those present. Separately, expired
 * credentials are turned into warning texts.
 */
import type { Absence } from "@/model/staff/absences";
import { type CredentialKind, type CredentialStatus, isCredentialExpired } from "@/model/staff/credentials";
import { plural } from "@/model/text/texts";
import { dayMonth, formatIsoDate } from "@/model/time/days";
import type { ScoredEngineer } from "@/requests/assign/suggestions";
import { absenceLabel } from "@/staff/absenceRules";
import { hoursNumber } from "@/staff/dayLoad";

// How the platform weighs engineers for a request. The app shows the outcome.

export const ASSIGN_WEIGHTS = {
  ATTESTED: 30,
  BRAND_IN_PROFILE: 20,
  /** For each earlier visit to the machine, up to the most that count. */
  MACHINE_VISIT: 15,
  MACHINE_VISITS_MAX: 3,
  ON_OBJECT: -10,
  BUSY_HOUR: -2,
  NO_ROOM: -30,
  /** For each request of the day when its hours are not known. */
  SAME_DAY: -10,
  OPEN: -5,
} as const;

export interface AssignCandidateFacts
  extends Pick<
    ScoredEngineer,
    | "userId"
    | "fullName"
    | "attested"
    | "openNow"
    | "warnings"
    | "closedOnBrand"
    | "closedTotal"
    | "experienceYears"
  > {
  brandInProfile: boolean;
  machineVisits: number;
  /**
   * Null leaves the date out of the visits' reason; the points don't depend on it.
   */
  lastVisitOn: string | null;
  /** He is at another request's site now. */
  onObject: boolean;
  /**
   * Null means the hours aren't known, and the day is then weighed by sameDay. The estimated flag
   * adds "≈" to the text and changes no points.
   */
  dayHours: { busy: number; capacity: number; estimated: boolean } | null;
  /**
   * Ignored as soon as dayHours is there, so that the same work isn't counted twice.
   */
  sameDay: number;
  absence: Pick<Absence, "kind" | "startsOn" | "endsOn"> | null;
}

export interface AssignContext {
  brand: string;
  /**
   * Compared with today as a string, so both must be written in the same format.
   */
  day: string;
  today: string;
  /** The request's planned hours. */
  hours: number | null;
}

/**
 * Points without a reason still count towards the score but add no line to the reasons.
 */
type Weighed = [points: number, reason?: string];

const requests = (count: number) => `${count} ${plural(count, "заявка", "заявки", "заявок")}`;

/**
 * The points stop growing at three visits while the text gives the full count: five visits earn 45
 * and read "5 раз". The caller asks for this only when there has been a visit.
 */
function weighVisits({ machineVisits: count, lastVisitOn }: AssignCandidateFacts): Weighed {
  const { MACHINE_VISIT, MACHINE_VISITS_MAX } = ASSIGN_WEIGHTS;
  const last = lastVisitOn ? `, последний — ${dayMonth(lastVisitOn)}` : "";
  return [
    MACHINE_VISIT * Math.min(count, MACHINE_VISITS_MAX),
    `Был на этой машине ${count} ${plural(count, "раз", "раза", "раз")}${last}`,
  ];
}

/**
 * Weighs the day by its hours where they are known, else by the number of requests on it. Busy
 * hours cost points even when the request fits: 3 of 8 hours busy give −6, and a 6-hour request
 * then finds 5 free and costs another 30.
 */
function weighDay({ dayHours, sameDay }: AssignCandidateFacts, context: AssignContext): Weighed {
  const { BUSY_HOUR, NO_ROOM, SAME_DAY } = ASSIGN_WEIGHTS;
  const day = context.day === context.today ? "Сегодня" : `На ${dayMonth(context.day)}`;
  if (!dayHours) return sameDay > 0 ? [SAME_DAY * sameDay, `${day} ${requests(sameDay)}`] : [0];
  const { busy, capacity, estimated } = dayHours;
  // Math.round takes a half towards zero here, as the product is negative: 1.25 busy hours give
  // −2.5 and so −2.
  const points = Math.round(BUSY_HOUR * busy);
  // Comes before the free hours are worked out, so a day off is named as such whatever hours the
  // request wants.
  if (capacity <= 0) return [points + NO_ROOM, `${day} выходной`];
  // An overfilled day, such as 10 of 8 hours, shows 0 free instead of a negative number.
  const free = Math.max(0, capacity - busy);
  const room = `${day} свободно ${estimated ? "≈" : ""}${hoursNumber(free)} из ${hoursNumber(capacity)} ч`;
  // A request without planned hours counts as 0, which fits any working day, even a full one.
  const wanted = context.hours ?? 0;
  if (wanted <= free) return [points, room];
  return [points + NO_ROOM, `${room} — заявка на ${hoursNumber(wanted)} ч не помещается`];
}

export function scoreAssignCandidate(facts: AssignCandidateFacts, context: AssignContext): ScoredEngineer {
  const { userId, fullName, attested, brandInProfile, openNow, absence } = facts;
  const { ATTESTED, BRAND_IN_PROFILE, ON_OBJECT, OPEN } = ASSIGN_WEIGHTS;
  // The order of these entries is the order in which the reasons are read; the sum doesn't depend
  // on it.
  const weighed: Weighed[] = [
    attested ? [ATTESTED, `Аттестован ${context.brand}`] : [0],
    brandInProfile ? [BRAND_IN_PROFILE, `Марка ${context.brand} в профиле`] : [0],
    facts.machineVisits > 0 ? weighVisits(facts) : [0],
    facts.onObject ? [ON_OBJECT, "Сейчас на объекте другой заявки"] : [0],
    weighDay(facts, context),
    [OPEN * openNow, openNow > 0 ? `В работе ${requests(openNow)}` : "Открытых заявок нет"],
  ];
  const away = absence && { kind: absence.kind, endsOn: absence.endsOn, label: absenceLabel(absence) };
  // The same label opens both the reasons and the warnings, hence one array spread into each.
  const first = away ? [away.label] : [];
  return {
    userId,
    fullName,
    score: weighed.reduce((sum, [points]) => sum + points, 0),
    reasons: [...first, ...weighed.flatMap(([, reason]) => reason ?? [])],
    knowsBrand: attested || brandInProfile,
    attested,
    closedOnBrand: facts.closedOnBrand,
    closedTotal: facts.closedTotal,
    openNow,
    experienceYears: facts.experienceYears,
    warnings: [...first, ...facts.warnings],
    absence: away,
  };
}

/** Those who are there first, then by score, by what is open, by name. */
export function rankAssignSuggestions(
  candidates: readonly AssignCandidateFacts[],
  context: AssignContext,
): ScoredEngineer[] {
  // The map makes a new array, so sorting leaves the caller's candidates in their order. A later
  // comparison counts only when those before it give 0: an absent engineer with 95 points still
  // stands below a present one with −50.
  return candidates
    .map((facts) => scoreAssignCandidate(facts, context))
    .sort(
      (a, b) =>
        Number(a.absence !== null) - Number(b.absence !== null) ||
        b.score - a.score ||
        a.openNow - b.openNow ||
        a.fullName.localeCompare(b.fullName, "ru"),
    );
}

interface Held {
  kind: CredentialKind;
  status: CredentialStatus;
  validUntil: string | null;
  title: string | null;
  brand: string | null;
}

/** What an engineer may no longer show at the gate. */
export function credentialWarnings(credentials: readonly Held[], now: Date = new Date()): string[] {
  return credentials.flatMap(({ kind, status, validUntil, title, brand }) => {
    // A credential without an end date doesn't expire, and a rejected one isn't reported however
    // old it is.
    if (status === "REJECTED" || !validUntil || !isCredentialExpired(validUntil, now)) return [];
    if (kind === "PERMIT") return `Допуск «${title ?? ""}» истёк ${formatIsoDate(validUntil)}`;
    if (kind === "OEM_CERTIFIED") return `Аттестация ${brand ?? ""} истекла ${formatIsoDate(validUntil)}`;
    // Other kinds expire without a text.
    return [];
  });
}
