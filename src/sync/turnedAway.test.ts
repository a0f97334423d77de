/*
 * Runs the real queues and the real api module over a stubbed `fetch`, to see how many uploads a
 * failing server costs and how soon the photos go once it recovers. Time is faked, so an hour
 * passes in one call. A test sets the server's replies, queues photos, moves the clock, then swaps
 * the replies and looks at `uploads` and at what is left in the queue.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { workApi } from "@/core/api";
import { formRest } from "@/core/formRest";
import { beginSignIn } from "@/core/tokens";
import * as files from "@/device/files";
import { diceOf } from "@/testing/faultyWorld";
import { fieldQueues } from "./fieldQueues";
import { queueStorage } from "./queueStorage";
import { UploadSpeed } from "./uploadSpeed";

const ANNA = { id: "anna", fullName: "Анна", role: "ENGINEER", companyMode: "SERVICE_CENTER" } as const;
const MINUTE = 60_000;
/**
 * Gives a function, because a response's body can be read only once and each call needs a new one.
 */
const refusal = (status: number, code: string) => () =>
  Response.json({ error: { code, message: "Отказ" } }, { status });
const taken = () => Response.json({ id: "p1", light: false });
const isWell = () => Response.json(ANNA);
/**
 * What `fetch` does when there is no connection: it throws a TypeError.
 */
const breaks = (): Response => {
  throw new TypeError("Failed to fetch");
};
const forbidden = () => new Response("<html>", { status: 403 });

const user = { ...ANNA, email: "", mustChangePassword: false };
const signIn = (accessToken = "a") => beginSignIn({ accessToken, refreshToken: "r", user });

/**
 * Looked up at each request, so a test can change the server midway by assigning. Only `me` is
 * reset before each test.
 */
let photo: (key: string) => Response;
let me: () => Response;
let renewal: () => Response;
let uploads: string[];

