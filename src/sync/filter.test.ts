/*
 * Runs the step and photo queues together over file storage, with fetch replaced, to show that
 * answers which don't come from the server itself lose no work. A test signs in, queues work while
 * such answers arrive and checks what the queues and the disk still hold. The variables that steer
 * fetch and the disk are read at every call, so assigning them midway changes the conditions for
 * the next try.
 */
import { afterEach, expect, test, vi } from "vitest";
import { workApi } from "@/core/api";
import { beginSignIn } from "@/core/tokens";
import * as files from "@/device/files";
import { fieldQueues } from "./fieldQueues";
import { newStep } from "./queuedAction";
import { queueStorage } from "./queueStorage";
import { UploadSpeed } from "./uploadSpeed";

afterEach(() => vi.unstubAllGlobals());

const ANNA = { id: "anna", fullName: "Анна", role: "ENGINEER", companyMode: "SERVICE_CENTER" } as const;

const signIn = () =>
  beginSignIn({
    accessToken: "a",
    refreshToken: "r",
    user: { ...ANNA, email: "", mustChangePassword: false },
  });

/**
 * A second call with the same storage acts as the next start of the app: new queues read the lists
 * that the earlier ones wrote.
 */
async function begin(storage = queueStorage(files)) {
  const speed = new UploadSpeed();
  const lightCopy = async (uri: string) => uri;
  const queues = fieldQueues({ api: workApi, files, storage, lightCopy, speed, refresh: () => {} });
  await queues.start();
  queues.setUser("anna");
  return queues;
}

test("a filter that turns photos away with a page of its own costs nobody his photos", async () => {
  const page = () => new Response("<html>Доступ запрещён</html>", { status: 403 });
  const tooLarge = () => new Response("<html>", { status: 413 });
  let turnsAway = page;
  vi.stubGlobal("fetch", async (url: string, { method }: RequestInit) => {
    const path = new URL(url).pathname.replace("/api/v1", "");
    if (path === "/auth/me") return Response.json(ANNA);
    // The light copy is taken and only the full-size file is turned away, so the photo leaves its
    // queue while its file is still needed.
    if (method === "PUT" || path === "/part-needs/n1/photos") return turnsAway();
    // The need gets the id n1, which makes its photo's path the one turned away above.
    return Response.json(path.endsWith("/photos") ? { id: "p1", light: true } : { id: "n1" });
  });
  await signIn();

  let isFull = false;
  // Only the list of full-size files fails to be written, so the step itself can still be stored
  // and tried again.
  const writeText: typeof files.writeText = async (uri, content) => {
    if (isFull && uri.endsWith("upgrades.json")) throw new Error("Нет места");
    return files.writeText(uri, content);
  };
  const storage = queueStorage({ ...files, writeText });
  const queues = await begin(storage);
  await files.writeText(files.documentFile("shot.jpg"), "снимок");
  const shot = { uri: files.documentFile("shot.jpg"), mimeType: "image/jpeg" as const, takenAt: "" };
  await queues.enqueuePhoto("anna", "1", shot);
  // Read now, because the path can't be had from the queue once the light copy has gone.
  const uri = queues.photos.snapshot()[0]!.uri;
  await vi.waitFor(() => expect(queues.photos.snapshot()).toEqual([]));

  const partPhoto = await storage.keepPhoto(shot.uri, "part");
  const need = newStep("PART_NEED", "anna", { id: "1", number: "1" }, {});
  isFull = true;
  queues.actions.enqueue({ ...need, files: [partPhoto] });
  // The need is not done before the phone has noted that its photo is still to go.
  await vi.waitFor(() => expect(queues.actions.snapshot()).toMatchObject([{ status: "waiting" }]));
  isFull = false;
  queues.wake();
  await vi.waitFor(() => expect(queues.actions.snapshot()).toEqual([]));
  // Both queues are empty, yet the files stay: a 403 page is no final refusal, so the full-size
  // queue still holds them.
  expect([await files.fileExists(uri), await files.fileExists(partPhoto)]).toEqual([true, true]);

  // Only a file that is too large is given up, after the next start.
  turnsAway = tooLarge;
  await begin(storage);
  await vi.waitFor(async () =>
    expect([await files.fileExists(uri), await files.fileExists(partPhoto)]).toEqual([false, false]),
  );
});

test("a report to which a stranger said yes stays while a filter's page hides its request", async () => {
  const arrived: string[] = [];
  let isFiltered = true;
  vi.stubGlobal("fetch", async (url: string, { method }: RequestInit) => {
    const path = new URL(url).pathname.replace("/api/v1", "");
    if (path === "/auth/me") return Response.json(ANNA);
    // A 200 with foreign JSON must not pass for the server's yes, nor the 403 page for a refusal:
    // the step has to stay "waiting".
    if (isFiltered) {
      return method === "POST"
        ? Response.json({ status: "maintenance" })
        : new Response("<html>", { status: 403 });
    }
    // Reached only once the filter is off, so the single path expected at the end shows that the
    // report was sent again, and just once.
    if (method === "POST") arrived.push(path);
    return Response.json({ id: "1" });
  });
  await signIn();
  const queues = await begin();
  queues.actions.enqueue(newStep("COMPLETE", "anna", { id: "1", number: "1" }, { engineerReport: "Готово" }));
  await vi.waitFor(() => expect(queues.actions.snapshot()).toMatchObject([{ status: "waiting" }]));
  isFiltered = false;
  queues.wake();
  await vi.waitFor(() => expect(queues.actions.snapshot()).toEqual([]));
  expect(arrived).toEqual(["/requests/1/complete"]);
});
