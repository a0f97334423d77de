import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { thisPhone, userOutbox } from "@/core/outbox";
import { formatDateTime } from "@/model/time/dates";
import { keepCopy, partsOf, removeCopies } from "@/sync/keptPhotos";
import { localId } from "@/sync/localId";
import { outboxWork } from "@/sync/workQueue";

/** What a user tells the platform of a problem. */
export interface Feedback {
  message: string;
  /** The request that it is about. */
  requestId: string | null;
  /** Where in the app he came from. */
  screen: string;
  screenshotUri: string | null;
  mimeType: string | null;
}

/** A message that waits on the phone, with its own copy of the screenshot. */
export interface QueuedFeedback extends Feedback {
  id: string;
  userId: string;
  queuedAt: string;
  /** Under which it was sent before, by the form: the server may have it. */
  key?: string;
}
type NewFeedback = Omit<QueuedFeedback, "id" | "queuedAt">;

const screenshotOf = ({ screenshotUri: uri, mimeType }: Feedback) =>
  uri && mimeType ? { uri, mimeType } : null;

/** Gives the outbox of such messages, and the function that keeps one there. */
export function feedbackQueue(surroundings = thisPhone) {
  const { api, files } = surroundings;
  const outbox = userOutbox<QueuedFeedback>(
    "pending-feedback.json",
    {
      send: async (item) => {
        const form = await feedbackForm(item, files);
        return api(at("feedback"), { form, idempotencyKey: item.key ?? item.id, user: item.userId });
      },
      onRemoved: (item) => removeCopies(files, [screenshotOf(item)]),
    },
    surroundings,
  );

  /** Keeps a message until it can be sent. Fails when it or its screenshot can't be written to the phone. */
  async function queueFeedback(feedback: NewFeedback): Promise<void> {
    const id = localId();
    const picked = screenshotOf(feedback);
    const screenshotUri = picked && (await keepCopy(files, "pending-feedback", id, picked)).uri;
    await outbox.keep({ ...feedback, id, screenshotUri, queuedAt: new Date().toISOString() });
  }

  return { outbox, queueFeedback };
}
export const { outbox: feedbackOutbox, queueFeedback } = feedbackQueue();

export const feedbackWork = outboxWork(feedbackOutbox, {
  words: ["сообщение", "сообщения", "сообщений"],
  isOnHome: true,
  atSignOut: "сообщений о проблеме",
  sendEvery: 60_000,
  changes: ["feedback"],
  describe: ({ id, queuedAt, message }) => ({
    key: id,
    title: `Сообщение о проблеме от ${formatDateTime(queuedAt)}`,
    details: [message],
  }),
});

export async function feedbackForm(feedback: Feedback, files = thisPhone.files) {
  const { message, requestId, screen } = feedback;
  const file = await partsOf(files, [screenshotOf(feedback)]);
  return formOf({ message, requestId: requestId || null, screen }, { file }, files.appendFile);
}
