/** "N" and a number: the kind of event. */
export type NotificationCode = `N${number}`;

/** A notification as the server lists it. */
export interface NotificationItem {
  id: string;
  code: NotificationCode;
  title: string;
  body: string;
  createdAt: string;
  readAt: string | null;
  requestId?: string;
  listingId?: string;
  fleetHandoverId?: string;
  acceptanceRow?: string;
  partQuoteId?: string;
  /** Held back for the digest of the shift. */
  digestDeferred?: boolean;
}

/** What a notification on the phone carries for a tap on it or its buttons. */
export interface NotificationData {
  requestId?: string;
  listingId?: string;
  fleetHandoverId?: string;
  acceptanceRow?: string;
  code: NotificationCode;
  requestNumber: string | null;
  phone: string | null;
  id?: string;
  partQuoteId?: string;
}

/** Announces the digest of a shift, whose id is the notification's own. */
export const SHIFT_DIGEST_CODE = "N157";

const SHIFT_ROUTINE: readonly string[] = ["N52", "N86", "N104", "N144", "N146"];
const URGENT: readonly string[] = [
  "N1",
  "N7",
  "N62",
  "N63",
  "N67",
  "N91",
  "N100",
  "N133",
  "N148",
  "N149",
  "N150",
  "N152",
  "N158",
  "N171",
];

/** What can wait for the digest of the shift. */
export const isShiftRoutine = (code: string): boolean => SHIFT_ROUTINE.includes(code);
/** What is told at once, whatever the digest collects. */
export const isUrgentNotification = (code: string): boolean => URGENT.includes(code);

/** The buttons of notifications. */
export const ACCEPT_ACTION = "accept";
export const CALL_ACTION = "call";
export const REASSIGN_ACTION = "reassign";

const accept = { id: ACCEPT_ACTION, title: "Принять" };
const call = { id: CALL_ACTION, title: "Позвонить" };
const reassign = { id: REASSIGN_ACTION, title: "Переназначить" };

/** Which buttons a notification of a category has. */
export const NOTIFICATION_CATEGORIES = {
  "kalvor-assignment": [accept],
  "kalvor-call": [call, reassign],
  "kalvor-call-only": [call],
} as const;
type Category = keyof typeof NOTIFICATION_CATEGORIES;

const CATEGORY_OF: Record<string, Category> = {
  N1: "kalvor-assignment",
  N62: "kalvor-call",
  N63: "kalvor-call-only",
};

export const notificationCategory = (code: string, requestId: string | undefined): Category | undefined =>
  requestId ? CATEGORY_OF[code] : undefined;

export function notificationData(item: NotificationItem): NotificationData {
  const { code, title, body, requestId, listingId, fleetHandoverId, acceptanceRow } = item;
  return {
    requestId,
    listingId,
    ...(fleetHandoverId && { fleetHandoverId }),
    ...(acceptanceRow && { acceptanceRow }),
    code,
    requestNumber: requestNumberFrom(`${title} ${body}`),
    phone: code === "N62" || code === "N63" ? phoneFrom(body) : null,
  };
}

export function requestNumberFrom(text: string): string | null {
  return /\b[A-Z]{2,6}-\d{8}-\d{4}\b/.exec(text)?.[0] ?? null;
}

/** The number that a text asks to call: digits, with a leading "+" if it has one. */
export function phoneFrom(text: string): string | null {
  const written = /позвоните:\s*(\+?[\d\s()-]{6,19}\d)/.exec(text)?.[1];
  return written?.replace(/[^\d+]/g, "") ?? null;
}
