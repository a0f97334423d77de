import { useQueryClient } from "@tanstack/react-query";
import { usePathname } from "expo-router";
import { useEffect } from "react";
import { readAgain } from "@/core/readAgain";
import { feedbackOutbox } from "@/sync/feedbackOutbox";
import { useOutboxSender } from "@/sync/useOutbox";
import { VideoQueueRunner } from "@/sync/VideoQueueRunner";
import { CrashReporter } from "./crash/CrashReporter";
import { noteScreen } from "./crash/crashReports";
import { NotificationRouter } from "./notifications/NotificationRouter";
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
      <FeedbackSender />
      <CardAhead />
    </>
  );
}

function FeedbackSender() {
  const queries = useQueryClient();
  // What has gone stands in the server's list from now on.
  useEffect(() => feedbackOutbox.subscribe(() => void readAgain(queries, ["feedback"])), [queries]);
  useOutboxSender(feedbackOutbox, 60_000);
  return null;
}

/** Most users open a request next: its screen is loaded while the phone has nothing else to do. */
function CardAhead() {
  useEffect(loadCard, []);
  return null;
}

function loadCard(): void {
  import("@/routes/request/[id]/index").catch(() => {});
  import("@/requests/card/sectionBlocks").catch(() => {});
}
