export interface PhoneNotification {
  title: string;
  body: string;
  /** Given back with a tap. */
  data: object;
  /** The number on the app's icon. */
  badge?: number;
  /** Which buttons it has. */
  category?: string;
}

export interface NotificationButton {
  id: string;
  title: string;
}

/** A tap on a notification, or on one of its buttons. */
export interface NotificationTap {
  button: string | null;
  data: unknown;
}

export interface NotificationChannel {
  id: string;
  name: string;
  vibration: number[];
  light: string;
}
