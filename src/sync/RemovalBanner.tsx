import { useEffect, useSyncExternalStore } from "react";
import { useSession } from "@/core/session";
import { Banner } from "@/ui/Banner";
import { useActionQueue } from "./actionProvider";
import { feedbackOutbox } from "./feedbackOutbox";
import { removalNotice } from "./outboxNotice";
import { phoneVideos } from "./phoneVideos";
import { useUploadQueue } from "./uploadProvider";

/** Stands where the user is told to remove the app: names all work that only this phone holds, whoever did it. */
export function RemovalBanner() {
  const userId = useSession().user?.id;
  const uploads = useUploadQueue();
  const steps = useActionQueue();
  const { queue: videos } = phoneVideos;
  useEffect(() => {
    // They begin with a sign-in, and here nobody may be signed in.
    void feedbackOutbox.start();
    void phoneVideos.start();
  }, []);
  const owners = {
    photos: useOwners(uploads),
    steps: useOwners(steps),
    feedback: useOwners({ subscribe: feedbackOutbox.subscribe, snapshot: feedbackOutbox.pending }),
    videos: useOwners(videos),
  };
  const notice = removalNotice(owners, userId);
  if (!notice) return null;
  // A colleague's work goes only under his own name.
  const canSend = userId !== undefined && Object.values(owners).flat().includes(userId);
  return (
    <Banner
      {...notice}
      tone="crit"
      testID="removal-banner"
      action={canSend ? "Отправить сейчас" : undefined}
      onPress={() => {
        for (const queue of [uploads, steps, videos]) queue.kick();
        void feedbackOutbox.flush();
      }}
    />
  );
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
