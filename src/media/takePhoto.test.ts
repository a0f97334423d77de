/*
 * Checks how a picked image becomes a photo ready to send, from the size rule alone up to the
 * light copy. The camera, the dialogs and the image tools are mocks, so a test sets what the phone
 * gives and reads back the uri, the type or the calls made. Saving as JPEG succeeds unless a test
 * says otherwise.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { allowCamera, openCamera, openGallery } from "@/device/camera";
import { tell } from "@/device/dialogs";
import { imageSize, saveAsJpeg } from "@/device/images";
import { lightCopy } from "./lightCopy";
import { DOCUMENT_MAX_DIMENSION, shrinkTo } from "./photoSizes";
import { pickFromLibrary, takePhoto } from "./takePhoto";

vi.mock("@/device/camera", () => ({
  allowCamera: vi.fn(async () => true),
  allowGallery: async () => true,
  openCamera: vi.fn(),
  openGallery: vi.fn(),
}));
vi.mock("@/device/dialogs", () => ({ tell: vi.fn() }));
vi.mock("@/device/images", () => ({ imageSize: vi.fn(), saveAsJpeg: vi.fn() }));

// Without void the hook would return the mock, which is a function, and Vitest would call it as a
// cleanup after each test. The reset also empties the recorded calls that the light copy test
// compares in full.
beforeEach(() => void vi.mocked(saveAsJpeg).mockReset().mockResolvedValue("file:///cache/small.jpg"));

// The limit itself still fits, one pixel more does not. Equal sides are bound by width, and a side
// of 0 means an unknown size, so nothing is shrunk even beside 4000.
test.each([
  [1600, 1200, 1600, null],
  [1601, 1200, 1600, { width: 1600 }],
  [1200, 1601, 1600, { height: 1600 }],
  [2000, 2000, 1600, { width: 1600 }],
  [2400, 3000, DOCUMENT_MAX_DIMENSION, { height: 2400 }],
  [2400, 1800, DOCUMENT_MAX_DIMENSION, null],
  [0, 4000, 1600, null],
])("%i × %i within %i", (width, height, max, target) => {
  expect(shrinkTo(width, height, max)).toEqual(target);
});

// The WebP picture is within 1600 pixels and is converted for its format alone. The uri has no
// ending, so without a MIME type only the file name can reveal a PNG, in capitals too; with
// neither, JPEG is assumed.
test.each([
  ["a small PNG stays one", { width: 1000, height: 800, mimeType: "image/png" }, "image/png"],
  ["a large PNG becomes a JPEG", { width: 3000, height: 2000, mimeType: "image/png" }, "small"],
  ["another format becomes a JPEG", { width: 800, height: 600, mimeType: "image/webp" }, "small"],
  ["the name tells the type", { width: 800, height: 600, fileName: "SCAN.PNG" }, "image/png"],
  ["a size that is not known", { width: 0, height: 0 }, "image/jpeg"],
])("%s", async (_, image, outcome) => {
  vi.mocked(openGallery).mockResolvedValue({ uri: "file:///cache/picked", ...image });
  const before = new Date().toISOString();
  const photo = await pickFromLibrary();
  expect(photo).toMatchObject(
    outcome === "small"
      ? { uri: "file:///cache/small.jpg", mimeType: "image/jpeg" }
      : { uri: "file:///cache/picked", mimeType: outcome },
  );
  // ISO times in UTC sort as text in order of time; equal is allowed, as both may fall in one
  // millisecond.
  expect(photo && photo.takenAt >= before).toBe(true);
});

test("a photo that can't be made smaller is kept as it is", async () => {
  vi.mocked(openCamera).mockResolvedValue({ uri: "file:///cache/large.jpg", width: 4000, height: 3000 });
  vi.mocked(saveAsJpeg).mockRejectedValue(new Error("Нет памяти"));
  expect(await takePhoto()).toMatchObject({ uri: "file:///cache/large.jpg", mimeType: "image/jpeg" });
});

test("without access to the camera the user is told how to give it", async () => {
  vi.mocked(allowCamera).mockResolvedValueOnce(false);
  expect(await takePhoto()).toBe(null);
  expect(tell).toHaveBeenCalledWith("Нет доступа к камере", expect.stringContaining("в настройках телефона"));
});

test("a light copy is smaller or at least more compressed, and none is no failure", async () => {
  vi.mocked(imageSize).mockResolvedValueOnce({ width: 4000, height: 3000 });
  await lightCopy("file:///a.jpg");
  vi.mocked(imageSize).mockResolvedValueOnce({ width: 800, height: 600 });
  await lightCopy("file:///b.jpg");
  // 800 × 600 fits within 1024, so the target is null, yet the file is still saved again at the
  // lower quality.
  expect(vi.mocked(saveAsJpeg).mock.calls).toEqual([
    ["file:///a.jpg", 0.6, { width: 1024 }],
    ["file:///b.jpg", 0.6, null],
  ]);
  vi.mocked(imageSize).mockRejectedValueOnce(new Error("Не картинка"));
  expect(await lightCopy("file:///c.jpg")).toBe(null);
});
