import { ApiError, isTemporaryError } from "@/core/errors";

/** What the server has of a record: its version, and as text what a form would send of it. */
interface Seen {
  version: string | undefined;
  sent: string;
}

/**
 * Chooses the version that a form sends for a record that changes all the time. A newer version is taken over while
 * what the form sends is unchanged on the server. Else the old one goes out, so that the server refuses instead of
 * overwriting a colleague's change. `readNow` gives the record as it is on the server: it may be newer than the
 * phone's, by a photo of the user himself.
 */
export function formVersion<Fresh extends Seen>(first: Seen, readNow: () => Promise<Fresh>) {
  let opened = first;
  let latest = first;
  /** After an own save the next version read is the form's new opening. */
  let saved = false;
  /** After a refusal the user has the fresh record before him: the next press means that one. */
  let refused = false;
  /** What own calls would leave on the server, among them those without an answer. */
  let own: string[] = [];

  const isOurs = ({ sent }: Seen, leaves: string | undefined) =>
    sent === opened.sent || sent === leaves || own.includes(sent);

  return {
    /** Takes note of the record as it is on the screen now. While nothing is typed, the form is as new. */
    seen(record: Seen, isTyped = true): void {
      const isRead = record.version !== latest.version || record.sent !== latest.sent;
      latest = record;
      if ((saved && isRead) || !isTyped) opened = record;
      if (isRead) saved = false;
    },
    /**
     * `leaves`: what the record will show once the server has taken this call, as text. `takeIn`: for a form that does not
     * follow each reading. It joins a colleague's change to what is typed, and the next call goes out on that record.
     */
    async send<Answer>(
      call: (version: string | undefined) => Promise<Answer>,
      leaves?: string,
      takeIn?: (fresh: Fresh) => void,
    ): Promise<Answer> {
      const attempt = async (): Promise<Answer> => {
        try {
          const answer = await call(opened.version);
          saved = true;
          own = [];
          return answer;
        } catch (failure) {
          refused = isStale(failure) && !takeIn;
          if (leaves !== undefined && isTemporaryError(failure)) own.push(leaves);
          throw failure;
        }
      };
      if (refused || isOurs(latest, leaves)) opened = latest;
      refused = false;
      try {
        return await attempt();
      } catch (failure) {
        const fresh = isStale(failure) && (await readNow().catch(() => null));
        const isOwn = fresh && fresh.version !== opened.version && isOurs(fresh, leaves);
        if (!fresh || !(isOwn || takeIn)) throw failure;
        opened = fresh;
        if (isOwn) return attempt();
        own = [];
        takeIn?.(fresh);
        throw failure;
      }
    },
  };
}

const isStale = (failure: unknown) => failure instanceof ApiError && failure.code === "STALE_VERSION";
