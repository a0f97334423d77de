/*
 * Runs `takeStep` against a real queue and a real query client, with the server call and the
 * message box mocked. The tests check three things: what the user is told, what stays in the queue
 * and whether the cached request is marked as outdated. `bench` gives each test a fresh queue and
 * cache, and `answers` decides how the following calls end. The mocks are shared by all tests, so
 * their recorded calls are cleared before each one.
 */
import { QueryClient } from "@tanstack/react-query";
import { beforeEach, expect, test, vi } from "vitest";
import { api } from "@/core/api";
import { ApiError, OfflineError } from "@/core/errors";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { ActionQueue } from "@/sync/actionQueue";
import { newStep } from "@/sync/queuedAction";
import { requestDetail } from "../queries";
import { takeStep } from "./takeStep";

// `api` and `workApi` are one and the same mock, so a call through either is seen by the same
// assertions. It is created inside the factory because `vi.mock` is hoisted above the constants of
// the module.
vi.mock("@/core/api", () => {
  const api = vi.fn();
  return { api, workApi: api };
});
vi.mock("@/device/dialogs", () => ({ tell: vi.fn() }));

const request = {
  id: "r1",
  number: "KV-1",
  status: "ASSIGNED",
  availableTransitions: ["ACCEPT"],
  updatedAt: "v1",
} as unknown as RequestDetail;
const { queryKey } = requestDetail("r1");

/**
 * Without an argument the calls resolve to undefined; with one they reject with that error. The
 * mock never runs the `check` it is given.
 */
const answers = (failure?: Error) =>
  vi.mocked(api).mockImplementation(async () => {
    if (failure) throw failure;
  });
const refusal = (status: number, code: string) => new ApiError(status, { code, message: "Текст сервера" });
/**
 * The arguments of the latest message, title first, or undefined when nothing was told.
 */
const told = () => vi.mocked(tell).mock.lastCall;
const kept = (label: string) => [
  "Нет связи",
  `«${label}» по заявке KV-1 сохранено и отправится само, когда появится сеть`,
];

/** A queue without a signed-in user keeps everything and sends nothing. */
function bench() {
  const queue = new ActionQueue({ send: async () => {}, isTemporary: () => true, describe: String });
  const queries = new QueryClient();
  queries.setQueryData(queryKey, request);
  // The original request goes in every time, still with version `v1`, so a later step that names
  // no version can't owe that to its argument.
  const take = (code: "ACCEPT" | "ARRIVE") => takeStep(code, request, { userId: "anna", queue, queries });
  const codes = () => queue.snapshot().map(({ code, userId }) => `${code} of ${userId}`);
  const isOutdated = () => queries.getQueryState(queryKey)?.isInvalidated;
  return { queue, queries, take, codes, isOutdated };
}

beforeEach(() => vi.clearAllMocks());

const POST = { method: "POST", check: expect.any(Function) };

test("a step that the server took shows before the request is read again, and the next one names no old version", async () => {
  const { take, queries, isOutdated } = bench();
  answers();
  await take("ACCEPT");
  expect(api).toHaveBeenCalledWith("/requests/r1/accept", { ...POST, ifMatch: "v1" });
  expect(told()).toEqual(["Готово", "Заявка KV-1 принята в работу"]);
  // The mocked server answers with nothing, so the new status and transitions must have been
  // written into the cache on this side.
  expect(queries.getQueryData(queryKey)).toMatchObject({
    status: "IN_PROGRESS",
    availableTransitions: ["ARRIVE"],
  });
  expect(isOutdated()).toBe(true);
  await take("ARRIVE");
  // `POST` has no `ifMatch`, so a call that still carried `v1` would fail here, while an undefined
  // one counts as absent.
  expect(api).toHaveBeenLastCalledWith("/requests/r1/arrive", POST);
});

test.each([
  ["ACCEPT", new OfflineError(), kept("Принять"), true],
  ["ARRIVE", refusal(503, "SERVICE_UNAVAILABLE"), kept("На объекте"), true],
  ["ACCEPT", refusal(403, "FORBIDDEN"), ["Не получилось", "Текст сервера"], false],
] as const)("%s that fails with %o", async (code, failure, message, isKept) => {
  const { take, codes, isOutdated } = bench();
  answers(failure);
  await take(code);
  expect(told()).toEqual(message);
  expect(codes()).toEqual(isKept ? [`${code} of anna`] : []);
  // Neither a step kept for later nor a 403 is a reason to read the request again.
  expect(isOutdated()).toBe(false);
});

test("a dispatcher's change is still noticed after the request could not be read again", async () => {
  const { take, queries } = bench();
  answers(new OfflineError());
  // The failed read puts the query into its error state but leaves the old data in the cache, and
  // the accept below must still send `v1` from it.
  await queries.fetchQuery({ queryKey, queryFn: () => api("/"), retry: false }).catch(() => {});
  answers();
  await take("ACCEPT");
  expect(api).toHaveBeenLastCalledWith("/requests/r1/accept", { ...POST, ifMatch: "v1" });
});

test("a refusal because the request has changed reads it again", async () => {
  const { take, isOutdated } = bench();
  answers(refusal(409, "STALE_VERSION"));
  await take("ACCEPT");
  expect(told()?.[1]).toBe("Заявку изменил диспетчер. Данные обновлены, проверьте статус");
  expect(isOutdated()).toBe(true);
});

test("an arrival joins the user's own accept in the queue, not somebody else's", async () => {
  const { take, queue, codes } = bench();
  answers();
  queue.enqueue(newStep("ACCEPT", "boris", request));
  await take("ARRIVE");
  expect(api).toHaveBeenCalledTimes(1);
  // Boris's accept has to leave first, since another user's step for the same request would keep
  // Anna's out of the queue.
  queue.remove(queue.snapshot()[0]!.id);
  queue.enqueue(newStep("ACCEPT", "anna", request));
  await take("ARRIVE");
  // The count is still that of the first arrival. With Anna's own accept queued, the second
  // arrival went into the queue without a call, though the server would have answered.
  expect(api).toHaveBeenCalledTimes(1);
  expect(codes()).toEqual(["ACCEPT of anna", "ARRIVE of anna"]);
  expect(told()).toEqual(kept("На объекте"));
});

test("a step that can't be kept, because another user's is in its way, is not called saved", async () => {
  const { take, queue, codes } = bench();
  answers(new OfflineError());
  queue.enqueue(newStep("ACCEPT", "boris", request));
  await take("ACCEPT");
  expect(told()).toEqual(["Не получилось", expect.stringContaining("другого сотрудника")]);
  expect(codes()).toEqual(["ACCEPT of boris"]);
});

test("a step taken at the second try frees what its refused first try held back", async () => {
  const { take, queue, codes } = bench();
  answers();
  queue.restore([{ ...newStep("ACCEPT", "anna", request), status: "failed", attempts: 1 }]);
  queue.enqueue(newStep("ARRIVE", "anna", request));
  await take("ACCEPT");
  // The failed accept is gone because the same step has now succeeded, and the arrival behind it
  // stays.
  expect(codes()).toEqual(["ARRIVE of anna"]);
});
