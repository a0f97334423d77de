/*
 * Replaces the phone's notifications by one shared object: a test sets there what is allowed, and
 * reads there how often permission was asked for and what was shown.
 */
import type { NotificationButton, NotificationTap, PhoneNotification } from "./notificationType";

/** The phone of a test: what its user allows, and what it has shown. */
export const phone = { allowed: true, isReal: true, asked: 0, shown: [] as PhoneNotification[] };

export const isRealPhone = () => phone.isReal;
export const mayNotify = async () => phone.allowed;
export async function allowNotifications(): Promise<boolean> {
  phone.asked += 1;
  return phone.allowed;
}
export async function setChannel(): Promise<void> {}
export async function setButtons(_category: string, _buttons: readonly NotificationButton[]): Promise<void> {}
export const showNotification = async (shown: PhoneNotification) => void phone.shown.push(shown);
export async function clearNotifications(): Promise<void> {
  // A new array, so a list taken from phone earlier keeps its entries.
  phone.shown = [];
}
export const onNotification = (_listener: () => void) => () => {};
/**
 * The listener is not kept: no tap ever reaches it.
 */
export const onNotificationTap = (_listener: (tap: NotificationTap) => void) => () => {};
export const takeOpeningTap = (): NotificationTap | null => null;
