/*
 * Runs a plan against a small server in memory that knows who holds which request. The tests
 * change its state first, so a colleague's hand-over, a missing absence, a dead network or a lost
 * answer can be played through. They then compare the text, the holders and the list of hand-overs
 * that reached the server.
 */
import { QueryClient } from "@tanstack/react-query";
import { beforeEach, expect, test, vi } from "vitest";
import { api } from "@/core/api";
import { ApiError, OfflineError } from "@/core/errors";
import { runPlan } from "./runPlan";

vi.mock("@/core/api", () => ({ api: vi.fn() }));

/** Who has each request; the absent one is Orlov. */
let holders: Record<string, string>;
let isAbsent: boolean;
let hasNetwork: boolean;
/** How many answers to hand-overs get lost. */
let lost: number;
let sent: string[];

// The state is set anew for each test, and the mock reads these variables at the time of a call,
// so a test can still change them after this.
beforeEach(() => {
  holders = { 1: "orlov", 2: "orlov" };
  isAbsent = true;
  hasNetwork = true;
  lost = 0;
  sent = [];
  vi.mocked(api).mockImplementation(async (path, { body } = {}) => {
    if (!hasNetwork) throw new OfflineError();
    // In "/requests/1/assign" the split puts an empty string first, so the id is at index 2.
    const id = path.split("/")[2] ?? "";
    if (path.startsWith("/absences")) {
      if (!isAbsent) throw new ApiError(404, { code: "NOT_FOUND", message: "Отсутствие не найдено" });
      const requests = Object.keys(holders).filter((request) => holders[request] === "orlov");
      return { requests: requests.map((request) => ({ id: request })) };
    }
    // A body marks a hand-over. The holder changes before the answer may get lost, so the caller
    // sees a failure although the server has done it.
    if (body) {
      holders[id] = (body as { engineerId: string }).engineerId;
      sent.push(id);
      // With `lost` at 1 the first hand-over brings it to 0 and throws; the next one brings it to
      // −1 and is answered.
      lost -= 1;
      if (lost >= 0) throw new OfflineError();
    }
    // Answers plain reads of a request as well, which is how a lost hand-over can be found to have
    // worked.
    return { id, assignedTo: { id: holders[id] } };
  });
});

const steps = [1, 2].map((id) => ({ id: String(id), number: `KV-${id}`, engineerId: "zuev" }));
/**
 * A new client for each run keeps cached answers of an earlier one out of it.
 */
const run = () => runPlan(new QueryClient(), "leave", steps, "anna", () => {});

// KV-1 is with Demidov and thus no longer among Orlov's requests, so it is skipped. KV-2 is sent
// once; its answer is lost, but it counts as done because the request now shows Zuev. The second
// run finds nothing left with Orlov and sends nothing more.
test("leaves a request with the one to whom a colleague has given it, also when an answer is lost", async () => {
  holders[1] = "demidov";
  lost = 1;
  expect(await run()).toBe("1 заявка переназначена. Не переназначены: KV-1 — передавать уже не нужно");
  expect(holders).toEqual({ 1: "demidov", 2: "zuev" });
  await run();
  expect(sent).toEqual(["2"]);
});

// Both cases end before a hand-over, but with different reasons: a missing absence reads as an
// empty list, a dead network as a failed read.
test.each<[string, () => void, string]>([
  ["the absence is gone", () => (isAbsent = false), "передавать уже не нужно"],
  ["there is no network", () => (hasNetwork = false), "нет связи"],
])("sends nothing when %s", async (_what, happens, reason) => {
  happens();
  const failures = `KV-1 — ${reason}; KV-2 — ${reason}`;
  expect(await run()).toBe(`Ни одна заявка не переназначена. Не переназначены: ${failures}`);
  expect(sent).toEqual([]);
});
