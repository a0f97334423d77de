import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError } from "@/core/errors";
import { AppError } from "@/model/server/errors";
import { type Feedback, feedbackForm, queueFeedback } from "./feedbackOutbox";

/** "kept": it waits on the phone. */
export type FeedbackOutcome = "sent" | "kept";

/** Fails when the server refuses the message, and when it can neither be sent nor kept. */
export async function sendFeedback(
  feedback: Feedback,
  userId: string | undefined,
  key: string,
): Promise<FeedbackOutcome> {
  try {
    await api(at("feedback"), { form: await feedbackForm(feedback), idempotencyKey: key });
    return "sent";
  } catch (failure) {
    if (userId === undefined || !isTemporaryError(failure)) throw failure;
  }
  await queueFeedback({ ...feedback, userId, key }).catch(() => {
    throw new AppError("NOT_KEPT", "Нет связи, и сохранить на телефоне не получилось. Повторите позже.");
  });
  return "kept";
}
