/*
 * Warns, beneath a planning form, that the chosen machine already has works on the chosen day. The
 * typed time is cut to a day in the display time zone, and that day, the machine and the request
 * form one query. It only informs: nothing is reported back to the form.
 */
import { useQuery } from "@tanstack/react-query";
import { View } from "react-native";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useSession } from "@/core/session";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { displayTimeZone, toZonedInput } from "@/model/time/timeZones";
import { Lines } from "@/ui/Lines";

interface FleetCalendarConflict {
  requestId: string;
  number: string;
  plannedAt: string;
}

interface Props {
  equipmentId: string | null | undefined;
  /** The time being typed; nothing while it can't be read. */
  plannedAt: string | null | undefined;
  /** The request being planned, which is no conflict with itself. */
  requestId?: string;
}

/**
 * All three values are in the key, so another machine, day or request gets a cached answer of its
 * own.
 */
const calendarConflicts = (equipmentId: string, date: string, requestId?: string) =>
  read<FleetCalendarConflict[]>(
    ["fleet", "calendar-conflicts", equipmentId, date, requestId],
    at("fleet", "calendar", "conflicts"),
    { query: { equipmentId, date, requestId } },
  );

/** Names a fleet machine's other works on the day that a form is about to choose. */
export function FleetCalendarWarning({ equipmentId, plannedAt, requestId }: Props) {
  const { user } = useSession();
  // Hooks must run on every render, so a missing machine becomes an empty text and `enabled` below
  // holds the query back.
  const machine = equipmentId ?? "";
  // The first ten characters are the date. It is taken in the display zone because 21:30 UTC is
  // already the next day in Moscow.
  const day = toZonedInput(plannedAt, displayTimeZone()).slice(0, 10);
  const conflicts = useQuery({
    ...calendarConflicts(machine, day, requestId),
    enabled: user?.companyMode === "FLEET_OWNER" && machine !== "" && day !== "",
  });
  // Covers loading, a failed first read and a free day alike: none of them draws anything.
  if (!conflicts.data?.length) return null;
  return (
    <View aria-live="polite">
      <Lines
        of={[
          { text: "У машины уже есть работы на этот день", kind: "secondary", tone: "warn" },
          ...conflicts.data.map((work) => ({
            text: dots(work.number, formatDateTime(work.plannedAt)),
            to: requestPath(work.requestId),
          })),
        ]}
      />
    </View>
  );
}
