import { useQuery } from "@tanstack/react-query";
import { createContext, type ReactNode, useContext, useEffect, useEffectEvent, useState } from "react";
import { type AppRelease, type AppVersionInfo, appVersionInfo } from "@/core/appVersion";
import { appConfig } from "@/device/appConfig";
import { ask } from "@/device/dialogs";
import { openLink } from "@/device/links";
import { readSecret, writeSecret } from "@/device/secrets";
import { buildBool, buildString } from "@/device/settings";
import { useFirstScreenShown } from "../useFirstScreenShown";
import { UpdateDialog } from "./UpdateDialog";
import { UpdateRequired } from "./UpdateRequired";
import {
  needsReinstall,
  offerOf,
  ownCertFrom,
  type UpdateWay,
  updateState,
  versionInfoFromStore,
  versionInfoToStore,
} from "./updateRules";
import { useUpdateDownload } from "./useUpdateDownload";

const STORED_AS = "kalvor.app-version";
const ownVersion = () => appConfig.version || "0.0.0";

interface AvailableUpdate {
  /** A newer version; null while there is none. */
  available: AppRelease | null;
  /** It can be installed only after this one has been removed, with all that waits on the phone. */
  needsRemoval: boolean;
  offer(): void;
}

const UpdateContext = createContext<AvailableUpdate>({ available: null, needsRemoval: false, offer() {} });
export const useAvailableUpdate = (): AvailableUpdate => useContext(UpdateContext);

let hasOffered = false;

/** A new version is offered by itself once in a run. */
function isFirstOffer(): boolean {
  const isFirst = !hasOffered;
  hasOffered = true;
  return isFirst;
}

/** Keeps the app current: offers a newer version, and lets nobody work with one that is too old. */
export function UpdateCheck({ children }: { children: ReactNode }) {
  const { info, isAnswered } = useVersionInfo();
  const { stage, start, stop } = useUpdateDownload();
  const { forced, latest, available } = updateState(ownVersion(), info);
  const way = wayTo(latest);

  /** Replaces this version by the latest, as far as the app itself can do it. */
  const update = () => {
    if (way === "store") openLink(buildString("rustoreUrl") ?? "").catch(() => {});
    else if (latest && way === "reinstall") openLink(latest.url).catch(() => {});
    else if (latest) start(latest);
  };
  const offer = async () => {
    if (available && (await ask(offerOf(available, way)))) update();
  };
  const offerOnce = useEffectEvent(() => {
    if (isFirstOffer()) void offer();
  });
  // What was stored has no notes, and the answer may leave no choice.
  const isNews = isAnswered && available !== null;
  useEffect(() => {
    if (isNews) offerOnce();
  }, [isNews]);

  return (
    <>
      {forced && info ? (
        <UpdateRequired
          own={ownVersion()}
          minVersion={info.minVersion}
          latest={latest}
          way={way}
          update={update}
        />
      ) : (
        <UpdateContext value={{ available, needsRemoval: available !== null && way === "reinstall", offer }}>
          {children}
        </UpdateContext>
      )}
      {stage.kind !== "idle" && <UpdateDialog stage={stage} latest={latest} start={start} stop={stop} />}
    </>
  );
}

function wayTo(latest: AppRelease | null): UpdateWay {
  if (buildBool("rustoreStore")) return "store";
  return needsReinstall(ownCertFrom(buildString("certSha256")), latest?.certSha256) ? "reinstall" : "install";
}

/** What the server says of the versions, and until it has answered what it said last. */
function useVersionInfo(): { info: AppVersionInfo | null; isAnswered: boolean } {
  const [last, setLast] = useState<AppVersionInfo | null>(null);
  const { data: answer } = useQuery({
    ...appVersionInfo(),
    enabled: useFirstScreenShown(),
    retry: false,
    refetchInterval: ({ state }) => (state.data ? false : 60_000),
    refetchOnWindowFocus: "always",
  });
  useEffect(() => {
    readSecret(STORED_AS).then(
      (text) => setLast((known) => known ?? versionInfoFromStore(text)),
      () => {},
    );
  }, []);
  useEffect(() => {
    if (!answer) return;
    // Signing in or out empties the cache, and a version that is too old stays so.
    setLast(answer);
    writeSecret(STORED_AS, versionInfoToStore(answer)).catch(() => {});
  }, [answer]);
  return { info: answer ?? last, isAnswered: !!answer };
}
