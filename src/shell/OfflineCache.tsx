import { useQueryClient } from "@tanstack/react-query";
import { persistQueryClient } from "@tanstack/react-query-persist-client";
import { useEffect } from "react";
import { keepQuery, MAX_AGE, offlineCopy } from "@/core/offlineCopy";
import { useSession } from "@/core/session";

/** Keeps the signed-in user's lists and cards readable without a network. */
export function OfflineCache() {
  const queryClient = useQueryClient();
  const userId = useSession().user?.id;
  useEffect(() => {
    if (!userId) return;
    const [detach] = persistQueryClient({
      queryClient,
      persister: offlineCopy,
      buster: userId,
      maxAge: MAX_AGE,
      dehydrateOptions: { shouldDehydrateQuery: (query) => keepQuery(query) },
    });
    return detach;
  }, [queryClient, userId]);
  return null;
}
