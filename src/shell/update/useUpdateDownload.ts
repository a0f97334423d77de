/*
 * Keeps the stage of one update download for the screen, with `current` deciding whose progress
 * and outcome may still change it.
 */
import { useRef, useState } from "react";
import type { AppRelease } from "@/core/appVersion";
import { downloadUpdate, type UpdateDownload } from "./downloadUpdate";

export type UpdateStage =
  | { kind: "idle" | "installer" }
  | { kind: "downloading"; share: number }
  | { kind: "failed"; reason: string };

/** The one download that counts: what an earlier or cancelled one still says is not shown. */
export function useUpdateDownload() {
  const [stage, setStage] = useState<UpdateStage>({ kind: "idle" });
  const current = useRef<UpdateDownload | null>(null);

  const stop = () => {
    const download = current.current;
    // Emptied so that the rejection caused by the cancel finds no match below and isn't shown as a
    // failure.
    current.current = null;
    download?.cancel();
    setStage({ kind: "idle" });
  };
  const start = ({ url, version, sizeBytes }: AppRelease) => {
    stop();
    setStage({ kind: "downloading", share: 0 });
    const download = downloadUpdate(url, version, sizeBytes, (share) => {
      // `download` is still unassigned while `downloadUpdate` runs. Reading it here works because
      // progress comes only after that function has awaited the removal of old packages.
      if (current.current === download) setStage({ kind: "downloading", share });
    });
    current.current = download;
    download.done.then(
      () => current.current === download && setStage({ kind: "installer" }),
      (failure: Error) => {
        if (current.current !== download) return;
        setStage({ kind: "failed", reason: failure.message || "Файл не скачался" });
      },
    );
  };
  return { stage, start, stop };
}
