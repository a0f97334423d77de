import { type AppRelease, type AppVersionInfo, versionInfoOf } from "@/core/appVersion";
import { REQUIRED_PHOTOS_APP_VERSION } from "@/model/requests/requestPhotos";
import { compareVersions } from "@/model/server/appVersions";

/** Where the published versions leave this one. */
export function updateState(own: string, info: AppVersionInfo | null | undefined) {
  const latest = info?.latest ?? null;
  /** It may not be used any more. */
  const forced = !!info && compareVersions(own, info.minVersion) < 0;
  const isNewer = latest !== null && compareVersions(own, latest.version) < 0;
  return { forced, latest, available: !forced && isNewer ? latest : null };
}

/** Android installs a package over the app only when both are signed with the same certificate. */
export const needsReinstall = (own: string | null, latest: string | null | undefined): boolean =>
  !!own && !!latest && own.toLowerCase() !== latest.toLowerCase();

/** What is wrong with the versions below the lowest one that may still be used. */
export function upgradeReason(minVersion: string): string {
  return compareVersions(minVersion, REQUIRED_PHOTOS_APP_VERSION) >= 0
    ? "нельзя снять машину до начала работ, а без этих фото работы не сдать"
    : "неверно считается НДС в акте";
}

/** The fingerprint of a certificate, or nothing when the text is none. */
export const ownCertFrom = (text: string | null | undefined): string | null =>
  text && /^[0-9a-f]{64}$/i.test(text) ? text.toLowerCase() : null;

export const REINSTALL_TEXT =
  "Эта версия ставится заново, поверх не встанет. 1) Дождитесь, пока уйдут все фото и действия («Профиль» — нет неотправленных). 2) Скачайте новую версию. 3) Удалите установленное приложение — значок КАЛВОР или KALVOR (долгое нажатие → «Удалить»). 4) Установите скачанный файл из «Загрузок» и войдите.";

/** How this version can be replaced. */
export type UpdateWay = "store" | "reinstall" | "install";

/** What the offer of a new version says, and its button. */
export function offerOf({ version, notes }: AppRelease, way: UpdateWay) {
  const news = notes && `Что нового: ${notes}`;
  const after = {
    store: [news, "Обновление — в RuStore, заявки и вход сохранятся"],
    reinstall: [notes, REINSTALL_TEXT],
    install: [news || "Обновление ставится поверх, заявки и вход сохранятся"],
  }[way];
  return {
    title: `Доступна версия ${version}`,
    text: after.filter(Boolean).join("\n\n"),
    yes: { store: "Открыть RuStore", reinstall: "Скачать", install: "Обновить" }[way],
    no: "Позже",
  };
}

export const versionInfoToStore = ({ minVersion, latest }: AppVersionInfo): string =>
  JSON.stringify({ minVersion, latest: latest && { ...latest, notes: null } });

/** What was stored, as far as it can be trusted. */
export function versionInfoFromStore(text: string | null): AppVersionInfo | null {
  try {
    return versionInfoOf(JSON.parse(text ?? "null"));
  } catch {
    return null;
  }
}

/** How much of a file has come, from 0 to 1. A transfer may not know how long it is. */
export function downloadShare(written: number, total: number, sizeBytes: number | null): number {
  const whole = total > 0 ? total : (sizeBytes ?? 0);
  return whole > 0 ? Math.min(1, written / whole) : 0;
}

export function progressText(sizeBytes: number | null | undefined, share: number): string {
  const size = sizeBytes ? ` · ${Math.round(sizeBytes / 1_048_576)} МБ` : "";
  return `Скачивается${size}. ${Math.round(share * 100)} %`;
}
