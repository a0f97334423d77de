import { useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { readAgain } from "@/core/readAgain";
import { becomes } from "@/core/taken";
import { dateTimeError, parseDateTimeInput, zoneHint } from "@/model/time/dateInput";
import { displayTimeZone, toZonedInput } from "@/model/time/timeZones";
import { requestDetail } from "@/requests/queries";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useRule } from "@/ui/useRule";
import { FleetCalendarWarning } from "../FleetCalendarWarning";
import { type CalendarPlace, fleetCalendar } from "./calendarQueries";
import type { FleetUnscheduledJob } from "./calendarRecords";

interface Props {
  job: FleetUnscheduledJob;
  /** Where the calendar lists the job. */
  place: CalendarPlace;
  /** Gets the day for which it is planned now. */
  onSaved(day: string): void;
  onCancel(): void;
}

/** Gives a job its date. */
export function PlanJob({ job: { requestId, equipmentId }, place, onSaved, onCancel }: Props) {
  const queries = useQueryClient();
  const form = useForm({ plannedAt: "" });
  const plannedAt = useRule(form, (typed) => parseDateTimeInput(typed.plannedAt));
  const withVersion = useFormVersion(fleetCalendar(place), ({ unscheduled = [] }) => {
    const job = unscheduled.find((listed) => listed.requestId === requestId);
    // As long as it is listed, nobody else has given it a date.
    return { version: job?.updatedAt, sent: !!job };
  });
  const plan = useChange<string, unknown>({
    send: async (instant) => {
      const body = { plannedAt: instant };
      await withVersion((ifMatch) => api(at("requests", requestId), { method: "PATCH", body, ifMatch }));
      // The form gives way to a list that must not offer the job again.
      await readAgain(queries, ["fleet", "calendar"]);
    },
    taken: (instant) =>
      becomes(requestDetail(requestId), (read) => Date.parse(read.plannedAt ?? "") === Date.parse(instant)),
    refresh: [["fleet"], ["requests"]],
    refused: "here",
    done: (_, instant) => onSaved(toZonedInput(instant, displayTimeZone()).slice(0, 10)),
  });
  return (
    <Form
      of={form}
      body={(typed) => parseDateTimeInput(typed.plannedAt)}
      change={plan}
      save="Сохранить срок"
      cancel={onCancel}
    >
      <DateField
        withTime
        of={form}
        name="plannedAt"
        label={`Плановый срок${zoneHint()}`}
        error={({ plannedAt: typed }) => dateTimeError(typed)}
      />
      <FleetCalendarWarning equipmentId={equipmentId} plannedAt={plannedAt} requestId={requestId} />
    </Form>
  );
}
