import { ROLE_LABELS, type Role } from "@/model/company/companies";
import { isOutdatedVersion } from "@/model/server/appVersions";
import { checkAgeLabel } from "@/model/staff/phoneChecks";
import type { StaffUser } from "@/model/staff/userBodies";
import { dots, plural } from "@/model/text/texts";
import { formatDate, formatDateTime } from "@/model/time/dates";
import type { Palette } from "@/ui/palettes";

/** None: he has never signed in from the app. */
export function appState(
  appVersion: string | null | undefined,
  latest: string | undefined,
): "none" | "outdated" | "current" {
  if (!appVersion) return "none";
  return latest && isOutdatedVersion(appVersion, latest) ? "outdated" : "current";
}

/** How many should be asked to update the app. Administrators see to their own. */
export function outdatedStaff(users: readonly StaffUser[], latest: string | undefined): number {
  return users.filter(
    ({ isActive, role, appVersion }) =>
      isActive && role !== "ADMIN" && appState(appVersion, latest) === "outdated",
  ).length;
}

export const roleLabel = (role: Role): string => ROLE_LABELS[role] ?? role;

/** The active first, among them the engineers. */
export function inStaffOrder(users: readonly StaffUser[]): StaffUser[] {
  const rank = ({ isActive, role }: StaffUser) => (isActive ? 0 : 2) + (role === "ENGINEER" ? 0 : 1);
  return [...users].sort((a, b) => rank(a) - rank(b) || a.fullName.localeCompare(b.fullName, "ru"));
}

/** What the staff list says of one user below his name. */
export function staffSubtitle(user: StaffUser, latest: string | undefined): string {
  const { role, isActive, anonymizedAt, phone, appVersion } = user;
  const state = isActive && appState(appVersion, latest);
  return dots(
    roleLabel(role),
    anonymizedAt ? `обезличен ${formatDate(anonymizedAt)}` : !isActive && "заблокирован",
    !anonymizedAt && phone,
    state === "none" && role === "ENGINEER" && "приложение не установлено",
    state === "outdated" && `приложение ${appVersion} — устарело`,
  );
}

interface CardRow {
  label: string;
  value: string;
  tone?: keyof Palette;
}

/** A user's phone as his card sees it. */
function phoneState(user: StaffUser, latest: string | undefined, now: Date) {
  const { role, appVersion, notifyCheckedAt } = user;
  const app = appState(appVersion, latest);
  // Only engineers depend on the phone's looking for new requests by itself.
  const isChecked = role === "ENGINEER" && app !== "none";
  const check = isChecked ? checkAgeLabel(notifyCheckedAt ? new Date(notifyCheckedAt) : null, now) : null;
  return { app, check };
}

export function staffRows(user: StaffUser, latest: string | undefined, now: Date): CardRow[] {
  const { role, email, phone, lastLoginAt, appVersion, appSeenAt, notifyCheckedAt } = user;
  const { app, check } = phoneState(user, latest, now);
  const appTexts = {
    none: "не установлено или не входил",
    outdated: `${appVersion} — устарело, есть ${latest}`,
    current: dots(appVersion, appSeenAt && `открывал ${formatDateTime(appSeenAt)}`),
  };
  const rows: (CardRow | false | null)[] = [
    { label: "Роль", value: roleLabel(role) },
    { label: "Почта", value: email },
    !!phone && { label: "Телефон", value: phone },
    { label: "Последний вход", value: lastLoginAt ? formatDateTime(lastLoginAt) : "ещё не входил" },
    { label: "Приложение", value: appTexts[app], tone: app === "current" ? undefined : "warn" },
    check && {
      label: "Проверка уведомлений",
      value: check.text,
      tone: check.late || !notifyCheckedAt ? "warn" : undefined,
    },
  ];
  return rows.filter((row) => !!row);
}

/** What an administrator can do so that an engineer hears of his requests in time. */
export function phoneHints(user: StaffUser, latest: string | undefined, now: Date): string[] {
  if (user.role !== "ENGINEER") return [];
  const { app, check } = phoneState(user, latest, now);
  return [
    app === "outdated" && "Попросите открыть КАЛВОР на связи — приложение само предложит обновиться.",
    check?.late &&
      "Телефон откладывает проверку — уведомления о заявках опаздывают. У сотрудника: «Профиль» → «Уведомления о заявках» → «Открыть настройки КАЛВОР» → «Батарея» → «Без ограничений».",
  ].filter((hint) => !!hint) as string[];
}

/**
 * Told after a change of access. `known`: how many open requests his card shows, for when the answer that counts them
 * was lost.
 */
export function accessNotice(user: StaffUser, known?: number): [title: string, text: string] {
  const { isActive, fullName, role } = user;
  if (isActive) return ["Доступ возвращён", `${fullName} снова может войти`];
  const open = user.openRequestsCount ?? (role === "ENGINEER" ? known : 0);
  if (open === undefined) return ["Доступ заблокирован", "Проверьте его открытые заявки"];
  const left = plural(
    open,
    "открытая заявка осталась",
    "открытые заявки остались",
    "открытых заявок осталось",
  );
  const text = open > 0 ? `${open} ${left} на нём — переназначьте` : `${fullName} больше не сможет войти`;
  return ["Доступ заблокирован", text];
}

/** Told after a change of a user's data. */
export function savedText({ fullName, role }: StaffUser, before: Role): string {
  if (role === before) return "Изменения сохранены";
  return `${fullName} — теперь ${roleLabel(role).toLowerCase()}. Права действуют сразу; экраны у сотрудника сменятся после перезапуска приложения`;
}
