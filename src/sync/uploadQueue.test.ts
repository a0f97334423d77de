/*
 * Two tests drive an UploadQueue with a fake upload that notes the ids it is given and throws for
 * chosen ones. Timers are captured or ignored instead of run, so a test decides when a retry
 * wakes. Pending promises are left to settle before the order of uploads is compared with the
 * queue's snapshot.
 */
import { expect, test } from "vitest";
import { StrangerError } from "@/core/errors";
import { type NewPhoto, UploadQueue } from "./uploadQueue";

const photo = (id: string, userId = "anna"): NewPhoto => ({
  id,
  userId,
  requestId: "r1",
  uri: id,
  mimeType: "image/jpeg",
  takenAt: "2026-05-01T10:00:00Z",
  kind: "WORK",
});

test("photos do not wait for each other, and each has one timer", async () => {
  const uploaded: string[] = [];
  const removed: string[] = [];
  const timers: { wake: () => void; ms: number }[] = [];
  const failures: Record<string, string | undefined> = { lost: "нет связи", refused: "много фото" };
  const queue = new UploadQueue(
    async ({ id }) => {
      uploaded.push(id);
      if (failures[id]) throw new Error(failures[id]);
    },
    {
      isPermanent: (error) => (error as Error).message === failures.refused,
      onRemove: ({ id }) => removed.push(id),
      scheduler: { schedule: (wake, ms) => timers.push({ wake, ms }) },
    },
  );
  const settled = () => new Promise(setImmediate);
  const states = () => queue.snapshot().map(({ id, status, error }) => `${id} ${status} ${error ?? "-"}`);
  queue.setHold(({ id }) => id === "held");
  for (const id of ["held", "lost", "refused", "good"]) queue.enqueue(photo(id));
  queue.enqueue(photo("of boris", "boris"));
  queue.setUser("anna");
  // The upload of this photo is already under way, so discard leaves it alone and its failure
  // still turns it into a waiting one.
  queue.discard("lost");
  await settled();
  expect(uploaded).toEqual(["lost", "refused", "good"]);
  expect(removed).toEqual(["good"]);
  expect(states()).toEqual([
    "held pending -",
    "lost waiting нет связи",
    "refused failed много фото",
    "of boris pending -",
  ]);
  expect([queue.countUnsent("anna"), queue.countFailed("r1")]).toEqual([3, 1]);

  queue.kick();
  await settled();
  // The kick has sent the photo again and so replaced the queued object. This older timer looks
  // for the former object and sends nothing, which keeps the count at two.
  timers[0]?.wake();
  await settled();
  expect(uploaded.filter((id) => id === "lost")).toHaveLength(2);
  timers[1]?.wake();
  await settled();
  // Attempts 1, 2 and 3 ask for 2, 8 and 30 seconds, so neither the kick nor the wake resets the
  // count.
  expect(timers.map(({ ms }) => ms)).toEqual([2_000, 8_000, 30_000]);

  failures.refused = undefined;
  queue.retryAll("r1");
  // Setting the rule starts no run by itself: the run begun by retryAll reads it at its next pick.
  queue.setHold(() => false);
  await settled();
  queue.discard("lost");
  expect(states()).toEqual(["of boris pending -"]);
  expect(removed).toEqual(["good", "held", "refused", "lost"]);
});

test("a photo that was turned away goes after the others, and keeps its place in the list", async () => {
  const uploaded: string[] = [];
  const queue = new UploadQueue(
    async ({ id }) => {
      uploaded.push(id);
      if (uploaded.length === 1) throw new StrangerError();
    },
    { scheduler: { schedule: () => {} } },
  );
  const settled = () => new Promise(setImmediate);
  queue.setHold(({ id }) => id === "later");
  queue.setUser("anna");
  for (const id of ["turned away", "later"]) queue.enqueue(photo(id));
  await settled();
  expect(queue.snapshot().map(({ id }) => id)).toEqual(["turned away", "later"]);
  queue.setHold(() => false);
  queue.kick();
  await settled();
  // After the kick one photo has an attempt behind it and the other none, and fewer attempts win
  // over list order.
  expect(uploaded).toEqual(["turned away", "later", "turned away"]);
});
