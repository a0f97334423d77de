import { StyleSheet, Text, View } from "react-native";
import { type ReportBasis, reportSummary, withReportChoice } from "@/model/requests/reportBasis";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { QUEUED_LABELS, type QueuedAction } from "@/sync/queuedAction";
import { waitingState } from "@/sync/queueTexts";
import { WaysOut } from "@/sync/WaysOut";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useActionQueue } from "../actionProvider";
import { hasReportForm, refusedStepWays } from "./dismissStep";
import { type OwnStep, useOwnSteps } from "./ownItems";
import { stepContent } from "./stepContent";

/** The user's steps of the request that are still on the phone, with the ways out of a refusal. */
export function QueuedActions({ request }: { request: RequestDetail }) {
  return useOwnSteps(request.id).map((step) => <QueuedStep key={step.id} step={step} request={request} />);
}

function QueuedStep({ step, request }: { step: OwnStep; request: RequestDetail }) {
  const { colors, text } = useTheme();
  const queue = useActionQueue();
  const { code, status, error, heldFor, reportConflict } = step;
  const isRefused = status === "failed";
  const state = isRefused ? "сервер не принял" : waitingState(step.waitsFor);
  const tone = isRefused ? "crit" : "warn";
  const hasForm = hasReportForm(request, step.userId);
  // A report is read here only where no form can show it any more.
  const isReadHere = isRefused && (code !== "COMPLETE" || (!hasForm && !reportConflict));
  const said = `«${QUEUED_LABELS[code]}» — ${state}`;
  // What sends itself takes one line, so that the work itself stays in sight.
  if (!isRefused && !heldFor) {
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
      <Lines of={[{ text: said, tone }, error, ...(isReadHere ? stepContent(step) : [])]} />
      {isRefused && reportConflict && <ReportChoice step={step} serverReport={reportConflict} />}
      {isRefused && <WaysOut of={refusedStepWays(step, queue, hasForm)} />}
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

const styles = StyleSheet.create({
  box: {
    gap: spacing.md,
    padding: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
