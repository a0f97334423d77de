import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { fileOutbox } from "@/core/outbox";
import { photoPart } from "@/core/photoPart";
import { signedInUserId } from "@/core/tokens";
import { copyFile, documentDir, fileExists, makeFolder, removeFile } from "@/device/files";
import { localId } from "./localId";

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
}

const FOLDER = "pending-feedback";

export const feedbackOutbox = fileOutbox<QueuedFeedback>("pending-feedback.json", {
  max: 10,
  ready: ({ userId }) => userId === signedInUserId(),
  send: async (item) => api(at("feedback"), { form: await feedbackForm(item), user: item.userId }),
  onRemoved: ({ screenshotUri }) => {
    if (screenshotUri) removeFile(screenshotUri).catch(() => {});
  },
});

export async function feedbackForm(feedback: Feedback): Promise<FormData> {
  const { message, requestId, screen, screenshotUri: uri, mimeType } = feedback;
  // A message whose picture is gone would hold up all that follow.
  const isThere = uri && mimeType && (await fileExists(uri));
  const file = isThere ? photoPart({ uri, mimeType }) : null;
  return formOf({ message, requestId: requestId || null, screen }, { file });
}

/** Keeps a message until it can be sent. Fails when the screenshot can't be copied. */
export async function queueFeedback(feedback: Feedback & { userId: string }): Promise<void> {
  const id = localId();
  const { screenshotUri: picked, mimeType } = feedback;
  const copy = picked && `${documentDir(FOLDER)}${id}${mimeType === "image/png" ? ".png" : ".jpg"}`;
  if (copy) {
    await makeFolder(documentDir(FOLDER));
    await copyFile(picked, copy);
  }
  feedbackOutbox.add({ ...feedback, id, screenshotUri: copy, queuedAt: new Date().toISOString() });
  // The user is told that it is on the phone.
  await feedbackOutbox.stored();
}
