/*
 * Ties the offline copy of the query cache to the signed-in user and to the app's moves into the
 * background. It draws nothing.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";
import { keepOfflineCopy, writeOfflineCopy } from "@/core/offlineCopy";
import { useSession } from "@/core/session";
import { onFocusChange } from "@/device/appState";
import { userIsAway } from "@/device/rests";

/** Keeps the signed-in user's lists and cards readable without a network. */
export function OfflineCache() {
  const queryClient = useQueryClient();
  const userId = useSession().user?.id;
  // Without a user nothing is kept. When the id changes, React runs the cleanup for the old user
  // before it starts the copy for the new one.
  useEffect(() => (userId ? keepOfflineCopy(queryClient, userId) : undefined), [queryClient, userId]);
  useEffect(
    () =>
      onFocusChange((inFront) => {
        // Only leaving the front counts. The copy is written at that moment because the system may
        // end a background app without warning.
        if (inFront) return;
        userIsAway();
        writeOfflineCopy();
      }),
    [],
  );
  return null;
}
