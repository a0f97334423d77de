/*
 * Runs the sending of a report against a real action queue and query cache, with the network and
 * the dialogs mocked. Each case sets up what stands in the queue and how fresh the cached request
 * is, sends, and then looks at three things: the outcome, the call that went out, and what the
 * queue still holds. Together they fix when a report goes at once, when it waits, and when it is
 * given up.
 */
import { QueryClient } from "@tanstack/react-query";
import { beforeEach, expect, test, vi } from "vitest";
import { api } from "@/core/api";
import { ApiError, OfflineError } from "@/core/errors";
import { tell } from "@/device/dialogs";
import { reportBasis } from "@/model/requests/reportBasis";
import type { CompletePayload } from "@/model/requests/reportBodies";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { ActionQueue } from "@/sync/actionQueue";
import { newStep, type QueuedAction } from "@/sync/queuedAction";
import { requestDetail } from "../queries";
import { sendCompletion } from "./sendCompletion";

// Both names share one mock, so reading the request and sending the report draw on the same line
// of prepared answers, in the order of the calls.
vi.mock("@/core/api", () => {
  const api = vi.fn();
  return { api, workApi: api };
});
vi.mock("@/device/dialogs", () => ({ tell: vi.fn() }));

const request = {
  id: "r1",
  number: "KV-1",
  engineerReport: null,
  engineerHours: null,
  equipmentHoursAtWork: null,
  updatedAt: "v1",
} as unknown as RequestDetail;
/**
 * All three report fields of the request are null, so the basis says that nobody had reported yet
 * when the form was opened.
 */
const basis = reportBasis(request);
/**
 * The version is the one thing that differs between the expected calls. body is declared further
 * down, which works because this runs inside the tests.
 */
const ofAnna = (ifMatch: string) => [
  "/requests/r1/complete",
  { method: "POST", body, ifMatch, user: "anna", check: expect.any(Function) },
];
const body: CompletePayload = { engineerReport: "Заменён гидроцилиндр", engineerHours: 4 };
const { queryKey } = requestDetail("r1");
const refusal = (code: string, details?: unknown) => new ApiError(422, { code, message: "Нельзя", details });

/** A queue without a signed-in user keeps everything and sends nothing. */
function bench(steps: QueuedAction[] = []) {
  const queue = new ActionQueue({ send: async () => {}, isTemporary: () => true, describe: String });
  queue.restore(steps);
  const queries = new QueryClient();
  // Fresh data in the cache means that sending needs no read first, unless a test invalidates it.
  queries.setQueryData(queryKey, request);
  const send = (afterPhotos = false) =>
    sendCompletion(
      { request, body, basis, hasPhotos: async () => afterPhotos },
      { userId: "anna", queue, queries },
    );
  const bodies = () => queue.snapshot().map((step) => step.body);
  return { queue, queries, send, bodies };
}
/**
 * Begins as an arrival so that the rest of the step is filled in, then takes the code and status
 * that the case needs.
 */
const step = (code: QueuedAction["code"], status: QueuedAction["status"], userId = "anna"): QueuedAction => ({
  ...newStep("ARRIVE", userId, request),
  code,
  status,
  attempts: 1,
});

// After the reset api answers undefined, which counts as the server having taken the report. A
// test that needs another answer has to set it itself.
beforeEach(() => vi.resetAllMocks());

// A failed step does not hold the new report back, so it goes straight out. The follow-up work is
// not awaited by the sending, hence the wait for the invalidation.
test("a report that the server takes settles an earlier refused one", async () => {
  const { send, bodies, queries } = bench([step("COMPLETE", "failed")]);
  expect(await send()).toBe("sent");
  // The card lacks what only the server knows, such as the time.
  await vi.waitFor(() => expect(queries.getQueryState(queryKey)?.isInvalidated).toBe(true));
  expect(api).toHaveBeenCalledWith(...ofAnna("v1"));
  expect(bodies()).toEqual([]);
});

// Only the user's own steps that have not failed put the report behind them. A refused step or a
// colleague's does not, so those two cases have photos on the phone to send the report through the
// queue. The outcome then names what the queue waits for.
test.each([
  ["photos on the phone", true, [], "network"],
  ["an own step before it", false, [step("ARRIVE", "waiting")], "network"],
  ["a refused step before it", true, [step("ARRIVE", "failed")], "user"],
  ["a colleague's step before it", true, [step("ARRIVE", "waiting", "boris")], "colleague"],
] as const)("with %s it goes through the queue", async (_, afterPhotos, steps, outcome) => {
  const { send, bodies } = bench([...steps]);
  expect(await send(afterPhotos)).toBe(outcome);
  expect(api).not.toHaveBeenCalled();
  expect(bodies().at(-1)).toEqual({ ...body, reportBasis: basis });
});

