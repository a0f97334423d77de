/*
 * Draws notifications as cards in a corner of the page and reports taps on them. Showing one looks
 * up the buttons of its category, adds the card to a shade that is made on first need, and then
 * tells the listeners; a tap removes the card and passes its data on. Buttons and listeners live
 * in module-wide collections, so setButtons must come before the notification that uses them.
 */
import type { NotificationButton, NotificationTap, PhoneNotification } from "./notificationType";

// The browser build draws what a phone would show in its notification shade.

const buttonsOf = new Map<string, readonly NotificationButton[]>();
const onShown = new Set<() => void>();
const onTapped = new Set<(tap: NotificationTap) => void>();

export const isRealPhone = () => true;
export const mayNotify = async () => true;
export const allowNotifications = async () => true;
export async function setChannel(): Promise<void> {}

export async function setButtons(category: string, buttons: readonly NotificationButton[]): Promise<void> {
  buttonsOf.set(category, buttons);
}

export async function showNotification({ title, body, data, category }: PhoneNotification): Promise<void> {
  const card = document.createElement("section");
  card.setAttribute("aria-label", title);
  card.style.cssText =
    "padding:12px 16px;border-radius:16px;background:#fff;color:#111;box-shadow:0 2px 12px #0008";
  const tap = (label: string, button: string | null, style: string) => {
    const element = document.createElement("button");
    element.textContent = label;
    element.style.cssText = `min-height:48px;border:0;background:none;font:16px/1.4 sans-serif;${style}`;
    // The card goes first, so it is gone even if a listener throws.
    element.onclick = () => {
      card.remove();
      for (const listener of onTapped) listener({ button, data });
    };
    card.append(element);
  };
  // The text itself is a button with a null id, which means a tap on the whole notification;
  // pre-line keeps the break between title and body.
  tap(`${title}\n${body}`, null, "width:100%;text-align:left;white-space:pre-line;color:#111");
  for (const { id, title: label } of buttonsOf.get(category ?? "") ?? []) tap(label, id, "color:#b4500a");
  shade().append(card);
  for (const listener of onShown) listener();
}

/**
 * Removes the shade with all its cards; the next notification finds none and builds it again.
 */
export const clearNotifications = async (): Promise<void> => knownShade()?.remove();

const knownShade = () => document.getElementById("notification-shade");

function shade(): HTMLElement {
  const known = knownShade();
  if (known) return known;
  const made = document.createElement("aside");
  made.id = "notification-shade";
  made.setAttribute("aria-label", "Уведомления телефона");
  made.style.cssText =
    "position:fixed;z-index:9;inset:8px 8px auto;display:grid;gap:8px;max-height:60vh;overflow:auto";
  document.body.append(made);
  return made;
}

/**
 * A set holds a function once: if the same one is added twice, the first function given back ends
 * both.
 */
function listen<Listener>(all: Set<Listener>, listener: Listener): () => void {
  all.add(listener);
  return () => void all.delete(listener);
}

export const onNotification = (listener: () => void) => listen(onShown, listener);
export const onNotificationTap = (listener: (tap: NotificationTap) => void) => listen(onTapped, listener);
/** A page that is opened anew has no notification behind it. */
export const takeOpeningTap = (): NotificationTap | null => null;
