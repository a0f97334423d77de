/*
 * Checks that a kept message owns a copy of its screenshot, that a lost screenshot doesn't hold
 * the text back, and that faults of the phone neither lose, double nor reorder messages.
 */
import { expect, test } from "vitest";
import { fileExists, writeText } from "@/device/files";
import { surviveFaults } from "@/testing/surviveFaults";
import { feedbackForm, feedbackOutbox, feedbackQueue, queueFeedback } from "./feedbackOutbox";

const feedback = { message: "Не открывается акт", requestId: null, screen: "Профиль" };

test("a screenshot waits in a copy of its own, and goes with its message", async () => {
  await writeText("file:///cache/shot", "png");
  await queueFeedback({
    ...feedback,
    userId: "anna",
    screenshotUri: "file:///cache/shot",
    mimeType: "image/png",
  });
  const [kept] = feedbackOutbox.pending();
  expect(kept?.screenshotUri).toMatch(/pending-feedback\/\d+-\w{6}\.png$/);
  const form = await feedbackForm(kept!);
  // requestId is null, so the form has no field for it.
  expect([...form.keys()]).toEqual(["message", "screen", "file"]);

  feedbackOutbox.remove(kept!);
  // Nothing here waits for the copy's deletion, which may end after remove() returns, hence the
  // polling.
  await expect.poll(() => fileExists(kept!.screenshotUri!)).toBe(false);
});

test("a message goes without a screenshot that is gone", async () => {
  const form = await feedbackForm({ ...feedback, screenshotUri: "file:///gone.jpg", mimeType: "image/jpeg" });
  expect([...form.keys()]).toEqual(["message", "screen"]);
});

test("whatever fails, a message that was kept arrives once and in order", () =>
  surviveFaults((phone) => {
    // The queue is built on the phone given here; the exported one is bound to thisPhone.
    const { outbox, queueFeedback } = feedbackQueue(phone);
    const keep = (userId: string, message: string) =>
      queueFeedback({ ...feedback, userId, message, screenshotUri: "shot.png", mimeType: "image/png" });
    return { outbox, keep };
  }));
