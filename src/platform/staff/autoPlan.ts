import { round2 } from "@/model/money/rounding";
import type { Priority } from "@/model/requests/requestCodes";
import { byCode } from "@/model/text/codes";
import { dayMonth } from "@/model/time/days";
import { DEFAULT_WORK_HOURS_PER_DAY, hoursNumber, requestHours } from "@/staff/dayLoad";

/** The most requests to hand to one run. */
export const AUTO_PLAN_MAX_REQUESTS = 100;

const PRIORITY_ORDER = byCode<Priority, number>({ CRITICAL: 0, HIGH: 1, NORMAL: 2, LOW: 3 }, () => 2);

interface PlanCandidate {
  userId: string;
  fullName: string;
  /** On the request's day. */
  absent: boolean;
}

export interface PlanRequest {
  requestId: string;
  number: string;
  title: string;
  plannedAt: string;
  plannedHours: number | null;
  priority: Priority;
  /** The day to plan it on. */
  day: string;
  /** The preferred ones first. */
  candidates: readonly PlanCandidate[];
}

/** The hours of one engineer's day. */
export interface PlanSlot {
  busy: number;
  capacity: number;
}

export interface PlanChoice
  extends Pick<PlanRequest, "requestId" | "number" | "title" | "plannedAt" | "plannedHours"> {
  /** The hours counted for the request. */
  hours: number;
  /** None when nobody could be chosen. */
  userId: string | null;
  fullName: string | null;
  reason: string;
  overload: boolean;
}

export function slotKey(userId: string, day: string): string {
  return `${userId}|${day}`;
}

function inPlanningOrder(a: PlanRequest, b: PlanRequest): number {
  return (
    PRIORITY_ORDER[a.priority] - PRIORITY_ORDER[b.priority] ||
    a.plannedAt.localeCompare(b.plannedAt) ||
    a.number.localeCompare(b.number)
  );
}

function nobody(candidates: readonly PlanCandidate[]): string {
  if (candidates.length === 0) return "некого — нет инженеров";
  return candidates.every(({ absent }) => absent) ? "некого — все в отпуске" : "некого — у всех выходной";
}

/**
 * Gives each request, the urgent ones first, to the first candidate with enough free hours on its day, else to
 * the first who works at all that day. The given slots stay as they are.
 */
export function autoPlan(
  requests: readonly PlanRequest[],
  slots: ReadonlyMap<string, Readonly<PlanSlot>>,
): PlanChoice[] {
  const filled = new Map(slots);

  return [...requests].sort(inPlanningOrder).map((request) => {
    const { requestId, number, title, plannedAt, plannedHours, day, candidates } = request;
    const hours = requestHours(plannedHours);
    const open = candidates
      .filter(({ absent }) => !absent)
      .map(({ userId, fullName }) => {
        const slot = filled.get(slotKey(userId, day)) ?? { busy: 0, capacity: DEFAULT_WORK_HOURS_PER_DAY };
        return { userId, fullName, ...slot, free: round2(slot.capacity - slot.busy) };
      })
      .filter(({ capacity }) => capacity > 0);
    const fit = open.find(({ free }) => free >= hours);
    const chosen = fit ?? open[0];

    const planned = { requestId, number, title, plannedAt, plannedHours, hours };
    if (!chosen) {
      return { ...planned, userId: null, fullName: null, reason: nobody(candidates), overload: false };
    }

    const { userId, fullName, capacity, free } = chosen;
    const busy = round2(chosen.busy + hours);
    filled.set(slotKey(userId, day), { busy, capacity });
    const reason = fit
      ? `Свободно ${hoursNumber(free)} из ${hoursNumber(capacity)} ч на ${dayMonth(day)}`
      : `перегруз: на ${dayMonth(day)} будет ${hoursNumber(busy)} из ${hoursNumber(capacity)} ч`;
    return { ...planned, userId, fullName, reason, overload: !fit };
  });
}
