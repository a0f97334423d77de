import { useEffect } from "react";
import { formRest } from "@/core/formRest";
import { useSession } from "@/core/session";
import { Banner } from "@/ui/Banner";
import { useChange } from "@/ui/useChange";
import { removalNotice } from "./outboxNotice";
import { startWork, useUnsentWork } from "./useUnsentWork";
import { WORK_QUEUES } from "./workQueues";

/** Stands where the user is told to remove the app: names all work that only this phone holds, whoever did it. */
export function RemovalBanner() {
  const userId = useSession().user?.id;
  const unsent = useUnsentWork();
  const send = useChange({
    send: () => {
      formRest.end();
      return Promise.all(WORK_QUEUES.map((queue) => queue.sendNow()));
    },
    taken: "onPhone",
  });
  useEffect(() => void startWork(), []);
  const notice = removalNotice(unsent, userId);
  if (!notice) return null;
  // A colleague's work goes only under his own name.
  const canSend = userId !== undefined && unsent.some(({ held }) => held[userId]);
  return (
    <Banner
      {...notice}
      tone="crit"
      testID="removal-banner"
      action={canSend ? "Отправить сейчас" : undefined}
      busy={send.busy}
      onPress={send.run}
    />
  );
}
