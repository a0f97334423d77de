import { useEffect, useSyncExternalStore } from "react";
import { useActionQueue } from "./actionProvider";
import { feedbackOutbox } from "./feedbackOutbox";
import { phoneVideos } from "./phoneVideos";
import { useUploadQueue } from "./uploadProvider";

/** The users whose work only this phone holds, one for each item, by the queue that holds it. */
export function useUnsentOwners() {
  const { queue: videos } = phoneVideos;
  useEffect(() => {
    // They begin with a sign-in, and there may be none.
    void feedbackOutbox.start();
    void phoneVideos.start();
  }, []);
  return {
    photos: useOwners(useUploadQueue()),
    steps: useOwners(useActionQueue()),
    feedback: useOwners({ subscribe: feedbackOutbox.subscribe, snapshot: feedbackOutbox.pending }),
    videos: useOwners(videos),
  };
}

interface Store {
  subscribe(listener: () => void): () => void;
  snapshot(): readonly { userId: string }[];
}

/** The users of a queue's items, one for each item. */
function useOwners(store: Store): string[] {
  const owners = useSyncExternalStore(
    (listener) => store.subscribe(listener),
    () =>
      store
        .snapshot()
        .map(({ userId }) => `${userId} `)
        .join(""),
  );
  return owners.split(" ").slice(0, -1);
}
