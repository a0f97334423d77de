import { allowNotifications, isRealPhone, mayNotify, setButtons, setChannel } from "@/device/notifications";
import { rustorePush } from "@/device/rustorePush";
import { NOTIFICATION_CATEGORIES } from "@/model/notifications/notifications";
import { api } from "./api";
import { at } from "./at";

export const NOTIFICATION_CHANNEL = "default";

export const ensureNotificationChannel = (): Promise<void> =>
  setChannel({
    id: NOTIFICATION_CHANNEL,
    name: "Заявки",
    vibration: [0, 250, 250, 250],
    light: "#F07A20",
  });

export async function ensureNotificationCategories(): Promise<void> {
  for (const [category, buttons] of Object.entries(NOTIFICATION_CATEGORIES)) {
    await setButtons(category, buttons);
  }
}

/** "unavailable": the build has pushes, but they don't reach this phone. */
export type RustorePushState = "off" | "unavailable" | "connected";

interface PushFacts {
  module: boolean;
  configured: boolean;
  available: boolean;
  registered: boolean;
}

export function rustorePushStateFor({
  module,
  configured,
  available,
  registered,
}: PushFacts): RustorePushState {
  if (!module || !configured) return "off";
  return available && registered ? "connected" : "unavailable";
}

/** `round` counts sign-outs: a registration that one has overtaken changes nothing any more. */
const held = { state: "off" as RustorePushState, accepted: null as string | null, round: 0 };

export const rustorePushState = (): RustorePushState => held.state;

let leaving = Promise.resolve();

/** Lets notifications reach the user: asks for the permission, and gives the server the phone's push token. */
export async function registerForPush(): Promise<void> {
  if (!isRealPhone()) return;
  // The user may take his time over the system's question.
  const { round } = held;
  // The last user's token would be deleted under this one.
  await leaving;
  if (!(await mayNotify()) && !(await allowNotifications())) return;
  await ensureNotificationChannel();
  await registerRustorePush(round).catch(() => {});
}

export async function registerRustorePush(round = held.round): Promise<void> {
  const push = rustorePush();
  const configured = push?.isConfigured() ?? false;
  const available = !!push && configured && (await push.isAvailable().catch(() => false));
  let registered = false;
  if (round !== held.round) return;
  if (available) {
    registered = await push
      .getToken()
      .then((token) => sendToken(token, round))
      .catch(() => false);
    await ensureNotificationChannel()
      .then(ensureNotificationCategories)
      .catch(() => {});
  }
  if (round !== held.round) return;
  held.state = rustorePushStateFor({ module: push !== null, configured, available, registered });
}

async function sendToken(token: string, round: number): Promise<boolean> {
  if (round !== held.round) return false;
  await api(at("me", "push-token"), { method: "POST", body: { provider: "RUSTORE", token } });
  if (round === held.round) held.accepted = token;
  return true;
}

/**
 * Runs before the sign-out, as the user who leaves, or without the server once it has ended his sign-in. It never fails.
 */
export function unregisterFromPush(tellServer = true): Promise<void> {
  leaving = unregisterRustorePush(tellServer).catch(() => {});
  return leaving;
}

export async function unregisterRustorePush(tellServer = true): Promise<void> {
  const push = rustorePush();
  if (!push) return;
  const token = held.accepted;
  Object.assign(held, { accepted: null, state: "off", round: held.round + 1 });
  if (tellServer) await api(at("me", "push-token"), { method: "DELETE", query: { token } }).catch(() => {});
  push.clearShown();
  await push.deleteToken().catch(() => {});
}

/** Calls back at each push message, and tells the server when the phone's token changes. */
export function watchRustorePush(onMessage: () => void): () => void {
  const push = rustorePush();
  if (!push) return () => {};
  const messages = push.addListener("onMessage", () => onMessage());
  const tokens = push.addListener("onNewToken", ({ token }) => {
    if (held.accepted !== null && held.accepted !== token) sendToken(token, held.round).catch(() => {});
  });
  return () => {
    messages.remove();
    tokens.remove();
  };
}

/** What the push service has put on the screen already. */
export function pushedNotificationIds(): Set<string> {
  try {
    return new Set(rustorePush()?.shownIds());
  } catch {
    return new Set();
  }
}
