import { hashKey, type QueryClient } from "@tanstack/react-query";
import { newIdempotencyKey } from "@/model/server/ids";
import { ApiError, isTemporaryError, OfflineError } from "./errors";
import { inTime } from "./http";
import { readNow } from "./readNow";
import type { Taken } from "./taken";
import { currentSignIn } from "./tokens";

// A press is a deed. On a dead line its answer and the first look at its record are lost together, and nobody knows
// whether it is done. So deeds without an answer are kept here until their sign-in ends: by the record on which they
// stand, since the screen may be closed and opened anew meanwhile. The next press on that record looks at it first:
//   lookFirst   what became of the earlier ones? Most presses find none, and read nothing here
//   sendNow     sends, then reads the record, so that the screen never offers again what is done
//   watch       whatever anybody reads of the record later may show a deed whose answer was lost

export interface Press<Answer> {
  /** Whose press it is: a form, as long as it is open. */
  owner: object;
  /** When that form was opened. */
  openedAt: number;
  /** If a question was asked since. */
  pressedAt?: number;
  /** Tells this deed from any other on the record that adds something. */
  input: unknown;
  taken: Taken<Answer> | undefined;
  /** The same input keeps its key. */
  send(key: string): Promise<Answer>;
  /** Called when a deed of the user himself proves to have changed the record since the form was opened. */
  changed?(): Promise<void>;
}

export type Outcome<Answer> =
  | { answer: Answer; failure?: undefined }
  /**
   * With the deed while it may still turn out to be done. `isUnknown`: nor could its record be read. `isMissing`: it was
   * read, and doesn't show the deed.
   */
  | { failure: Error; deed?: Deed | undefined; isUnknown: boolean; isMissing?: boolean };

/** A deed whose end its user has not heard yet. */
export interface Deed {
  /** The record's key, or its owner where it has none. */
  place: string | object;
  owner: object;
  /** With the name of what it adds. */
  input: string;
  key: string;
  taken: Taken | undefined;
  pressedAt: number;
  /** The record as it was at the press. */
  before?: unknown;
  /** While it is under way. */
  ended?: Promise<unknown> | undefined;
  /** Its answer, once the server has given it or the record shows it. */
  found?: { answer: unknown; at: number } | undefined;
  onFound?: (() => void) | undefined;
}

/** Right after a lost answer the line may be dead: nobody waits for a second time-out to hear of the first. */
const LOOK_MS = 8000;

/** Said by the server, as far as callers are concerned: they show its refusals, and call all else a lost network. */
export const DONE_BEFORE = new ApiError(409, {
  code: "DONE_BEFORE",
  message: "Прошлая отправка всё-таки дошла до сервера. Проверьте, что получилось, и повторите, если нужно",
});

/** `unread`: records to which something was added since they were last read. */
const nothingKept = (signIn: number) => ({
  signIn,
  deeds: new Set<Deed>(),
  unread: new Set<Deed["place"]>(),
});
let kept = nothingKept(-1);

function deedsAt(place: string | object): Deed[] {
  if (kept.signIn !== currentSignIn()) kept = nothingKept(currentSignIn());
  return [...kept.deeds].filter((deed) => deed.place === place);
}

const isKept = (deed: Deed): boolean => kept.signIn === currentSignIn() && kept.deeds.has(deed);

const forget = (...deeds: readonly Deed[]): void => {
  for (const deed of deeds) kept.deeds.delete(deed);
};

/** Sends a press so that it is done once, and tells what became of it. */
export function doDeed<Answer>(queries: QueryClient, press: Press<Answer>): Promise<Outcome<Answer>> {
  const { owner, openedAt, pressedAt = performance.now(), taken } = press;
  const place = taken ? hashKey(taken.record.queryKey) : owner;
  const input = [taken?.adds?.name, JSON.stringify(press.input)].join(" ");
  // Buttons side by side don't wait for each other. A form does for the one that was closed while it was sending.
  const earlier = deedsAt(place).filter(
    (other) =>
      !other.ended || other.input === input || (other.pressedAt < openedAt && !isApart(other.taken, taken)),
  );
  const before = taken && recordOf(queries, taken);
  const deed: Deed = { place, owner, input, key: newIdempotencyKey(), taken, pressedAt, before };
  kept.deeds.add(deed);

  const signIn = currentSignIn();
  // The next user's name is not for this press.
  const assertSignIn = () => {
    if (signIn !== currentSignIn()) throw new OfflineError();
  };
  const work = async (): Promise<Outcome<Answer>> => {
    await Promise.all(earlier.map(({ ended }) => ended));
    assertSignIn();
    const known = await lookFirst(queries, deed, earlier, press);
    if (known.outcome) return known.outcome;
    assertSignIn();
    return sendNow(queries, deed, known.same, press);
  };
  const outcome = work();
  deed.ended = outcome.then(
    () => {
      deed.ended = undefined;
    },
    () => forget(deed),
  );
  return outcome;
}

