/*
 * Exercises the outbox in memory, with a fake server, store and clock in place of the real ones. A
 * shared helper builds each outbox, and its default callbacks log what was sent, removed and
 * written as id letters, so one string shows both membership and order. A test overrides just the
 * callbacks whose timing or failure it studies. The logs are module variables that are emptied
 * before each test, and they hold across several passes within one.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { ApiError, OfflineError } from "./errors";
import { Outbox, type OutboxOptions } from "./outbox";

interface Item {
  id: string;
  of?: string;
}

const item = (id: string, of = "anna"): Item => ({ id, of });
const [a, b, c] = [item("a"), item("b"), item("c")];
const refusal = new ApiError(422, { code: "VALIDATION_ERROR", message: "Нет" });

let sent: string[];
let removed: string[];
let files: string[];
/**
 * Looked up at the moment of sending, so a test can change the server's answer between two passes.
 */
let failures: Record<string, Error>;
beforeEach(() => {
  [sent, removed, files, failures] = [[], [], [], {}];
});

/**
 * Resolves after the promise callbacks already queued have run, so one call counts as one turn of
 * the event loop.
 */
const settled = () => new Promise<void>((resolve) => setImmediate(resolve));
const ids = (items: readonly Item[]) => items.map(({ id }) => id).join("");

/**
 * The overrides are spread last and win. Without a `refusal` among them, a refused item is dropped
 * instead of kept.
 */
function outboxOf(stored: Item[], options: Partial<OutboxOptions<Item>> = {}) {
  return new Outbox<Item>({
    send: async ({ id }) => {
      sent.push(id);
      if (failures[id]) throw failures[id];
    },
    isTemporary: (error) => error instanceof OfflineError,
    load: async () => stored,
    persist: async (items) => void files.push(ids(items)),
    onRemoved: ({ id }) => removed.push(id),
    ...options,
  });
}

// The last three columns are the ids tried, still waiting and removed. With b offline, b is tried
// and also left, while c is never tried.
test.each([
  ["all are sent in order", {}, "abc", "", "abc"],
  ["a lost line keeps that item and all after it", { b: new OfflineError() }, "ab", "bc", "a"],
  ["a refused item is dropped, and the next one goes", { b: refusal }, "abc", "", "abc"],
])("%s", async (_, failing, tried, left, gone) => {
  failures = failing as Record<string, Error>;
  const outbox = outboxOf([a, b, c]);
  await outbox.flush();
  expect([sent.join(""), ids(outbox.pending()), removed.join("")]).toEqual([tried, left, gone]);
});

test("another user's item keeps its place and holds up nobody", async () => {
  const outbox = outboxOf([item("x", "boris"), a], { ready: ({ of }) => of === "anna" });
  await outbox.flush();
  expect([sent.join(""), ids(outbox.pending())]).toEqual(["a", "x"]);
});

// The first pass picks a and b at its start. Sending a switches the user, so b fails the second
// check and the pass ends. The next pass picks 1, 2 and 3.
test("of a user who signs in during a pass nothing goes before his earlier items", async () => {
  let user = "anna";
  const outbox = outboxOf([item("1", "boris"), a, item("2", "boris"), b, item("3", "boris")], {
    ready: ({ of }) => of === user,
    send: async ({ id }) => {
      sent.push(id);
      user = "boris";
    },
  });
  await outbox.flush();
  expect(sent.join("")).toBe("a");
  await outbox.flush();
  expect(sent.join("")).toBe("a123");
});

test("what the server refuses stays in its place until its user has decided, and takes no room", async () => {
  failures = { a: refusal, b: refusal };
  const options = { max: 3, refusal: (error: unknown) => (error as Error).message };
  const outbox = outboxOf([a, b, c], options);
  await outbox.flush();
  expect([ids(outbox.pending()), ids(outbox.refused()), removed.join("")]).toEqual(["", "ab", "c"]);
  expect(outbox.refused()[0]?.refusal).toBe("Нет");
  // Five items are written although `max` is 3, because only d, e and f count as waiting.
  for (const id of "def") outbox.add(item(id));
  expect([files.at(-1), removed.join("")]).toEqual(["abdef", "c"]);

  sent = [];
  failures = {};
  // A refused item is a new object that carries the reason, so it must be taken from `refused()`;
  // the outbox would not recognise the original `a`.
  outbox.remove(outbox.refused()[0]!);
  await outbox.sendAgain(outbox.refused()[0]!);
  expect([sent.join(""), removed.join(""), outbox.refused()]).toEqual(["bdef", "cabdef", []]);
});

