import * as Notifications from "expo-notifications";
import { Platform } from "react-native";
import type {
  NotificationButton,
  NotificationChannel,
  NotificationTap,
  PhoneNotification,
} from "./notificationType";

/** Whether this is a phone and not an emulator. */
export function isRealPhone(): boolean {
  const { Fingerprint = "", Model = "" } = Platform.constants as { Fingerprint?: string; Model?: string };
  return !/sdk_gphone|google_sdk|emulator|android sdk/i.test(`${Fingerprint} ${Model}`);
}

export const mayNotify = async () => (await Notifications.getPermissionsAsync()).granted;
/** Asks the user. */
export const allowNotifications = async () => (await Notifications.requestPermissionsAsync()).granted;

/** Creates the channel, or brings its settings up to date. */
export async function setChannel({ id, name, vibration, light }: NotificationChannel): Promise<void> {
  await Notifications.setNotificationChannelAsync(id, {
    name,
    importance: Notifications.AndroidImportance.HIGH,
    vibrationPattern: vibration,
    lightColor: light,
  });
}

/** Names the buttons of a category. Each of them opens the app. */
export async function setButtons(category: string, buttons: readonly NotificationButton[]): Promise<void> {
  await Notifications.setNotificationCategoryAsync(
    category,
    buttons.map(({ id, title }) => ({
      identifier: id,
      buttonTitle: title,
      options: { opensAppToForeground: true },
    })),
  );
}

export async function showNotification(shown: PhoneNotification, channelId: string): Promise<void> {
  const { title, body, data, badge, category } = shown;
  showInFront();
  await Notifications.scheduleNotificationAsync({
    content: { title, body, data: { ...data }, badge, sound: true, categoryIdentifier: category },
    trigger: { channelId },
  });
}

/** Takes away all that the app has shown. */
export const clearNotifications = (): Promise<void> => Notifications.dismissAllNotificationsAsync();

/** A notification that comes while the app is in front shows all the same. */
function showInFront(): void {
  Notifications.setNotificationHandler({
    handleNotification: async () => ({
      shouldShowBanner: true,
      shouldShowList: true,
      shouldPlaySound: true,
      shouldSetBadge: false,
    }),
  });
}

/** Calls back when a notification comes while the app runs; gives the function that ends it. */
export function onNotification(listener: () => void): () => void {
  showInFront();
  const subscription = Notifications.addNotificationReceivedListener(() => listener());
  return () => subscription.remove();
}

/** The tap that opened the app. The phone may tell of it once more when somebody begins to listen. */
let opening: string | undefined;

const idOf = ({ actionIdentifier, notification }: Notifications.NotificationResponse) =>
  `${notification.request.identifier} ${actionIdentifier}`;

export function onNotificationTap(listener: (tap: NotificationTap) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
    if (idOf(response) === opening) return;
    settle(response);
    listener(tapOf(response));
  });
  return () => subscription.remove();
}

/** Gives the tap that opened the app, once. */
export function takeOpeningTap(): NotificationTap | null {
  const response = Notifications.getLastNotificationResponse();
  if (!response) return null;
  settle(response);
  opening = idOf(response);
  return tapOf(response);
}

/**
 * What has been acted upon must not open the app's next screen tree again. Only a tap takes a notification away; one
 * whose button was pressed would stay and offer it once more.
 */
function settle({ notification }: Notifications.NotificationResponse): void {
  Notifications.clearLastNotificationResponse();
  Notifications.dismissNotificationAsync(notification.request.identifier).catch(() => {});
}

function tapOf({ actionIdentifier, notification }: Notifications.NotificationResponse): NotificationTap {
  const isWhole = actionIdentifier === Notifications.DEFAULT_ACTION_IDENTIFIER;
  return { button: isWhole ? null : actionIdentifier, data: notification.request.content.data };
}
