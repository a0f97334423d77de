import { compareVersions, LEGACY_APP_VERSION } from "../server/appVersions";
import { plural } from "../text/texts";

/** A phone looks for new notifications in the background. After so many minutes without a look it is late. */
export const CHECK_LATE_MINUTES = 60;
/** After so many hours the phone evidently does not let the app look. */
export const NOTIFY_STALE_HOURS = 24;
export const IPHONE_SEEN_DAYS = 30;

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

/** How long ago a phone last looked for notifications. */
export function checkAgeLabel(at: Date | null, now = new Date()): { text: string; late: boolean } {
  if (!at) return { text: "ещё не было", late: false };
  const minutes = Math.max(0, Math.floor((now.getTime() - at.getTime()) / MINUTE_MS));
  return { text: ageText(minutes), late: minutes > CHECK_LATE_MINUTES };
}

function ageText(minutes: number): string {
  if (minutes < 1) return "только что";
  if (minutes < 60) return `${minutes} ${plural(minutes, "минуту", "минуты", "минут")} назад`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `${hours} ${plural(hours, "час", "часа", "часов")} назад`;
  const days = Math.floor(hours / 24);
  return `${days} ${plural(days, "день", "дня", "дней")} назад`;
}

/** Whether the checks have started and yet none has run for more than a day. */
export function isNotifyCheckStale(
  backgroundAt: Date | null,
  startedAt: Date | null,
  now = new Date(),
): boolean {
  const since = backgroundAt ?? startedAt;
  return since !== null && now.getTime() - since.getTime() > NOTIFY_STALE_HOURS * HOUR_MS;
}

interface StaffPhone {
  appVersion: string | null;
  role: string;
  notifyDenied: boolean;
  notifyCheckedAt: Date | null;
}

/** Why notifications may not reach a member of the staff. */
export function phoneProblems(phone: StaffPhone, latest: string | null, now = new Date()): string[] {
  const { appVersion, role, notifyDenied, notifyCheckedAt } = phone;
  if (!appVersion) return ["ENGINEER", "OPERATOR"].includes(role) ? ["не входил из приложения"] : [];
  const isOld =
    appVersion === LEGACY_APP_VERSION || (latest !== null && compareVersions(appVersion, latest) < 0);
  return [
    isOld && `версия ${appVersion}${latest ? `, есть ${latest}` : ""}`,
    notifyDenied && "уведомления запрещены в настройках телефона",
    !notifyCheckedAt && "фоновой проверки не было",
    isNotifyCheckStale(notifyCheckedAt, null, now) &&
      `фоновая проверка ${checkAgeLabel(notifyCheckedAt, now).text}`,
  ].filter((problem) => problem !== false);
}

/** Since when a visit from an iPhone still counts. */
export const iphoneSeenSince = (now = new Date()): Date =>
  new Date(now.getTime() - IPHONE_SEEN_DAYS * 24 * HOUR_MS);
