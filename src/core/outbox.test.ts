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
let failures: Record<string, Error>;
beforeEach(() => {
  [sent, removed, files, failures] = [[], [], [], {}];
});

const ids = (items: readonly Item[]) => items.map(({ id }) => id).join("");

function outboxOf(stored: Item[], options: Partial<OutboxOptions<Item>> = {}) {
  return new Outbox<Item>({
    send: async ({ id }) => {
      sent.push(id);
      if (failures[id]) throw failures[id];
    },
    isTemporary: (error) => error instanceof OfflineError,
    load: async () => stored,
    persist: async (items) => void files.push(ids(items)),
    max: 3,
    onRemoved: ({ id }) => removed.push(id),
    ...options,
  });
}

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

test("an item of a cold start joins the stored ones before anything is written", async () => {
  let read = (_: Item[]) => {};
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

test("a full outbox lets the oldest go, and the same thing twice in a row is kept once", async () => {
  const outbox = outboxOf([a, b, c], { isRepeat: (last, next) => last.id === next.id });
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

test("a list that could not be written is written a little later", async () => {
  vi.useFakeTimers();
  const persist = vi.fn(async (items: Item[]) => void files.push(ids(items)));
  persist.mockRejectedValueOnce(new Error("No space left"));
  const outbox = outboxOf([], { persist });
  outbox.add(a);
  await outbox.stored();
  expect(files).toEqual([]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(files).toEqual(["a"]);
  vi.useRealTimers();
});
