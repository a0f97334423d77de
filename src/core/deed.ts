import { hashKey, type QueryClient } from "@tanstack/react-query";
import { newIdempotencyKey } from "@/model/server/ids";
import { ApiError, isTemporaryError, OfflineError } from "./errors";
import { inTime } from "./http";
import { readNow } from "./readNow";
import type { Taken } from "./taken";
import { currentSignIn } from "./tokens";

// A press is a deed. On a dead line its answer and the first look at its record are lost together, and nobody knows
// whether it is done. So deeds without an answer are kept here until their sign-in ends: by the record on which they
// stand, since the screen may be closed and opened anew meanwhile. The next press on that record looks at it first.

export interface Press<Answer> {
  /** Whose press it is: a form, as long as it is open. */
  owner: object;
  /** When that form was opened. */
  openedAt: number;
  input: unknown;
  taken: Taken<Answer> | undefined;
  /** The same input keeps its key. */
  send(key: string): Promise<Answer>;
  /** Called when a deed of the user himself proves to have changed the record since the form was opened. */
  changed?(): Promise<void>;
}

export type Outcome<Answer> =
  | { answer: Answer; failure?: undefined }
  /** With the deed while it may still turn out to be done. */
  | { failure: Error; deed?: Deed | undefined; isUnknown: boolean };

/** A deed whose end its user has not heard yet. */
export interface Deed {
  /** The record's key, or its owner where it has none. */
  place: string | object;
  owner: object;
  input: string;
  key: string;
  taken: Taken | undefined;
  /** The record as it was at the press. */
  before?: unknown;
  /** What has come since, its user had not read when he pressed. */
  readUntil: number;
  ended: Promise<unknown>;
  /** Its answer, once the server has given it or the record shows it. */
  found?: { answer: unknown; at: number } | undefined;
  onFound?: (() => void) | undefined;
}

/** Right after a lost answer the line may be dead: nobody waits for a second time-out to hear of the first. */
const LOOK_MS = 8000;

/** Whoever presses so shortly after a change of the screen has not read it. */
const READING_MS = 500;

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

const forget = (...deeds: (Deed | undefined)[]): void => {
  for (const deed of deeds) if (deed) kept.deeds.delete(deed);
};

const isKept = (deed: Deed): boolean => kept.signIn === currentSignIn() && kept.deeds.has(deed);

/** Sends a press so that it is done once, and tells what became of it. Presses on one record wait for each other. */
export function doDeed<Answer>(queries: QueryClient, press: Press<Answer>): Promise<Outcome<Answer>> {
  const { owner, taken } = press;
  const signIn = currentSignIn();
  const place = taken ? hashKey(taken.record.queryKey) : owner;
  const earlier = deedsAt(place);
  const ended = Promise.all(earlier.map((deed) => deed.ended));
  const deed: Deed = {
    place,
    owner,
    input: JSON.stringify(press.input) ?? "",
    key: newIdempotencyKey(),
    taken,
    readUntil: performance.now() - READING_MS,
    ended,
  };
  kept.deeds.add(deed);
  const outcome = ended
    .then(() => lookFirst(queries, deed, earlier, press))
    .then((before) => {
      if (before.outcome) return before.outcome;
      // The next user's name is not for this press.
      if (signIn !== currentSignIn()) throw new OfflineError();
      return sendNow(queries, deed, before, press);
    });
  deed.ended = outcome.catch(() => forget(deed));
  return outcome;
}

interface Before<Answer> {
  /** Nothing is left to send. */
  outcome?: Outcome<Answer>;
  /** The same press, of which the record could not tell. */
  same?: Deed | undefined;
}

/** Where an earlier press on the record has had no answer, the record tells what is left to do. */
async function lookFirst<Answer>(
  queries: QueryClient,
  deed: Deed,
  earlier: readonly Deed[],
  { owner, openedAt, taken, changed }: Press<Answer>,
): Promise<Before<Answer>> {
  const adds = !!taken?.adds;
  const isSame = ({ input }: Deed) => input === deed.input;
  const isNews = ({ found }: Deed, since: number) => !!found && found.at > since;
  // Whoever has opened his form since has seen what the record shows, unless he is about to add the same again.
  const open = earlier.filter((other) =>
    isKept(other)
      ? !other.found || isNews(other, openedAt) || (adds && isSame(other))
      : isSame(other) && isNews(other, Math.max(openedAt, deed.readUntil)),
  );
  const same = open.find(isSame);
  // This press takes their place. Another button may send the same input for something else.
  const replaced = open.filter((other) => isSame(other) && (other.owner === owner || adds));
  if (replaced[0]) deed.key = replaced[0].key;
  // What is added can only be told from what was there.
  const isListMissing = adds && recordOf(queries, taken) === undefined;
  const isClear = !taken || (open.length === 0 && !isListMissing);
  const failure = isClear ? null : await lookAt(queries, taken);
  forget(...replaced);
  if (isClear) return { same };

  const done = open.filter(({ found }) => found);
  if (done.length > 0) await changed?.();
  const now = recordOf(queries, taken);
  // What he had before his eyes at this press may be why he adds another one.
  const isThis = (other: Deed) => isSame(other) && !!other.found && other.found.at >= deed.readUntil;
  const found = adds
    ? done.find(isThis)?.found
    : done.map(({ before }) => foundIn(queries, { taken, before })).find((seen) => seen);
  const added = found ? undefined : done.find((other) => isOneOf(other, taken, now));
  // The others' own forms have not heard of them yet.
  forget(added, ...done.filter((other) => other.owner === owner));
  if (found) {
    settle(deed, found.answer);
    return { outcome: { answer: found.answer as Answer } };
  }
  if (added) {
    forget(deed);
    return { outcome: { failure: DONE_BEFORE, isUnknown: false } };
  }
  if (!failure) return {};
  if (!isTemporaryError(failure)) return { same };
  if (same) {
    deed.before = same.before;
    watch(queries, deed);
  } else forget(deed);
  return { outcome: { failure, deed: same && deed, isUnknown: !!same } };
}

