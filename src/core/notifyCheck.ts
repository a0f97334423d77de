import { startTask, stopTask } from "@/device/backgroundTask";
import { documentFile, readJson, removeFile, writeText } from "@/device/files";
import { inOrder } from "@/device/inOrder";
import { clearNotifications, mayNotify, showNotification } from "@/device/notifications";
import type { PhoneNotification } from "@/device/notificationType";
import {
  type NotificationItem,
  notificationCategory,
  notificationData,
} from "@/model/notifications/notifications";
import { isNotifyCheckStale } from "@/model/staff/phoneChecks";
import { api } from "./api";
import { at } from "./at";
import { pickToShow } from "./notifyRules";
import {
  ensureNotificationCategories,
  ensureNotificationChannel,
  NOTIFICATION_CHANNEL,
  pushedNotificationIds,
} from "./push";
import { serverNow } from "./serverClock";
import { readRefreshToken, watchSignIn } from "./tokens";

export const NOTIFY_TASK = "kalvor-notify-check";
const LEAST_MINUTES = 15;

interface NotificationFeed {
  items: NotificationItem[];
  unreadCount: number;
}

/** What is kept between the checks, as ISO instants. */
interface NotifyCheckState {
  /** What was created until then is never shown. */
  since: string | null;
  /** The last background run that succeeded. */
  backgroundAt: string | null;
  startedAt: string | null;
}

const stateFile = () => documentFile("notify-check.json");
const inState = inOrder();

async function readState(): Promise<NotifyCheckState> {
  const stored = ((await readJson(stateFile())) ?? {}) as Record<string, unknown>;
  const text = (value: unknown) => (typeof value === "string" ? value : null);
  return {
    since: text(stored.since),
    backgroundAt: text(stored.backgroundAt),
    startedAt: text(stored.startedAt),
  };
}

const updateState = (change: Partial<NotifyCheckState>): Promise<void> =>
  inState(async () => writeText(stateFile(), JSON.stringify({ ...(await readState()), ...change })));

const inCheck = inOrder();

/**
 * Shows what neither a push nor the open app has put before the user. Gives the number of notifications shown, or null
 * when nobody is signed in. Two checks at once would show the same things twice, so they wait for each other.
 */
export const checkNotifications = (now?: Date, background = false): Promise<number | null> =>
  inCheck(() => check(now, background));

async function check(now: Date | undefined, background: boolean): Promise<number | null> {
  const isStillIn = watchSignIn();
  if (!(await readRefreshToken())) return null;
  const permission = (await mayNotify()) ? "granted" : "denied";
  const feed = await api<NotificationFeed>(at("notifications"), {
    query: { permission, background: background ? "1" : undefined },
  });
  const { since: seen } = await readState();
  // What the server sent is for the user who has left meanwhile.
  if (!isStillIn()) return null;
  const items = feed.items.filter((item) => isReadable(item) && !item.digestDeferred);
  const { show, more, since } = pickToShow(items, seen, now ?? serverNow(), pushedNotificationIds());
  const badge = feed.unreadCount > 0 ? feed.unreadCount : undefined;
  if (show.length > 0) {
    await ensureNotificationChannel();
    await ensureNotificationCategories();
  }
  const notices = [...show.map(noticeOf), ...(more > 0 ? [summaryOf(more)] : [])];
  for (const notice of notices) {
    await showNotification({ ...notice, badge }, NOTIFICATION_CHANNEL);
    if (!isStillIn()) {
      // It came too late to be cleared with the others.
      await clearNotifications();
      return null;
    }
  }
  await updateState({ since });
  return notices.length;
}

/** The phone would refuse any other, and with it all that comes after. */
const isReadable = (item: NotificationItem | null): item is NotificationItem =>
  [item?.title, item?.body].every((text) => typeof text === "string") &&
  !Number.isNaN(Date.parse(item?.createdAt ?? ""));

function noticeOf(item: NotificationItem): PhoneNotification {
  const { id, code, title, body, requestId, partQuoteId } = item;
  const data = { ...notificationData(item), id, ...(partQuoteId && { partQuoteId }) };
  return { title, body, data, category: notificationCategory(code, requestId) };
}

const summaryOf = (more: number): PhoneNotification => ({
  title: `И ещё ${more} уведомл. в КАЛВОР`,
  body: "Откройте приложение — колокольчик на главной",
  data: {},
});

/** What the system runs from time to time, also while the app is closed. */
export async function runBackgroundCheck(): Promise<void> {
  await checkNotifications(undefined, true);
  await updateState({ backgroundAt: new Date().toISOString() });
}

/**
 * What the user could see in the open app is not shown afterwards. By the server's clock, like all that it creates: a
 * phone that runs ahead would hide what comes next.
 */
export async function markNotificationsSeen(now = serverNow()): Promise<void> {
  if (await readRefreshToken()) await updateState({ since: now.toISOString() });
}

/** Nobody waits for the start, so a quick sign-out must not overtake it. */
const inSignIns = inOrder();

export const startNotificationChecks = (): Promise<void> =>
  inSignIns(async () => {
    await markNotificationsSeen();
    if (!(await readState()).startedAt) await updateState({ startedAt: new Date().toISOString() });
    await startTask(NOTIFY_TASK, LEAST_MINUTES);
  });

export const stopNotificationChecks = (): Promise<void> =>
  inSignIns(async () => {
    // The next user of the phone must neither read what was meant for this one nor accept it.
    await clearNotifications().catch(() => {});
    await stopTask(NOTIFY_TASK).finally(() => inState(() => removeFile(stateFile())));
  });

const instant = (text: string | null) => (text === null ? null : new Date(text));

/** Whether the phone has not let the checks run for more than a day. */
export async function notifyChecksStale(now = new Date()): Promise<boolean> {
  const { backgroundAt, startedAt } = await readState();
  return isNotifyCheckStale(instant(backgroundAt), instant(startedAt), now);
}

export const lastBackgroundCheck = async (): Promise<Date | null> =>
  instant((await readState()).backgroundAt);
