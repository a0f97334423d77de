import { AppError, type ErrorCode } from "@/model/server/errors";

export const OFFLINE_MESSAGE = "Нет связи с сервером. Проверьте интернет и повторите";

/** The error answer of the server, inside the answer's `error`. */
export interface ApiErrorBody {
  error: { code: string; message: string; details?: unknown; timestamp?: string };
}

/** The failure of a call that the server answered. Its message is shown to users unchanged. */
export class ApiError extends Error {
  override readonly name = "ApiError";
  readonly code: ErrorCode | (string & {});
  readonly details?: unknown;

  constructor(
    readonly status: number,
    error: { code: string; message: string; details?: unknown },
    /** The answer did not carry the platform's reason: something on the way may have given it. */
    readonly isUnexplained = false,
  ) {
    super(error.message);
    this.code = error.code;
    this.details = error.details;
  }
}

/** The connection failed before an answer. */
export class OfflineError extends Error {
  override readonly name = "OfflineError";
  constructor() {
    super(OFFLINE_MESSAGE);
  }
}

/** Something on the way has answered in the server's place, which counts as no connection. */
export class StrangerError extends OfflineError {}

/** No answer came within the time limit. */
export class NoResponseError extends Error {
  override readonly name = "NoResponseError";
  constructor(timeoutMs: number) {
    super(`Нет ответа сервера за ${timeoutMs / 1000} с — слабая связь`);
  }
}

/** The status of the server's answer that a failure carries, or none when no answer came. */
export function statusOf(error: unknown): number | undefined {
  const status = (error as { status?: unknown } | null | undefined)?.status;
  return typeof status === "number" ? status : undefined;
}

/** The one rule that decides between keeping a change for later and failing. */
export function isTemporaryError(error: unknown): boolean {
  const status = statusOf(error);
  return status === undefined || status >= 500 || status === 408 || status === 429;
}
export { isTemporaryError as isTemporaryFailure };

/** What the server waits for before it takes anything from this user: his own act, or that he is given access again. */
export type HeldFor = "user" | "access";

const HELD_FOR = new Map<string, HeldFor>([
  ["PASSWORD_CHANGE_REQUIRED", "user"],
  ["UPGRADE_REQUIRED", "user"],
  ["COMPANY_BLOCKED", "access"],
  ["USER_INACTIVE", "access"],
]);

/** Nothing for any other failure. What is held waits on the phone and goes afterwards. */
export const heldFor = (error: unknown): HeldFor | undefined =>
  error instanceof ApiError ? HELD_FOR.get(error.code) : undefined;

/**
 * Whether the server, or somebody in its place, has answered and not taken what was sent, though it may later. When the
 * platform was only asked before, nothing was sent.
 */
export function isTurnedAway(error: unknown): boolean {
  if (isUnsent(error)) return false;
  return (
    error instanceof StrangerError ||
    !!heldFor(error) ||
    (statusOf(error) !== undefined && isTemporaryError(error))
  );
}

const askedBefore = new WeakSet<Error>();
/** Whether a call has failed before it was sent, for the platform could not be heard. */
export const isUnsent = (error: unknown): boolean => error instanceof Error && askedBefore.has(error);
/** Notes that a call has failed before it was sent. */
export function unsent<Failure extends Error>(failure: Failure): Failure {
  askedBefore.add(failure);
  return failure;
}

/** What a user can read of a failure. Those of the phone itself speak English and give way to the fallback. */
export function messageOf(failure: unknown, fallback: string): string {
  const isOurs = [ApiError, AppError, OfflineError, NoResponseError].some((kind) => failure instanceof kind);
  return (isOurs && (failure as Error).message) || fallback;
}
