import { ApiError } from "@/core/errors";

/** What the server has of a record: its version, and as text what a form would send of it. */
interface Seen {
  version: string | undefined;
  sent: string;
}

/**
 * Chooses the version that a form sends for a record that changes all the time. A newer version is taken over while
 * what the form sends is unchanged on the server. Else the old one goes out, so that the server refuses instead of
 * overwriting a colleague's change.
 */
export function formVersion(first: Seen) {
  let opened = first;
  let latest = first;
  /** After an own save the next version read is the form's new opening. */
  let saved = false;
  /** After a refusal the user has the fresh record before him: the next press means that one. */
  let refused = false;
  return {
    /** Takes note of the record as it is on the screen now. While nothing is typed, the form is as new. */
    seen(record: Seen, isTyped = true): void {
      if (record.version === latest.version && record.sent === latest.sent) return;
      latest = record;
      if (saved || !isTyped) opened = record;
      saved = false;
    },
    async send<Answer>(call: (version: string | undefined) => Promise<Answer>): Promise<Answer> {
      if (refused || latest.sent === opened.sent) opened = latest;
      refused = false;
      try {
        const answer = await call(opened.version);
        saved = true;
        return answer;
      } catch (failure) {
        refused = failure instanceof ApiError && failure.code === "STALE_VERSION";
        throw failure;
      }
    },
  };
}
