import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { thisPhone, userOutbox } from "@/core/outbox";
import { photoPart } from "@/core/photoPart";
import { formatDateTime } from "@/model/time/dates";
import { localId } from "./localId";
import { outboxWork } from "./workQueue";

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

const FOLDER = "pending-feedback";

/** Gives the outbox of such messages, and the function that keeps one there. */
export function feedbackQueue(surroundings = thisPhone) {
  const { api, files } = surroundings;
  const outbox = userOutbox<QueuedFeedback>(
    "pending-feedback.json",
    {
      max: 10,
      send: async (item) => {
        const form = await feedbackForm(item, files);
        return api(at("feedback"), { form, idempotencyKey: item.key ?? item.id, user: item.userId });
      },
      onRemoved: ({ screenshotUri }) => {
        if (screenshotUri) files.removeFile(screenshotUri).catch(() => {});
      },
    },
    surroundings,
  );

  /** Keeps a message until it can be sent. Fails when it or its screenshot can't be written to the phone. */
  async function queueFeedback(feedback: NewFeedback): Promise<void> {
    const id = localId();
    const { screenshotUri: picked, mimeType } = feedback;
    const folder = files.documentDir(FOLDER);
    const copy = picked && `${folder}${id}${mimeType === "image/png" ? ".png" : ".jpg"}`;
    if (copy) {
      await files.makeFolder(folder);
      await files.copyFile(picked, copy);
    }
    await outbox.keep({ ...feedback, id, screenshotUri: copy, queuedAt: new Date().toISOString() });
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

export async function feedbackForm(feedback: Feedback, { fileExists, appendFile } = thisPhone.files) {
  const { message, requestId, screen, screenshotUri: uri, mimeType } = feedback;
  // A message whose picture is gone would hold up all that follow.
  const isThere = uri && mimeType && (await fileExists(uri));
  const file = isThere ? photoPart({ uri, mimeType }) : null;
  return formOf({ message, requestId: requestId || null, screen }, { file }, appendFile);
}
