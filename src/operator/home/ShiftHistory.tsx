/*
 * Lists the last shifts that have ended, under a button to the hours of the month.
 */
import { router } from "expo-router";
import type { ShiftReport } from "@/model/operator/shiftReports";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { shiftLines } from "./historyRules";

/** The operator's last shifts. */
export function ShiftHistory({ shifts = [] }: { shifts: readonly ShiftReport[] | undefined }) {
  // Filters before it cuts, so a running shift takes no place: of six with one running, five show.
  const ended = shifts.filter(({ endedAt }) => endedAt).slice(0, 5);
  // Hides the button to the month's hours as well.
  if (ended.length === 0) return null;
  return (
    <Section title="Мои смены">
      <PrimaryButton secondary title="Мои часы за месяц" onPress={() => router.push("/operator/my-hours")} />
      <Entries of={ended}>{(shift) => <Lines of={shiftLines(shift)} />}</Entries>
    </Section>
  );
}
