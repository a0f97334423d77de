/*
 * Checks that the question before deletion speaks of one photo or of several.
 */
import { expect, test, vi } from "vitest";
import type { QueuedPhoto, UploadQueue } from "@/sync/uploadQueue";
import { refusedPhotoItems } from "./refusedItems";

vi.mock("@/device/dialogs", () => ({}));

test.each([
  [1, "Удалить снимок?", "Он не будет отправлен."],
  [2, "Удалить снимки?", "Они не будут отправлены."],
])("what is asked before %d refused photos are deleted", (count, title, text) => {
  // The same request and reason put all the photos in one entry, so the first item holds them all.
  const photos = Array.from({ length: count }, () => ({ requestId: "r1", error: "много" }) as QueuedPhoto);
  const [item] = refusedPhotoItems({} as UploadQueue, photos, []);
  expect(item?.ways.find((way) => way.text === "Удалить")).toMatchObject({ ask: { title, text } });
});
