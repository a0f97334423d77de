import { usePathname } from "expo-router";
import { useEffect } from "react";
import { VideoQueueRunner } from "@/sync/VideoQueueRunner";
import { CrashReporter } from "./crash/CrashReporter";
import { noteScreen } from "./crash/crashReports";
import { NotificationRouter } from "./notifications/NotificationRouter";
import { WorkSenders } from "./unsent/WorkSenders";
import { useFirstScreenShown } from "./useFirstScreenShown";

/** What keeps working for as long as the app runs, and draws nothing. The first screen comes first. */
export function Runners() {
  // While drawing: a screen that fails at its first draw never comes as far as an effect.
  noteScreen(usePathname());
  if (!useFirstScreenShown()) return null;
  return (
    <>
      <NotificationRouter />
      <VideoQueueRunner />
      <CrashReporter />
      <WorkSenders />
      <CardAhead />
    </>
  );
}

/** Most users open a request next: its screen is loaded while the phone has nothing else to do. */
function CardAhead() {
  useEffect(loadCard, []);
  return null;
}

function loadCard(): void {
  // biome-ignore lint/style/noRestrictedImports: loaded ahead
  import("@/routes/request/[id]/index").catch(() => {});
  import("@/requests/card/sectionBlocks").catch(() => {});
}
