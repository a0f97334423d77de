/*
 * Exercises the queues of shift marks and breakdown reports against a server played by a
 * replaceable function. A test typically sets answer, queues marks or reports, flushes, and looks
 * at what is pending, refused or called. Queues built one after another share the files of
 * thisPhone, which is how a restart of the app is played. In this setup a call with an idempotency
 * key is a write and one without it is a read.
 */
import { beforeEach, expect, test } from "vitest";
import type { ApiOptions, api } from "@/core/api";
import { ApiError, OfflineError } from "@/core/errors";
import { thisPhone } from "@/core/outbox";
import { removeFile } from "@/device/files";
import type { ShiftReport } from "@/model/operator/shiftReports";
import { surviveFaults } from "@/testing/surviveFaults";
import { reportQueue } from "./reportOutbox";
import { waitingHours } from "./shiftMarks";
import { type NewMark, shiftQueue } from "./shiftQueue";

const morning = "2026-10-20T05:00:00.000Z";
const noon = "2026-10-20T09:00:00.000Z";
const evening = "2026-10-20T17:00:00.000Z";

const start: NewMark = {
  kind: "start",
  shiftId: "shift",
  equipmentId: "machine",
  machine: "ЭК-1 · PC300",
  siteId: null,
  siteName: null,
  startedAt: morning,
  hoursStart: 100,
  photo: null,
};
const weather: NewMark = {
  kind: "downtime",
  shiftId: "shift",
  downtimeId: "weather",
  category: "WEATHER",
  startedAt: noon,
};
const end: NewMark = {
  kind: "end",
  shiftId: "shift",
  equipmentId: "machine",
  endedAt: evening,
  hoursEnd: 110,
  workKind: null,
  volume: null,
  note: null,
  signature: null,
  photo: null,
};

/** What the server answers to a call, or fails with. */
let answer: (path: string, options: ApiOptions) => unknown;
/**
 * Paths of the writes alone, in the order they were tried. A write that fails is listed too,
 * because its path is added before the answer comes.
 */
let calls: string[];
/**
 * Only the user and the server are replaced; the rest, files included, is that of thisPhone.
 */
const phone = {
  ...thisPhone,
  userId: () => "anna",
  api: (async (path: string, options: ApiOptions = {}) => {
    if (options.idempotencyKey) calls.push(path);
    const said = await answer(path, options);
    // The caller's own check sees the answer before the call resolves, so it can fail a write that
    // was answered.
    await options.check?.(said);
    return said;
  }) as typeof api,
};
const offline = () => {
  throw new OfflineError();
};
/**
 * Plays a server that refuses each write with a 409 but lists the given shifts on a read, so the
 * queue can find out whether it already holds a refused mark.
 */
const refusing =
  (held: Partial<ShiftReport>[]) =>
  (_: string, { idempotencyKey }: ApiOptions) => {
    if (idempotencyKey) throw new ApiError(409, { code: "INVALID_TRANSITION", message: "Смена уже идёт" });
    return held;
  };

beforeEach(async () => {
  calls = [];
  // Offline unless a test says otherwise, so marks queued before that stay on the phone.
  answer = offline;
  for (const file of ["pending-shifts.json", "current-shift.json", "pending-reports.json"])
    await removeFile(thisPhone.files.documentFile(file));
});

test("a shift without a network is sent in the order of its marks", async () => {
  const queue = shiftQueue(phone);
  for (const mark of [start, weather]) await queue.queueShiftOps("anna", () => [mark]);
  // The shift is known from the marks alone, as the server is still offline, and it belongs to the
  // user who made them.
  expect(queue.currentShift("anna")).toMatchObject({ id: "shift", downtime: { id: "weather" } });
  expect(queue.currentShift("boris")).toBeNull();
  await queue.queueShiftOps("anna", () => [end]);
  expect(queue.currentShift("anna")).toBeNull();
  // Whoever starts next on this machine goes on from there.
  const hoursAt = (machine: string) => waitingHours(queue.outbox.pending(), machine);
  // The waiting end mark gives its reading of 110; a machine without waiting marks gives 0.
  expect([hoursAt("machine"), hoursAt("other")]).toEqual([110, 0]);
  // Forgets whatever was tried while offline, so the order checked below is that of one flush.
  calls = [];
  answer = (_, { idempotencyKey }) => (idempotencyKey ? null : []);
  await queue.outbox.flush();
  expect(calls.map((path) => path.split("/").at(-1))).toEqual(["shifts", "downtimes", "end"]);
});

