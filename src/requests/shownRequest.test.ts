import { QueryClient, QueryObserver } from "@tanstack/react-query";
import { expect, test, vi } from "vitest";
import { newStep } from "@/sync/queuedAction";
import { fetchAhead } from "./fetchAhead";
import { activeRequests, recentRequestDetail, requestDetail } from "./queries";
import { forgetRequest, showTakenStep } from "./shownRequest";

const { queryKey } = requestDetail("r1");

test("a declined request leaves the phone without being read again by the screens that are closing", async () => {
  vi.useFakeTimers();
  const queries = new QueryClient();
  const list = activeRequests(false).queryKey;
  queries.setQueryData(queryKey, { id: "r1" } as never);
  queries.setQueryData(list, { items: [{ id: "r1" }, { id: "r2" }] } as never);
  vi.advanceTimersByTime(60_000);
  const queryFn = vi.fn(async () => ({}));
  const open = () =>
    new QueryObserver(queries, { queryKey, queryFn, staleTime: 30_000 } as never).subscribe(() => {});
  forgetRequest(queries, "r1");
  expect(queries.getQueryData(list)?.items).toEqual([{ id: "r2" }]);
  // The card below the closed form comes to light for a moment.
  open()();
  await vi.advanceTimersByTimeAsync(10_000);
  expect([queryFn.mock.calls.length, queries.getQueryData(queryKey)]).toEqual([0, undefined]);
  vi.useRealTimers();
});

test("cards read in the last minutes are not read ahead again, whatever was refreshed", async () => {
  vi.useFakeTimers();
  const fetch = vi.fn(async () => Response.json({}));
  vi.stubGlobal("fetch", fetch);
  const queries = new QueryClient();
  queries.setQueryData(queryKey, { id: "r1" } as never);
  const close = new QueryObserver(queries, recentRequestDetail("r1") as never).subscribe(() => {});
  const refresh = () => {
    void queries.invalidateQueries({ queryKey: ["requests"] });
    fetchAhead(queries, [{ id: "r1" }], { ofFleet: false });
  };
  refresh();
  expect(fetch).not.toHaveBeenCalled();
  vi.advanceTimersByTime(5 * 60_000);
  refresh();
  await vi.advanceTimersByTimeAsync(0);
  expect(fetch).toHaveBeenCalledTimes(1);
  close();
  vi.useRealTimers();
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
  expect(queries.getQueryData(queryKey)?.additions).toMatchObject([additions[0], signed]);
});

test("a report that the server has taken shows on the card before it is read again", () => {
  const queries = new QueryClient();
  const card = { id: "r1", status: "ON_OBJECT", engineerReport: null, equipmentHoursAtWork: 12340 };
  queries.setQueryData(queryKey, card as never);
  const report = { engineerReport: "Заменён рукав", engineerHours: 2 };
  showTakenStep(queries, newStep("COMPLETE", "anna", { id: "r1", number: "KV-1" }, report));
  const status = "COMPLETED_BY_ENGINEER";
  expect(queries.getQueryData(queryKey)).toMatchObject({ ...card, ...report, status });
  // The answer came late: the request has been closed since.
  queries.setQueryData(queryKey, { ...card, status: "CLOSED" } as never);
  showTakenStep(queries, newStep("COMPLETE", "anna", { id: "r1", number: "KV-1" }, report));
  expect(queries.getQueryData(queryKey)).toMatchObject({ status: "CLOSED" });
});
