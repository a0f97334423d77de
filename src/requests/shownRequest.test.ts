/*
 * Runs the cache changes of shownRequest, and the reading of cards around them, against a real
 * QueryClient. Cards and lists are seeded under the keys of the app's own queries; a test then
 * forgets a request, reads it ahead or shows a taken step, and looks at what the cache holds.
 * Where age matters, fake timers move it, and fetch is stubbed to count calls or hand out answers.
 * The tests share the key of r1, but each builds its own client, so no cache carries over.
 */
import { QueryClient, QueryObserver } from "@tanstack/react-query";
import { expect, test, vi } from "vitest";
import { newStep } from "@/sync/queuedAction";
import { fetchAhead } from "./fetchAhead";
import { isGone } from "./goneRequest";
import { activeRequests, readRequest, recentRequestDetail, requestDetail } from "./queries";
import { forgetRequest, showTakenStep } from "./shownRequest";

const { queryKey } = requestDetail("r1");

test("a declined request leaves the phone without being read again by the screens that are closing", async () => {
  vi.useFakeTimers();
  const queries = new QueryClient();
  const list = activeRequests(false).queryKey;
  queries.setQueryData(queryKey, { id: "r1" } as never);
  queries.setQueryData(list, { items: [{ id: "r1" }, { id: "r2" }] } as never);
  // The card is now a minute old, past the staleTime of 30 s below: an observer that mounts would
  // read it again, had forgetRequest not renewed its time.
  vi.advanceTimersByTime(60_000);
  const queryFn = vi.fn(async () => ({}));
  // Subscribing stands for a screen that shows the card. It returns the function that
  // unsubscribes, so open()() shows and closes it in one go.
  const open = () =>
    new QueryObserver(queries, { queryKey, queryFn, staleTime: 30_000 } as never).subscribe(() => {});
  forgetRequest(queries, "r1");
  expect(queries.getQueryData(list)?.items).toEqual([{ id: "r2" }]);
  // An app that is closed now has it on its next start.
  expect(isGone(queries.getQueryData(queryKey))).toBe(true);
  // The card below the closed form comes to light for a moment.
  open()();
  // As long as CLOSING_MS, so the timer that removes the card fires here. It removes only a query
  // without observers, which is why the one above has to be closed by now.
  await vi.advanceTimersByTimeAsync(10_000);
  expect([queryFn.mock.calls.length, queries.getQueryData(queryKey)]).toEqual([0, undefined]);
  vi.useRealTimers();
});

