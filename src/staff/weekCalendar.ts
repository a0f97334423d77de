/*
 * Turns requests into the text of an iCalendar file. weekVisits picks the visits of the coming
 * week, requestEvent makes a calendar event of one request, and weekCalendar hands all events to
 * buildIcs. weekCalendar does not filter or sort, so its caller has to pass the list through
 * weekVisits first.
 */
import type { RequestListItem } from "@/model/requests/requestList";
import type { Instant } from "@/model/time/timeZones";
import { buildIcs, type CalendarEvent } from "./calendarFile";

/** How many days ahead the calendar goes. */
export const CALENDAR_DAYS = 7;

/**
 * A request has a planned start but no end, so each event gets the same length: 07:30 gives 09:30.
 */
const VISIT_MINUTES = 120;

export type Visit = Pick<RequestListItem, "id" | "number" | "title" | "status" | "plannedAt"> & {
  site: { name: string };
  equipment: { inventoryNumber: string; model: string };
};
type Planned<V> = V & { plannedAt: string };

/** The visits of the next seven days, the earliest first. */
export function weekVisits<V extends Pick<Visit, "plannedAt" | "status">>(
  requests: readonly V[],
  now: Instant,
): Planned<V>[] {
  const from = new Date(now).getTime();
  // Seven times 24 hours, not calendar days, so a clock change within the week moves the local
  // hour at which the window ends.
  const end = from + CALENDAR_DAYS * 24 * 60 * 60_000;
  // The filter makes a new array, so sorting leaves the caller's list as it was. The sort compares
  // `plannedAt` as text, which needs all times in one ISO format.
  return requests
    .filter((request): request is Planned<V> => {
      if (!request.plannedAt || request.status === "COMPLETED_BY_ENGINEER") return false;
      // An unreadable time gives NaN, fails both comparisons and is left out.
      const start = Date.parse(request.plannedAt);
      return start >= from && start < end;
    })
    .sort((a, b) => (a.plannedAt < b.plannedAt ? -1 : Number(a.plannedAt > b.plannedAt)));
}

interface PlannedRequest {
  id: string;
  number: string;
  title: string;
  plannedAt: string;
  site: { name: string; address?: string | null };
}

/**
 * The uid depends on the id alone, so a request exported again keeps it, and a calendar can
 * recognise the event. A missing address or equipment is dropped before joining and leaves no
 * stray separator.
 */
export function requestEvent(request: PlannedRequest, equipment: string): CalendarEvent {
  const { id, number, title, plannedAt, site } = request;
  return {
    uid: `request-${id}@kalvor.example.com`,
    start: new Date(plannedAt),
    minutes: VISIT_MINUTES,
    title: `${number} · ${title}`,
    location: [site.name, site.address].filter(Boolean).join(", "),
    description: [equipment, `Заявка ${number} в КАЛВОР`].filter(Boolean).join("\n"),
  };
}

/** The text of the calendar file with an engineer's visits. */
export function weekCalendar(visits: readonly Planned<Visit>[], now = new Date()): string {
  const events = visits.map((visit) =>
    requestEvent(visit, `${visit.equipment.inventoryNumber} · ${visit.equipment.model}`),
  );
  return buildIcs(events, now);
}
