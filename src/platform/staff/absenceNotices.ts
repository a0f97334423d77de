/*
 * Writes the notices that go with an absence request: one asks for a decision, the other tells the
 * engineer what was decided. Both build plain title and body strings from the absence and send
 * nothing themselves. Most of the care goes into Russian grammar and into punctuation around
 * optional parts.
 */
import { ABSENCE_KIND_LABELS, type AbsenceKind } from "@/model/staff/absenceKinds";
import type { Absence } from "@/model/staff/absences";
import { byCode } from "@/model/text/codes";
import { plural } from "@/model/text/texts";
import { absenceDays } from "@/model/time/daySpans";
import { absencePeriodShort } from "@/staff/absenceRules";

interface Notice {
  title: string;
  body: string;
}

/**
 * Lower-case nouns in the form that follows "просит"; the decision's title takes its nouns from
 * elsewhere, as it begins with them.
 */
const ASKED_FOR = byCode<AbsenceKind, string>(
  {
    VACATION: "отпуск",
    SICK: "больничный",
    OTHER: "отсутствие",
  },
  (code) => code,
);

/** To those who confirm absences. */
export function absenceRequestText(
  fullName: string,
  absence: Pick<Absence, "kind" | "startsOn" | "endsOn" | "comment">,
): Notice {
  const days = absenceDays(absence.startsOn, absence.endsOn);
  const period = `${absencePeriodShort(absence)}, ${days} ${plural(days, "день", "дня", "дней")}.`;
  // Brings its own leading space and full stop, so without a comment the body has no gap or stray
  // mark.
  const comment = absence.comment ? ` «${absence.comment}».` : "";
  return {
    title: `${fullName} просит ${ASKED_FOR[absence.kind]}`,
    body: `${period}${comment} Подтвердите или отклоните на «Сегодня»`,
  };
}

/** To the engineer, once the request is decided. */
export function absenceDecisionText(
  absence: Pick<Absence, "kind" | "startsOn" | "endsOn">,
  confirmed: boolean,
  deciderName: string,
  reason?: string | null,
): Notice {
  // "Отсутствие" is neuter and the other nouns are masculine, so the noun and the participle must
  // be chosen together.
  const other = absence.kind === "OTHER";
  const noun = other ? "Отсутствие" : ABSENCE_KIND_LABELS[absence.kind];
  const [yes, no] = other ? ["подтверждено", "отклонено"] : ["подтверждён", "отклонён"];
  const title = `${noun} ${absencePeriodShort(absence)} ${confirmed ? yes : no}`;

  // Initials end with a full stop of their own.
  const decider = deciderName.replace(/\.$/, "");
  // A reason of nothing but spaces becomes empty and is treated below as none given. It is used
  // only for a refusal. With a reason the name closes the body and keeps its own full stop, while
  // the other bodies add one after the stripped name.
  const why = reason?.trim();
  if (confirmed) return { title, body: `Подтвердил: ${decider}. Заявки на эти дни вам не назначат` };
  if (!why) return { title, body: `Отклонил: ${decider}. Уточните даты у диспетчера и отправьте заново` };
  return {
    title,
    body: `Причина: «${why}». Уточните даты у диспетчера и отправьте заново. Отклонил: ${deciderName}`,
  };
}
