import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError } from "@/core/errors";
import { type Feedback, feedbackForm, queueFeedback } from "@/sync/feedbackOutbox";

/** "kept": it waits on the phone. "lost": neither way worked. A refusal of the server fails. */
export type FeedbackOutcome = "sent" | "kept" | "lost";

export async function sendFeedback(feedback: Feedback, userId: string | undefined): Promise<FeedbackOutcome> {
  try {
    await api(at("feedback"), { form: await feedbackForm(feedback) });
    return "sent";
  } catch (failure) {
    if (userId === undefined || !isTemporaryError(failure)) throw failure;
  }
  return queueFeedback({ ...feedback, userId }).then(
    () => "kept",
    () => "lost",
  );
}
