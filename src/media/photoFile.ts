import { queryOptions } from "@tanstack/react-query";
import { statusOf } from "@/core/errors";
import { cachedPhoto } from "@/core/photoFiles";

/** The longest wait between two tries. */
export const PHOTO_RETRY_MAX_DELAY_MS = 30_000;
/** After so many failed tries the user is told that there is no connection. */
export const PHOTO_NO_SIGNAL_AFTER = 3;

/** A photo is asked for again until the server has answered. */
export function photoShouldRetry(error: unknown): boolean {
  const status = statusOf(error);
  return status === undefined || status >= 500;
}

/** How long to wait after so many failed tries. */
export function photoRetryDelay(failures: number): number {
  return Math.min(PHOTO_RETRY_MAX_DELAY_MS, 2000 * 2 ** Math.max(0, failures - 1));
}

/** The local file of a server photo, or null when the server refuses it: then it is not asked for again. */
export const photoFile = (url: string, thumb: boolean) =>
  queryOptions({
    queryKey: ["photo-file", url, thumb],
    queryFn: () =>
      cachedPhoto(url, thumb).catch((error: unknown) => {
        if (photoShouldRetry(error)) throw error;
        return null;
      }),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 30 * 60_000,
    retry: true,
    // The library counts the failures before the last one.
    retryDelay: (before) => photoRetryDelay(before + 1),
  });
