import { hashKey, type QueryClient } from "@tanstack/react-query";
import { newIdempotencyKey } from "@/model/server/ids";
import { ApiError, isTemporaryError, OfflineError } from "./errors";
import { inTime } from "./http";
import { readNow } from "./readNow";
import type { Taken } from "./taken";
import { currentSignIn } from "./tokens";

// A press is a deed. On a dead line its answer and the first look at its record are lost together, and nobody knows
// whether it is done. So deeds without an answer are kept here until their sign-in ends: by the record on which they
// stand, since the screen may be closed and opened anew meanwhile.

export interface Press<Answer> {
  /** Whose press it is: a form, as long as it is open. */
  owner: object;
  /** When that form was opened. */
  openedAt: number;
  input: unknown;
  taken: Taken<Answer> | undefined;
  /** The same input keeps its key. `isOwn`: since the form was opened, a deed of the user himself changed the record. */
  send(key: string, isOwn: boolean): Promise<Answer>;
}

export type Outcome<Answer> =
  | { answer: Answer; failure?: undefined }
  /** With the deed while it may still turn out to be done. */
  | { failure: Error; deed?: Deed | undefined; isUnknown: boolean };

/** A deed that was sent, and whose end its user has not heard yet. */
export interface Deed {
  place: string | object;
  owner: object;
  input: string;
  key: string;
  taken: Taken | undefined;
  /** The record as it was at the press. */
  before: unknown;
  isUnderWay: boolean;
  ended: Promise<unknown>;
  /** The answer, as some reading of the record has shown it. */
  found?: { answer: unknown; at: number };
  onFound?: ((answer: unknown) => void) | undefined;
}

/** Right after a lost answer the line may be dead: nobody waits for a second time-out to hear of the first. */
const LOOK_MS = 8000;

/** Said by the server, as far as callers are concerned: they show its refusals, and call all else a lost network. */
export const DONE_BEFORE = new ApiError(409, {
  code: "DONE_BEFORE",
  message: "Прошлая отправка всё-таки дошла до сервера. Проверьте, что получилось, и повторите, если нужно",
});

let kept = { signIn: -1, deeds: new Set<Deed>() };

function deedsAt(place: string | object): Deed[] {
  if (kept.signIn !== currentSignIn()) kept = { signIn: currentSignIn(), deeds: new Set() };
  return [...kept.deeds].filter((deed) => deed.place === place);
}

export const forget = (...deeds: (Deed | undefined)[]): void => {
  for (const deed of deeds) if (deed) kept.deeds.delete(deed);
};

export const isKept = (deed: Deed): boolean => kept.signIn === currentSignIn() && kept.deeds.has(deed);

/** Sends a press so that it is done once, and tells what became of it. Presses on one record wait for each other. */
export function doDeed<Answer>(queries: QueryClient, press: Press<Answer>): Promise<Outcome<Answer>> {
  const { owner, taken } = press;
  const signIn = currentSignIn();
  const place = taken ? hashKey(taken.record.queryKey) : owner;
  const earlier = deedsAt(place);
  const input = JSON.stringify(press.input) ?? "";
  const ended = Promise.all(earlier.map((deed) => deed.ended));
  const deed: Deed = { place, owner, input, key: "", taken, before: undefined, isUnderWay: true, ended };
  kept.deeds.add(deed);
  const outcome = ended
    .then(() => lookFirst(queries, deed, press))
    .then((before) => {
      if (before.outcome) return before.outcome;
      // The next user's name is not for this press.
      if (signIn !== currentSignIn()) throw new OfflineError();
      return sendNow(queries, deed, before, press);
    });
  deed.ended = outcome
    .catch(() => forget(deed))
    .then(() => {
      deed.isUnderWay = false;
    });
  return outcome;
}

interface Before<Answer> {
  /** Nothing is left to send. */
  outcome?: Outcome<Answer>;
  /** The same press, which has had no answer. */
  same?: Deed | undefined;
  isOwn: boolean;
}