test("an app that ended before it could move the shift catches up", async () => {
  const queue = shiftQueue(phone);
  for (const mark of [start, weather]) await queue.queueShiftOps("anna", () => [mark]);
  // The marks are still in their own file, as if the app had ended between writing the marks and
  // writing the shift.
  await removeFile(thisPhone.files.documentFile("current-shift.json"));
  const next = shiftQueue(phone);
  await next.start();
  expect(next.currentShift("anna")).toEqual(queue.currentShift("anna"));
  // Starting once more, over files that have already caught up, must not count the marks a second
  // time.
  const later = shiftQueue(phone);
  await later.start();
  expect(later.currentShift("anna")?.downtimeMinutes).toBe(0);
});

test("a mark that the server holds counts as sent", async () => {
  // The server has the shift but not its downtime, so the refused start counts as sent and only
  // the downtime stays refused.
  answer = refusing([{ id: "shift", endedAt: null, downtimes: [] }]);
  const queue = shiftQueue(phone);
  for (const mark of [start, weather]) await queue.queueShiftOps("anna", () => [mark]);
  await queue.outbox.flush();
  expect(queue.outbox.refused().map(({ kind }) => kind)).toEqual(["downtime"]);
});

test("a mark that somebody else said yes to goes until the server has it, and what it has taken goes once", async () => {
  const now = new Date().toISOString();
  const marks = [
    { ...start, startedAt: now },
    { ...weather, startedAt: now },
    { ...end, endedAt: now },
  ];
  const queue = shiftQueue(phone);
  for (const mark of marks) await queue.queueShiftOps("anna", () => [mark]);
  const held: Partial<ShiftReport>[] = [];
  // Plays one flush and returns how many marks still wait: writes get said, reads get what shows
  // returns. Since held is read at the time of the call, changing it between flushes changes what
  // the server lists.
  const left = async (said: unknown, shows: () => unknown = () => held) => {
    answer = (_, { idempotencyKey }) => (idempotencyKey ? said : shows());
    await queue.outbox.flush();
    return queue.outbox.pending().length;
  };
  const maintenance = { status: "maintenance" };
  // A strange answer to the write doesn't remove a mark, nor does a strange answer to the read
  // that should confirm it, so all three stay.
  expect([await left(maintenance), await left({}, () => maintenance)]).toEqual([3, 3]);
  expect(await left({}, () => undefined)).toBe(3);
  // From here the server's list gains one mark before each flush, and the count falls from 3 to 2,
  // 1 and 0. The first two writes still get a strange answer, so it is the list that settles them.
  held.push({ id: "shift", endedAt: null, downtimes: [] });
  expect(await left(maintenance)).toBe(2);
  held[0]!.downtimes = [{ id: "weather" } as ShiftReport["downtimes"][number]];
  expect(await left({ ok: true })).toBe(1);
  held[0]!.endedAt = now;
  expect(await left(null)).toBe(0);

  // The server may list no shift from long ago.
  held.pop();
  // The list is empty again, yet the mark goes: null in reply to the write is enough here.
  await queue.queueShiftOps("anna", () => [start]);
  expect(await left(null)).toBe(0);
});

// Each row alters a weather downtime that began in the morning and still runs; left is how many
// marks wait afterwards. The resume at noon stays only while such a downtime, begun before it,
// goes on.
test.each<[string, Partial<ShiftReport["downtimes"][number]>, left: number]>([
  ["still runs", {}, 1],
  ["has ended", { endedAt: evening }, 0],
  ["began after it", { startedAt: evening }, 0],
  ["is a repair", { category: "REPAIR" }, 0],
  ["is none of the operator's", { category: "PARTS" as "REPAIR" }, 0],
])("work that goes on, after somebody else's yes, while a downtime %s", async (_, more, left) => {
  const queue = shiftQueue(phone);
  const downtimes = [{ id: "weather", category: "WEATHER", startedAt: morning, endedAt: null, ...more }];
  // The empty object given to the write confirms nothing, so the listed downtimes decide.
  answer = (_, { idempotencyKey }) => (idempotencyKey ? {} : [{ id: "shift", endedAt: null, downtimes }]);
  await queue.queueShiftOps("anna", () => [{ kind: "resume", shiftId: "shift", endedAt: noon }]);
  await queue.outbox.flush();
  expect(queue.outbox.pending()).toHaveLength(left);
});

