/*
 * Follows the saved copy of the queries from the choice of what is kept, through the delayed
 * write, to reading it back and clearing it. Some tests hand a ready snapshot to `offlineCopy`;
 * others let `keepOfflineCopy` watch a real query client, as over a restart. Timers are faked, so
 * a write happens only when a test moves the clock far enough. The files live in a map that is
 * emptied before each test.
 */
import { QueryClient } from "@tanstack/react-query";
import type { PersistedClient } from "@tanstack/react-query-persist-client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { files } from "@/device/disk.memory";
import { cacheFile, documentFile, readJson } from "@/device/files";
import { rests, userIsAway, userIsBusy } from "@/device/rests";
import { clearOfflineCache, keepOfflineCopy, keepQuery, offlineCopy, writeOfflineCopy } from "./offlineCopy";
import { createQueryClient } from "./queryClient";

// No change of focus is ever reported, so nothing is written or fetched because of one.
vi.mock("@/device/appState", () => ({ onFocusChange: () => () => {} }));

const NOW = Date.UTC(2026, 11, 23);
const DAY = 86_400_000;

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
  files.clear();
});
afterEach(() => {
  vi.useRealTimers();
});

// The keys are written with spaces and split for the call. Exactly seven days is still kept, one
// millisecond more is not. A kept key does not speak for longer ones: `stock vehicle` stays,
// `stock vehicle moves` does not.
test.each<[string, unknown, number, boolean]>([
  ["requests", {}, NOW - 7 * DAY, true],
  ["requests", {}, NOW - 7 * DAY - 1, false],
  ["requests", undefined, NOW, false],
  ["stock rows", {}, NOW, false],
  ["stock vehicle", {}, NOW, true],
  ["stock vehicle moves", {}, NOW, false],
  ["acceptance-reviews r1", {}, NOW, true],
  ["fleet field-work r1", {}, NOW, true],
  ["fleet group-preparation /fleet/field-work/r1", {}, NOW, true],
  ["fleet reschedules", {}, NOW, false],
  ["follow-up-visits mine", {}, NOW, true],
  ["follow-up-visits overdue", {}, NOW, false],
])("what is kept of %s: %o from %i", (key, data, dataUpdatedAt, kept) => {
  expect(keepQuery({ queryKey: key.split(" "), state: { data, dataUpdatedAt } })).toBe(kept);
});

/**
 * One successful query in the form the persister takes. `state` is spread last, so a test can turn
 * it into a failed refresh or give it a time.
 */
const snapshot = (queryKey: unknown[], data: unknown, state = {}) =>
  ({
    buster: "anna",
    timestamp: NOW,
    clientState: {
      mutations: [],
      queries: [
        { queryKey, queryHash: JSON.stringify(queryKey), state: { status: "success", data, ...state } },
      ],
    },
  }) as unknown as PersistedClient;

/**
 * Gives undefined as long as there is no file.
 */
const written = async () => {
  const copy = (await readJson(documentFile("query-cache.json"))) as PersistedClient | null;
  return copy?.clientState.queries[0]?.state;
};

test("changes within two seconds make one write, of the newest state and without a failed refresh", async () => {
  offlineCopy.persistClient(snapshot(["requests"], 1));
  // A failed refresh still holds the data of the last good one. That is what has to be written, as
  // a success with no error.
  offlineCopy.persistClient(snapshot(["requests"], 2, { status: "error", error: "no network" }));
  await vi.advanceTimersByTimeAsync(1999);
  expect(files.size).toBe(0);
  await vi.advanceTimersByTimeAsync(1);
  expect(await written()).toMatchObject({ status: "success", data: 2, error: null });
});

test("what waits to be written does not wait until the phone has ended the app", async () => {
  userIsBusy();
  offlineCopy.persistClient(snapshot(["requests"], 1));
  // Half a second is well short of the two that a write otherwise waits.
  await vi.advanceTimersByTimeAsync(500);
  userIsAway();
  writeOfflineCopy();
  await vi.advanceTimersByTimeAsync(0);
  expect(await written()).toMatchObject({ data: 1 });
});

test("a browser that nobody has touched is never asked to wait for less than no time", async () => {
  userIsAway();
  const timeouts = vi.spyOn(globalThis, "setTimeout");
  const now = vi.spyOn(Date, "now");
  const rest = rests();
  // The clock jumps a second ahead between making the rest and asking for it. The one timeout that
  // follows has to be 0, not a negative number.
  now.mockReturnValue(NOW + 1000);
  const resting = rest();
  await vi.advanceTimersByTimeAsync(0);
  await resting;
  expect(timeouts.mock.calls.map(([, ms]) => ms)).toEqual([0]);
});

