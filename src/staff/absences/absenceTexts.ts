/*
 * Words the days of an absence for lists and questions, with a shared helper writing the period
 * the same way in both.
 */
import { ABSENCE_KIND_LABELS } from "@/model/staff/absenceKinds";
import type { Absence } from "@/model/staff/absences";
import { plural } from "@/model/text/texts";
import { absenceDays } from "@/model/time/daySpans";
import { formatIsoDate } from "@/model/time/days";

export { formatIsoDate as absenceDate };

/**
 * Three fields are enough, so a partial record can be worded as well as a full absence.
 */
type Spoken = Pick<Absence, "kind" | "startsOn" | "endsOn">;

const period = ({ startsOn, endsOn }: Pick<Absence, "startsOn" | "endsOn">) =>
  `${formatIsoDate(startsOn)} — ${formatIsoDate(endsOn)}`;

/** 20.10.2026 — 30.10.2026 · 11 дней */
export function absencePeriodText(absence: Pick<Absence, "startsOn" | "endsOn">): string {
  // Both the first and the last day count: from the 20th to the 30th is 30 − 20 + 1 = 11. The
  // number also picks the word's form, as in 1 день, 2 дня, 11 дней.
  const days = absenceDays(absence.startsOn, absence.endsOn);
  return `${period(absence)} · ${days} ${plural(days, "день", "дня", "дней")}`;
}

/** Отпуск 20.10.2026 — 30.10.2026 */
export const absenceInWords = (absence: Spoken) => `${ABSENCE_KIND_LABELS[absence.kind]} ${period(absence)}`;