interface Known<Answer> {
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
): Promise<Known<Answer>> {
  const adds = !!taken?.adds;
  const isSame = ({ input }: Deed) => input === deed.input;
  // Whoever has opened his form since has seen what the record shows, unless he is about to add the same again.
  const open = earlier.filter((other) =>
    isKept(other)
      ? !other.found || other.found.at > openedAt || (adds && isSame(other))
      : !!other.found && isSame(other),
  );
  const same = open.find(isSame);
  // This press takes their place. Another button may send the same input for something else.
  const replaced = open.filter((other) => isSame(other) && (other.owner === owner || adds));
  deed.key = replaced[0]?.key ?? deed.key;
  // What is added can only be told from what was there.
  const isListMissing = adds && recordOf(queries, taken) === undefined;
  const isListOld = adds && kept.unread.has(deed.place);
  const isClear = !taken || (open.length === 0 && !isListMissing && !isListOld);
  const failure = isClear ? null : await lookAt(queries, taken, open.length === 0 && !isListOld);
  if (!isClear && !failure) kept.unread.delete(deed.place);
  forget(...replaced);
  if (isClear) return { same };

  const done = open.filter(({ found }) => found);
  if (done.length > 0) await changed?.();
  // The others' own forms have not heard of them yet.
  forget(...done.filter((other) => other.owner === owner));
  // What he had before his eyes at this press may be why he adds another one.
  const isThis = (other: Deed) =>
    !adds || (isSame(other) && !!other.found && other.found.at >= deed.pressedAt);
  for (const { before } of done.filter(isThis)) {
    const found = foundIn(queries, { taken, before });
    if (!found) continue;
    deed.before = before;
    settle(deed, found.answer);
    return { outcome: { answer: found.answer as Answer } };
  }
  const added = done.find((other) => isOneOf(other, taken, recordOf(queries, taken)));
  if (added) {
    forget(added, deed);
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

/** `same`: the same press without an answer, which may be why this one is refused. */
async function sendNow<Answer>(
  queries: QueryClient,
  deed: Deed,
  same: Deed | undefined,
  { taken, send }: Press<Answer>,
): Promise<Outcome<Answer>> {
  const signIn = currentSignIn();
  if (same) deed.before = same.before;
  // An entry of an earlier deed may have come to light since the press.
  else if (taken?.adds) deed.before = recordOf(queries, taken);
  const sent = await send(deed.key).then(
    (answer) => ({ answer, failure: undefined }),
    (failure: Error) => ({ failure }),
  );
  const isLost = !!sent.failure && isTemporaryError(sent.failure);
  const isWrongEntry = (sent.failure as { code?: unknown } | undefined)?.code === "VALIDATION_ERROR";
  if (!taken || isWrongEntry || signIn !== currentSignIn()) {
    if (!isLost) forget(deed);
    return sent.failure ? { failure: sent.failure, isUnknown: false } : sent;
  }

  const unread = await lookAt(queries, taken);
  const isUnread = !!unread && isTemporaryError(unread);
  // Something on the way answers with nothing as well, and then the record alone can tell.
  const isEmpty = isUnread && !sent.failure && (sent.answer ?? null) === null;
  if (!sent.failure && !isEmpty) {
    if (isUnread && !taken.adds) {
      // Until the record has been read, by whomever, a screen offers the deed again.
      deed.taken = { ...taken, seen: () => sent.answer ?? true };
      watch(queries, deed);
    } else settle(deed, sent.answer);
    if (unread && taken.adds) kept.unread.add(deed.place);
    return sent;
  }
  const failure = sent.failure ?? new OfflineError();
  // A refusal stays one, whatever the record shows: that may be a colleague's deed.
  deed.found = isLost || isEmpty || same ? foundIn(queries, deed) : undefined;
  if ((isLost || isEmpty) && !deed.found) {
    watch(queries, deed);
    return { failure, deed, isUnknown: isUnread, isMissing: !unread };
  }
  forget(deed);
  return deed.found ? { answer: deed.found.answer as Answer } : { failure, isUnknown: false };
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
  find(queries, deed);
  return failure;
}

/** Reads the record, and gives why it can't be read. */
const lookAt = (queries: QueryClient, { record }: Taken, mayJoin = false): Promise<Error | null> =>
  inTime(LOOK_MS, readNow(queries, record, mayJoin)).then(
    () => null,
    (failure: Error) => failure,
  );

const recordOf = (queries: QueryClient, { record }: Taken): unknown => queries.getQueryData(record.queryKey);

function foundIn(queries: QueryClient, { taken, before }: Pick<Deed, "taken" | "before">): Deed["found"] {
  const now = taken && recordOf(queries, taken);
  if (now === undefined) return undefined;
  try {
    const answer = taken?.seen(now, before);
    return answer === undefined ? undefined : { answer, at: performance.now() };
  } catch {
    // A saved record may lack what newer ones have.
    return undefined;
  }
}

/** Finds the deed in whatever anybody reads of its record from now on. */
function watch(queries: QueryClient, deed: Deed): void {
  const stop = queries.getQueryCache().subscribe((event) => {
    if (!isKept(deed)) return stop();
    if (event.type !== "updated" || event.action.type !== "success") return;
    if (event.query.queryHash !== deed.place) return;
    find(queries, deed);
    if (deed.found) stop();
  });
}

function find(queries: QueryClient, deed: Deed): void {
  if (deed.found) return;
  deed.found = foundIn(queries, deed);
  if (deed.found) deed.onFound?.();
}

/** Whether they add different things. */
const isApart = (one: Taken | undefined, other: Taken | undefined): boolean =>
  !!one?.adds && !!other?.adds && one.adds.name !== other.adds.name;

/** Whether an earlier deed has added what this press is about to add, in other words. */
function isOneOf({ taken: other, found }: Deed, taken: Taken, now: unknown): boolean {
  const { adds } = taken;
  if (!adds || !other?.adds || isApart(other, taken)) return false;
  if (!adds.among) return true;
  const entry = found?.answer as { id: string } | undefined;
  return adds.among(now).some(({ id }) => id === entry?.id);
}