test("without an answer it is kept; a report that already waits is not replaced", async () => {
  const { send, bodies } = bench();
  // Being offline is a temporary failure: the report is released into the queue. The second
  // attempt finds it there, cannot take its place, and is refused with a message before any call.
  vi.mocked(api).mockRejectedValue(new OfflineError());
  expect(await send()).toBe("network");
  expect(await send()).toBe("refused");
  expect(vi.mocked(tell).mock.lastCall?.[1]).toContain("уже ждёт отправки");
  expect(bodies()).toHaveLength(1);
});

test("behind a receipt of parts, or with an old copy of the request, it keeps which parts its form has shown", async () => {
  const kept = async (steps: QueuedAction[], isOld = false) => {
    const { queue, queries } = bench(steps);
    // The mark is set at once, without waiting for the promise. Photos are reported as waiting, so
    // that the step stays in the queue and can be looked at.
    if (isOld) void queries.invalidateQueries({ queryKey });
    const report = { request, body, basis, seenParts: ["p1"], hasPhotos: async () => true };
    await sendCompletion(report, { userId: "anna", queue, queries });
    return queue.snapshot().at(-1)?.seenParts;
  };
  expect(await kept([step("PART_RECEIVED", "waiting")])).toEqual(["p1"]);
  expect(await kept([], true)).toEqual(["p1"]);
  expect(await kept([])).toBeUndefined();
});

test("while it is being sent it stands in the queue, and what follows it waits", async () => {
  const { queue, send } = bench();
  // Runs in the middle of the call, when the report has begun but is not settled. A failed
  // expectation in here is caught by the sending code and shows as an outcome other than "sent".
  vi.mocked(api).mockImplementation(async () => {
    queue.enqueue(newStep("ADDITION", "anna", request));
    // With a user signed in the queue is free to send, so the addition stays pending because of
    // the report before it.
    queue.setUser("anna");
    expect(queue.snapshot()).toMatchObject([
      { code: "COMPLETE", status: "sending", triedAt: expect.any(String) },
      { status: "pending" },
    ]);
  });
  expect(await send()).toBe("sent");
  expect(queue.snapshot()).toMatchObject([{ code: "ADDITION" }]);
});

test("after own photos the newest version goes along, and a report changed by somebody else is not overwritten", async () => {
  const { send, queries, queue, bodies } = bench();
  void queries.invalidateQueries({ queryKey });
  // Answers the read that the invalidated copy makes necessary; the call that hands in the report
  // then gets undefined.
  vi.mocked(api).mockResolvedValueOnce({ ...request, updatedAt: "v2" });
  expect(await send()).toBe("sent");
  expect(api).toHaveBeenLastCalledWith(...ofAnna("v2"));
  // Read, and not drawn yet.
  queries.setQueryData(queryKey, { ...request, updatedAt: "v3" });
  // Setting the data lifts the invalidation, so v3 is taken from the cache without a read, and not
  // v1 from the request that was passed in.
  expect(await send()).toBe("sent");
  expect(api).toHaveBeenLastCalledWith(...ofAnna("v3"));

  void queries.invalidateQueries({ queryKey });
  // Hours of 2 against null in the basis mean that somebody else has reported. The check comes
  // before the step is begun, so the report stays in the queue for the user to choose.
  vi.mocked(api).mockResolvedValueOnce({ ...request, engineerHours: 2 });
  expect(await send()).toBe("changed");
  expect(bodies()).toEqual([{ ...body, reportBasis: basis }]);
  // Nothing was sent: what the server notes from now on is no deed of this report.
  expect(queue.snapshot()[0]?.triedAt).toBeUndefined();
});

// The first two refusals bring their own lines in the details, joined by line breaks. A stale
// version has a text of its own, and FORBIDDEN falls back to the server's message.
test.each([
  [
    refusal("VALIDATION_ERROR", [{ field: "parts.0.name", message: "Укажите наименование" }]),
    "Запчасти: Укажите наименование",
  ],
  [refusal("TRANSITION_PRECONDITION_FAILED", { failed: ["Нет фото", "Нет отчёта"] }), "Нет фото\nНет отчёта"],
  [refusal("STALE_VERSION"), "Заявку изменил диспетчер. Откройте её заново и повторите"],
  [refusal("FORBIDDEN"), "Нельзя"],
])("%o is told and keeps nothing", async (failure, text) => {
  const { send, queries, bodies } = bench();
  vi.mocked(api).mockRejectedValue(failure);
  expect(await send()).toBe("refused");
  expect(tell).toHaveBeenCalledWith("Не получилось", text);
  expect(bodies()).toEqual([]);
  // A stale version is the one case here that marks the cached request as outdated; after the
  // others the copy stays as it is.
  expect(queries.getQueryState(queryKey)?.isInvalidated).toBe(failure.code === "STALE_VERSION");
});
