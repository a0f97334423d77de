/*
 * Runs addVideo, prepareVideo and the phone's queue together, with the device modules, the API and
 * the sign-in replaced by mocks and files held in memory. A test steers the flow through what
 * upload, workApi, isUnmetered and signedInUserId answer, then looks at the outcome, the queue's
 * snapshot and the files left over. The queue and the file map are shared by the tests, so
 * beforeEach empties both first. addVideo removes the picked file when it ends, so a test that
 * adds twice has to put PICKED back in between.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { workApi } from "@/core/api";
import { ApiError } from "@/core/errors";
import { signedInUserId } from "@/core/tokens";
import { files } from "@/device/disk.memory";
import { upload } from "@/device/upload";
import type { Upload } from "@/device/uploadType";
import { compressVideo, isUnmetered, posterOf } from "@/device/videos";
import { dropVideoCopies, prepareVideo, stalePosterNames } from "@/media/videos";
import { phoneVideos, setWifiOnly } from "@/sync/phoneVideos";
import { addVideo } from "./addVideo";
import { queuedVideoLine, sizeLabel } from "./repairMediaRules";

// Vitest hoists the vi.mock calls above the imports, so addVideo and the queue load with these
// replacements already in place.
vi.mock("@/device/upload", () => ({ upload: vi.fn() }));
vi.mock("@/device/videos", () => ({
  compressVideo: vi.fn(async () => null),
  posterOf: vi.fn(async () => null),
  isUnmetered: vi.fn(async () => null),
}));
vi.mock("@/device/camera", () => ({}));
vi.mock("@/device/dialogs", () => ({}));
vi.mock("@/core/api", () => ({
  // Both checks pass at once, which leaves upload and workApi to decide how a try ends.
  assertReachable: async () => {},
  assertPlatform: async () => {},
  // An answer counts as a record when it has an id: { id: "v1" } does, { status: "maintenance" }
  // doesn't. The tests about somebody else's yes rest on that difference.
  hasRecord: (answer: object | null) => !!answer && "id" in answer,
  workApi: vi.fn(),
}));
vi.mock("@/core/tokens", () => ({
  signedInUserId: vi.fn(),
  authHeader: () => ({ Authorization: "Bearer a" }),
}));

const MIB = 1024 * 1024;
const PICKED = "file:///cache/picked.mov";
/**
 * 40 MiB is large enough to be compressed and still below the 100 MB limit, so the default video
 * can be sent whether or not the phone compresses it.
 */
const picked = (size = 40 * MIB) => ({ uri: PICKED, name: "Насос.mov", size });
const add = () => addVideo("r1", "anna", picked());
const answer = (status: number, body: object | string = {}) => ({
  status,
  text: typeof body === "string" ? body : JSON.stringify(body),
});
const queued = () => phoneVideos.queue.snapshot();

beforeEach(async () => {
  // Clears the answers and recorded calls of the test before, so that lastCall and
  // not.toHaveBeenCalled speak of the current test.
  vi.resetAllMocks();
  files.clear();
  files.set(PICKED, new Blob(["video"]));
  vi.mocked(signedInUserId).mockReturnValue("anna");
  // The queue outlives a single test. What is left in it is discarded while its user is anna, and
  // the user is then taken away, so a test begins with an empty queue and no user set.
  await phoneVideos.start();
  phoneVideos.queue.setUser("anna");
  for (const { id } of queued()) phoneVideos.queue.discard(id);
  phoneVideos.queue.setUser(null);
  await setWifiOnly(false);
});

