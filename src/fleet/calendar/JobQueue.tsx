/*
 * Shows one page of the jobs without a date and opens a planning form beneath the job that is
 * being planned. It keeps neither the page nor the open form itself: both come from the parent,
 * and `turn` and `onPlanned` hand changes back to it. After a save the job's id is added to the
 * day that the form reports.
 */
import { Text } from "react-native";
import { FLEET_CALENDAR_PAGE_SIZE } from "@/model/fleet/fleetCodes";
import { Entries } from "@/ui/Entries";
import { LinkLines } from "@/ui/LinkLines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import type { useOneOpen } from "@/ui/useOneOpen";
import type { CalendarPlace } from "./calendarQueries";
import type { FleetCalendarWeek } from "./calendarRecords";
import { jobLink } from "./calendarTexts";
import { PlanJob } from "./PlanJob";

interface Props {
  week: FleetCalendarWeek;
  place: CalendarPlace;
  planned: ReturnType<typeof useOneOpen>;
  /**
   * Takes the page to go to, not a step.
   */
  turn(page: number): void;
  onPlanned(requestId: string, day: string): void;
}

/** The jobs that have no date yet. */
export function JobQueue({ week, place, planned, turn, onPlanned }: Props) {
  const { text } = useTheme();
  // The list is one page, the count spans all of them. The message that everything is planned
  // therefore rests on the count: a page may be empty while other jobs still wait.
  const { unscheduled = [], unscheduledCount = 0 } = week;
  // Pages count from 1. If a page held 20 jobs and 40 waited, page 1 would offer the next one (20
  // < 40) and page 2 would not (40 < 40 fails), so no empty page follows a full last one.
  const { queuePage } = place;
  return (
    <>
      {unscheduledCount === 0 && <Text style={text.secondary}>Все работы запланированы.</Text>}
      <Entries apart of={unscheduled} by={(job) => job.requestId}>
        {(job) => (
          <>
            <LinkLines {...jobLink(job)} />
            {job.canPlan &&
              (planned.isOpen(job.requestId) ? (
                <PlanJob
                  job={job}
                  place={place}
                  onSaved={(day) => onPlanned(job.requestId, day)}
                  onCancel={planned.close}
                />
              ) : (
                <PrimaryButton
                  secondary
                  title="Назначить срок"
                  onPress={() => planned.toggle(job.requestId)}
                />
              ))}
          </>
        )}
      </Entries>
      {queuePage > 1 && (
        <PrimaryButton secondary title="Назад по очереди" onPress={() => turn(queuePage - 1)} />
      )}
      {queuePage * FLEET_CALENDAR_PAGE_SIZE < unscheduledCount && (
        <PrimaryButton secondary title="Дальше по очереди" onPress={() => turn(queuePage + 1)} />
      )}
    </>
  );
}
