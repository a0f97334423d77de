import { inOrder } from "@/device/inOrder";
import { readSecret, writeSecret } from "@/device/secrets";
import type { SessionUser } from "@/model/account/sessionUser";
import { OfflineError, StrangerError } from "./errors";
import { answerOf, fetchWithTimeout, isPage, platformError, toApiError } from "./http";
import { API_PREFIX, UPLOAD_TIMEOUT_MS } from "./server";

const REFRESH_KEY = "kalvor.refresh";
const USER_KEY = "kalvor.user";

/**
 * Who the tokens belong to. `signIn` counts sign-ins and sign-outs: what was begun under an earlier one (a refresh, a
 * repeated call) may neither store nor delete anything of the present one.
 */
const held = { signIn: 0, accessToken: null as string | null, userId: null as string | null };

export const currentSignIn = (): number => held.signIn;
export const accessToken = (): string | null => held.accessToken;
export const signedInUserId = (): string | null => held.userId;
export const authHeader = (): Record<string, string> =>
  held.accessToken ? { Authorization: `Bearer ${held.accessToken}` } : {};

/**
 * Gives what tells later whether this sign-in still holds. When the server has ended it, its number stays as it is and
 * its user goes.
 */
export function watchSignIn(): () => boolean {
  const { signIn, userId } = held;
  return () => signIn === held.signIn && (userId === null || userId === held.userId);
}

/** Tells the client for whom its tokens were issued. */
export function setTokenOwner(userId: string | null): void {
  held.userId = userId;
}

// One after another: right after a sign-in the store still holds the last user's token.
const inStore = inOrder();

/** The token that the store did not take. The one in the store is used up, so the sign-in hangs on this one. */
let unstored: string | null = null;
let profile: unknown = null;

// A start must never show one user over another's token, so a profile is stored only beside its own.
const writeProfile = () =>
  writeSecret(USER_KEY, profile && unstored === null ? JSON.stringify(profile) : null);

function storeRefreshToken(token: string | null): Promise<void> {
  return inStore(async () => {
    const wasMissing = unstored !== null;
    unstored = token;
    await writeSecret(REFRESH_KEY, token);
    unstored = null;
    if (wasMissing && profile) await writeProfile();
  });
}
export const saveRefreshToken = (token: string): Promise<void> => storeRefreshToken(token);
export const clearRefreshToken = (): Promise<void> => storeRefreshToken(null);

export const readRefreshToken = (): Promise<string | null> =>
  inStore(async () => unstored ?? readSecret(REFRESH_KEY));

export function saveSessionUser(user: unknown): Promise<void> {
  return inStore(() => {
    profile = user;
    return writeProfile();
  });
}

export async function readSessionUser(): Promise<unknown> {
  const text = await inStore(() => readSecret(USER_KEY));
  try {
    return text === null ? null : JSON.parse(text);
  } catch {
    return null;
  }
}

export interface TokenAnswer {
  accessToken: string;
  refreshToken: string;
  user: SessionUser;
  deviceToken?: string;
}

/** Whatever else answers in the platform's place counts as no connection. */
export function checkTokens(answer: Partial<TokenAnswer> | null | undefined): void {
  const tokens = [answer?.accessToken, answer?.refreshToken];
  if (!tokens.every((token) => typeof token === "string" && token)) throw new OfflineError();
}

/** Takes over a sign-in that the server has accepted. */
export async function beginSignIn(answer: TokenAnswer): Promise<void> {
  held.signIn += 1;
  const { signIn } = held;
  held.accessToken = answer.accessToken;
  held.userId = answer.user.id;
  // An app that dies right here must not start with one user's profile and another's token.
  const saved = (await readSessionUser().catch(() => null)) as Partial<SessionUser> | null;
  if (saved && saved.id !== answer.user.id) await saveSessionUser(null).catch(() => {});
  if (signIn === held.signIn) await saveRefreshToken(answer.refreshToken).catch(() => {});
}

/** Ends the sign-in for everything begun so far, while the tokens still serve the calls of the sign-out. */
export function closeSignIn(): void {
  held.signIn += 1;
}

export async function forgetTokens(): Promise<void> {
  held.accessToken = null;
  await clearRefreshToken();
}

/** The server refused to renew the sign-in, or there is none to renew. */
export class RefreshRefused extends Error {}

let refreshing: { signIn: number; done: Promise<void> } | null = null;

/** The refresh under way for the present user, if any. */
export const refreshUnderWay = (): Promise<void> | null =>
  refreshing?.signIn === held.signIn ? refreshing.done : null;

/** Renews the access token; everybody who needs it meanwhile shares the one request. */
export function refresh(): Promise<void> {
  const underWay = refreshUnderWay();
  if (underWay) return underWay;
  const signIn = held.signIn;
  const done = renew(signIn).finally(() => {
    if (refreshing?.done === done) refreshing = null;
  });
  refreshing = { signIn, done };
  return done;
}

async function renew(signIn: number): Promise<void> {
  const refreshToken = await readRefreshToken();
  if (!refreshToken) throw new RefreshRefused("нет сохранённой сессии");
  const request = {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({ refreshToken }),
  };
  // Its answer carries the next refresh token, so it is given far more time than the calls that wait for it.
  const answer = await fetchWithTimeout(`${API_PREFIX}/auth/refresh`, request, UPLOAD_TIMEOUT_MS);
  // A version that is too old is told so; its user stays, as the screen that stops him promises.
  if (answer.status >= 500 || [426, 429].includes(answer.status)) throw await toApiError(answer);
  if (!answer.ok) {
    // Only the platform's own word signs a user out, not that of a gateway or a hotspot.
    const isPlatforms = answer.status === 401 ? !(await isPage(answer)) : await platformError(answer);
    if (!isPlatforms) throw new StrangerError();
    // Kept, it would hold up the next start until the server has refused it once more.
    if (signIn === held.signIn) await forgetTokens().catch(() => {});
    throw new RefreshRefused("сессия недействительна");
  }
  const next = await answerOf<TokenAnswer>(answer, UPLOAD_TIMEOUT_MS);
  checkTokens(next);
  if (signIn !== held.signIn) return;
  held.accessToken = next.accessToken;
  await saveRefreshToken(next.refreshToken).catch(() => {});
}
