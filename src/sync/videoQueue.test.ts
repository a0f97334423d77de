/*
 * These tests run a VideoQueue against a clock and timers that they hold themselves, with an
 * upload that throws whatever failure is set at the moment. Moving the clock a minute and waking
 * the captured timers stands for one period of the queue. The recorded tries then show which
 * failures end a run, which pause a video for a minute or an hour, and what lifts a pause.
 */
import { expect, test } from "vitest";
import { ApiError, OfflineError, StrangerError, unsent } from "@/core/errors";
import { type NewVideo, VideoQueue } from "./videoQueue";

const video = (id: string, userId = "anna"): NewVideo => ({
  id,
  userId,
  requestId: "r1",
  name: "video.mp4",
  uri: id,
  size: 1,
  queuedAt: "2026-05-01T10:00:00Z",
});
const settled = () => new Promise(setImmediate);

test("a refused video lets the next one go, one that is turned away without a reason waits an hour behind them", async () => {
  const tried: string[] = [];
  const failures: Record<string, Error> = {
    large: Object.assign(new Error("413"), { status: 413 }),
    refused: new ApiError(413, { code: "FILE_TOO_LARGE", message: "Видео больше 100 МБ" }),
  };
  let now = 0;
  let isWifi = false;
  const timers: (() => void)[] = [];
  const queue = new VideoQueue(
    async ({ id }) => {
      tried.push(id);
      if (failures[id]) throw failures[id];
    },
    {
      persist: () => {},
      onRemove: () => {},
      onSent: () => {},
      mayGo: async () => isWifi,
      now: () => now,
      schedule: (wake) => timers.push(wake),
    },
  );
  const minute = async () => {
    now += 60_000;
    // The list is emptied before the wakes run, so a timer set by one of them waits for the next
    // minute.
    for (const wake of timers.splice(0)) wake();
    await settled();
  };
  queue.setUser("anna");
  for (const id of ["large", "refused", "good"]) queue.enqueue(video(id));
  queue.enqueue(video("of boris", "boris"));
  queue.enqueue(video("of anybody", ""));
  await settled();
  expect(tried).toEqual([]);

  isWifi = true;
  await minute();
  // The refusal at minute 1 ends the run and holds this video until minute 61.
  expect(tried).toEqual(["large"]);
  await minute();
  expect(tried).toEqual(["large", "refused", "good", "of anybody"]);
  expect(queue.snapshot().map(({ id, error }) => [id, error])).toEqual([
    ["refused", "Видео больше 100 МБ"],
    ["of boris", undefined],
    ["large", undefined],
  ]);

  // A failed video is not counted, so only the paused one is left for anna.
  expect([queue.countUnsent("anna"), queue.countUnsent("boris")]).toEqual([1, 1]);

  // Minutes 3 to 60 pass, one short of the end of the pause. The try at 61 then fails offline,
  // which clears the pause and allows another at 62.
  for (let passed = 0; passed < 58; passed += 1) await minute();
  expect(tried).toHaveLength(4);
  failures.large = new OfflineError();
  await minute();
  await minute();
  expect(tried.slice(4)).toEqual(["large", "large"]);

  // What had waited for a network goes as soon as its user signs in, and a refused one when he says so.
  queue.setUser(null);
  for (const id of ["large", "refused"]) delete failures[id];
  queue.setUser("anna");
  await settled();
  expect(tried.at(-1)).toBe("large");
  queue.retry("refused");
  await settled();
  expect(tried.at(-1)).toBe("refused");
  expect(queue.snapshot().map(({ id }) => id)).toEqual(["of boris"]);
});

test("a video that is turned away twice waits an hour, unless its user wants it sent", async () => {
  const tried: number[] = [];
  let failure: Error = new StrangerError();
  let now = 0;
  const timers: (() => void)[] = [];
  const queue = new VideoQueue(
    async () => {
      tried.push(now / 60_000);
      throw failure;
    },
    {
      persist: () => {},
      onRemove: () => {},
      onSent: () => {},
      mayGo: async () => true,
      now: () => now,
      schedule: (wake) => timers.push(wake),
    },
  );
  const minutes = async (count: number) => {
    for (let passed = 0; passed < count; passed += 1) {
      now += 60_000;
      for (const wake of timers.splice(0)) wake();
      await settled();
    }
  };
  queue.setUser("anna");
  queue.enqueue(video("v"));
  await settled();
  failure = new OfflineError();
  await minutes(2);
  failure = new ApiError(502, { code: "INTERNAL_ERROR", message: "" });
  await minutes(70);
  // The first failure waits one minute. The offline ones at 1 and 2 leave the count of refusals at
  // one, so the 502 at 3 is the second and puts the next try at 63.
  expect(tried).toEqual([0, 1, 2, 3, 63]);
  queue.kick();
  await settled();
  expect(tried).toHaveLength(5);
  void queue.sendNow();
  await settled();
  expect(tried.at(-1)).toBe(72);
  expect(tried).toHaveLength(6);
  // The platform was only asked, and nothing was sent.
  failure = unsent(new StrangerError());
  void queue.sendNow();
  // The send is still waiting for mayGo when the clock moves, so the tries fall at minutes 73 and
  // 74. A failure counted as a refusal would have paused the video for an hour after the first.
  await minutes(2);
  expect(tried).toHaveLength(8);

  // A clock that was a day ahead is put right.
  failure = new StrangerError();
  void queue.sendNow();
  await minutes(2);
  expect(tried).toHaveLength(9);
  // The refusal at minute 75 set the pause to end at 135. With the clock back at -1363 after the
  // next step, that end lies more than an hour ahead, so the video counts as due.
  now -= 24 * 60 * 60_000;
  await minutes(1);
  expect(tried).toHaveLength(10);
});
