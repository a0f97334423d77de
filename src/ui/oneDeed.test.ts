/*
 * Checks that `oneDeed` neither repeats a deed nor takes a foreign one for its own when answers
 * get lost. `planner` joins a server's list of visits, a query that reads it and one sender; its
 * `plan` turns every outcome into a text to compare. Presses of one planner share the sender's
 * memory, so their order matters. The last test tries `becomes` alone.
 */
import { QueryClient } from "@tanstack/react-query";
import { expect, test } from "vitest";
import { ApiError, NoResponseError, OfflineError } from "@/core/errors";
import { appears, becomes } from "@/core/taken";
import { oneDeed } from "./oneDeed";

interface Visit {
  id: string;
  day: string;
}

/** A server that plans visits, and a line to it that fails in any way. */
function planner() {
  const server = { visits: [] as Visit[], keys: [] as string[] };
  let isDead = false;
  const query = {
    queryKey: ["visits"],
    queryFn: async () => {
      if (isDead) throw new OfflineError();
      return [...server.visits];
    },
  };
  const queries = new QueryClient();
  queries.setQueryData(query.queryKey, []);
  const press = oneDeed<unknown>();
  // With `isDone` true, a `failure` is the lost answer to work that was done; with false, nothing
  // was planned. Without `knows` the sender gets no `look`.
  const plan = (day: string, failure?: Error, isDone = true, knows = true) =>
    press(day, {
      send: async (key) => {
        server.keys.push(key);
        if (isDone) server.visits.push({ id: String(server.visits.length), day });
        if (failure) throw failure;
      },
      look: knows
        ? appears(
            query,
            (all) => all,
            (visit) => visit.day === day,
          )(queries)
        : undefined,
    }).then(
      () => "done",
      (error: Error) => error.message,
    );
  return { server, plan, setDead: (dead: boolean) => (isDead = dead) };
}

const lost = new NoResponseError(30_000);
const refusal = new ApiError(409, { code: "INVALID_TRANSITION", message: "Уже запланировано" });

test("a lost answer is found on the server", async () => {
  const { server, plan } = planner();
  expect(await plan("monday", lost)).toBe("done");
  expect(server.visits).toHaveLength(1);
});

test("while nobody knows what became of a press, the next one asks before it sends", async () => {
  const { server, plan, setDead } = planner();
  setDead(true);
  expect(await plan("monday", lost)).toBe(lost.message);
  // The look that comes before sending fails on the dead line, and its error ends the press with
  // nothing sent.
  expect(await plan("monday")).toBe(new OfflineError().message);
  setDead(false);
  // The look finds the first press's visit and takes it for the answer. With that settled, the
  // next `monday` is a new deed and adds the second visit.
  expect(await plan("monday")).toBe("done");
  expect(server.visits).toHaveLength(1);
  expect(await plan("monday")).toBe("done");
  expect(server.visits).toHaveLength(2);
});

test("another text is not taken for the one that got through", async () => {
  const { server, plan, setDead } = planner();
  setDead(true);
  await plan("monday", lost);
  setDead(false);
  // Monday's visit is found, but the input differs: the press ends with that news, and Tuesday
  // goes out only when pressed again.
  expect(await plan("tuesday")).toMatch("Прошлая отправка всё-таки дошла");
  expect(server.visits).toHaveLength(1);
  expect(await plan("tuesday")).toBe("done");
});

test("a plain refusal stays one, also when a colleague has done the same", async () => {
  const { server, plan } = planner();
  server.visits.push({ id: "colleague's", day: "monday" });
  expect(await plan("monday", refusal, false)).toBe("Уже запланировано");
});

test("the same input keeps its key only while its fate is unknown", async () => {
  const { server, plan } = planner();
  for (const [day, failure] of [
    ["monday", lost],
    ["monday", refusal],
    ["monday", undefined],
    ["monday", lost],
    ["friday", undefined],
  ] as const)
    await plan(day, failure, false, false);
  // The lost answer keeps its key for the second press, whose refusal drops it. The third succeeds
  // and drops its own; the fourth is lost, but the fifth has another input. That makes four keys
  // for five presses.
  const [first, second, third, fourth, fifth] = server.keys;
  expect(second).toBe(first);
  expect(new Set([first, third, fourth, fifth]).size).toBe(4);
});

test("a state that was there at the press proves nothing", async () => {
  const queries = new QueryClient();
  const query = { queryKey: ["request"], queryFn: async () => ({ status: "CLOSED" }) };
  const isClosed = becomes(query, ({ status }) => status === "CLOSED");
  queries.setQueryData(query.queryKey, { status: "CLOSED" });
  expect(await isClosed(queries)()).toBeUndefined();
  queries.setQueryData(query.queryKey, { status: "ON_OBJECT" });
  expect(await isClosed(queries)()).toEqual({ status: "CLOSED" });
});
