import { StyleSheet, Text, View } from "react-native";
import { type ReportBasis, reportSummary, withReportChoice } from "@/model/requests/reportBasis";
import { QUEUED_LABELS, type QueuedAction } from "@/sync/queuedAction";
import { waitingState } from "@/sync/queueTexts";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useActionQueue } from "../actionProvider";
import { dismissStep } from "./dismissStep";
import { type OwnStep, useOwnSteps } from "./ownItems";

/** The user's steps of the request that are still on the phone, with the ways out of a refusal. */
export function QueuedActions({ requestId }: { requestId: string }) {
  return useOwnSteps(requestId).map((step) => <QueuedStep key={step.id} step={step} />);
}

function QueuedStep({ step }: { step: OwnStep }) {
  const { colors, text } = useTheme();
  const { code, status, error, needsUser, reportConflict } = step;
  const isRefused = status === "failed";
  const state = isRefused ? "сервер не принял" : waitingState(step.waitsFor);
  const tone = isRefused ? "crit" : "warn";
  const said = `«${QUEUED_LABELS[code]}» — ${state}`;
  // What sends itself takes one line, so that the work itself stays in sight.
  if (!isRefused && !needsUser) {
    return (
      <Text testID={`queued-${code}`} style={[text.secondary, { color: colors.warn }]}>
        {said}
      </Text>
    );
  }
  return (
    <View
      testID={`queued-${code}`}
      style={[styles.box, { borderColor: colors[tone], backgroundColor: colors.steel }]}
    >
      <Lines of={[{ text: said, tone }, error]} />
      {isRefused && reportConflict && <ReportChoice step={step} serverReport={reportConflict} />}
      {isRefused && <Dismissal step={step} />}
    </View>
  );
}

/** The report was changed on the server while the completion waited: the engineer says which one goes. */
function ReportChoice({ step, serverReport }: { step: QueuedAction; serverReport: ReportBasis }) {
  const queue = useActionQueue();
  const own = withReportChoice(step.body, serverReport, false);
  const adopted = withReportChoice(step.body, serverReport, true);
  return (
    <>
      <Lines of={[{ text: "Отчёт с устройства", kind: "heading" }, ...reportSummary(step.body)]} />
      <Lines of={[{ text: "Данные в заявке", kind: "heading" }, ...reportSummary(serverReport)]} />
      <PrimaryButton
        title="Отправить данные с устройства"
        disabled={!own}
        onPress={() => own && queue.resolveReport(step.id, own)}
      />
      <PrimaryButton
        secondary
        title="Отправить с данными из заявки"
        disabled={!adopted}
        onPress={() => adopted && queue.resolveReport(step.id, adopted)}
      />
    </>
  );
}

function Dismissal({ step }: { step: QueuedAction }) {
  const queue = useActionQueue();
  const dismiss = useChange({
    send: () => dismissStep(step, queue),
    taken: "onPhone",
    refused: ["Черновик не сохранён", "Отчёт остался в очереди. Повторите попытку."],
  });
  const text = step.code === "COMPLETE" ? "Понятно, вернуть отчёт в форму" : "Понятно, убрать";
  return <Lines of={[{ text, press: () => dismiss.run() }]} />;
}

const styles = StyleSheet.create({
  box: {
    gap: spacing.md,
    padding: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
