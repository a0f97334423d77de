/*
 * Runs the photo query through a real query client on fake time, with only the download replaced.
 * A failure without a status and a 503 must both lead to another try, while a 404 must settle as
 * null.
 */
import { QueryClient, QueryObserver } from "@tanstack/react-query";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { cachedPhoto, PhotoStatusError } from "@/core/photoFiles";
import { photoFile } from "./photoFile";

vi.mock("@/core/photoFiles", async (load) => ({ ...(await load<object>()), cachedPhoto: vi.fn() }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function show() {
  // Both tests use the same query key, so each gets its own client: a shared one would still hold
  // the first test's file. Subscribing is what starts the fetch.
  const observer = new QueryObserver(new QueryClient(), photoFile("/api/v1/photos/1", true));
  const hide = observer.subscribe(() => {});
  return { seen: () => observer.getCurrentResult(), hide };
}

test("without a network a photo is tried until it comes, ever less often", async () => {
  const tries: number[] = [];
  const start = Date.now();
  vi.mocked(cachedPhoto).mockImplementation(async () => {
    tries.push((Date.now() - start) / 1000);
    if (tries.length === 2) throw new PhotoStatusError(503);
    if (tries.length < 8) throw new TypeError("fetch failed");
    return "file:///cache/1.img";
  });
  const { seen, hide } = show();
  await vi.advanceTimersByTimeAsync(7000);
  expect(seen()).toMatchObject({ data: undefined, failureCount: 3 });
  await vi.advanceTimersByTimeAsync(120_000);
  // The waits double, 2, 4, 8 and 16 s, and the next, 32, is cut to 30.
  expect(tries).toEqual([0, 2, 6, 14, 30, 60, 90, 120]);
  expect(seen().data).toBe("file:///cache/1.img");
  hide();
});

test("a refused photo is not asked for again", async () => {
  // The reset drops the eight calls of the test before, which the count below would include.
  vi.mocked(cachedPhoto).mockReset().mockRejectedValue(new PhotoStatusError(404));
  const { seen, hide } = show();
  await vi.advanceTimersByTimeAsync(600_000);
  expect(seen()).toMatchObject({ data: null, failureCount: 0 });
  expect(cachedPhoto).toHaveBeenCalledTimes(1);
  hide();
});
