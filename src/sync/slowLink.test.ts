/*
 * Checks how the speed of the link is estimated, and how that estimate holds back full-size files
 * that are still to replace light ones. Both take their clock from the test, so time passes by
 * adding to `now`.
 */
import { expect, test } from "vitest";
import { type PhotoUpgrade, PROBE_EVERY_MS, UpgradeQueue } from "./upgradeQueue";
import { STALE_MS, UploadSpeed } from "./uploadSpeed";

// Each measure is averaged with the value before it: 60,000 and 20,000 give 40,000, then 10,000
// gives 25,000. A failure brings the value down to 15,000 but never raises a lower one.
test.each<[name: string, bytesInASecond: number[], failures: number, value: number | null]>([
  ["nothing known", [], 0, null],
  ["an unreadable size", [0], 0, null],
  ["half old, half new", [60_000, 20_000], 0, 40_000],
  ["slow in the end", [60_000, 20_000, 10_000], 0, 25_000],
  ["no answer at all", [], 1, 15_000],
  ["no answer on a good link", [50_000], 1, 15_000],
  ["no answer on a bad link", [10_000], 1, 10_000],
])("the speed of the link: %s", (_, bytesInASecond, failures, value) => {
  let now = 5_000_000;
  const speed = new UploadSpeed(() => now);
  for (const bytes of bytesInASecond) speed.record(bytes, 1000);
  for (let n = 0; n < failures; n += 1) speed.recordFailure();
  // A transfer as brief as this must leave the value as it was.
  speed.record(1_000_000, 150);
  expect([speed.value(), speed.isSlow()]).toEqual([value, value !== null && value < 30_000]);
  now += STALE_MS + 1;
  expect([speed.value(), speed.isSlow()]).toEqual([null, false]);
});

test("on a slow link one full-size file is tried now and then; what is refused holds up no other", async () => {
  let now = 5_000_000;
  let isSlow = true;
  const tried: string[] = [];
  const done: string[] = [];
  const queue = new UpgradeQueue(
    async ({ id }) => {
      tried.push(id);
      if (["refused", "disliked", "lost"].includes(id)) throw id;
    },
    {
      isSlow: () => isSlow,
      isRefused: (error) => error !== "lost",
      isPermanent: (error) => error === "refused",
      onDone: ({ id }, sent) => done.push(`${id} ${sent}`),
      now: () => now,
    },
  );
  const place = { requestId: "r1", photoId: "p", uri: "p.jpg" };
  const upgrade = (id: string, userId = "anna"): PhotoUpgrade => ({ id, userId, ...place });
  queue.restore(["a", "b", "refused", "disliked", "c", "lost", "d"].map((id) => upgrade(id)));
  // Already in the list, so it must not be sent twice.
  queue.add(upgrade("a"));
  queue.add(upgrade("of boris", "boris"));
  queue.setUser("anna");
  await queue.run();
  // The link is slow and no time has passed, so this run tries nothing.
  await queue.run();
  expect(tried).toEqual(["a"]);
  now += PROBE_EVERY_MS;
  await queue.run();
  expect(tried).toEqual(["a", "b"]);
  isSlow = false;
  await queue.run();
  // "refused" is given up for good, "disliked" is kept but passed over, and "lost" ends the run
  // before "d".
  expect(done).toEqual(["a true", "b true", "refused false", "c true"]);
  expect(queue.snapshot().map(({ id }) => id)).toEqual(["disliked", "lost", "d", "of boris"]);
  tried.length = 0;
  await queue.run();
  // "lost" ends this run as well.
  expect(tried).toEqual(["lost"]);
});
