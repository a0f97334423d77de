/*
 * Runs the notification checks against a phone, disk and secret store held in memory, with a
 * `fetch` that answers from `feed` and notes each path in `asked`. Most tests start the checks
 * first, which stores 08:00 as `since`, then put items into the feed and check at a later time.
 * What was shown is read from `phone.shown`. The import of `./notifyTask` is there for its effect:
 * it defines the task that the background test runs.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { started } from "@/device/backgroundTask.memory";
import { files } from "@/device/disk.memory";
import { phone } from "@/device/notifications.memory";
import { secrets } from "@/device/secrets.memory";
import type { NotificationItem } from "@/model/notifications/notifications";
import {
  checkNotifications,
  lastBackgroundCheck,
  NOTIFY_TASK,
  notifyChecksStale,
  startNotificationChecks,
  stopNotificationChecks,
} from "./notifyCheck";
import "./notifyTask";
import { noteServerTime } from "./serverClock";

const START = new Date("2026-06-10T08:00:00Z");
const later = (minutes: number) => new Date(START.getTime() + minutes * 60_000);

const item = (minutes: number, more: Partial<NotificationItem> = {}): NotificationItem => ({
  id: `n${minutes}`,
  code: "N1",
  title: `Заявка ${minutes}`,
  body: "",
  createdAt: later(minutes).toISOString(),
  readAt: null,
  ...more,
});

let feed: { items: NotificationItem[]; unreadCount: number } | null;
let asked: string[];
beforeEach(() => {
  // Only `Date` is faked: timers go on for real, so no test has to move them by hand.
  vi.useFakeTimers({ now: START, toFake: ["Date"] });
  // `markNotificationsSeen` takes `since` from the server's clock, so that has to stand at the
  // start too.
  noteServerTime(new Response(null, { headers: { Date: START.toUTCString() } }));
  [feed, asked] = [{ items: [], unreadCount: 0 }, []];
  files.clear();
  started.clear();
  secrets.clear();
  secrets.set("kalvor.refresh", "token");
  phone.shown = [];
  vi.stubGlobal("fetch", async (url: string) => {
    asked.push(url.replace(/^.*\/v1/, ""));
    // A feed of null fails as `fetch` does without a connection.
    if (!feed) throw new TypeError("fetch failed");
    return Response.json(feed, { headers: { Date: START.toUTCString() } });
  });
});

const titles = () => phone.shown.map(({ title }) => title);

test("what came since the app was open is shown: three, and a summary of the rest", async () => {
  await startNotificationChecks();
  // All five are later than 08:00 and come unsorted. The oldest three are shown and one summary
  // counts the other two, which makes four notices. `since` then moves to 08:05, so the next check
  // finds nothing.
  feed = { items: [5, 3, 1, 4, 2].map((minutes) => item(minutes, { requestId: "7" })), unreadCount: 5 };
  expect(await checkNotifications(later(6))).toBe(4);
  expect(titles()).toEqual(["Заявка 1", "Заявка 2", "Заявка 3", "И ещё 2 уведомл. в КАЛВОР"]);
  expect(phone.shown[0]).toMatchObject({ badge: 5, category: "kalvor-assignment", data: { requestId: "7" } });
  // The summary stands for several notifications, so it carries no request to open.
  expect(phone.shown[3]).toMatchObject({ data: {} });
  expect(await checkNotifications(later(7))).toBe(0);
  expect(asked).toEqual(["/notifications?permission=granted", "/notifications?permission=granted"]);
});

test("two checks at once show everything once", async () => {
  await startNotificationChecks();
  feed = { items: [item(1)], unreadCount: 1 };
  // The second check waits for the first, which has stored 08:01 as `since` by then, so the same
  // item is no longer new.
  await Promise.all([checkNotifications(later(2)), checkNotifications(later(2), true)]);
  expect(titles()).toEqual(["Заявка 1"]);
});

// The last case lies exactly on `since`: only what was created later counts as new.
test.each<[string, Partial<NotificationItem>]>([
  ["read", { readAt: START.toISOString() }],
  ["held back for the digest", { digestDeferred: true }],
  ["without a text", { body: undefined as unknown as string }],
  ["older than the last look", { createdAt: START.toISOString() }],
])("what is %s stays away", async (_, more) => {
  await startNotificationChecks();
  feed = { items: [item(1, more)], unreadCount: 0 };
  expect(await checkNotifications(later(2))).toBe(0);
});

test("without a sign-in nothing is asked", async () => {
  secrets.clear();
  expect(await checkNotifications()).toBeNull();
  expect(asked).toEqual([]);
});

test("the system's run counts only when it reached the server", async () => {
  await startNotificationChecks();
  const run = started.get(NOTIFY_TASK)!;
  feed = null;
  // The time of the background run is written after the check, so a failed check leaves none
  // behind.
  await expect(run()).rejects.toThrow();
  expect(await lastBackgroundCheck()).toBeNull();
  expect(await notifyChecksStale(later(25 * 60))).toBe(true);
  feed = { items: [], unreadCount: 0 };
  await run();
  expect(asked.at(-1)).toBe("/notifications?permission=granted&background=1");
  expect(await lastBackgroundCheck()).toEqual(START);
});

test("nothing of the checks is left after the sign-out", async () => {
  await startNotificationChecks();
  feed = { items: [item(1)], unreadCount: 1 };
  await checkNotifications(later(2));
  await stopNotificationChecks();
  expect([started.size, files.size, phone.shown]).toEqual([0, 0, []]);
  // The state file went with the sign-out, and `startedAt` with it: with no start to count from,
  // even 25 hours are not too long.
  expect(await notifyChecksStale(later(25 * 60))).toBe(false);
});

test("a phone whose clock runs ahead hides nothing new", async () => {
  // The phone says 09:00 while the server says 08:00. A `since` taken from the phone would hide
  // the item of 08:01.
  vi.setSystemTime(later(60));
  await checkNotifications();
  await startNotificationChecks();
  feed = { items: [item(1)], unreadCount: 1 };
  expect(await checkNotifications()).toBe(1);
});