test("a refresh of hundreds of saved cards is written without holding up the screen, and read back at the next start", async () => {
  const client = new QueryClient();
  const end = keepOfflineCopy(client, "anna");
  await vi.advanceTimersByTimeAsync(0);
  const card = (id: number) => ["requests", "detail", String(id)];
  for (let id = 0; id < 300; id++) client.setQueryData(card(id), { id, title: "Течёт гидравлика" });
  // The spies come after the cards are set and still call the real functions, so they count the
  // writes without changing them.
  const stringify = vi.spyOn(JSON, "stringify");
  const snapshots = vi.spyOn(offlineCopy, "persistClient").mockClear();
  await vi.advanceTimersByTimeAsync(2000);
  client.setQueryData(card(7), { id: 7, title: "Готово" });
  // This marks all the cards as out of date but leaves their data as it was.
  client.invalidateQueries({ queryKey: ["requests"] });
  await vi.advanceTimersByTimeAsync(2000);
  expect(snapshots).toHaveBeenCalledTimes(2);
  const cardsWritten = stringify.mock.calls.filter(([value]) => value && "title" in value);
  // The first write turns all 300 cards into text, the second only card 7, which makes 301. Had
  // the second started over, it would be 600.
  expect(cardsWritten).toHaveLength(301);
  end();

  const restarted = new QueryClient();
  // Watching ends at once, but the reading that has begun must still fill the client.
  keepOfflineCopy(restarted, "anna")();
  await vi.advanceTimersByTimeAsync(0);
  expect([6, 7].map((id) => restarted.getQueryData(card(id)))).toEqual([
    { id: 6, title: "Течёт гидравлика" },
    { id: 7, title: "Готово" },
  ]);
});

test("what arrives while the old copy is being read is written with it", async () => {
  offlineCopy.persistClient(snapshot(["requests", "old"], 1, { dataUpdatedAt: NOW }));
  await vi.advanceTimersByTimeAsync(2000);
  const client = new QueryClient();
  const end = keepOfflineCopy(client, "anna");
  // Nothing was awaited since `keepOfflineCopy`, so the old copy is still being read when this
  // arrives.
  client.setQueryData(["requests", "new"], 2);
  await vi.advanceTimersByTimeAsync(3000);
  end();
  const copy = (await readJson(documentFile("query-cache.json"))) as PersistedClient;
  expect(copy.clientState.queries.map(({ queryKey }) => queryKey[1]).sort()).toEqual(["new", "old"]);

  const saves = vi.spyOn(offlineCopy, "persistClient").mockClear();
  // This client holds nothing beyond what it read from the copy, so there is nothing new to save.
  keepOfflineCopy(new QueryClient(), "anna");
  await vi.advanceTimersByTimeAsync(3000);
  expect(saves, "an old copy alone").not.toHaveBeenCalled();
});

test("assessments of engineers leave the copy after five minutes, also those of an earlier start", async () => {
  const assessments = ["requests", "assign-suggestions", "r1", null];
  const first = createQueryClient();
  const end = keepOfflineCopy(first, "anna");
  first.setQueryData(["requests", "detail", "r1"], 1);
  first.setQueryData(assessments, 2);
  await vi.advanceTimersByTimeAsync(3000);
  end();
  // Takes the first client's queries and their timers away, so that what follows comes from the
  // restarted one alone.
  first.clear();

  const restarted = createQueryClient();
  keepOfflineCopy(restarted, "anna");
  await vi.advanceTimersByTimeAsync(0);
  expect(restarted.getQueryData(assessments)).toBe(2);
  // Five minutes for the assessments to leave the client, and three seconds more for the write
  // that follows.
  await vi.advanceTimersByTimeAsync(5 * 60_000 + 3000);
  const copy = (await readJson(documentFile("query-cache.json"))) as PersistedClient;
  expect(copy.clientState.queries.map(({ queryKey }) => queryKey[1])).toEqual(["detail"]);
});

test("other organisations' repairs of a machine are not written", async () => {
  offlineCopy.persistClient(snapshot(["equipment", "history", "7"], { repairs: [], externalRepairs: [1] }));
  await vi.advanceTimersByTimeAsync(2000);
  expect(await written()).toMatchObject({ data: { repairs: [] } });
  // `toMatchObject` would let an extra field pass, so the name is looked for in the text as well.
  expect(JSON.stringify(await written())).not.toContain("externalRepairs");
});

test("a copy that was cleared while it was being read is not given", async () => {
  offlineCopy.persistClient(snapshot(["requests"], 1));
  await vi.advanceTimersByTimeAsync(2000);
  expect(await offlineCopy.restoreClient()).toMatchObject({ buster: "anna" });
  const reading = offlineCopy.restoreClient();
  // Not awaited, so that it falls into the reading that has just begun.
  void clearOfflineCache();
  expect(await reading).toBe(undefined);
});

test("clearing forgets what waits to be written and the downloads, but no update package", async () => {
  files.set(cacheFile("photo-1.img"), new Blob(["x"]));
  files.set(cacheFile("kalvor-update-2.apk"), new Blob(["x"]));
  offlineCopy.persistClient(snapshot(["requests"], 1));
  await clearOfflineCache();
  // Long past the two seconds after which the waiting snapshot would have been written again.
  await vi.advanceTimersByTimeAsync(5000);
  expect([...files.keys()]).toEqual([cacheFile("kalvor-update-2.apk")]);
});
