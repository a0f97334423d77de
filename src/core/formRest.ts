import { heldFor, isTurnedAway, isUnsent, StrangerError } from "./errors";
import { retryDelayFor } from "./retryDelays";
import { currentSignIn } from "./tokens";

/** So many different forms must have been turned away before those rest that were not tried yet. */
const ALL_REST_AFTER = 8;

/** What has happened since a form was last taken. */
const newRow = () => ({
  signIn: currentSignIn(),
  /** How often each form was turned away. */
  tries: new Map<string, number>(),
  /** How often the last one of them. */
  triesOfLast: 0,
  /** The failures since all rest. */
  timesForAll: 0,
  failure: null as unknown,
  failedAt: Number.NEGATIVE_INFINITY,
  /** Called when the rest is over before its time. */
  waiting: new Set<() => void>(),
});
let lastRow = newRow();

const row = () => {
  if (lastRow.signIn !== currentSignIn()) lastRow = newRow();
  return lastRow;
};

/**
 * Photos are too much to send again and again to a server that answers and takes none. This one clock says when a form
 * may go, whatever its queue: one that was turned away rests by its own tries. After eight different ones, or while the
 * platform can't be heard, all rest, and one at a time goes.
 */
export const formRest = {
  /**
   * Sends a form, known by its key. While it has to rest it fails as the last one did, and is not sent. `ask` goes first
   * where nothing may pass, and fails then.
   */
  async send<T>(key: string, call: () => Promise<T>, ask: () => Promise<void>): Promise<T> {
    const { signIn, failure: last } = row();
    if (formRest.left(key) > 0) throw last;
    try {
      if (isUnsent(last) || heldFor(last) || last instanceof StrangerError) await ask();
      const answer = await call();
      const { waiting } = row();
      lastRow = newRow();
      for (const wake of waiting) wake();
      return answer;
    } catch (failure) {
      if (signIn === currentSignIn()) note(key, failure);
      throw failure;
    }
  },

  /** The platform has answered: that it could not be heard before holds up nothing any more. */
  heard(): void {
    const now = row();
    if (!isUnsent(now.failure) || heldFor(now.failure)) return;
    // One that was answered by somebody else says that the next has to ask again.
    if (now.tries.size === 0) now.failure = null;
    now.failedAt = Number.NEGATIVE_INFINITY;
    if (now.tries.size < ALL_REST_AFTER) now.timesForAll = 0;
    for (const wake of now.waiting) wake();
  },

  /** How much longer a form has to rest, in milliseconds. */
  left(key: string): number {
    return Math.max(0, Math.ceil(row().failedAt + restOf(key) - performance.now()));
  },

  /** Why the last one was turned away. */
  lastFailure: (): unknown => row().failure,

  /** Whether those rest too that were not tried yet. */
  isForAll: (): boolean => row().timesForAll > 0,

  /** Calls back when a form is taken or the platform is heard, which ends the rest of all. */
  whenOver(wake: () => void): void {
    row().waiting.add(wake);
  },

  /** Lets the next one go at once: for a user who wants his work sent now, or comes back to the app. */
  end(): void {
    row().failedAt = Number.NEGATIVE_INFINITY;
  },
};

function note(key: string, failure: unknown): void {
  const now = row();
  if (isTurnedAway(failure)) {
    now.triesOfLast = (now.tries.get(key) ?? 0) + 1;
    now.tries.set(key, now.triesOfLast);
  } else if (!isUnsent(failure)) return;
  if (isUnsent(failure) || now.tries.size >= ALL_REST_AFTER) now.timesForAll += 1;
  now.failure = failure;
  now.failedAt = performance.now();
}

/** What was tried less goes first, or a queue that asks now and then would never meet a moment without a rest. */
function restOf(key: string): number {
  const { tries, timesForAll, triesOfLast } = row();
  const own = tries.get(key) ?? 0;
  if (own === 0 && timesForAll === 0) return 0;
  const isBehind = own === 0 || own < triesOfLast - 1;
  return (isBehind ? 1 : 2) * retryDelayFor(timesForAll || own);
}
