import { useSession } from "@/core/session";
import { Banner } from "@/ui/Banner";
import { useActionQueue } from "./actionProvider";
import { feedbackOutbox } from "./feedbackOutbox";
import { removalNotice } from "./outboxNotice";
import { phoneVideos } from "./phoneVideos";
import { useUploadQueue } from "./uploadProvider";
import { useUnsentOwners } from "./useUnsentOwners";

/** Stands where the user is told to remove the app: names all work that only this phone holds, whoever did it. */
export function RemovalBanner() {
  const userId = useSession().user?.id;
  const uploads = useUploadQueue();
  const steps = useActionQueue();
  const owners = useUnsentOwners();
  const notice = removalNotice(owners, userId);
  if (!notice) return null;
  // A colleague's work goes only under his own name.
  const canSend = userId !== undefined && Object.values(owners).flat().includes(userId);
  return (
    <Banner
      {...notice}
      tone="crit"
      testID="removal-banner"
      action={canSend ? "Отправить сейчас" : undefined}
      onPress={() => {
        for (const queue of [uploads, steps, phoneVideos.queue]) queue.kick();
        void feedbackOutbox.flush();
      }}
    />
  );
}
