/*
 * Drives ActionQueue without a server or real timers. The bench records the id of each send and
 * leaves it open until the test calls answer, so a test decides when a step is accepted, refused
 * or left waiting. Retry timers are collected and woken by hand. Most checks compare the queue's
 * states, written as id, status and attempts. Nothing is sent before setUser names a user.
 */
import { expect, test } from "vitest";
import { OfflineError } from "@/core/errors";
import { ActionQueue } from "./actionQueue";
import type { ActionCode, NewAction, QueuedAction } from "./queuedAction";

/**
 * The default code, ADDITION, may stand in one request many times, unlike ACCEPT, ARRIVE and
 * COMPLETE.
 */
const step = (id: string, code: ActionCode = "ADDITION", requestId = "r1", userId = "anna"): NewAction => ({
  id,
  userId,
  requestId,
  requestNumber: "1",
  code,
  queuedAt: "2026-05-01T10:00:00Z",
});

/**
 * Waits for a later turn of the event loop, by which time the promise callbacks already due have
 * run.
 */
const settled = () => new Promise(setImmediate);

/** A queue whose sends end as the test says: each call is answered by `answer(error?)`. */
function bench(options: Partial<ConstructorParameters<typeof ActionQueue>[0]> = {}) {
  const sent: string[] = [];
  const timers: { wake: () => void; ms: number }[] = [];
  // Ends the latest send. Until there is one it does nothing, so answering too early is harmless.
  let end: (error?: unknown) => void = () => {};
  const queue = new ActionQueue({
    send: (item) => {
      sent.push(item.id);
      return new Promise<void>((resolve, reject) => {
        end = (error) => (error ? reject(error) : resolve());
      });
    },
    // Only an OfflineError leaves a step waiting; any other value given to answer refuses it.
    isTemporary: (error) => error instanceof OfflineError,
    describe: (error) => String(error),
    schedule: (wake, ms) => timers.push({ wake, ms }),
    ...options,
  });
  const answer = async (error?: unknown) => {
    end(error);
    await settled();
  };
  const states = () => queue.snapshot().map(({ id, status, attempts }) => `${id} ${status} ${attempts}`);
  return { queue, sent, timers, answer, states };
}

test("a step is queued once; a new mark takes the place of its user's refused one", async () => {
  const { queue, answer, states } = bench();
  queue.setUser("anna");
  expect([queue.enqueue(step("a", "ACCEPT")), queue.enqueue(step("b", "ACCEPT", "r1", "boris"))]).toEqual([
    true,
    false,
  ]);
  await answer("refused");
  // The refused "a" keeps its place, because a plain enqueue replaces no ACCEPT. So "c" stands
  // behind it and isn't sent.
  expect(queue.enqueue(step("c", "ACCEPT"))).toBe(true);
  queue.enqueue(step("m1", "WARRANTY_MARK", "r2"));
  await answer("refused");
  queue.enqueue(step("x", "ADDITION", "r2"));
  queue.enqueue(step("m2", "WARRANTY_MARK", "r2", "boris"));
  // Takes the place of the refused m1, ahead of x, and so goes at once. The mark of boris doesn't
  // block it: marks are compared per user.
  expect(queue.enqueue(step("m3", "WARRANTY_MARK", "r2"))).toBe(true);
  expect(queue.enqueue(step("m4", "WARRANTY_MARK", "r2"))).toBe(false);
  expect(states()).toEqual(["a failed 1", "c pending 0", "m3 sending 1", "x pending 0", "m2 pending 0"]);
  // These are c, m3 and x: the failed "a" doesn't go by itself, and m2 belongs to boris.
  expect(queue.countUnsent("anna")).toBe(3);
});

test("a new signature goes in the place of the refused one to its addition, and waits for no decision", async () => {
  const { queue, answer, states } = bench();
  const signature = (id: string, additionId: string) => ({
    ...step(id, "ADDITION_SIGN"),
    body: { additionId },
  });
  queue.setUser("anna");
  queue.enqueue(signature("first", "a1"));
  queue.enqueue(signature("other", "a2"));
  await answer("404");
  queue.enqueue(signature("again", "a1"));
  // The two signatures differ in additionId, so only "first" gives up its place.
  expect(states()).toEqual(["again sending 1", "other pending 0"]);
});