/** Where an earlier press on the record has had no answer, the record tells what is left to do. */
async function lookFirst<Answer>(
  queries: QueryClient,
  deed: Deed,
  { owner, openedAt, taken }: Press<Answer>,
): Promise<Before<Answer>> {
  // Whoever has opened his form since has seen what the record shows.
  const open = deedsAt(deed.place).filter(
    (other) => !other.isUnderWay && !(other.found && other.found.at <= openedAt),
  );
  const same = open.find(
    ({ input, ...other }) => input === deed.input && (other.owner === owner || !!taken?.adds),
  );
  const isListMissing = !!taken?.adds && queries.getQueryData(taken.record.queryKey) === undefined;
  if (!taken || (open.length === 0 && !isListMissing)) return { same, isOwn: false };

  const seenBefore = open.filter(({ found }) => found);
  const look = await lookAt(queries, taken);
  if (look.failure && isTemporaryError(look.failure)) {
    forget(deed);
    return { outcome: { failure: look.failure, deed: same, isUnknown: !!same }, isOwn: false };
  }
  const done = open.filter(({ found }) => found);
  const isOwn = done.length > 0;
  if (look.failure || !isOwn) return { same, isOwn };
  forget(...done);
  const answer = firstOf(done, ({ before }) => taken.seen(look.now, before));
  // What he has seen in the meantime may be why he adds another one.
  if (answer !== undefined && !(taken.adds && seenBefore.length > 0)) {
    forget(deed);
    return { outcome: { answer }, isOwn };
  }
  if (done.some((other) => isOneOf(other, taken, look.now))) {
    forget(deed);
    return { outcome: { failure: DONE_BEFORE, isUnknown: false }, isOwn };
  }
  return { isOwn };
}

async function sendNow<Answer>(
  queries: QueryClient,
  deed: Deed,
  { same, isOwn }: Before<Answer>,
  { taken, send }: Press<Answer>,
): Promise<Outcome<Answer>> {
  deed.key = same?.key ?? newIdempotencyKey();
  deed.before = same ? same.before : taken && queries.getQueryData(taken.record.queryKey);
  const sent = await send(deed.key, isOwn).then(
    (answer) => ({ answer, failure: undefined }),
    (failure: Error) => ({ failure }),
  );
  const isLost = !!sent.failure && isTemporaryError(sent.failure);
  forget(same);
  const isWrongEntry = sent.failure instanceof ApiError && sent.failure.code === "VALIDATION_ERROR";
  if (!taken || isWrongEntry) {
    if (!isLost) forget(deed);
    return sent.failure ? { failure: sent.failure, isUnknown: false } : sent;
  }

  const look = await lookAt(queries, taken);
  const isUnread = !!look.failure && isTemporaryError(look.failure);
  if (!sent.failure) {
    // Until the record has been read, a screen offers the deed again.
    if (isUnread && !taken.adds) watch(queries, deed);
    else forget(deed);
    return sent;
  }
  // A refusal stays one, whatever the record shows: that may be a colleague's deed.
  const mayBeDone = isLost || !!same;
  const answer = mayBeDone && !look.failure ? taken.seen(look.now, deed.before) : undefined;
  if (answer !== undefined || !mayBeDone || (!isLost && !isUnread)) {
    forget(deed);
    return answer !== undefined ? { answer } : { failure: sent.failure, isUnknown: false };
  }
  watch(queries, deed);
  return { failure: sent.failure, deed, isUnknown: isUnread };
}

/** Reads the record that a deed stands on, or tells why it can't be read. */
export async function lookAt(
  queries: QueryClient,
  { record }: Taken,
): Promise<{ now: unknown; failure?: undefined } | { failure: Error }> {
  try {
    return { now: await inTime(LOOK_MS, readNow(queries, record)) };
  } catch (failure) {
    return { failure: failure as Error };
  }
}

/** Finds the deed in whatever anybody reads of its record from now on. */
function watch(queries: QueryClient, deed: Deed): void {
  const stop = queries.getQueryCache().subscribe((event) => {
    if (!isKept(deed)) return stop();
    if (event.type !== "updated" || event.action.type !== "success") return;
    if (event.query.queryHash !== deed.place) return;
    const answer = deed.taken?.seen(event.query.state.data, deed.before);
    if (answer === undefined) return;
    stop();
    deed.found = { answer, at: performance.now() };
    deed.onFound?.(answer);
  });
}

/** Whether an earlier deed has added what this press is about to add, in other words. */
function isOneOf({ taken: other, found }: Deed, { adds }: Taken, now: unknown): boolean {
  if (!adds || !other?.adds) return false;
  if (adds === true || other.adds === true) return adds === other.adds;
  const entry = found?.answer as { id: string } | undefined;
  return adds(now).some(({ id }) => id === entry?.id);
}

function firstOf<Item, Found>(items: readonly Item[], find: (item: Item) => Found | undefined) {
  for (const item of items) {
    const found = find(item);
    if (found !== undefined) return found;
  }
  return undefined;
}