beforeEach(async () => {
  vi.useFakeTimers();
  uploads = [];
  me = isWell;
  // The sign-in paths are answered apart; whatever else is called counts as an upload.
  vi.stubGlobal("fetch", async (url: string, { headers, body }: RequestInit) => {
    const { pathname } = new URL(url);
    if (pathname.endsWith("/auth/me")) return me();
    if (pathname.endsWith("/auth/refresh")) return renewal();
    const key = (headers as Record<string, string>)["Idempotency-Key"] ?? "";
    // Notes the key, marked when the light copy was sent.
    uploads.push((body as FormData).has("light") ? `light ${key}` : key);
    return photo(key);
  });
  // The list outlives a test on disk, and the next one would restore its photos.
  await files.removeFile(files.documentFile("pending-photos/queue.json"));
  await signIn();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** An engineer's phone with so many photos that wait. */
async function photograph(count: number) {
  // Gives the file itself, so a light copy is always to be had and its use shows in `uploads`.
  const lightCopy = async (uri: string) => uri;
  const speed = new UploadSpeed();
  const queues = fieldQueues({
    api: workApi,
    files,
    storage: queueStorage(files),
    lightCopy,
    speed,
    refresh: () => {},
  });
  await queues.start();
  queues.setUser("anna");
  const uri = files.documentFile("shot.jpg");
  await files.writeText(uri, "снимок");
  // Every photo is queued from the same file.
  for (let place = 0; place < count; place += 1)
    await queues.enqueuePhoto("anna", "1", { uri, mimeType: "image/jpeg", takenAt: "" });
  return queues;
}

// `most` limits the uploads of 20 photos in an hour. Where the question about the user fails too,
// the refusal concerns everything and a single upload must be enough to learn it.
test.each<[string, photo: () => Response, me: () => Response, most: number]>([
  ["fails at each photo", refusal(500, "INTERNAL_ERROR"), isWell, 30],
  ["is hidden behind a gateway", () => new Response("", { status: 502 }), isWell, 30],
  ["is in a hurry", () => new Response("", { status: 429 }), isWell, 30],
  ["is under repair", () => Response.json({ status: "maintenance" }), isWell, 30],
  ["is hidden behind a page", () => new Response("<html>"), isWell, 30],
  ["is hidden behind a filter", forbidden, forbidden, 1],
  ["is hidden behind a filter on a line that breaks", forbidden, breaks, 1],
  [
    "takes nothing from a blocked company",
    refusal(403, "COMPANY_BLOCKED"),
    refusal(403, "COMPANY_BLOCKED"),
    1,
  ],
])(
  "photos cost little while the server %s, and go whole once it is well",
  async (_, fails, meanwhile, most) => {
    photo = fails;
    me = meanwhile;
    const queues = await photograph(20);
    await vi.advanceTimersByTimeAsync(60 * MINUTE);
    expect(uploads.length).toBeLessThanOrEqual(most);

    photo = taken;
    me = isWell;
    uploads = [];
    // Three minutes must cover whatever rest the photos have reached after an hour of failures.
    await vi.advanceTimersByTimeAsync(3 * MINUTE);
    expect(queues.photos.snapshot()).toEqual([]);
    expect(uploads).toHaveLength(20);
    // The server's failures must not pass for a slow link, or light copies would go.
    expect(uploads.filter((key) => key.startsWith("light"))).toEqual([]);
  },
);

test("seven photos that the server can't take hold up no other", async () => {
  const bad: string[] = [];
  // The first seven different keys become the bad ones and fail at every try; the other three are
  // taken.
  photo = (key) => {
    if (bad.length < 7 && !bad.includes(key)) bad.push(key);
    return bad.includes(key) ? refusal(500, "INTERNAL_ERROR")() : taken();
  };
  const queues = await photograph(10);
  await vi.advanceTimersByTimeAsync(1000);
  // Keys are the photos' ids, so exactly the seven remain, in their order.
  expect(queues.photos.snapshot().map(({ id }) => id)).toEqual(bad);
});

test("a request's photos that have all met a short outage are gone right after it", async () => {
  photo = () => new Response("", { status: 502 });
  const queues = await photograph(7);
  // Long enough for all seven to fail. They then have four seconds to go, so a short outage must
  // not earn a long rest.
  await vi.advanceTimersByTimeAsync(1000);
  photo = taken;
  await vi.advanceTimersByTimeAsync(4000);
  expect(queues.photos.snapshot()).toEqual([]);
});

test("what has met an outage soon goes, beside photos that the server never takes", async () => {
  // Seeded, so that chance can't change the outcome from run to run.
  vi.spyOn(Math, "random").mockImplementation(diceOf(1));
  const failing = refusal(500, "INTERNAL_ERROR");
  photo = failing;
  const queues = await photograph(5);
  await vi.advanceTimersByTimeAsync(20 * MINUTE);
  // These five have failed for 20 minutes. The photo queued next has met only three seconds of it
  // and must not share their long wait.
  const bad = queues.photos.snapshot().map(({ id }) => id);
  await queues.enqueuePhoto("anna", "1", {
    uri: files.documentFile("shot.jpg"),
    mimeType: "image/jpeg",
    takenAt: "",
  });
  await vi.advanceTimersByTimeAsync(3000);
  photo = (key) => (bad.includes(key) ? failing() : taken());
  await vi.advanceTimersByTimeAsync(4000);
  expect(queues.photos.snapshot().map(({ id }) => id)).toEqual(bad);

  // Other queues ask once a minute, and would find the photos' rest begun anew each time.
  photo = failing;
  let isSent = false;
  const form = { form: new FormData(), idempotencyKey: "feedback", user: "anna" };
  // Swallows its failure, since the interval simply tries again a minute later.
  const send = () =>
    workApi("/feedback", form).then(
      () => {
        isSent = true;
      },
      () => {},
    );
  const sending = setInterval(send, MINUTE);
  await vi.advanceTimersByTimeAsync(20 * MINUTE);
  // Now only the photos fail, and their failures must not keep the feedback from getting through.
  photo = (key) => (key === "feedback" ? taken() : failing());
  await vi.advanceTimersByTimeAsync(20 * MINUTE);
  clearInterval(sending);
  expect(isSent).toBe(true);
});

test("photos are soon gone although every other answer is a failure", async () => {
  const dice = diceOf(1);
  // Uploads and questions about the user draw from one seeded row of numbers, so about half of
  // both fail, the same way in each run.
  const orFails = (answer: () => Response) => () =>
    dice() < 0.5 ? new Response("", { status: 502 }) : answer();
  photo = orFails(taken);
  me = orFails(isWell);
  const queues = await photograph(100);
  await vi.advanceTimersByTimeAsync(10 * MINUTE);
  expect(queues.photos.snapshot()).toEqual([]);
});

test("a sign-in that can't be renewed for a moment is no failure of the photos", async () => {
  photo = taken;
  // Renewal fails for the first 100 ms. Had that counted against the photos, they might still be
  // resting when the three seconds are over.
  renewal = () => new Response("", { status: 502 });
  await signIn("");
  const queues = await photograph(20);
  await vi.advanceTimersByTimeAsync(100);
  renewal = () => Response.json({ accessToken: "b", refreshToken: "s", user });
  await vi.advanceTimersByTimeAsync(3000);
  expect(queues.photos.snapshot()).toEqual([]);
});

test("photos rest no longer when their user wants them sent, or another one signs in", async () => {
  photo = refusal(500, "INTERNAL_ERROR");
  const queues = await photograph(10);
  await vi.advanceTimersByTimeAsync(10 * MINUTE);
  // Clears the count, acts, wakes the queues and gives them 100 ms, so only uploads that the act
  // itself set free are counted.
  const triedBy = async (act: () => unknown) => {
    uploads = [];
    await act();
    queues.wake();
    await vi.advanceTimersByTimeAsync(100);
    return uploads.length;
  };
  // Waking alone doesn't end the rest. Ending it by hand, or retrying one photo, lets one upload
  // through, which fails and leaves the others waiting; a new sign-in lets eight go.
  expect(await triedBy(() => {})).toBe(0);
  expect(await triedBy(formRest.end)).toBe(1);
  expect(await triedBy(() => queues.photos.retry(queues.photos.snapshot()[9]!.id))).toBe(1);
  expect(await triedBy(() => signIn())).toBe(8);
});
