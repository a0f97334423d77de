import type { RequestDetail } from "@/model/requests/requestDetail";
import { useActionQueue } from "@/sync/actionProvider";
import { useQueuedPhotos, useUploadQueue } from "@/sync/uploadProvider";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useOwnSteps } from "./ownItems";
import { syncSummary } from "./syncSummary";

/** Sums up what the server has of the engineer's work on the request as it sent it, and what is still on the phone. */
export function RequestSync({ request }: { request: RequestDetail }) {
  const uploads = useUploadQueue();
  const actions = useActionQueue();
  const photos = useQueuedPhotos(request.id);
  const summary = syncSummary(request, photos, useOwnSteps(request.id));
  if (!summary) return null;

  const sendAgain = () => {
    for (const { id, status } of photos) if (status === "failed" || status === "waiting") uploads.retry(id);
    uploads.kick();
    actions.kick();
  };
  return (
    <Section title="Синхронизация заявки">
      <Lines of={summary.lines} />
      {summary.canRetry && <PrimaryButton secondary title="Повторить отправку" onPress={sendAgain} />}
      <Lines of={[summary.report]} />
    </Section>
  );
}
