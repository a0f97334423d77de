import { at } from "./at";
import {
  ApiError,
  heldFor,
  isTemporaryError,
  isTurnedAway,
  OfflineError,
  StrangerError,
  unsent,
} from "./errors";
import { formRest } from "./formRest";
import { answerOf, fetchWithTimeout, inTime, toApiError } from "./http";
import { API_PREFIX, CLIENT_TAG, TIMEOUT_MS, UPLOAD_TIMEOUT_MS } from "./server";
import { noteServerTime } from "./serverClock";
import { profileOf } from "./sessionRules";
import {
  accessToken,
  authHeader,
  currentSignIn,
  RefreshRefused,
  refresh,
  refreshUnderWay,
  signedInUserId,
} from "./tokens";

/** Time limit of a first full-size photo while the speed of the link is not known. */
export const FIRST_FULL_TIMEOUT_MS = 15_000;

type Scalar = string | number | boolean | null | undefined;

export interface ApiOptions {
  method?: string;
  query?: Record<string, Scalar | readonly Scalar[]>;
  body?: unknown;
  form?: FormData;
  /** The version of the record being changed. */
  ifMatch?: string;
  idempotencyKey?: string;
  timeoutMs?: number;
  /** Whose call this is. Without him signed in it fails like a lost connection, so that his queue keeps it. */
  user?: string;
  /** It carries what the phone gives up once the server has it, as every form does. */
  isWork?: boolean;
  /** Tells whether the platform has answered, and fails when not: nobody else is asked. */
  judge?(answer: unknown): unknown;
  /** Fails when the answer leaves in doubt that the server has what was sent, and it has not. */
  check?(answer: unknown): unknown;
  /** What the phone knows from earlier reads of the same. */
  known?: unknown;
}

let sessionLost: (() => void) | null = null;

/** Registers what happens when a call finds that the sign-in can't be renewed. */
export function setSessionLostHandler(handler: (() => void) | null): void {
  sessionLost = handler;
}

/** The one call to the server for every screen and queue. */
export async function api<T = unknown>(path: string, options: ApiOptions = {}): Promise<T> {
  const begun = performance.now();
  callsUnderWay += 1;
  const asked = ask<T>(path, options).finally(() => {
    callsUnderWay -= 1;
  });
  const { said, answer, arrivedAt } = await asked.catch(async (failure: unknown) => {
    if (path !== ME) await assertPlatformRefuses(failure, options, begun);
    else if (isDoubtful(failure)) throw new StrangerError();
    throw failure;
  });
  if (options.judge) options.judge(said);
  else if (path !== ME) await assertPlatform(said, options, begun);
  else if (profileOf(said)) noteRecord();
  else throw new StrangerError();
  // Not before: whoever has answered in the platform's place says nothing of it.
  noteServerTime(answer, arrivedAt);
  await options.check?.(said);
  return said;
}

/** For what a queue sends, or would have to. */
export const workApi: typeof api = <T>(path: string, options: ApiOptions = {}): Promise<T> => {
  const send = () => api<T>(path, { ...options, isWork: true });
  if (options.form) {
    return formRest.send(options.idempotencyKey ?? path, send, () => assertReachable(options.user, isHeard));
  }
  if ((options.method ?? "GET") !== "GET") return send();
  // What is read decides about work. The page of a filter must not: the work stays, and goes again.
  return send().catch((failure: unknown) => {
    throw isDoubtful(failure) ? new StrangerError() : failure;
  });
};

async function ask<T>(path: string, options: ApiOptions) {
  const signIn = currentSignIn();
  const limit = options.timeoutMs ?? (options.form ? UPLOAD_TIMEOUT_MS : TIMEOUT_MS);
  // A photo is too much to send only to hear that the token is missing.
  if (options.form && !accessToken() && signedInUserId() !== null) {
    await renew(signIn, limit).catch((failure: Error) => {
      throw unsent(failure);
    });
  }
  let answer = await send(path, options, signIn, limit);
  if (answer.status === 401) {
    await renew(signIn, limit);
    answer = await send(path, options, signIn, limit);
  }
  if (answer.status === 401) assertSignIn(signIn);
  if (!answer.ok) throw await toApiError(answer);
  const arrivedAt = Date.now();
  const isWorkTaken = !!options.isWork && (!!options.form || (options.method ?? "GET") !== "GET");
  return { said: await answerOf<T>(answer, limit, isWorkTaken), answer, arrivedAt };
}

const ME = at("auth", "me");
let asking: Promise<unknown> | null = null;

/** How long an answer without a record waits for one among the calls under way. */
const WAITS_MS = 500;
let callsUnderWay = 0;
let recordAt = Number.NEGATIVE_INFINITY;
/** Somebody else has answered in the platform's place, and since when it has been back. */
let isAway = false;
let backAt = Number.NEGATIVE_INFINITY;
const noteRecord = () => {
  recordAt = performance.now();
  if (isAway) backAt = recordAt;
  isAway = false;
  formRest.heard();
};

/**
 * Fails when the platform can't be heard, or takes nothing from this user. Another refusal meets what is sent next, as
 * does a failure that `passes`.
 */
export async function assertReachable(
  user: string | undefined,
  passes: (failure: unknown) => boolean = () => false,
): Promise<void> {
  await api(ME, { user }).catch((failure: Error) => {
    if (heldFor(failure)) throw unsent(failure);
    if (isTemporaryError(failure) && !passes(failure)) throw unsent(unheard(failure));
  });
}

/** A platform that says itself why it fails was heard. */
const isHeard = (failure: unknown) => failure instanceof ApiError && !failure.isUnexplained;

/** That somebody else answers says nothing of the link. */
const unheard = (failure: unknown) => (isTurnedAway(failure) ? new StrangerError() : new OfflineError());