test("with a deleted start goes the whole shift", async () => {
  // Refuses the writes and lists no shift, so the start can't count as sent.
  answer = refusing([]);
  const queue = shiftQueue(phone);
  for (const mark of [start, weather]) await queue.queueShiftOps("anna", () => [mark]);
  await queue.outbox.flush();
  // A refusal alone doesn't end the shift on the phone; removing the refused marks does, and the
  // downtime isn't left behind.
  expect(queue.currentShift("anna")?.id).toBe("shift");
  queue.removeMarks(queue.outbox.refused());
  expect([queue.currentShift("anna"), queue.outbox.refused()]).toEqual([null, []]);
});

test("a phone that knows of no shift takes over the one on the server", async () => {
  const downtimes = [
    { id: "repair", category: "REPAIR", startedAt: noon, endedAt: null, minutes: 5 },
    { id: "weather", category: "WEATHER", startedAt: noon, endedAt: null, minutes: 5 },
    { id: "service", category: "MAINTENANCE", startedAt: morning, endedAt: noon, minutes: 20 },
  ];
  const equipment = { id: "machine", inventoryNumber: "ЭК-1", model: "PC300" };
  answer = () => [
    { id: "shift", equipment, site: null, startedAt: morning, endedAt: null, hoursStart: 1, downtimes },
  ];
  const queue = shiftQueue(phone);
  const shown = answer;
  // The first reply is an object where a list is expected. It must neither throw nor keep the next
  // sendNow from taking the shift over.
  answer = () => ({});
  await queue.sendNow();
  answer = shown;
  await queue.sendNow();
  // The repair is open and comes first, yet the weather becomes the current downtime. The 20
  // minutes are those of the ended service; the 5 of each open downtime aren't added.
  expect(queue.currentShift("anna")).toMatchObject({
    machine: "ЭК-1 · PC300",
    downtime: { id: "weather" },
    downtimeMinutes: 20,
  });
});

const report = { equipmentId: "machine", machine: "ЭК-1 · PC300", machineDown: true };
const photo = { uri: "photo.jpg", mimeType: "image/jpeg" };

test("however many reports wait, none is pushed out", async () => {
  const { outbox, queueReport } = reportQueue(phone);
  // Makes 41 reports, one from another user ahead of 40 from the same one. The full number must
  // hold in the first queue and in one that starts from the files.
  const users = ["boris", ...Array.from({ length: 40 }, () => "anna")];
  for (const [n, userId] of users.entries())
    await queueReport({ ...report, id: `${n}`, userId, description: "Течь", photos: [] });
  const next = reportQueue(phone);
  await next.outbox.start();
  expect([outbox, next.outbox].map((kept) => kept.pending().length)).toEqual([41, 41]);
});

test("what the server has made of an inspection is not reported again", async () => {
  const { outbox, queueReport } = reportQueue(phone);
  // The server already lists a fresh report «Течь» for this machine. Of the two queued below only
  // «Свет» is sent, which makes one call and leaves none pending.
  const held = { equipment: { inventoryNumber: "ЭК-1" }, createdAt: new Date().toISOString() };
  answer = (_, { idempotencyKey }) => (idempotencyKey ? null : [{ ...held, description: "Течь" }]);
  const inspectedAt = new Date().toISOString();
  for (const description of ["Течь", "Свет"])
    await queueReport({ ...report, id: description, userId: "anna", description, inspectedAt, photos: [] });
  await outbox.flush();
  expect([calls.length, outbox.pending()]).toEqual([1, []]);
});

test("whatever fails, what was marked and reported arrives once and in order", async () => {
  // The phone here is the one surviveFaults passes in and hides the one above, so answer and calls
  // play no part.
  await surviveFaults((phone) => {
    const queue = shiftQueue(phone);
    // The kept marks are copies of end that differ in their note, which tells one from another.
    const keep = (user: string, note: string) => queue.queueShiftOps(user, () => [{ ...end, note, photo }]);
    return { outbox: queue.outbox, keep };
  });
  await surviveFaults((phone) => {
    const { outbox, queueReport } = reportQueue(phone);
    // The description doubles as the id, so reports with different texts are different entries.
    const keep = (userId: string, description: string) =>
      queueReport({ ...report, id: description, userId, description, photos: [photo] });
    return { outbox, keep };
  });
});
