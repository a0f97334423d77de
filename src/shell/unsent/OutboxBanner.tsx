import { formRest } from "@/core/formRest";
import { useSession } from "@/core/session";
import { Banner } from "@/ui/Banner";
import { useChange } from "@/ui/useChange";
import { videosWork } from "./fieldWork";
import { outboxNotice } from "./outboxNotice";
import { useUnsentWork } from "./useUnsentWork";
import { WORK_QUEUES } from "./workQueues";

/** Tells how much of the user's work is still on the phone, and offers to send it now. */
export function OutboxBanner() {
  const notice = outboxNotice(useUnsentWork(), useSession().user?.id);
  const send = useChange({
    send: () => {
      formRest.end();
      // A video may take longer than anybody looks at the button.
      void videosWork.sendNow();
      return Promise.all(WORK_QUEUES.map((queue) => queue.isOnHome && queue.sendNow()));
    },
    taken: "onPhone",
  });
  if (!notice) return null;
  return <Banner {...notice} tone="warn" testID="outbox-banner" busy={send.busy} onPress={send.run} />;
}
