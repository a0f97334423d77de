import { UPDATE_PREFIX } from "@/core/offlineCopy";
import { cacheFile, downloadFile, downloadStatus, fileSize, removeCached } from "@/device/files";
import { openPackage } from "@/device/installer";
import { openLink } from "@/device/links";
import { downloadShare } from "./updateRules";

export interface UpdateDownload {
  cancel(): void;
  /** Completes once Android has the package; else its message is the reason. */
  done: Promise<void>;
}

/** Downloads the package of a new version and hands it to Android's installer, which checks who signed it. */
export function downloadUpdate(
  url: string,
  version: string,
  sizeBytes: number | null,
  onProgress: (share: number) => void,
): UpdateDownload {
  const stop = new AbortController();
  const load = async () => {
    const file = cacheFile(`${UPDATE_PREFIX}${version.replace(/[^\w.-]/g, "")}.apk`);
    await removeCached(UPDATE_PREFIX).catch(() => {});
    const report = (written: number, total: number) => onProgress(downloadShare(written, total, sizeBytes));
    await downloadFile(url, file, {}, stop.signal, report).catch((failure: unknown) => {
      if (stop.signal.aborted) throw new Error("Загрузка прервана");
      throw new Error(`Файл не скачался (${downloadStatus(failure) ?? "нет ответа"})`);
    });
    const size = await fileSize(file);
    if (size === 0 || (sizeBytes !== null && size !== sizeBytes))
      throw new Error("Файл скачался не полностью");
    if (stop.signal.aborted) throw new Error("Загрузка прервана");
    await openPackage(file).catch(() => openLink(url));
  };
  return { cancel: () => stop.abort(), done: load() };
}
