/*
 * Shows the steps that belong to the request's work types, as checkboxes for the assigned engineer
 * while the works go on and as a plain numbered list for others. The marks live in
 * useChecklistMarks, which is given the user's id or null; toggling a step goes through it, and
 * the caption is worked out from the same marks.
 */
import { StyleSheet, Text, View } from "react-native";
import { useSession } from "@/core/session";
import { checklistReportLine, requestChecklist } from "@/model/requests/checklists";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { Tap } from "@/ui/Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useChecklistMarks } from "./useChecklistMarks";

/** The steps of the request's work types. Its engineer ticks them off until the works are done. */
export function RequestChecklist({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const { user } = useSession();
  const { id, workTypes, assignedTo, status, completedAt } = request;
  const isUnderWay = status === "ASSIGNED" || status === "IN_PROGRESS" || status === "ON_OBJECT";
  // One value answers both whether the user may tick and whose marks they are. It is null for a
  // colleague, for a draft and without a session.
  const ticksBy = user && assignedTo?.id === user.id && isUnderWay ? user.id : null;
  const { done, toggle } = useChecklistMarks(ticksBy, id);
  const steps = requestChecklist(workTypes);
  // Has to stay below the hooks, which React needs in the same order on every draw. A completedAt
  // hides the list for everybody, even where the status is still ON_OBJECT.
  if (steps.length === 0 || completedAt) return null;

  // A step is known by its text, both as the React key and in the marks, so two steps with equal
  // texts would be ticked together.
  return (
    <Section title={`Чек-лист · ${workTypes.map(({ name }) => name).join(", ")}`}>
      {ticksBy ? (
        <>
          <Text
            style={text.caption}
          >{`${checklistReportLine(steps, done)} — уйдёт в отчёт при сдаче работ`}</Text>
          <Group>
            {steps.map((step) => (
              <Step key={step} step={step} isDone={done.includes(step)} onToggle={() => toggle(step)} />
            ))}
          </Group>
        </>
      ) : (
        <Lines of={steps.map((step, index) => `${index + 1}. ${step}`)} />
      )}
    </Section>
  );
}

function Step({ step, isDone, onToggle }: { step: string; isDone: boolean; onToggle(): void }) {
  const { colors, text } = useTheme();
  const box = isDone
    ? { borderColor: colors.safe, backgroundColor: colors.safe }
    : { borderColor: colors.smoke };
  // The whole row is the checkbox, at least TAP_SIZE high, though the drawn box is only 28. The
  // label gives the step's text, and aria-checked the state that is otherwise shown by colour,
  // tick and strike-through.
  return (
    <Tap role="checkbox" aria-checked={isDone} aria-label={step} onPress={onToggle} style={styles.step}>
      <View style={[styles.box, box]}>
        {isDone && <Text style={[styles.tick, { color: colors.steel }]}>✓</Text>}
      </View>
      <Text style={[text.body, styles.text, isDone && [styles.done, { color: colors.smoke }]]}>{step}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  step: { minHeight: TAP_SIZE, flexDirection: "row", alignItems: "center", gap: spacing.md },
  box: {
    width: 28,
    height: 28,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: radius.md,
  },
  tick: { fontSize: 18, lineHeight: 22, fontWeight: "bold" },
  text: { flex: 1, paddingVertical: spacing.sm },
  done: { textDecorationLine: "line-through" },
});
