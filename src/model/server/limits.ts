/** The platform's shared limits. Messages that quote one take the number from here. */
export const LIMITS = {
  MAX_PHOTOS_PER_REQUEST: 8,
  MAX_PROBLEM_PHOTOS: 5,
  MAX_PHOTOS_PER_EQUIPMENT: 5,
  MAX_PHOTO_SIZE_BYTES: 5 * 1024 * 1024,
  MIN_ENGINEER_REPORT_LENGTH: 20,
  MIN_REASON_LENGTH: 10,
  MAX_ENGINEER_HOURS: 24,
  MAX_TITLE_LENGTH: 200,
  MIN_PASSWORD_LENGTH: 10,
  MAX_PASSWORD_LENGTH: 200,
  DEFAULT_PAGE_SIZE: 20,
  MAX_PAGE_SIZE: 100,
  SEARCH_TOTAL_MAX: 1000,
  STALE_REQUEST_HOURS: 24,
  NOTIFICATION_FEED_SIZE: 30,
  NOTIFICATION_RETENTION_DAYS: 60,
  BATCH_ALERT_MIN_CLAIMS: 2,
  BATCH_ALERT_WINDOW_DAYS: 30,
} as const;

/** How many symbols a reason still lacks. */
export const missingReason = (reason: string) => LIMITS.MIN_REASON_LENGTH - reason.trim().length;
