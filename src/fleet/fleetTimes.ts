import type { Instant } from "@/model/time/timeZones";

const HOUR = 60;
const DAY = 24 * HOUR;

/** "1 дн. 2 ч 5 мин" without what is 0, but for the minutes where they always show. */
function spanText(minutes: number, { alwaysMinutes = false } = {}): string {
  const days = Math.floor(minutes / DAY);
  const hours = Math.floor((minutes % DAY) / HOUR);
  const rest = minutes % HOUR;
  return [days && `${days} дн.`, hours && `${hours} ч`, (rest || alwaysMinutes) && `${rest} мин`]
    .filter(Boolean)
    .join(" ");
}

/** How long a shift handover has waited for its recipient. */
export function fleetHandoverWaitingText(
  { createdAt, ackDueAt }: { createdAt: string; ackDueAt: string | null },
  now: number = Date.now(),
): string {
  const waited = Math.max(0, Math.floor((now - Date.parse(createdAt)) / 60_000));
  const late = ackDueAt !== null && Date.parse(ackDueAt) <= now;
  return `Ждёт подтверждения ${spanText(waited, { alwaysMinutes: true })}${late ? " · срок истёк" : ""}`;
}

interface Reschedule {
  startsAt: Instant;
  proposedAt: Instant;
  replyDueAt?: string;
}

/** When the proposed window of a visit has to be answered: within a day, and before it begins. */
export function visitRescheduleReplyDue({ startsAt, proposedAt, replyDueAt }: Reschedule): string {
  const aDayLater = new Date(proposedAt).getTime() + DAY * 60_000;
  return replyDueAt ?? new Date(Math.min(new Date(startsAt).getTime(), aDayLater)).toISOString();
}

/** How the final deadline differs from the first one. */
export function fleetDeadlineShiftText(shiftHours: number): string {
  const minutes = Math.round(Math.abs(shiftHours) * HOUR);
  if (minutes === 0) return "Итоговый срок совпал с первым";
  return `${shiftHours < 0 ? "Раньше" : "Позже"} на ${spanText(minutes)}`;
}
