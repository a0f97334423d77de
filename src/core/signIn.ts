import { readSecret, writeSecret } from "@/device/secrets";
import type { SessionUser } from "@/model/account/sessionUser";
import { ApiError, OfflineError } from "./errors";
import { answerOf, fetchWithTimeout, inTime, toApiError } from "./http";
import { API_PREFIX, TIMEOUT_MS } from "./server";
import { profileOf } from "./sessionRules";
import {
  beginSignIn,
  checkTokens,
  closeSignIn,
  currentSignIn,
  forgetTokens,
  RefreshRefused,
  readRefreshToken,
  refresh,
  refreshUnderWay,
  saveSessionUser,
  setTokenOwner,
  type TokenAnswer,
} from "./tokens";

/** The server wants a code that it sent by e-mail, because it does not know this phone. */
export interface LoginChallenge {
  id: string;
  email: string;
}

export type DemoMode = "ENGINEER" | "OPERATOR";

const DEVICE_KEY = "kalvor.device";

/** Secure-store keys take only letters, digits and a few signs. */
function deviceKey(email: string): string {
  const escaped = encodeURIComponent(email.toLowerCase()).replace(
    /[^a-z0-9.-]/g,
    (character) => `_${character.charCodeAt(0).toString(16)}`,
  );
  return `${DEVICE_KEY}.${escaped}`;
}

async function deviceToken(email: string): Promise<string | null> {
  const read = (key: string) => readSecret(key).catch(() => null);
  return (await read(deviceKey(email))) ?? (await read(DEVICE_KEY));
}

/** The sign-in calls go beside `api`: a 401 is their answer, not an expired token. */
async function post<T>(path: string, body: unknown, headers: Record<string, string> = {}): Promise<T> {
  const request = {
    method: "POST",
    headers: { "Content-Type": "application/json", ...headers },
    body: JSON.stringify(body),
  };
  const answer = await fetchWithTimeout(API_PREFIX + path, request, TIMEOUT_MS);
  if (!answer.ok) throw await toApiError(answer);
  return answerOf<T>(answer, TIMEOUT_MS);
}

/** A sign-in as the platform gives it. Whatever else answers in its place counts as no connection. */
function signInOf(answer: TokenAnswer | undefined): TokenAnswer {
  checkTokens(answer);
  const user = profileOf(answer?.user);
  if (!answer || !user) throw new OfflineError();
  return { ...answer, user };
}

function challengeOf(answer: { challenge?: LoginChallenge } | undefined): LoginChallenge {
  const { id, email } = answer?.challenge ?? {};
  if (typeof id !== "string" || typeof email !== "string") throw new OfflineError();
  return { id, email };
}

/** Grows whenever the sign-ins that are under way have come too late. */
let round = 0;

/** Tells that somebody is on his first screen: no other sign-in may take it from him. */
export function dropPendingSignIns(): void {
  round += 1;
}

async function keepDevice({ deviceToken: token, user }: TokenAnswer): Promise<void> {
  if (token && user.email) await writeSecret(deviceKey(user.email), token).catch(() => {});
}

/** Takes a sign-in over, unless it was begun in an earlier round. */
async function accept(answer: TokenAnswer, begunIn: number): Promise<SessionUser | null> {
  if (begunIn !== round) return null;
  dropPendingSignIns();
  const begun = beginSignIn(answer);
  const signIn = currentSignIn();
  await keepDevice(answer);
  await begun;
  return signIn === currentSignIn() ? answer.user : null;
}

async function askLogin(
  email: string,
  password: string,
): Promise<{ challenge: LoginChallenge } | TokenAnswer> {
  const known = await deviceToken(email);
  const answer = await post<(TokenAnswer & { challenge?: LoginChallenge }) | undefined>("/auth/login", {
    email,
    password,
    ...(known && { deviceToken: known }),
  });
  return answer?.challenge ? { challenge: challengeOf(answer) } : signInOf(answer);
}

/** Like all sign-ins it gives no user when another one has come first. */
export async function login(
  email: string,
  password: string,
): Promise<{ challenge: LoginChallenge } | { user: SessionUser | null }> {
  const begunIn = round;
  const answer = await askLogin(email, password);
  return "challenge" in answer ? { challenge: answer.challenge } : { user: await accept(answer, begunIn) };
}

/** Whether somebody could sign in so. Nobody is signed in by asking. */
export async function isPasswordOf(email: string, password: string): Promise<boolean> {
  try {
    const answer = await askLogin(email, password);
    if ("challenge" in answer) return true;
    await keepDevice(answer);
    await post("/auth/logout", { refreshToken: answer.refreshToken }).catch(() => {});
    return true;
  } catch (failure) {
    if (failure instanceof ApiError && failure.code === "INVALID_CREDENTIALS") return false;
    throw failure;
  }
}

export async function verifyLogin(challengeId: string, code: string): Promise<SessionUser | null> {
  const begunIn = round;
  return accept(signInOf(await post("/auth/login/verify", { challengeId, code })), begunIn);
}

export async function resendLoginCode(challengeId: string): Promise<LoginChallenge> {
  return challengeOf(await post("/auth/login/resend", { challengeId }));
}

export async function loginDemo(mode: DemoMode = "ENGINEER"): Promise<SessionUser | null> {
  const begunIn = round;
  const answer = await post<TokenAnswer>("/auth/demo", { mode, source: "/app" }, { "X-Client": "android" });
  return accept(signInOf(answer), begunIn);
}

/** "none": no sign-in is stored or the server refused it. "offline": nobody could tell. */
export async function restoreSession(): Promise<"ok" | "none" | "offline"> {
  try {
    await refresh();
    return "ok";
  } catch (failure) {
    return failure instanceof RefreshRefused ? "none" : "offline";
  }
}

/** Signs out on the server, if it answers in time, and on the phone in any case. */
export async function logout(): Promise<void> {
  dropPendingSignIns();
  await inTime(TIMEOUT_MS, leaveServer()).catch(() => {});
  closeSignIn();
  setTokenOwner(null);
  await forgetTokens().catch(() => {});
  await saveSessionUser(null).catch(() => {});
}

async function leaveServer(): Promise<void> {
  const signIn = currentSignIn();
  // Its answer brings the token that the server has to forget.
  await refreshUnderWay()?.catch(() => {});
  if (signIn !== currentSignIn()) return;
  closeSignIn();
  const refreshToken = await readRefreshToken();
  if (refreshToken) await post("/auth/logout", { refreshToken });
}
