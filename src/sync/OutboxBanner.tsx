/*
 * Counts the signed-in user's unsent photos, steps and feedback, and lets outboxNotice turn the
 * three numbers into the banner's text. Without a notice nothing is drawn.
 */
import { useSession } from "@/core/session";
import { Banner } from "@/ui/Banner";
import { useActionQueue } from "./actionProvider";
import { feedbackOutbox } from "./feedbackOutbox";
import { outboxNotice } from "./outboxNotice";
import { useUploadQueue } from "./uploadProvider";
import { useWaiting } from "./useOutbox";
import { useUnsentCount } from "./useQueue";

/** Tells how much of the user's work is still on the phone, and offers to send it now. */
export function OutboxBanner() {
  const userId = useSession().user?.id;
  const uploads = useUploadQueue();
  const steps = useActionQueue();
  // All three counts are taken for the same userId, so a colleague's work on this phone isn't
  // counted here.
  const notice = outboxNotice({
    photos: useUnsentCount(uploads, userId),
    steps: useUnsentCount(steps, userId),
    feedback: useWaiting(feedbackOutbox, userId).length,
  });
  if (!notice) return null;
  return (
    <Banner
      {...notice}
      tone="warn"
      testID="outbox-banner"
      action="Отправить сейчас"
      onPress={() => {
        // A kick tries the waiting items now, ahead of their retry timers.
        uploads.kick();
        steps.kick();
      }}
    />
  );
}
