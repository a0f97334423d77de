/*
 * Checks the note that photoFor keeps on disk while a photo is taken, and what recoverLostPhoto
 * makes of it at the next start. Files are held in memory and cleared before each test, so a note
 * can't leak from one test into the next.
 */
import { beforeEach, expect, test, vi } from "vitest";
import * as camera from "@/device/camera";
import { files } from "@/device/disk.memory";
import { photoFor, recoverLostPhoto } from "./photoUnderWay";

vi.mock("@/device/camera", () => ({ lostImage: vi.fn() }));
vi.mock("@/device/images", () => ({}));
vi.mock("@/device/dialogs", () => ({}));

const purpose = { userId: "anna", requestId: "r1", kind: "ARRIVAL_LEFT" } as const;
const image = { uri: "file:///cache/1.jpg", width: 800, height: 600 };

beforeEach(() => {
  files.clear();
  vi.mocked(camera.lostImage).mockReset().mockResolvedValue(image);
});

test("a photo whose camera outlived the app is queued for what it was taken for, once", async () => {
  // The app ends while the camera is open.
  void photoFor(purpose, () => new Promise(() => {}));
  // The note is written asynchronously; looking for it sooner could find nothing.
  await vi.waitFor(() => expect(files.size).toBe(1));
  const enqueue = vi.fn(async () => {});
  await recoverLostPhoto("boris", enqueue);
  // Another user's start leaves the note in place, so Anna's start can still find it.
  expect(enqueue).not.toHaveBeenCalled();
  await recoverLostPhoto("anna", enqueue);
  await recoverLostPhoto("anna", enqueue);
  // One call for two starts: the first removes the note after queuing the photo.
  expect(enqueue.mock.calls).toEqual([["r1", expect.objectContaining({ uri: image.uri }), "ARRIVAL_LEFT"]]);
});

test("nothing is looked for after a photo that went well or was given up", async () => {
  await photoFor(purpose, async () => null);
  await photoFor(purpose, async () => Promise.reject(new Error("no camera"))).catch(() => {});
  await recoverLostPhoto("anna", async () => {});
  // Both a null result and a rejected pick remove the note, so the camera isn't asked.
  expect(camera.lostImage).not.toHaveBeenCalled();
});