test("only the first step of a request goes, whoever queued it", async () => {
  // A step that isn't ready also holds back what follows it in its request, but not the other
  // requests.
  const { queue, sent, answer } = bench({ ready: ({ id }) => id !== "blocked" });
  for (const item of [
    step("of boris", "ARRIVE", "r1", "boris"),
    step("behind boris"),
    step("blocked", "COMPLETE", "r2"),
    step("behind blocked", "ADDITION", "r2"),
    step("free", "ADDITION", "r3"),
  ]) {
    queue.enqueue(item);
  }
  expect(sent).toEqual([]);
  queue.setUser("anna");
  await answer();
  // The first step of r1 belongs to boris, so anna's step behind it has to wait until he signs in
  // and his has gone.
  expect(sent).toEqual(["free"]);
  queue.setUser("boris");
  await answer();
  queue.setUser("anna");
  expect(sent).toEqual(["free", "of boris", "behind boris"]);
});

test("waiting steps are tried again after growing pauses, and old timers do not add tries", async () => {
  const { queue, sent, timers, answer } = bench();
  queue.setUser("anna");
  queue.enqueue(step("a"));
  for (let tries = 1; tries <= 5; tries += 1) {
    await answer(new OfflineError());
    queue.kick();
  }
  expect(timers.map(({ ms }) => ms)).toEqual([2_000, 8_000, 30_000, 120_000, 120_000]);
  await answer(new OfflineError());
  // Each failure puts a new waiting item in the queue. The first five timers know only items since
  // replaced, so they don't kick; the sixth still finds its own.
  for (const { wake } of timers.slice(0, 5)) wake();
  expect(sent).toHaveLength(6);
  timers.at(-1)?.wake();
  expect(sent).toHaveLength(7);
});

test("steps read from the file go again; refused ones stay", () => {
  const stored = ["sending", "waiting", "failed"].map((status) => ({
    ...step(status),
    status: status as QueuedAction["status"],
    attempts: 3,
    error: "почему",
  }));
  const early = bench();
  early.queue.enqueue(step("early"));
  // The stored copy of "early" has an id that is already queued, so the queued one stays as it is.
  early.queue.restore([...stored, { ...step("early"), status: "waiting", attempts: 9 }]);
  expect(early.states()).toEqual([
    "early pending 0",
    "sending pending 0",
    "waiting pending 0",
    "failed failed 3",
  ]);

  const ordered = bench({ storedFirst: true });
  ordered.queue.enqueue(step("early"));
  ordered.queue.restore(stored.slice(0, 1));
  expect(ordered.states()).toEqual(["sending pending 0", "early pending 0"]);

  const twice = bench({ storedFirst: true });
  for (const code of ["ARRIVE", "COMPLETE"] as const) twice.queue.enqueue(step(`new ${code}`, code));
  const refused = (code: ActionCode) => ({ ...step(code, code), status: "failed" as const, attempts: 1 });
  twice.queue.restore([refused("ARRIVE"), refused("COMPLETE")]);
  // The new ARRIVE takes the place of the refused one, while the new COMPLETE is put at the end
  // and both reports stay.
  expect(twice.states()).toEqual(["new ARRIVE pending 0", "COMPLETE failed 1", "new COMPLETE pending 0"]);
});

test("a completion that met another report goes again with the report chosen", async () => {
  const conflict = { engineerReport: "Отчёт диспетчера", engineerHours: 1, equipmentHoursAtWork: null };
  const { queue, sent, answer, states } = bench({ reportConflict: () => conflict });
  queue.setUser("anna");
  queue.enqueue(step("a", "COMPLETE"));
  await answer("stale");
  expect(queue.snapshot()[0]).toMatchObject({ status: "failed", error: "stale", reportConflict: conflict });
  queue.setUser("boris");
  // Changes nothing, since only the step's own user may choose the report.
  queue.resolveReport("a", { chosen: true });
  expect(states()).toEqual(["a failed 1"]);
  queue.setUser("anna");
  queue.resolveReport("a", { chosen: true });
  expect(sent).toEqual(["a", "a"]);
  expect(queue.snapshot()[0]?.body).toEqual({ chosen: true });
  // A step that is being sent can't be removed.
  queue.remove("a");
  expect(states()).toEqual(["a sending 1"]);
});

