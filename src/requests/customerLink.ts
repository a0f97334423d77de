import { formatDate } from "@/model/time/dates";
import type { Instant } from "@/model/time/timeZones";

/** How long a customer can still follow a closed request. */
export const STATUS_LINK_DAYS_AFTER_CLOSE = 90;

export const CUSTOMER_LINK_TEXTS = {
  rotate: "Новая ссылка",
  rotateTitle: "Выпустить новую ссылку?",
  rotateMessage:
    "Старая ссылка заказчика и ссылка из его обращения перестанут открываться — отправьте ему новую.",
  rotated: "Новая ссылка выпущена — старая больше не открывается",
} as const;

export function customerLinkExpiryText(expiresAt: Instant | null | undefined): string {
  return expiresAt
    ? `Ссылка действует до ${formatDate(expiresAt)}.`
    : `Ссылка действует, пока заявка открыта, и ${STATUS_LINK_DAYS_AFTER_CLOSE} дней после закрытия.`;
}

const DAY_MS = 24 * 60 * 60_000;

/** When the platform closes the link, counted from the later of the two instants. Never while the request is open. */
export function statusLinkExpiresAt(
  closedAt: Instant | null | undefined,
  laterAt?: Instant | null,
): string | null {
  if (!closedAt) return null;
  const last = Math.max(new Date(closedAt).getTime(), laterAt ? new Date(laterAt).getTime() : 0);
  return new Date(last + STATUS_LINK_DAYS_AFTER_CLOSE * DAY_MS).toISOString();
}
