/*
 * Runs the file functions against a disk held in memory, whose map of addresses and blobs the
 * tests fill and inspect directly. They cover the order of writes, the recovery from temporary
 * files, the emptying of the cache, and downloads that are shared, broken off, silent or dropped.
 * The map is shared by all tests and emptied before each, and a stubbed fetch stands for the
 * server.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { files } from "./disk.memory";
import {
  cacheFile,
  documentFile,
  downloadToCache,
  isInside,
  readJson,
  removeDownloads,
  removeFile,
  removeStaleTemps,
  writeText,
} from "./files";

/**
 * Goes around writeText, so a test can lay out states that only a cut-off write leaves.
 */
const put = (uri: string, text = "{}") => files.set(uri, new Blob([text]));
const names = () => [...files.keys()].map((uri) => uri.replace("file:///", "")).sort();

beforeEach(() => files.clear());
afterEach(() => vi.unstubAllGlobals());

test("writes to one file land in the order in which they were asked for", async () => {
  const uri = documentFile("list.json");
  // All three are requested before the first has finished; the line kept for this path runs them
  // one by one, so 3 lands last.
  await Promise.all([writeText(uri, "1"), writeText(uri, "2"), writeText(uri, "3")]);
  expect(await readJson(uri)).toBe(3);
  expect(names()).toEqual(["documents/list.json"]);
});

test("what an app that was killed left behind is cleared away, but the only copy of a file survives", async () => {
  put(documentFile("old.json"), "1");
  put(documentFile("old.json.tmp"), "2");
  put(documentFile("pending-photos/queue.json.tmp"), "[7]");
  // Two folders down, where the sweep does not look: it stays.
  put(documentFile("a/b/deep.json.tmp"));
  expect(await readJson(documentFile("pending-photos/queue.json"))).toEqual([7]);
  // Only old.json.tmp is deleted and counted, since old.json is whole; the queue's temporary file
  // is moved into place, which does not count.
  expect(await removeStaleTemps()).toBe(1);
  expect(names()).toEqual([
    "documents/a/b/deep.json.tmp",
    "documents/old.json",
    "documents/pending-photos/queue.json",
  ]);
});

test("a file that was cut off in the middle is read from the whole copy beside it, before and after the sweep", async () => {
  const uri = documentFile("pending-photos/queue.json");
  put(uri, '[{"id":');
  put(`${uri}.tmp`, "[7]");
  expect(await readJson(uri)).toEqual([7]);
  // The cut-off file is no JSON while its temporary file is, so the copy is moved over it and
  // nothing counts as deleted.
  expect(await removeStaleTemps()).toBe(0);
  expect([await readJson(uri), names()]).toEqual([[7], ["documents/pending-photos/queue.json"]]);
});

test("a removed file does not come back from what a write left beside it", async () => {
  put(documentFile("draft.json"));
  put(documentFile("draft.json.tmp"));
  await removeFile(documentFile("draft.json"));
  expect(names()).toEqual([]);
});

test("emptying the cache folder spares update packages and folders", async () => {
  for (const name of ["kalvor-update-2.apk", "photo-1.img", "folder/photo.img"]) put(cacheFile(name));
  // Only photo-1.img goes: the package has a kept prefix, and the photo in the folder is no loose
  // file.
  expect(await removeDownloads(["kalvor-update-"])).toBe(1);
  expect(names()).toEqual(["cache/folder/photo.img", "cache/kalvor-update-2.apk"]);
});

test("a folder does not hold the files of one whose name only begins alike", () => {
  // The two spellings of the scheme differ in their slashes, which pathOf reduces to one before
  // comparing.
  expect(isInside("file:///documents/pending-photos/1.jpg", "file:/documents/pending-photos")).toBe(true);
  expect(isInside("file:///documents/pending-photos2/1.jpg", "file:///documents/pending-photos")).toBe(false);
});

test("a download that breaks off leaves no file, and all who ask meanwhile share one", async () => {
  const broken = new ReadableStream({ start: (stream) => stream.error(new Error("connection reset")) });
  // Answers are used up in this order: one that breaks while it is read, one that succeeds, one
  // refusal.
  const answers = [new Response(broken), new Response("photo"), new Response("", { status: 404 })];
  const fetch = vi.fn(async () => answers.shift());
  vi.stubGlobal("fetch", fetch);
  const load = () => downloadToCache("http://server/photo", "photo.img", {});
  await expect(load()).rejects.toThrow();
  expect(names()).toEqual([]);
  expect(await Promise.all([load(), load()])).toEqual([
    { uri: cacheFile("photo.img") },
    { uri: cacheFile("photo.img") },
  ]);
  // One call for the broken download and one for the two that shared; a failed download is
  // forgotten, so the second attempt asks anew.
  expect(fetch).toHaveBeenCalledTimes(2);
  expect(await load()).toEqual({ status: 404 });
});

test("a download lives as long as data flows, and lands in no emptied folder", async () => {
  vi.useFakeTimers();
  // Milliseconds before each part, for slow, silent and dropped in the order of their calls. Slow
  // needs 5 × 50 = 250 s in all, yet never reaches the 60 s of silence that end a download; silent
  // does before its first part.
  const pauses = [50_000, 70_000, 50_000];
  vi.stubGlobal("fetch", async (_url: string, { signal }: RequestInit) => {
    const pauseMs = pauses.shift();
    let parts = 4;
    const body = new ReadableStream({
      start: (stream) => signal?.addEventListener("abort", () => stream.error(new Error("aborted"))),
      async pull(stream) {
        await new Promise((resolve) => setTimeout(resolve, pauseMs));
        // The abort has already put the stream into its error state, where enqueue or close would
        // throw.
        if (signal?.aborted) return;
        if (parts-- > 0) stream.enqueue(new Uint8Array(1));
        else stream.close();
      },
    });
    return new Response(body);
  });
  const ends = ["slow", "silent", "dropped"].map((name) =>
    downloadToCache("http://server/photo", name, {}).then(
      ({ uri }) => uri,
      () => "given up",
    ),
  );
  await vi.advanceTimersByTimeAsync(200_000);
  // At 200 s slow is still on its way but kept by its prefix, while dropped is aborted; the next
  // 100 s let slow finish.
  await removeDownloads(["slow"]);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(await Promise.all(ends)).toEqual([cacheFile("slow"), "given up", "given up"]);
  expect(names()).toEqual(["cache/slow"]);
  vi.useRealTimers();
});

test("two documents of one name are two downloads", async () => {
  vi.stubGlobal("fetch", async (url: string) => new Response(url));
  // The address is part of the key in the map of running downloads, so both run, and the later
  // move replaces the file of the earlier.
  const loaded = await Promise.all(["a", "b"].map((url) => downloadToCache(url, "scan.pdf", {})));
  expect(loaded).toEqual([{ uri: cacheFile("scan.pdf") }, { uri: cacheFile("scan.pdf") }]);
  expect(names()).toEqual(["cache/scan.pdf"]);
});
