/*
 * Draws nothing: its effects tie the video queue to the query client, the session and the app's
 * return to the foreground.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";
import { useSession } from "@/core/session";
import { onActive } from "@/device/appState";
import { sweepStalePosters } from "@/media/videos";
import { phoneVideos, setVideoClient } from "./phoneVideos";

/** Sends the signed-in user's repair videos for as long as the app runs. */
export function VideoQueueRunner() {
  const queries = useQueryClient();
  const userId = useSession().user?.id;
  useEffect(() => setVideoClient(queries), [queries]);
  useEffect(() => {
    // Comes before the check so that the queue also hears of a sign-out, when userId is undefined.
    phoneVideos.setUser(userId);
    if (userId === undefined) return;
    void sweepStalePosters(Date.now());
    void phoneVideos.start();
    return onActive(() => phoneVideos.queue.kick());
  }, [userId]);
  return null;
}
