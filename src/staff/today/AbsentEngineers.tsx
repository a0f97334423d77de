/*
 * Lists absent engineers with the requests they leave behind, and lets a user who has the right
 * reassign them. AbsentEngineers draws the warning heading and one Absent for each absence. Absent
 * ties its button to openReassign, whose outcome decides whether a failure is told or the board is
 * read again. A tap on a request opens that request.
 */
import { useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { readAgain } from "@/core/readAgain";
import { tell } from "@/device/dialogs";
import { requestPath } from "@/model/requests/requestLinks";
import type { AbsentEngineer } from "@/model/staff/absences";
import { ChangeButton } from "@/ui/ChangeButton";
import { Entries } from "@/ui/Entries";
import { Section } from "@/ui/Section";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { BriefRequestLines } from "../absences/BriefRequestLines";
import { useCanReassign, useOpenAbsenceReassign } from "../absences/useOpenAbsenceReassign";

/** Who is away while requests wait for him. */
export function AbsentEngineers({ engineers }: { engineers: readonly AbsentEngineer[] }) {
  const { text, tone } = useTheme();
  // Stands after the hook, because React needs the same hooks on every render, also on the one
  // where the list becomes empty.
  if (engineers.length === 0) return null;
  return (
    <View style={styles.block}>
      <Text role="heading" style={[text.label, tone.warn]}>
        Инженер отсутствует — переназначьте
      </Text>
      {engineers.map((engineer) => (
        <Absent key={engineer.absenceId} {...engineer} />
      ))}
    </View>
  );
}

function Absent({ absenceId, fullName, label, requests }: AbsentEngineer) {
  const { text, tone } = useTheme();
  const openReassign = useOpenAbsenceReassign();
  // The right decides on the button alone: without it the requests are still listed and can be
  // opened.
  const canReassign = useCanReassign();
  const queries = useQueryClient();
  return (
    <Section>
      <Text style={text.body}>
        {fullName}
        <Text style={tone.warn}> · {label}</Text>
      </Text>
      {canReassign && (
        <ChangeButton
          secondary
          title="Переназначить заявки"
          send={() => openReassign(absenceId)}
          taken="onPhone"
          done={(outcome) => {
            // Two outcomes need an answer here, and others pass in silence. "today" is the first
            // part of the keys of the queues, the parts and both absence lists, whereas the
            // repairs at risk are filed under "requests".
            if (outcome === "unread") void tell("Не получилось", "Не удалось загрузить. Проверьте связь");
            // A colleague was faster.
            if (outcome === "none") void readAgain(queries, ["today"]);
          }}
        />
      )}
      <Entries of={requests}>
        {(request) => (
          <Tap onPress={() => router.push(requestPath(request.id))} style={styles.request}>
            <BriefRequestLines request={request} />
          </Tap>
        )}
      </Entries>
    </Section>
  );
}

const styles = StyleSheet.create({
  block: { gap: spacing.sm, paddingTop: spacing.sm },
  request: { minHeight: TAP_SIZE, justifyContent: "center", gap: spacing.xs },
});