test("a large video is compressed where the phone can, and refused when it stays too large", async () => {
  // The mocked compressor offers 5 MiB for any input, so the results below show when prepareVideo
  // makes use of it.
  const made = { uri: "file:///cache/repair-video-1.mp4", size: 5 * MIB };
  vi.mocked(compressVideo).mockResolvedValue(made);
  expect(await prepareVideo(picked(), () => {})).toEqual({ ...made, name: "Насос.mp4" });
  // A size of 0 doesn't count as small: the video is compressed like a large one. One of 1 MiB
  // comes back unchanged although the compressor has a file to offer.
  expect(await prepareVideo(picked(0), () => {})).toMatchObject(made);
  expect(await prepareVideo(picked(MIB), () => {})).toEqual(picked(MIB));
  // Null means that the phone can't compress. The 40 MiB original then passes as it is, while 120
  // MiB is over the limit and fails with the text for the user.
  vi.mocked(compressVideo).mockResolvedValue(null);
  expect(await prepareVideo(picked(), () => {})).toEqual(picked());
  await expect(prepareVideo(picked(120 * MIB), () => {})).rejects.toThrow(
    "Видео 120 МБ — больше 100 МБ. Снимите короче",
  );
});

test("a sent video brings its poster, unless that is too large, and leaves nothing behind", async () => {
  const poster = { uri: "file:///cache/repair-poster-1.jpg", size: 1000 };
  vi.mocked(upload).mockResolvedValue(answer(201, { id: "v1" }));
  const sent = () => vi.mocked(upload).mock.lastCall?.[0] as Upload;
  // A poster of 1000 bytes goes along with the video; one of 400 000 is left out and the video is
  // sent without it.
  for (const size of [1000, 400_000]) {
    // The first round has deleted both files, so they are laid down anew for the second.
    files.set(PICKED, new Blob(["video"])).set(poster.uri, new Blob(["poster"]));
    vi.mocked(posterOf).mockResolvedValue({ ...poster, size });
    expect(await add()).toBe("sent");
    expect(Object.keys(sent().files)).toEqual(size === 1000 ? ["file", "poster"] : ["file"]);
    // Covers the recording as well as the poster, including the poster that was too large to be
    // sent.
    expect([...files.keys()].filter((uri) => uri.includes("/cache/"))).toEqual([]);
  }
  expect(sent().headers).toMatchObject({ Authorization: "Bearer a", "X-Client": "mobile" });
});

test("an app that ends while it sends a recording has it at the next start", async () => {
  let hasStored: unknown;
  // Reads the stored queue in the middle of the upload, the moment at which the app could be
  // killed. addVideo has to write its held entry before it calls uploadVideo, or the name would be
  // missing here. Once the upload succeeds, settling the entry empties the queue again.
  vi.mocked(upload).mockImplementation(async () => {
    hasStored = await files.get("file:///documents/pending-videos.json")?.text();
    return answer(201, { id: "v1" });
  });
  expect(await add()).toBe("sent");
  expect(hasStored).toContain("Насос.mov");
  expect(queued()).toEqual([]);
});

const error = { code: "ANY", message: "Отказ" };
// The columns are the upload's reply (null stands for a thrown network error), the expected
// outcome and whether the next try has to wait. The two 413 rows differ in the body alone: with
// the server's own error object it is a refusal, with HTML the recording is kept.
test.each([
  ["no network", null, "queued", false],
  ["a busy server", answer(503, { error }), "queued", true],
  ["too many calls", answer(429, { error }), "queued", true],
  ["a lost sign-in", answer(401, { error }), "queued", false],
  ["a proxy that takes no large files", answer(413, "<html>"), "queued", true],
  ["a refusal", answer(413, { error }), "Отказ", false],
])("after %s a recording is kept under the key of its first try", async (_why, reply, outcome, isLater) => {
  vi.mocked(upload).mockImplementation(async () => {
    if (reply) return reply;
    throw new Error("offline");
  });
  // addVideo throws on a refusal, so the catch turns the error into its message and one column can
  // hold either kind of ending.
  expect(await add().catch((failure: ApiError) => failure.message)).toBe(outcome);
  // The queued entry must carry the same id as this header, since later tries have to be
  // recognised as the same recording.
  const key = vi.mocked(upload).mock.lastCall?.[0].headers["Idempotency-Key"];
  // An entry without a pause has no notBefore; the default of 0 lies in the past and so reads as
  // "not later".
  expect(queued().map(({ id, userId, notBefore = 0 }) => [id, userId, notBefore > Date.now()])).toEqual(
    outcome === "queued" ? [[key, "anna", isLater]] : [],
  );
  // The picked file goes in every row, even after a refusal.
  expect(files.has(PICKED)).toBe(false);
});

