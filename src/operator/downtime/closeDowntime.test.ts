/*
 * Runs closing a downtime against the real report outbox, with only the api mocked. Each request
 * is first noted in told and then answered by the next function in answers, so a test can lose an
 * answer after the server has read the request. The tests put reports in the outbox, call close
 * beside or after a flush, and compare what was sent, in what order, with what still waits. Both
 * lists are shared by the tests and set anew before each.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { type ApiOptions, api } from "@/core/api";
import { ApiError, NoResponseError, OfflineError } from "@/core/errors";
import { setTokenOwner } from "@/core/tokens";
import { sendInspection } from "../inspection/sendInspection";
import { sendReport } from "../report/sendReport";
import { queueReport, reportOutbox, reportQueue } from "../reportOutbox";
import { closeDowntime, tellWorking } from "./closeDowntime";

vi.mock("@/core/api", () => {
  // One mock stands for both exports, so a request lands in the same list whichever of the two
  // sends it.
  const api = vi.fn();
  return { api, workApi: api };
});

/** What the server was told, in order. */
let told: string[];
/** What becomes of the next forms: each is read by the server before its answer is lost. */
let answers: (() => unknown)[];
const lost = () => {
  throw new NoResponseError(30_000);
};

beforeEach(async () => {
  await reportOutbox.start();
  // The spread makes a list of its own, so removing a report can't upset the loop. What an earlier
  // test left would otherwise be sent in the next.
  for (const report of [...reportOutbox.pending(), ...reportOutbox.refused()]) reportOutbox.remove(report);
  setTokenOwner("anna");
  [told, answers] = [[], []];
  vi.mocked(api).mockImplementation(async (path: string, { form }: ApiOptions = {}) => {
    told.push(form ? `${form.get("description")} ${form.get("machineDown")}` : path);
    // Holds the request open for a turn, so that a close can begin while a report is on its way.
    // With answers used up, the request succeeds with undefined.
    await new Promise(setImmediate);
    return answers.shift()?.();
  });
});

const report = (description: string, equipmentId = "m1") => ({
  equipmentId,
  machine: "ЭК-1 · PC300",
  description,
  machineDown: true,
  photos: [],
});
const keep = (description: string, equipmentId?: string, userId = "anna") =>
  queueReport({ ...report(description, equipmentId), id: description, userId });
/**
 * The two steps in the order that the button on the machine's card uses.
 */
const close = async () => {
  await tellWorking("anna", "m1");
  await closeDowntime("d1", "anna");
};
const CLOSED = "/downtimes/d1/close";

test("what waits says that the machine works, of this machine and user alone, also after a restart", async () => {
  await keep("refused");
  answers = [
    () => {
      throw new ApiError(422, { code: "VALIDATION_ERROR", message: "Нет" });
    },
  ];
  await reportOutbox.flush();
  await keep("leak");
  await keep("other", "m2");
  await keep("boris", "m1", "boris");
  // Forgets the refused attempt: from here the list shows that changing a waiting report sends
  // nothing by itself.
  told = [];
  await close();
  expect(told).toEqual([CLOSED]);
  const { outbox } = reportQueue();
  await outbox.start();
  const down = [...outbox.refused(), ...outbox.pending()].map(
    ({ id, machineDown }) => `${id} ${machineDown}`,
  );
  expect(down).toEqual(["refused true", "leak false", "other true", "boris true"]);
});

test("a report that is being sent is waited for, and goes again as one of a working machine", async () => {
  await keep("leak");
  await keep("other", "m2");
  // Only the first request, the leak, loses its answer; the close that follows gets a plain
  // success.
  answers = [lost];
  const pass = reportOutbox.flush();
  await close();
  await pass;
  await reportOutbox.flush();
  expect(told).toEqual(["leak true", CLOSED, "leak false", "other true"]);
});

test("so is one that its form is sending, before it waits here", async () => {
  answers = [lost, lost];
  const inspection = { items: [], hasRemarks: true, machineDown: true, photos: [] };
  const sending = [
    sendReport(report("leak"), "anna", "k1"),
    sendInspection({ ...inspection, equipmentId: "m1", machine: "ЭК-1" }, "anna", "k2"),
  ];
  await close();
  expect(await Promise.all(sending)).toEqual(["kept", "kept"]);
  expect(reportOutbox.pending().map(({ machineDown }) => machineDown)).toEqual([false, false]);
  expect(told.at(-1)).toBe(CLOSED);
});

test("without a network the machine's reports are changed all the same, and a second press ends the downtime", async () => {
  await keep("leak");
  answers = [
    () => {
      throw new OfflineError();
    },
  ];
  await expect(close()).rejects.toThrow(OfflineError);
  // The close and the flush run side by side, so their order isn't fixed and the list is sorted
  // before it is compared.
  await Promise.all([close(), reportOutbox.flush()]);
  expect(told.toSorted()).toEqual([CLOSED, CLOSED, "leak false"]);
});
