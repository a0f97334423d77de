/*
 * Renders leave requests that the caller has already loaded, one entry each: who asks and for what
 * kind of leave, the period, and a comment if there is one. Under these lines stands the
 * AbsenceDecision for the same absence. It fetches nothing itself, and the length of the list
 * serves as the count in the heading.
 */
import { ABSENCE_KIND_LABELS } from "@/model/staff/absenceKinds";
import type { Absence } from "@/model/staff/absences";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { AbsenceDecision } from "../absences/AbsenceDecision";
import { absencePeriodText } from "../absences/absenceTexts";

/** Leave that engineers have asked for. */
export function AbsenceRequests({ requests }: { requests: readonly Absence[] }) {
  // With nobody asking, the whole section goes, heading included, so a count of 0 is not shown.
  if (requests.length === 0) return null;
  return (
    <Section title={`Запросы отпусков · ${requests.length}`}>
      <Entries of={requests}>
        {(absence) => (
          <>
            <Lines
              of={[
                `${absence.fullName} · ${ABSENCE_KIND_LABELS[absence.kind].toLowerCase()}`,
                { text: absencePeriodText(absence), kind: "secondary" },
                absence.comment && { text: absence.comment, kind: "secondary" },
              ]}
            />
            <AbsenceDecision absence={absence} />
          </>
        )}
      </Entries>
    </Section>
  );
}