test("an item of a cold start joins the stored ones before anything is written", async () => {
  let read = (_: Item[]) => {};
  // `read` is set as soon as `add` starts the loading, which lets the test hold the stored list
  // back until it has checked that nothing was written.
  const load = vi.fn(() => new Promise<Item[]>((resolve) => (read = resolve)));
  const outbox = outboxOf([], { load });
  outbox.add(c);
  const done = outbox.stored();
  expect(files).toEqual([]);
  read([a, b]);
  await done;
  expect(files).toEqual(["abc"]);
  expect(load).toHaveBeenCalledTimes(1);
});

// The stored 0 is cut while restoring, without `onRemoved`, so a is the only removal reported. The
// early c is compared with the stored c when it is appended again.
test("a full outbox lets the oldest go, and the same thing twice in a row is kept once", async () => {
  const outbox = outboxOf([item("0"), a, b, c], { max: 3, isRepeat: (last, next) => last.id === next.id });
  outbox.add(item("c"));
  await outbox.stored();
  expect(ids(outbox.pending())).toBe("abc");
  outbox.add(item("d"));
  expect([ids(outbox.pending()), removed.join(""), files.at(-1)]).toEqual(["bcd", "a", "bcd"]);
});

test("a second flush does not send again, and what came meanwhile waits for the next", async () => {
  const outbox = outboxOf([a], {
    send: async ({ id }) => {
      sent.push(id);
      if (id === "a") outbox.add(b);
    },
  });
  await Promise.all([outbox.flush(), outbox.flush()]);
  expect([sent.join(""), ids(outbox.pending())]).toEqual(["a", "b"]);
});

test("what can't be written is taken out again; the rest is written a little later", async () => {
  const later: (() => void)[] = [];
  const persist = vi.fn(async (items: Item[]) => void files.push(ids(items)));
  const outbox = outboxOf([], { persist, schedule: (callback) => later.push(callback) });
  persist.mockRejectedValueOnce(new Error("No space left"));
  outbox.add(a);
  await expect(outbox.stored()).rejects.toThrow("No space left");
  // It has to fail more than once: `keep` writes with b, then again after taking b out, and
  // `files` must still be empty.
  persist.mockRejectedValue(new Error("No space left"));
  await expect(outbox.keep(b)).rejects.toThrow("No space left");
  expect([ids(outbox.pending()), removed.join(""), files]).toEqual(["a", "b", []]);
  persist.mockImplementation(async (items) => void files.push(ids(items)));
  // A retry writes only if its list is still the current one, so those for superseded lists do
  // nothing.
  for (const callback of later) callback();
  await outbox.stored();
  expect(files.at(-1)).toBe("a");
});

test("an item that can't be written but reaches the server meanwhile has not failed", async () => {
  const lost = async () => {
    await settled();
    throw new Error("No space left");
  };
  // The write fails after one turn and the sending ends after two, so `keep` meets the failure
  // while a is under way and waits for the answer.
  const outbox = outboxOf([], { persist: lost, send: () => settled().then(settled), schedule: () => {} });
  await outbox.start();
  const kept = outbox.keep(a);
  void outbox.flush();
  await expect(kept).resolves.toBeUndefined();
  expect(outbox.pending()).toEqual([]);
});

test("an edited item goes as edited, in its place, also while those before it are being sent", async () => {
  // Own objects, because `edit` changes an item in place and the shared ones would carry that into
  // other tests.
  const [first, second, third] = [item("a"), item("b"), item("c")];
  const texts: string[] = [];
  const outbox = outboxOf([first, second, third], {
    send: async ({ id, of }) => {
      if (id === "a") await outbox.edit(second, { of: "edited" });
      texts.push(`${id} ${of}`);
    },
  });
  await outbox.flush();
  expect(texts).toEqual(["a anna", "b edited", "c anna"]);
});

test.each([
  ["stays here, it is changed", new OfflineError(), ["edited"]],
  ["is taken, nothing comes back", undefined, []],
  ["is refused, it stays as it went", refusal, ["anna"]],
])("an item that is being sent is waited for: if it %s", async (_, failure, left) => {
  const sentItem = item("a");
  const written: (string | undefined)[][] = [];
  const outbox = outboxOf([sentItem], {
    send: async () => {
      await settled();
      if (failure) throw failure;
    },
    refusal: () => "Нет",
    // Copies the text at the time of writing, as a later edit would alter the item itself.
    persist: async (items) => void written.push(items.map(({ of }) => of)),
  });
  const pass = outbox.flush();
  // The pass waits for the same start and resumes first, so the item is already being sent when
  // the edit comes.
  await outbox.start();
  await outbox.edit(sentItem, { of: "edited" });
  expect(written.at(-1)).toEqual(left);
  await pass;
});