test("a video that somebody else said yes to goes until the request shows one by its user", async () => {
  // A 200 without an id doesn't prove that the video was stored, so the request itself is read
  // through workApi. A video by boris leaves the recording queued; one by anna, the sender, counts
  // as sent.
  vi.mocked(upload).mockResolvedValue(answer(200, { status: "maintenance" }));
  const video = { kind: "REPAIR_VIDEO", createdById: "boris" };
  const shown = (...repairMedia: object[]) => vi.mocked(workApi).mockResolvedValue({ id: "r1", repairMedia });
  shown(video);
  expect(await add()).toBe("queued");
  shown(video, { ...video, createdById: "anna" });
  files.set(PICKED, new Blob(["video"]));
  expect(await add()).toBe("sent");
});

test("a video counts as turned away when somebody said yes to it and the request can't be read", async () => {
  vi.mocked(upload).mockResolvedValue(answer(200, { status: "maintenance" }));
  vi.mocked(workApi).mockRejectedValue(new ApiError(502, { code: "INTERNAL_ERROR", message: "" }));
  expect(await add()).toBe("queued");
  // Neither the answer nor the request confirms the video, so the try is counted in turnedAway and
  // the recording stays in the queue.
  expect(queued()).toMatchObject([{ turnedAway: 1 }]);
});

test("with Wi-Fi only nothing goes over mobile data, and nothing under another name", async () => {
  await setWifiOnly(true);
  vi.mocked(isUnmetered).mockResolvedValue(false);
  expect(await add()).toBe("wifi");
  expect(upload).not.toHaveBeenCalled();
  expect(queuedVideoLine(queued()[0]!, true)).toBe("Насос.mov · 40 МБ — ждёт Wi-Fi или связи");

  // When the phone can't tell whether the network is metered, the Wi-Fi rule lets the video
  // through: the outcome is "queued", not "wifi". What stops the upload now is that boris is
  // signed in while the recording belongs to anna.
  vi.mocked(isUnmetered).mockResolvedValue(null);
  vi.mocked(signedInUserId).mockReturnValue("boris");
  files.set(PICKED, new Blob(["video"]));
  expect(await add()).toBe("queued");
  expect(upload).not.toHaveBeenCalled();
});

test("only what a video left in the cache long ago is cleared away", async () => {
  const now = 1_800_000_000_000;
  // The two ages lie on either side of the limit: seven hours is stale, one hour isn't. An old
  // name with another extension or a prefix in front must not match either.
  const [old, young] = [now - 7 * 3_600_000, now - 3_600_000];
  const stale = [`repair-poster-${old}.jpg`, `repair-video-${old}.mp4`];
  const others = [`repair-poster-${young}.jpg`, `repair-poster-${old}.png`, `x-repair-video-${old}.mp4`];
  expect(stalePosterNames([...stale, ...others], now)).toEqual(stale);
  // The filter below matches two files at first, this one in the queue's folder and the picked one
  // in the cache, and one has to survive. The null is what addVideo passes when preparing the
  // video has failed.
  files.set("file:///documents/pending-videos/1.mp4", new Blob());
  await dropVideoCopies({ ...picked(), uri: "file:///documents/pending-videos/1.mp4" }, picked(), null);
  expect([...files.keys()].filter((uri) => uri.endsWith(".mp4") || uri === PICKED)).toHaveLength(1);
});

test.each([
  [1000, "1 КБ"],
  [100, "1 КБ"],
  [1_572_864, "1,5 МБ"],
])("%s bytes are %s", (bytes, label) => {
  expect(sizeLabel(bytes)).toBe(label);
});
