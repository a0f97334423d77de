/*
 * Checks `uploadFiles` with the device's upload, the platform checks and the signed-in user
 * replaced by mocks, while the reading of answers stays real. `send` folds both outcomes into one
 * string, "sent" or the failure's message, so a test can compare what the user would be told.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { upload } from "@/device/upload";
import { assertPlatform, assertReachable } from "./api";
import { OFFLINE_MESSAGE, OfflineError } from "./errors";
import { signedInUserId } from "./tokens";
import { uploadFiles } from "./uploadFiles";

vi.mock("@/device/upload", () => ({ upload: vi.fn() }));
vi.mock("./api", () => ({
  assertPlatform: vi.fn(async () => {}),
  assertPlatformRefuses: vi.fn(async () => {}),
  assertReachable: vi.fn(async () => {}),
}));
vi.mock("./tokens", () => ({ signedInUserId: vi.fn(), authHeader: () => ({ Authorization: "Bearer a" }) }));

beforeEach(() => {
  vi.mocked(upload).mockReset();
  vi.mocked(assertPlatform).mockReset();
  vi.mocked(signedInUserId).mockReturnValue("anna");
});

const send = (user = "anna") =>
  uploadFiles("/materials", { files: {}, ifMatch: "7", idempotencyKey: "k", user }).then(
    () => "sent",
    (failure: Error) => failure.message,
  );

test("files go out with the version of their record, and under their user's name alone", async () => {
  vi.mocked(upload).mockResolvedValue({ status: 204, text: "" });
  expect(await send()).toBe("sent");
  expect(vi.mocked(upload).mock.lastCall?.[0].headers).toMatchObject({
    Authorization: "Bearer a",
    "If-Match": "7",
    "Idempotency-Key": "k",
  });
  // The signed-in user is still anna, so boris's files stop at the owner check and the count below
  // stays at one.
  expect(await send("boris")).toBe(OFFLINE_MESSAGE);
  expect(upload).toHaveBeenCalledOnce();
});

test("a refusal says what the server says, and a lost line that there is none", async () => {
  const error = { code: "FILE_TOO_LARGE", message: "До трёх файлов по 20 МБ" };
  // 413 lies outside 200 to 299, so the text is read as an error body and its message becomes the
  // failure's.
  vi.mocked(upload).mockResolvedValue({ status: 413, text: JSON.stringify({ error }) });
  expect(await send()).toBe(error.message);
  vi.mocked(upload).mockRejectedValue(new Error("gone"));
  expect(await send()).toBe(OFFLINE_MESSAGE);
});

test("files stay on the phone while something else answers in the platform's place", async () => {
  vi.mocked(assertPlatform).mockRejectedValue(new OfflineError());
  for (const text of ["", "[]", '{"status":"maintenance"}']) {
    vi.mocked(upload).mockResolvedValue({ status: 200, text });
    expect(await send()).toBe(OFFLINE_MESSAGE);
  }
  // Forgets the three calls of the loop; otherwise the last expectation would count them.
  vi.mocked(upload).mockClear();
  // This check comes before the upload, so its failure must leave the upload uncalled.
  vi.mocked(assertReachable).mockRejectedValueOnce(new OfflineError());
  expect(await send()).toBe(OFFLINE_MESSAGE);
  expect(upload).not.toHaveBeenCalled();
});
