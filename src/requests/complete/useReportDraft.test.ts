/*
 * Runs the draft hook over a form store and a query client on a test clock, with the API mocked to
 * fail first and answer later. The form's part quantity is read after each stretch of time, so the
 * test covers both the retries while offline and the effect that rewrites the parts once the
 * custody rows arrive.
 */
import { environmentManager, QueryClientProvider } from "@tanstack/react-query";
import { createElement } from "react";
import { beforeAll, expect, test, vi } from "vitest";
import { api } from "@/core/api";
import { OfflineError } from "@/core/errors";
import { createQueryClient } from "@/core/queryClient";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { liveBy, stage } from "@/testing/drawn";
import { Clock } from "@/testing/faultyWorld";
import { formStore } from "@/ui/formStore";
import { requestFill } from "./typedReport";
import { useReportDraft } from "./useReportDraft";

vi.mock("@/core/api", () => ({ api: vi.fn() }));
vi.mock("@/device/appState", () => ({ onFocusChange: () => () => {} }));

const MINUTE = 60_000;
const hose = { id: "a", name: "Шланг", article: "Ш-1", quantity: 3, unit: "шт", issuedAt: "2026-10-01" };
const request = { id: "r1", type: "REPAIR", parts: [hose], workTypes: [] } as unknown as RequestDetail;
/**
 * One of the three issued hoses is being given back, so the quantity in the form has to go from
 * "3" to "2".
 */
const custody = { rows: [{ ...hose, reserved: 3, issued: 3, requestedReturn: 1 }] };

/**
 * Filled without custody rows, so the form starts from the full planned quantity.
 */
const typed = requestFill(request, []);
const form = formStore(typed);
function Report() {
  useReportDraft(form, request, "anna", { typed, fill: typed, savedAt: null });
  return null;
}

let clock: Clock;
let show: Awaited<ReturnType<typeof stage>>;
beforeAll(async () => {
  liveBy(() => clock);
  show = await stage();
  // The library asks again on a phone only.
  environmentManager.setIsServer(() => false);
});

test("the report leaves out what was given back, however late the phone hears of it", async () => {
  clock = new Clock();
  const quantities = () => form.get().parts.map(({ quantity }) => quantity);
  vi.mocked(api).mockRejectedValue(new OfflineError());
  show(createElement(QueryClientProvider, { client: createQueryClient() }, createElement(Report)));
  await clock.run(3 * MINUTE);
  expect(quantities()).toEqual(["3"]);
  // The reset also drops the count of the failed calls, so the count below starts from the first
  // answer.
  vi.mocked(api).mockReset().mockResolvedValue(custody);
  await clock.run(2 * MINUTE);
  expect(quantities()).toEqual(["2"]);
  // At one retry a minute these five minutes would add calls; a count still at one shows that
  // polling ends with the error.
  await clock.run(5 * MINUTE);
  expect(api).toHaveBeenCalledTimes(1);
  show(null);
});
