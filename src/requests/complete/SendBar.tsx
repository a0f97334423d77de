/*
 * Tells the engineer whether the report can go and what still holds it back. The list of problems
 * and the send button are separate components, so the list can scroll with the form while the
 * button stays below it. Both run their rule over the whole form together with the same
 * surroundings.
 */
import { StyleSheet, View } from "react-native";
import { useRoomForTyping } from "@/ui/keyboard";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import type { ReportStore } from "./reportFields";
import { problemsOf, readiness, type Surroundings } from "./reportReadiness";

interface Props {
  form: ReportStore;
  surroundings: Surroundings;
}

/** Why the report can't be sent yet. */
export function Problems({ form, surroundings }: Props) {
  // With no problems the joined text is empty, and splitting it gives one blank entry, which the
  // filter below removes.
  const problems = useRule(form, (all) => problemsOf(all, surroundings).join("\n"));
  return (
    <View style={styles.problems}>
      <Lines
        of={problems
          .split("\n")
          .filter(Boolean)
          .map((problem) => ({ text: problem, kind: "secondary", tone: "warn" }))}
      />
    </View>
  );
}

interface SendProps extends Props {
  /** He works alone: there is no dispatcher to send it to. */
  isOwner: boolean;
  busy: boolean;
  send(): void;
}

export function SendBar({ form, surroundings, isOwner, busy, send }: SendProps) {
  const { colors } = useTheme();
  const room = useRoomForTyping();
  // A falsy result disables the button. "afterPhotos" is truthy, so the report can already be
  // handed over and only the title changes.
  const ready = useRule(form, (all) => readiness(all, surroundings));
  const now = isOwner ? "Завершить работы" : "Отправить диспетчеру";
  return (
    <View style={[styles.bar, { backgroundColor: colors.steel, borderTopColor: colors.plate }, room]}>
      <PrimaryButton
        title={ready === "afterPhotos" ? "Отправить, когда уйдут фото" : now}
        disabled={!ready}
        busy={busy}
        onPress={send}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  problems: { gap: spacing.xs },
  bar: { padding: spacing.lg, borderTopWidth: 1 },
});
