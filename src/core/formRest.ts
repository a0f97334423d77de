import { isTurnedAway } from "./errors";
import { retryDelayFor } from "./retryDelays";
import { currentSignIn } from "./tokens";

/** So many different forms must have been turned away before those rest that were not tried yet. */
const ALL_REST_AFTER = 8;

/** What has happened since a form was last taken. */
const newRow = () => ({
  signIn: currentSignIn(),
  times: 0,
  /** Of these, so many since those rest too that were not tried yet. */
  timesForAll: 0,
  turnedAway: new Set<string>(),
  failure: null as unknown,
  failedAt: Number.NEGATIVE_INFINITY,
});
let row = newRow();

/**
 * Photos are too much to send again and again to a server that answers and takes none. So the forms of all queues rest
 * together, the longer the more were turned away in a row.
 */
export const formRest = {
  /**
   * Sends a form, known by its key. While it has to rest it fails as the last one did, and is not sent. The call hears
   * why the last one was turned away.
   */
  async send<T>(key: string, call: (lastFailure: unknown) => Promise<T>): Promise<T> {
    if (row.signIn !== currentSignIn()) row = newRow();
    const begun = row;
    if (formRest.left(key) > 0) throw row.failure;
    const answer = await call(row.failure).catch((failure: unknown) => {
      if (begun.signIn === row.signIn && isTurnedAway(failure)) note(key, failure);
      throw failure;
    });
    row = newRow();
    return answer;
  },

  /** How much longer a form has to rest, in milliseconds. */
  left(key: string): number {
    return Math.max(0, Math.ceil(row.failedAt + restOf(key) - performance.now()));
  },

  /** Lets the next one go at once: for a user who wants his work sent now, or comes back to the app. */
  end(): void {
    row.failedAt = Number.NEGATIVE_INFINITY;
  },
};

function note(key: string, failure: unknown): void {
  row.times += 1;
  row.turnedAway.add(key);
  if (row.turnedAway.size >= ALL_REST_AFTER) row.timesForAll += 1;
  row.failure = failure;
  row.failedAt = performance.now();
}

/** The others go first: the server may be unable to take just this one. */
function restOf(key: string): number {
  const { times, timesForAll, turnedAway } = row;
  if (!turnedAway.has(key)) return timesForAll === 0 ? 0 : retryDelayFor(timesForAll);
  // A request has four photos at least: that each of them met the same short outage makes no rest longer.
  const triesInVain = timesForAll === 0 ? times - turnedAway.size + 1 : times;
  return 2 * retryDelayFor(triesInVain);
}