async function sendNow<Answer>(
  queries: QueryClient,
  deed: Deed,
  { same }: Before<Answer>,
  { taken, send }: Press<Answer>,
): Promise<Outcome<Answer>> {
  deed.before = same ? same.before : taken && recordOf(queries, taken);
  const sent = await send(deed.key).then(
    (answer) => ({ answer, failure: undefined }),
    (failure: Error) => ({ failure }),
  );
  const isLost = !!sent.failure && isTemporaryError(sent.failure);
  const isWrongEntry = (sent.failure as { code?: unknown } | undefined)?.code === "VALIDATION_ERROR";
  if (!taken || isWrongEntry) {
    if (!isLost) forget(deed);
    return sent.failure ? { failure: sent.failure, isUnknown: false } : sent;
  }

  const unread = await lookAt(queries, taken);
  const isUnread = !!unread && isTemporaryError(unread);
  if (!sent.failure) {
    // Until the record has been read, a screen offers the deed again.
    if (isUnread && !taken.adds) watch(queries, deed);
    else settle(deed, sent.answer);
    return sent;
  }
  // A refusal stays one, whatever the record shows: that may be a colleague's deed.
  if (isLost || (same && isUnread)) watch(queries, deed);
  else if (same) deed.found = foundIn(queries, deed);
  if (deed.found) {
    forget(deed);
    return { answer: deed.found.answer as Answer };
  }
  const isOpen = isLost || (!!same && isUnread);
  if (!isOpen) forget(deed);
  return { failure: sent.failure, deed: isOpen ? deed : undefined, isUnknown: isOpen && isUnread };
}

/** The user knows its end, and so that of the same press in a form that he has left. */
export function close(deed: Deed): void {
  forget(deed, ...deedsAt(deed.place).filter(({ input }) => !!deed.taken?.adds && input === deed.input));
}

/** Whoever has left the form meanwhile may have pressed once more: that press waits for this answer. */
function settle(deed: Deed, answer: unknown): void {
  close(deed);
  deed.found = { answer, at: performance.now() };
}

/** Looks for a deed, also when another press has taken its place here. Gives why its record can't be read. */
export async function lookFor(queries: QueryClient, deed: Deed): Promise<Error | null> {
  const failure = deed.taken ? await lookAt(queries, deed.taken) : null;
  deed.found ??= foundIn(queries, deed);
  return failure;
}

async function lookAt(queries: QueryClient, { record }: Taken): Promise<Error | null> {
  return inTime(LOOK_MS, readNow(queries, record)).then(
    () => null,
    (failure: Error) => failure,
  );
}

const recordOf = (queries: QueryClient, { record }: Taken): unknown => queries.getQueryData(record.queryKey);

function foundIn(queries: QueryClient, { taken, before }: Pick<Deed, "taken" | "before">): Deed["found"] {
  const now = taken && recordOf(queries, taken);
  const answer = now === undefined ? undefined : taken?.seen(now, before);
  return answer === undefined ? undefined : { answer, at: performance.now() };
}

/** Finds the deed in whatever anybody reads of its record, now and from now on. */
function watch(queries: QueryClient, deed: Deed): void {
  deed.found = foundIn(queries, deed);
  if (deed.found) return;
  const stop = queries.getQueryCache().subscribe((event) => {
    if (!isKept(deed)) return stop();
    if (event.type !== "updated" || event.action.type !== "success") return;
    if (event.query.queryHash !== deed.place) return;
    deed.found = foundIn(queries, deed);
    if (!deed.found) return;
    stop();
    deed.onFound?.();
  });
}

/** Whether an earlier deed has added what this press is about to add, in other words. */
function isOneOf({ taken: other, found }: Deed, { adds }: Taken, now: unknown): boolean {
  if (!adds || !other?.adds) return false;
  if (adds === true || other.adds === true) return adds === other.adds;
  const entry = found?.answer as { id: string } | undefined;
  return adds(now).some(({ id }) => id === entry?.id);
}
