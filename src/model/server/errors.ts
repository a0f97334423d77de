/** The platform's error codes with the status that the server answers them with. */
export const ERROR_CODES = {
  UPGRADE_REQUIRED: 426,
  VALIDATION_ERROR: 400,
  UNAUTHENTICATED: 401,
  INVALID_CREDENTIALS: 401,
  FORBIDDEN: 403,
  NOT_ASSIGNEE: 403,
  USER_INACTIVE: 403,
  COMPANY_BLOCKED: 403,
  PASSWORD_CHANGE_REQUIRED: 403,
  NOT_FOUND: 404,
  INVALID_TRANSITION: 409,
  STALE_VERSION: 409,
  DUPLICATE: 409,
  LISTING_CLOSED: 409,
  SHARED_RECORDS: 409,
  PAYMENT_REQUIRED: 409,
  LINK_EXPIRED: 410,
  FILE_TOO_LARGE: 413,
  TRANSITION_PRECONDITION_FAILED: 422,
  PHOTO_LIMIT_REACHED: 422,
  RATE_LIMITED: 429,
  INTERNAL_ERROR: 500,
  SERVICE_UNAVAILABLE: 503,
} as const;
export type ErrorCode = keyof typeof ERROR_CODES;

/** What the platform's own rules raise; the status follows from the code. */
export class AppError extends Error {
  override readonly name = "AppError";
  readonly status: number | undefined;

  constructor(
    readonly code: ErrorCode | (string & {}),
    message: string,
    readonly details?: unknown,
  ) {
    super(message);
    this.status = Object.hasOwn(ERROR_CODES, code) ? ERROR_CODES[code as ErrorCode] : undefined;
  }
}
