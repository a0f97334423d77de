import { ApiError, type ApiErrorBody, NoResponseError, OfflineError, StrangerError } from "./errors";

export const SERVICE_UNAVAILABLE_MESSAGE = "База данных недоступна, повторите через минуту";
export const SERVICE_UNAVAILABLE_RETRY_AFTER_S = 30;

type Transport = (url: string, request: RequestInit) => Promise<Response>;

/** Waits for a result at most so long; then fails with NoResponseError and lets `abandon` stop the work. */
export function inTime<T>(limitMs: number, work: Promise<T>, abandon?: () => void): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => {
      reject(new NoResponseError(limitMs));
      abandon?.();
    }, limitMs);
    work.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

/**
 * One request with a time limit. Gives the answer whatever its status. A redirect counts as no connection: it would
 * carry passwords and tokens to another host.
 */
export async function fetchWithTimeout(
  url: string,
  request: RequestInit,
  timeoutMs: number,
  transport: Transport = fetch,
): Promise<Response> {
  const abort = new AbortController();
  try {
    return await inTime(
      timeoutMs,
      transport(url, { ...request, redirect: "error", signal: abort.signal }),
      () => abort.abort(),
    );
  } catch (failure) {
    throw failure instanceof NoResponseError ? failure : new OfflineError();
  }
}

const PIECE = 500_000;

/** The text of an answer. A long one may take its time, as long as more of it keeps coming. */
async function textOf(answer: Response, silenceMs: number): Promise<string> {
  const reader = answer.body?.getReader();
  if (!reader) return inTime(silenceMs, answer.text());
  const decoder = new TextDecoder();
  const stop = () => void reader.cancel().catch(() => {});
  let text = "";
  let pausedAt = 0;
  for (;;) {
    const { done, value } = await inTime(silenceMs, reader.read(), stop);
    if (done) return text + decoder.decode();
    text += decoder.decode(value, { stream: true });
    // Megabytes that have already come would be read in one go, and the app stand still meanwhile.
    if (text.length - pausedAt < PIECE) continue;
    pausedAt = text.length;
    await new Promise((resolve) => setTimeout(resolve));
  }
}

/**
 * The JSON of a successful answer, nothing for a 204. A line that breaks off or falls silent in the middle and a page
 * that some hotspot put in the server's place all count as no connection.
 */
export async function answerOf<T>(answer: Response, silenceMs: number, mayBeEmpty = false): Promise<T> {
  if (answer.status === 204) return undefined as T;
  const text = await textOf(answer, silenceMs).catch((failure: unknown) => {
    throw failure instanceof NoResponseError ? failure : new OfflineError();
  });
  if (!text && mayBeEmpty) return undefined as T;
  try {
    return JSON.parse(text) as T;
  } catch {
    throw new StrangerError();
  }
}

/** What the platform says in a failed answer; nothing when something on the way has answered in its place. */
export async function platformError(
  answer: Response,
  timeoutMs = 10_000,
): Promise<ApiErrorBody["error"] | null> {
  const body = (await inTime(timeoutMs, answer.json()).catch(() => null)) as Partial<ApiErrorBody> | null;
  const code: unknown = body?.error?.code;
  if (!body?.error || typeof code !== "string" || !code) return null;
  const { message } = body.error;
  return { ...body.error, message: typeof message === "string" ? message : "" };
}

/** Whether an answer is a page of some hotspot or filter, and not one of a server that speaks JSON or says nothing. */
export async function isPage(answer: Response, timeoutMs = 10_000): Promise<boolean> {
  const text = await inTime(timeoutMs, answer.text()).catch(() => {
    throw new OfflineError();
  });
  if (!text.trim()) return false;
  try {
    const said: unknown = JSON.parse(text);
    return typeof said !== "object" || said === null || Array.isArray(said);
  } catch {
    return true;
  }
}

/** The error of a failed answer: the server's own, as far as it says one, and else one made from the status. */
export async function toApiError(answer: Response, timeoutMs?: number): Promise<ApiError> {
  const { status } = answer;
  const error = await platformError(answer, timeoutMs);
  const unsaid = errorOf(status);
  return new ApiError(status, { ...unsaid, ...error, message: error?.message || unsaid.message }, !error);
}

function errorOf(status: number): ApiErrorBody["error"] {
  if (status === 503) return { code: "SERVICE_UNAVAILABLE", message: SERVICE_UNAVAILABLE_MESSAGE };
  if (status >= 500) return { code: "INTERNAL_ERROR", message: "Сервер недоступен. Повторите позже" };
  return { code: "VALIDATION_ERROR", message: "Сервер не принял запрос. Обновите экран и повторите" };
}
