/*
 * Runs `downloadUpdate` against files held in memory, a stubbed `fetch` and fake versions of the
 * installer and the browser link. Each test sets the server's answer, starts a download and awaits
 * `done`, then looks at what was opened or which reason it was rejected with.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { files } from "@/device/disk.memory";
import { cacheFile } from "@/device/files";
import { downloadUpdate } from "./downloadUpdate";

/**
 * `vi.mock` factories are moved above the imports, so the object they return has to be hoisted
 * too. Both modules get the same object, and each uses the function it needs from it.
 */
const phone = vi.hoisted(() => ({ openPackage: vi.fn(), openLink: vi.fn() }));
vi.mock("@/device/installer", () => phone);
vi.mock("@/device/links", () => phone);

const URL = "https://kalvor.example.com/kalvor.apk";
const file = cacheFile("kalvor-update-1.1.0.apk");
beforeEach(() => {
  files.clear();
  // A reset drops the calls and the behaviour of the last test. The promise has to be put back, as
  // the code calls `catch` on the result.
  phone.openPackage.mockReset().mockResolvedValue(undefined);
  phone.openLink.mockReset().mockResolvedValue(undefined);
});

/**
 * Takes a function, since a response body can be read only once and a rejection should start only
 * when `fetch` is called.
 */
const answer = (give: () => Response | Promise<Response>) => vi.stubGlobal("fetch", async () => give());

test("the package takes the place of the last one and goes to the installer", async () => {
  files.set(cacheFile("kalvor-update-1.0.9.apk"), new Blob(["old"]));
  answer(() => new Response("apk"));
  const shares: number[] = [];
  // "apk" is 3 bytes long, which matches the expected size, so the single report is 3 / 3 = 1.
  await downloadUpdate(URL, "1.1.0", 3, (share) => shares.push(share)).done;
  expect([...files.keys()]).toEqual([file]);
  expect(shares).toEqual([1]);
  expect(phone.openPackage).toHaveBeenCalledWith(file);
});

test("a package that Android refuses is left to the browser", async () => {
  answer(() => new Response("apk"));
  phone.openPackage.mockRejectedValue(new Error("No activity"));
  // A size of null skips the comparison, and the file only has to be non-empty.
  await downloadUpdate(URL, "1.1.0", null, () => {}).done;
  expect(phone.openLink).toHaveBeenCalledWith(URL);
});

// The last case sends 2 bytes where 3 are expected.
test.each<[string, () => Response | Promise<Response>]>([
  ["Файл не скачался (404)", () => new Response(null, { status: 404 })],
  ["Файл не скачался (нет ответа)", () => Promise.reject(new TypeError("fetch failed"))],
  ["Файл скачался не полностью", () => new Response("ap")],
])("%s", async (reason, give) => {
  answer(give);
  await expect(downloadUpdate(URL, "1.1.0", 3, () => {}).done).rejects.toThrow(reason);
  expect(phone.openPackage).not.toHaveBeenCalled();
});

test("a cancelled download opens nothing", async () => {
  answer(() => new Response("apk"));
  const { cancel, done } = downloadUpdate(URL, "1.1.0", 3, () => {});
  // The download is still waiting for the old packages to be removed at this point, so the abort
  // comes before the transfer starts.
  cancel();
  await expect(done).rejects.toThrow("Загрузка прервана");
  expect(phone.openPackage).not.toHaveBeenCalled();
});
