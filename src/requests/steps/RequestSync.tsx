/*
 * Shows a card with the sync state of one request, built by syncSummary from the request, its
 * queued photos and the user's own queued steps. Without a summary there is no card. Where the
 * summary permits a retry, a chip wakes the photo, action and video queues together.
 */
import { StyleSheet, Text, View } from "react-native";
import { formRest } from "@/core/formRest";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { phoneVideos } from "@/sync/phoneVideos";
import { Lines } from "@/ui/Lines";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useActionQueue } from "../actionProvider";
import { ActionChip } from "../photos/ActionChip";
import { useQueuedPhotos, useUploadQueue } from "../uploadProvider";
import { useOwnSteps } from "./ownItems";
import { syncSummary } from "./syncSummary";

/** Sums up what the server has of the engineer's work on the request as it sent it, and what is still on the phone. */
export function RequestSync({ request }: { request: RequestDetail }) {
  const { colors, text } = useTheme();
  const uploads = useUploadQueue();
  const actions = useActionQueue();
  const photos = useQueuedPhotos(request.id);
  // The hooks stay above the early return, since React needs the same hooks in the same order on
  // each render.
  const summary = syncSummary(request, photos, useOwnSteps(request.id));
  if (!summary) return null;

  const sendAgain = () => {
    formRest.end();
    // Photos in any other state are left as they are; the retries come before the kick that sets
    // the queue going.
    for (const { id, status } of photos) if (status === "failed" || status === "waiting") uploads.retry(id);
    // The kicks and sendNow take no request id, so the press is not limited to this request's
    // items.
    uploads.kick();
    actions.kick();
    void phoneVideos.queue.sendNow();
  };
  return (
    <View style={[styles.box, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
      <View style={styles.texts}>
        <Text role="heading" style={text.label}>
          Синхронизация заявки
        </Text>
        <Lines of={summary.lines} />
      </View>
      {summary.canRetry && <ActionChip snug label="Повторить отправку" onPress={sendAgain} />}
      <Lines of={[summary.report]} />
    </View>
  );
}

// Low, so that the work itself stays in sight.
const styles = StyleSheet.create({
  box: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  texts: { flexGrow: 1, flexShrink: 1, gap: 2 },
});
