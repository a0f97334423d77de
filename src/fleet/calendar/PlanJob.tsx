/*
 * Lets the user type a planned date and time for one job and saves it to the job's request. The
 * typed text is parsed to an instant, sent by `plan` together with the version from `withVersion`,
 * and on success handed to the parent as a day. The version comes from the same calendar query
 * that listed the job, so `place` has to be the place where it is listed.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { holds } from "@/core/taken";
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
import type { FleetCalendarWeek, FleetUnscheduledJob } from "./calendarRecords";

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
  const form = useForm({ plannedAt: "" });
  // The parsed value, not the typed text, is what the calendar warning gets.
  const plannedAt = useRule(form, (typed) => parseDateTimeInput(typed.plannedAt));
  const record = fleetCalendar(place);
  // Finds the job on the page that was read; a job that has left this page gives undefined, as
  // does an answer without a queue.
  const jobIn = ({ unscheduled = [] }: FleetCalendarWeek) =>
    unscheduled.find((listed) => listed.requestId === requestId);
  const withVersion = useFormVersion(record, (week) => {
    const job = jobIn(week);
    // As long as it is listed, nobody else has given it a date.
    return { version: job?.updatedAt, sent: !!job };
  });
  // In `taken`, times are compared as numbers because one instant can be spelled in several ways:
  // "2026-04-05T09:00:00+03:00" equals "2026-04-05T06:00:00Z". A request without a date gives NaN,
  // which equals nothing. The key ["fleet"] in `refresh` is a prefix of the calendar's own key.
  const plan = useChange<string, unknown>({
    send: (instant) =>
      withVersion((ifMatch) =>
        api(at("requests", requestId), { method: "PATCH", body: { plannedAt: instant }, ifMatch }),
      ),
    // A job may also leave its page of the queue because others come or go.
    taken: (instant) => ({
      ...holds(requestDetail(requestId), (now) => Date.parse(now.plannedAt ?? "") === Date.parse(instant)),
      removes: true,
    }),
    refresh: [["fleet"], ["requests"]],
    refused: "here",
    // The day depends on the zone: 2026-04-05T22:00:00Z is already 2026-04-06 at UTC+3. Cutting
    // the instant itself could send the calendar to the wrong day.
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