/**
 * `{"status":"maintenance"}` or `[]` may come from something on the way. It would empty a saved card, or take work off
 * the phone. So an answer that shows no record counts only while the platform itself knows the user.
 */
export async function assertPlatform(answer: unknown, options: ApiOptions, begun: number): Promise<void> {
  if (hasRecord(answer)) return noteRecord();
  if (!canAsk(options)) return;
  if (!(await isBelieved(answer, options, begun))) await askPlatform();
  assertWasThere(begun);
}

const isDoubtful = (failure: unknown): failure is ApiError =>
  failure instanceof ApiError && failure.isUnexplained && !isTemporaryError(failure);

/** A filter on the way refuses with a page of its own. So a refusal without a reason counts under the same condition. */
export async function assertPlatformRefuses(
  failure: unknown,
  options: ApiOptions,
  begun: number,
): Promise<void> {
  if (!isDoubtful(failure) || !canAsk(options)) return;
  await askPlatform();
  assertWasThere(begun);
  // The platform knows the user. What waits for his next sign-in would be sent again and again.
  if (failure.status === 401) throw new ApiError(403, failure, true);
}

/** Without a user the platform says nothing. When he has left while his work went out, it waits for him. */
function canAsk({ user }: ApiOptions): boolean {
  const signedIn = signedInUserId();
  if (user !== undefined && user !== signedIn) throw new OfflineError();
  return signedIn !== null;
}

async function askPlatform(): Promise<void> {
  asking ??= api(ME).finally(() => {
    asking = null;
  });
  await asking.catch(() => {
    isAway = true;
    throw new StrangerError();
  });
}

/** The platform may have come back only after an answer: the next try tells. */
function assertWasThere(begun: number): void {
  if (begun < backAt) throw new StrangerError();
}

const isFilled = (value: unknown) => !!value && (typeof value !== "object" || Object.keys(value).length > 0);

/** Gateways tell of a failure with status 200 as well. */
const tellsOfError = (answer: unknown): boolean => {
  const { error, errors } = Object(answer) as { error?: unknown; errors?: unknown };
  return isFilled(error) || isFilled(errors);
};

const isFilledList = (value: unknown) => Array.isArray(value) && value.length > 0;

export function hasRecord(answer: unknown): boolean {
  if (tellsOfError(answer)) return false;
  const { id } = Object(answer) as { id?: unknown };
  return typeof id === "string" || isFilledList(answer) || Object.values(Object(answer)).some(isFilledList);
}

async function isBelieved(answer: unknown, options: ApiOptions, begun: number): Promise<boolean> {
  const { method = "GET", form, isWork, known } = options;
  // After a press its record is read; of work nothing is left to read.
  if (form || method !== "GET") return !form && !isWork && (answer ?? null) === null;
  if (tellsOfError(answer)) return false;
  // What would empty a record is always doubted. What was as empty before changes nothing, whoever has said it.
  if (hasRecord(known)) return false;
  if (known !== undefined && JSON.stringify(known) === JSON.stringify(answer ?? null)) return true;
  // A record that came meanwhile speaks for nothing but an empty list: a card is read together with its empty sections.
  if (answer && !Array.isArray(answer) && !Object.values(answer).some(Array.isArray)) return false;
  const waited = performance.now() + WAITS_MS;
  while (recordAt <= begun && callsUnderWay > 0 && performance.now() < waited)
    await new Promise((resolve) => setTimeout(resolve, 20));
  return recordAt > begun;
}

/**
 * A call belongs to the sign-in under which it was begun. Under any later one, the same user's too, it fails like a
 * lost connection: it must not go out under another name, and its refusal says nothing about the present sign-in.
 */
function assertSignIn(signIn: number): void {
  if (signIn !== currentSignIn()) throw new OfflineError();
}

async function send(path: string, options: ApiOptions, signIn: number, limit: number): Promise<Response> {
  const underWay = accessToken() ? null : refreshUnderWay();
  if (underWay) await settled(underWay, limit);
  assertSignIn(signIn);
  if (options.user !== undefined && options.user !== signedInUserId()) throw new OfflineError();
  const { method, body, form, ifMatch, idempotencyKey } = options;
  const request = {
    method: method ?? (form ? "POST" : "GET"),
    headers: {
      ...authHeader(),
      "X-Client": CLIENT_TAG,
      ...(ifMatch && { "If-Match": ifMatch }),
      ...(idempotencyKey && { "Idempotency-Key": idempotencyKey }),
      ...(body !== undefined && { "Content-Type": "application/json" }),
    },
    body: form ?? (body === undefined ? undefined : JSON.stringify(body)),
  };
  return fetchWithTimeout(addressOf(path, options.query), request, limit);
}

/** Waits for a refresh, whatever its outcome, but no longer than the call itself may take. */
async function settled(underWay: Promise<void>, limit: number): Promise<void> {
  await inTime(
    limit,
    underWay.catch(() => {}),
  );
}

async function renew(signIn: number, limit: number): Promise<void> {
  assertSignIn(signIn);
  const failure = await inTime(limit, refresh()).then(
    () => null,
    (error: unknown) => error,
  );
  assertSignIn(signIn);
  if (failure instanceof RefreshRefused) {
    sessionLost?.();
    throw new ApiError(401, { code: "UNAUTHENTICATED", message: "Сессия истекла, войдите заново" });
  }
  if (failure) throw failure;
}

function addressOf(path: string, query: ApiOptions["query"] = {}): string {
  const url = new URL(API_PREFIX + path);
  for (const [name, value] of Object.entries(query)) {
    if (Array.isArray(value)) for (const one of value) url.searchParams.append(name, String(one));
    else if (value !== undefined && value !== null && value !== "") url.searchParams.set(name, String(value));
  }
  return url.href;
}
