/*
 * Runs readCatalog against files kept in memory and a mocked server, with the clock moved by hand.
 * The number of calls to the mock shows whether the copy or the server answered.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { OfflineError } from "@/core/errors";
import { disk, files } from "@/device/disk.memory";
import { readCatalog } from "./offlineCatalogs";

const FILE = "file:///documents/parts-catalog-anna.json";
const HOUR = 60 * 60_000;
const ask = vi.fn<() => Promise<string[]>>();
const read = () => readCatalog(FILE, ask);

beforeEach(() => {
  // Date alone is faked, so promises and real timers go on as usual.
  vi.useFakeTimers({ toFake: ["Date"] });
  files.clear();
  ask.mockReset();
});
afterEach(() => vi.restoreAllMocks());

test("a copy serves for six hours, and longer while the server can't be asked", async () => {
  ask.mockResolvedValueOnce(["старое"]);
  await read();
  vi.advanceTimersByTime(5 * HOUR);
  expect([await read(), ask.mock.calls.length]).toEqual([["старое"], 1]);
  // Seven hours have passed since the copy was saved, so the server is asked again; its failure
  // brings the old copy back.
  vi.advanceTimersByTime(2 * HOUR);
  ask.mockRejectedValueOnce(new OfflineError());
  expect([await read(), ask.mock.calls.length]).toEqual([["старое"], 2]);
  // The failed attempt did not renew the copy, so this read asks a third time.
  ask.mockResolvedValueOnce(["новое"]);
  expect(await read()).toEqual(["новое"]);
  expect([await read(), ask.mock.calls.length]).toEqual([["новое"], 3]);
});

test("without a readable copy the server's failure counts, and a full phone does not", async () => {
  // This copy has a time but no items, so it counts as none and the failure reaches the caller.
  files.set(FILE, new Blob(['{"savedAt": 1}']));
  ask.mockRejectedValueOnce(new OfflineError());
  await expect(read()).rejects.toThrow(OfflineError);
  vi.spyOn(disk, "writeText").mockRejectedValue(new Error("Нет места"));
  ask.mockResolvedValueOnce(["новое"]);
  expect(await read()).toEqual(["новое"]);
});
