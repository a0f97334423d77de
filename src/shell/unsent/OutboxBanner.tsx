import { useSession } from "@/core/session";
import { Banner } from "@/ui/Banner";
import { useChange } from "@/ui/useChange";
import { outboxNotice } from "./outboxNotice";
import { useUnsentWork } from "./useUnsentWork";
import { WORK_QUEUES } from "./workQueues";

/** Tells how much of the user's work is still on the phone, and offers to send it now. */
export function OutboxBanner() {
  const notice = outboxNotice(useUnsentWork(), useSession().user?.id);
  const send = useChange({
    send: () => Promise.all(WORK_QUEUES.map((queue) => queue.isOnHome && queue.sendNow())),
    taken: "onPhone",
  });
  if (!notice) return null;
  return <Banner {...notice} tone="warn" testID="outbox-banner" busy={send.busy} onPress={send.run} />;
}
