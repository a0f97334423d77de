/*
 * Sends picked photos through the real upload code with only the server call replaced. The first
 * test follows which files are sent, reported as failed and deleted; the second follows the
 * idempotency key over repeated tries.
 */
import { expect, test, vi } from "vitest";
import { type ApiOptions, api } from "@/core/api";
import { ApiError, OfflineError } from "@/core/errors";
import { files } from "@/device/disk.memory";
import { writeText } from "@/device/files";
import type { PickedPhoto } from "./takePhoto";
import { uploadPicked, uploadPickedWithRetry } from "./uploadPicked";

vi.mock("@/core/api", () => ({ api: vi.fn() }));

test("a refused photo stays on the phone and doesn't stop the others", async () => {
  const photos: PickedPhoto[] = [];
  // The last uri ends in a slash and so has no file name; it must go out as photo.jpg.
  for (const name of ["a.jpg", "b.png", "folder/"]) {
    const uri = `file:///cache/${name}`;
    await writeText(uri, "…");
    photos.push({ uri, mimeType: name === "b.png" ? "image/png" : "image/jpeg", takenAt: "" });
  }
  const sent: string[] = [];
  vi.mocked(api).mockImplementation(async (path: string, { form }: ApiOptions = {}) => {
    const file = form?.get("file") as File;
    sent.push(`${path} ${file.name} ${file.type}`);
    if (file.name === "b.png") throw new ApiError(413, { code: "FILE_TOO_LARGE", message: "" });
  });
  expect(await uploadPickedWithRetry("/equipment/1/photos", photos)).toEqual([photos[1]]);
  expect(sent).toEqual([
    "/equipment/1/photos a.jpg image/jpeg",
    "/equipment/1/photos b.png image/png",
    "/equipment/1/photos photo.jpg image/jpeg",
  ]);
  // A file is deleted only after its upload succeeded, so the refused one can be sent again.
  expect([...files.keys()]).toEqual(["file:///cache/b.png"]);
  expect(await uploadPicked("/equipment/1/photos", [])).toBe(0);
});

test("a photo whose answer was lost goes out once more under its key", async () => {
  const uri = "file:///cache/lost.jpg";
  await writeText(uri, "…");
  const photo: PickedPhoto = { uri, mimeType: "image/jpeg", takenAt: "" };
  const sent: unknown[] = [];
  let answers = 0;
  vi.mocked(api).mockImplementation(async (_path: string, { idempotencyKey }: ApiOptions = {}) => {
    sent.push(idempotencyKey);
    // With 0 every call fails; with 3 the third call is answered.
    if (sent.length > answers) throw new OfflineError();
  });
  expect(await uploadPickedWithRetry("/p", [photo])).toEqual([photo]);
  answers = 3;
  expect(await uploadPickedWithRetry("/p", [photo])).toEqual([]);
  // The first round makes two calls, the second needs one. The key is remembered for the photo
  // object itself, so both rounds must pass the same object, not an equal copy.
  expect(sent).toEqual([expect.any(String), sent[0], sent[0]]);
});