test("a report that follows another counts as tried only from its own next call on", async () => {
  const { queue, answer } = bench({ now: () => new Date("2026-05-01T12:00:00Z") });
  queue.setUser("anna");
  queue.enqueue(step("first", "COMPLETE"));
  await answer("conflict");
  // Keeps its earlier triedAt while it is held, and waits behind the refused "first" once
  // released.
  queue.hold({ ...step("second", "COMPLETE"), triedAt: "2026-05-01T11:00:00Z" });
  queue.release("second");
  queue.sendAgain("first");
  // When "first" is accepted, the mark on "second" is cleared. Its own send then sets the time
  // anew, which gives 12:00 and not 11:00.
  await answer();
  expect(queue.snapshot()).toMatchObject([{ id: "second", triedAt: "2026-05-01T12:00:00.000Z" }]);
});

test("a refused step goes again as it is when its user says so, and one that is held tells why", async () => {
  const heldFor = (error: unknown) => (error === "blocked" ? "access" : undefined);
  const { queue, sent, answer, states } = bench({
    heldFor,
    // Makes the held error a temporary one, so the step waits instead of being refused.
    isTemporary: (error) => !!heldFor(error),
    waitingText: String,
  });
  queue.setUser("anna");
  queue.enqueue({ ...step("a"), body: { text: "Течёт" } });
  await answer("404");
  queue.setUser("boris");
  queue.sendAgain("a");
  expect(states()).toEqual(["a failed 1"]);
  queue.setUser("anna");
  queue.sendAgain("a");
  await answer("blocked");
  expect(sent).toEqual(["a", "a"]);
  expect(queue.snapshot()).toMatchObject([{ status: "waiting", error: "blocked", body: { text: "Течёт" } }]);
  expect(queue.waitsFor("a")).toBe("access");
});

test("a step refused for a lost sign-in goes again when its user signs in", async () => {
  const { queue, answer, states } = bench({ revives: ({ error }) => error === "401" });
  queue.setUser("anna");
  queue.enqueue(step("a"));
  await answer("401");
  queue.setUser("boris");
  // Another user's sign-in doesn't revive her step.
  expect(states()).toEqual(["a failed 1"]);
  queue.setUser("anna");
  expect(states()).toEqual(["a sending 1"]);
  // The refusal can also come when its user has already signed in anew.
  queue.setUser(null);
  // The send is still open while she signs out and in, so its 401 belongs to the earlier sign-in
  // and the step goes again at once.
  queue.setUser("anna");
  await answer("401");
  expect(states()).toEqual(["a sending 1"]);
});

test.each<[what: string, answers: unknown[], told: RegExp | null]>([
  ["the server takes it", [undefined], null],
  ["only the second try has an answer", [new OfflineError(), undefined], null],
  ["there is no network either", [new OfflineError(), new OfflineError()], /свободную память/],
  ["the server refuses it", ["Уже решено"], /Уже решено/],
])("a step that can't be written to a full phone, when %s", async (_, answers, told) => {
  const { queue, answer } = bench({ stored: () => Promise.reject(new Error("ENOSPC")) });
  queue.setUser("anna");
  queue.enqueue(step("a"));
  // Handles the failure from the start and turns it into its message; null stands for success.
  const kept = queue.kept("a").then(
    () => null,
    (failure: Error) => failure.message,
  );
  for (const given of answers) {
    // Lets the failed write and the next try get under way before that try is answered.
    await settled();
    await answer(given);
  }
  if (told) expect(await kept).toMatch(told);
  else expect(await kept).toBeNull();
  // Taken or given up, the step is gone from the queue in every case.
  expect(queue.snapshot()).toEqual([]);
});