test("cards read in the last minutes are not read ahead again, whatever was refreshed", async () => {
  vi.useFakeTimers();
  const fetch = vi.fn(async () => Response.json({}));
  vi.stubGlobal("fetch", fetch);
  const queries = new QueryClient();
  const row = { id: "r1", status: "ON_OBJECT" } as const;
  queries.setQueryData(queryKey, row as never);
  const close = new QueryObserver(queries, recentRequestDetail("r1") as never).subscribe(() => {});
  const refresh = () => {
    void queries.invalidateQueries({ queryKey: ["requests"] });
    fetchAhead(queries, [row], { ofFleet: false });
  };
  // The card was seeded a moment ago, so being marked invalid alone must not cause a read. The
  // same call five minutes later must cause exactly one.
  refresh();
  expect(fetch).not.toHaveBeenCalled();
  vi.advanceTimersByTime(5 * 60_000);
  refresh();
  // Moves no time, but lets the promises already under way run before the calls are counted.
  await vi.advanceTimersByTimeAsync(0);
  expect(fetch).toHaveBeenCalledTimes(1);
  close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a card is read ahead at once where the list has its request otherwise, or again", async () => {
  const answers: Response[] = [];
  // Hands out the answers in the order they were queued; with none left it rejects, as fetch does
  // without a network.
  vi.stubGlobal("fetch", async () => answers.shift() ?? Promise.reject(new TypeError("No network")));
  const refusal = (status: number, code?: string) =>
    Response.json(code ? { error: { code, message: "Нет" } } : {}, { status });
  // With retries on, a refused read would try again and use up the answer meant for the next one.
  const queries = new QueryClient({ defaultOptions: { queries: { retry: false, staleTime: 30_000 } } });
  const card = () => queries.getQueryData(queryKey);
  const ahead = async (status: "ASSIGNED" | "ON_OBJECT", answer: object) => {
    answers.push(Response.json({ id: "r1", ...answer }));
    fetchAhead(queries, [{ id: "r1", status }], { ofFleet: false });
    // An empty queue proves only that the read was sent, not that its answer is in the cache.
    // Hence the further wait for the card after this helper.
    await vi.waitFor(() => expect(answers).toEqual([]));
  };
  queries.setQueryData(queryKey, { id: "r1", status: "COMPLETED_BY_ENGINEER" } as never);
  await ahead("ON_OBJECT", { status: "ON_OBJECT" });
  await vi.waitFor(() => expect(card()).toEqual({ id: "r1", status: "ON_OBJECT" }));

  // Only the platform can say that it is another's now.
  const readAt = queries.getQueryState(queryKey)?.dataUpdatedAt;
  const refusals = [
    [refusal(404), false],
    [refusal(403, "COMPANY_BLOCKED"), false],
    [refusal(404, "NOT_FOUND"), true],
  ] as const;
  // The entries build on each other. A bare 404 and a blocked company leave the card alone,
  // NOT_FOUND marks it gone, and the last entry queues no answer, so the read fails on the network
  // and the mark has to survive that.
  for (const [answer, gone] of [...refusals, [null, true] as const]) {
    if (answer) answers.push(answer);
    await readRequest(queries, "r1").catch(() => {});
    expect(isGone(card())).toBe(gone);
  }
  // Neither a refusal nor the mark may renew the age of the card, or it would pass for one just
  // read.
  expect(queries.getQueryState(queryKey)?.dataUpdatedAt).toBe(readAt);
  await ahead("ON_OBJECT", { status: "ON_OBJECT" });
  await vi.waitFor(() => expect(isGone(card())).toBe(false));
  vi.unstubAllGlobals();
});

test("a customer's answer that the server has taken leaves its addition nothing to decide", () => {
  const queries = new QueryClient();
  const pending = { status: "PENDING", approvedVia: null, rejectReason: null };
  const additions = [
    { id: "a1", ...pending },
    { id: "a2", ...pending },
  ];
  queries.setQueryData(queryKey, { id: "r1", status: "ON_OBJECT", additions } as never);
  const answer = { additionId: "a2", agree: true, signerName: "Лобанов", signerPosition: "Механик" };
  showTakenStep(queries, newStep("ADDITION_SIGN", "anna", { id: "r1", number: "KV-1" }, answer));
  const signed = { status: "APPROVED", approvedVia: "SIGNATURE", signerName: "Лобанов" };
  // Only the addition named in the step's body changes: a2 becomes approved by signature, a1 stays
  // as it was.
  expect(queries.getQueryData(queryKey)?.additions).toMatchObject([additions[0], signed]);
});

test("a report that the server has taken shows on the card before it is read again", () => {
  const queries = new QueryClient();
  const card = { id: "r1", status: "ON_OBJECT", engineerReport: null, equipmentHoursAtWork: 12340 };
  queries.setQueryData(queryKey, card as never);
  const report = { engineerReport: "Заменён рукав", engineerHours: 2 };
  showTakenStep(queries, newStep("COMPLETE", "anna", { id: "r1", number: "KV-1" }, report));
  const status = "COMPLETED_BY_ENGINEER";
  // The report is spread over the card, so its text replaces the null there, while the 12340 hours
  // seeded before must come through untouched.
  expect(queries.getQueryData(queryKey)).toMatchObject({ ...card, ...report, status });
  // The answer came late: the request has been closed since.
  queries.setQueryData(queryKey, { ...card, status: "CLOSED" } as never);
  showTakenStep(queries, newStep("COMPLETE", "anna", { id: "r1", number: "KV-1" }, report));
  // A card that is not ON_OBJECT comes back from past as the same object, and showTakenStep then
  // adds neither the status nor the report.
  expect(queries.getQueryData(queryKey)).toMatchObject({ status: "CLOSED" });
});
