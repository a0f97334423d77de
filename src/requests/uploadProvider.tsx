import { type QueryClient, useQueryClient } from "@tanstack/react-query";
import { createContext, type ReactNode, useContext, useEffect } from "react";
import { workApi } from "@/core/api";
import { useSession } from "@/core/session";
import * as files from "@/device/files";
import { lightCopy } from "@/media/lightCopy";
import type { PhotoKind } from "@/model/requests/requestPhotos";
import { type FieldQueues, fieldQueues, type PhotoFile } from "@/sync/fieldQueues";
import { onFront } from "@/sync/onFront";
import { phoneStorage } from "@/sync/queueStorage";
import type { QueuedPhoto, UploadQueue } from "@/sync/uploadQueue";
import { uploadSpeed } from "@/sync/uploadSpeed";
import { useRequestItems } from "@/sync/useQueue";
import { requestDetail } from "./queries";
import { noteOwnChange, showSentPhoto, showTakenStep } from "./shownRequest";

let client: QueryClient | undefined;

// One pair for as long as the app runs. After a crash the screens and their providers are made anew; a second
// pair over the same files would undo what the first one writes.
export const phoneQueues = fieldQueues({
  api: workApi,
  files,
  storage: phoneStorage,
  lightCopy,
  speed: uploadSpeed,
  refresh: (queryKey) => void client?.invalidateQueries({ queryKey }),
  showPhoto: (...photo) => client && showSentPhoto(client, ...photo),
  showStep: (step) => client && showTakenStep(client, step),
  noteUpgrade: (requestId) => client && noteOwnChange(client, requestId),
  numberOf: (requestId) => client?.getQueryData(requestDetail(requestId).queryKey)?.number,
  sweep: files.removeStaleTemps,
});

const QueuesContext = createContext<FieldQueues | null>(null);

/** Runs the queues of field work for the signed-in user and gives the photo queue to the screens. */
export function UploadProvider({ children }: { children: ReactNode }) {
  const queryClient = useQueryClient();
  const userId = useSession().user?.id;

  useEffect(() => {
    client = queryClient;
  }, [queryClient]);
  useEffect(() => phoneQueues.setUser(userId), [userId]);
  useEffect(() => {
    void phoneQueues.start();
    return onFront(phoneQueues.wake);
  }, []);

  return <QueuesContext value={phoneQueues}>{children}</QueuesContext>;
}

export function useFieldQueues(): FieldQueues {
  const queues = useContext(QueuesContext);
  if (!queues) throw new Error("useUploadQueue вызван вне UploadProvider");
  return queues;
}

export function useUploadQueue(): UploadQueue {
  return useFieldQueues().photos;
}

/** Gives the function that keeps a photo and queues it for the signed-in user. It fails when the copy can't be made. */
export function useEnqueuePhoto() {
  const queues = useFieldQueues();
  const userId = useSession().user?.id;
  return async (requestId: string, photo: PhotoFile, kind?: PhotoKind): Promise<void> => {
    if (userId !== undefined) await queues.enqueuePhoto(userId, requestId, photo, kind);
  };
}

/**
 * The signed-in user's photos of the request that are still on the phone, optionally of some kinds only. A phone may
 * be shared: what others have left on it is theirs.
 */
export function useQueuedPhotos(requestId: string, kinds?: readonly PhotoKind[]): QueuedPhoto[] {
  const userId = useSession().user?.id;
  return useRequestItems(useUploadQueue(), requestId).filter(
    (photo) => photo.userId === userId && (!kinds || kinds.includes(photo.kind ?? "WORK")),
  );
}
