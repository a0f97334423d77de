import type { CompanyMode, Role } from "@/model/company/companies";
import type { AbsenceKind } from "@/model/staff/absenceKinds";
import type { Absence } from "@/model/staff/absences";
import { byCode } from "@/model/text/codes";
import { absenceDays } from "@/model/time/daySpans";
import { dayMonth } from "@/model/time/days";

export const ABSENCE_MAX_DAYS = 366;
export const ABSENCE_COMMENT_MAX = 300;
export const ABSENCE_REJECT_REASON_MAX = 300;
export const ABSENCE_SOON_DAYS = 3;

type Period = Pick<Absence, "startsOn" | "endsOn">;

/** What is wrong with the period of an absence form. */
export function absencePeriodProblem(
  startsOn: string,
  endsOn: string,
): { field: "endsOn"; message: string } | null {
  if (endsOn < startsOn) return { field: "endsOn", message: "Конец — не раньше начала" };
  if (absenceDays(startsOn, endsOn) > ABSENCE_MAX_DAYS) {
    return { field: "endsOn", message: "Не длиннее года" };
  }
  return null;
}

const AWAY = byCode<AbsenceKind, string>(
  {
    VACATION: "В отпуске",
    SICK: "На больничном",
    OTHER: "Отсутствует",
  },
  (code) => code,
);

/** "В отпуске до 30.10", and for an absence that starts after the given day "С 20.10 в отпуске до 30.10". */
export function absenceLabel(absence: Period & Pick<Absence, "kind">, day?: string): string {
  const label = `${AWAY[absence.kind]} до ${dayMonth(absence.endsOn)}`;
  if (!day || absence.startsOn <= day) return label;
  return `С ${dayMonth(absence.startsOn)} ${label.charAt(0).toLowerCase()}${label.slice(1)}`;
}

/** 20.10–30.10 */
export function absencePeriodShort({ startsOn, endsOn }: Period): string {
  return startsOn === endsOn ? dayMonth(startsOn) : `${dayMonth(startsOn)}–${dayMonth(endsOn)}`;
}

export function absenceOn<A extends Period>(absences: readonly A[], day: string): A | null {
  return absences.find(({ startsOn, endsOn }) => startsOn <= day && day <= endsOn) ?? null;
}

export function absencesOverlap(a: Period, b: Period): boolean {
  return a.startsOn <= b.endsOn && b.startsOn <= a.endsOn;
}

/** The owner of a solo company manages absences but has none to confirm. */
export function canConfirmAbsences(role: Role, _companyMode?: CompanyMode): boolean {
  return role === "DISPATCHER" || role === "ADMIN" || role === "MANAGER";
}

export function canManageAbsences(role: Role, companyMode: CompanyMode): boolean {
  return canConfirmAbsences(role) || (role === "OWNER" && companyMode === "SOLO_ENGINEER");
}

export function canRequestAbsence(role: Role): boolean {
  return role === "ENGINEER";
}

export interface ReassignStep {
  id: string;
  number: string;
  engineerId: string;
}

/** The requests that go to another engineer; `chosen` holds the engineer by the request's id. */
export function reassignPlan(
  requests: readonly { id: string; number: string }[],
  chosen: Readonly<Record<string, string | null | undefined>>,
): ReassignStep[] {
  return requests.flatMap(({ id, number }) => {
    const engineerId = chosen[id];
    return engineerId ? [{ id, number, engineerId }] : [];
  });
}

/** The first engineer who is there. */
export function suggestedAssignee(
  options: readonly { userId: string; absence: string | null }[],
): string | null {
  return options.find(({ absence }) => absence === null)?.userId ?? null;
}
