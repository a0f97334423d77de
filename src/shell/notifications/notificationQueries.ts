import { at } from "@/core/at";
import { read } from "@/core/read";
import type { NotificationCode, NotificationItem } from "@/model/notifications/notifications";

export interface NotificationSettingItem {
  code: NotificationCode;
  label: string;
  hint: string;
  muted: boolean;
}

export interface NotificationSettings {
  items: NotificationSettingItem[];
  /** An hour of the organisation's day; without it no digest is sent. */
  shiftDigestHour?: number | null;
}

/** What of a shift could wait until its end. */
export interface ShiftDigest {
  summary: { createdAt: string } | null;
  items: NotificationItem[];
}

export const SETTINGS_PATH = at("notifications", "settings");
export const notificationSettings = () =>
  read<NotificationSettings>(["notifications", "settings"], SETTINGS_PATH);

/** Without an id the latest one. */
export const shiftDigest = (id?: string) =>
  read<ShiftDigest>(
    ["notifications", "shift-digest", id],
    id ? at("notifications", "shift-digest", id) : at("notifications", "shift-digest"),
  );
