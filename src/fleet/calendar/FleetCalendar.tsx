/*
 * Shows one week of work and deliveries, with a queue of undated jobs that can be planned in
 * place. `FleetCalendar` owns the chosen week, branch and queue page; `Calendar` reads the data
 * for that place, and the parts below report changes upward through `move` and `follow`. A changed
 * place is a changed query key, so moving is all it takes to read another week. `move` is for what
 * the user presses, `follow` for what a finished save brings about.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { addDaysIso, formatIsoDate } from "@/model/time/days";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { Group } from "@/ui/Group";
import { type Linked, LinkLines } from "@/ui/LinkLines";
import { Loaded } from "@/ui/Loaded";
import { Picker } from "@/ui/Picker";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { useOneOpen } from "@/ui/useOneOpen";
import { branchLabel } from "../branches";
import { type CalendarPlace, fleetCalendar } from "./calendarQueries";
import type { FleetCalendarWeek } from "./calendarRecords";
import {
  calendarDays,
  deliveryRiskLinks,
  entryLink,
  isInWeek,
  visitLink,
  visitRiskLink,
  weekText,
} from "./calendarTexts";
import { JobQueue } from "./JobQueue";

/** A fleet's works by days, and the jobs that have no day yet. */
export function FleetCalendar() {
  // What is chosen outlasts the folded calendar.
  const [place, setPlace] = useState<CalendarPlace>({ start: null, branch: null, queuePage: 1 });
  // Used with the single key "queue", so it works as a switch for the list of undated jobs.
  const queue = useOneOpen();
  // Keyed by `requestId`.
  const planned = useOneOpen();
  // Merges into the latest place rather than the rendered one, so two changes in a row keep each
  // other's fields. It makes a new object even when the values are equal, and `follow` depends on
  // that: it compares objects, not values, to notice that the user has moved.
  const move = (change: Partial<CalendarPlace>) => setPlace((now) => ({ ...now, ...change }));
  // A late answer leads nobody away from the week or branch that he has gone on to.
  const follow = (change: Partial<CalendarPlace>) =>
    setPlace((now) => (now === place ? { ...now, ...change } : now));
  return (
    <Fold title="Календарь работ">
      <Calendar place={place} move={move} follow={follow} queue={queue} planned={planned} />
    </Fold>
  );
}

interface Props {
  place: CalendarPlace;
  move(change: Partial<CalendarPlace>): void;
  /** The same, unless the user has moved meanwhile. */
  follow(change: Partial<CalendarPlace>): void;
  queue: ReturnType<typeof useOneOpen>;
  /** The job whose date is being typed. */
  planned: ReturnType<typeof useOneOpen>;
}

/**
 * Holds the controls outside `Loaded` and the week's content inside it, so that a failed read
 * doesn't take away the means to choose another week or branch.
 */
function Calendar({ place, move, follow, queue, planned }: Props) {
  const { text } = useTheme();
  const calendar = useQuery(fleetCalendar(place));
  const branches = useOneOpen();
  // With placeholder data, `data` still describes the previous week. Going from 2026-03-30 to
  // 2026-04-06, `data.start` is the old day until the answer comes, so the heading takes
  // 2026-04-06 from `place.start`, and the mismatch with `week.start` below puts the waiting text
  // where the old days would be. When no week is chosen, the heading falls back on the start that
  // the data gives.
  const { data, isPlaceholderData } = calendar;
  // What chooses the week and the branch stays while they are read: it leads back from those that can't be.
  const start = (!isPlaceholderData && data?.start) || place.start || data?.start;
  return (
    <Section>
      {start && <WeekChoice start={start} isChosen={place.start !== null} move={move} />}
      {(data || place.branch !== null) && (
        <Picker
          filters
          of={branches}
          name="branch"
          title={place.branch === null ? ALL_BRANCHES : branchLabel(place.branch)}
          options={[
            { value: null, label: ALL_BRANCHES },
            ...(data?.branches ?? []).map((name) => ({ value: name ?? "", label: branchLabel(name) })),
          ]}
          choose={(branch) => {
            // Another branch has a queue of its own, which may be shorter than the page now open,
            // so it starts from page 1. The open form is closed because its job may not be in that
            // queue.
            move({ branch, queuePage: 1 });
            planned.close();
          }}
        />
      )}
      <Loaded of={calendar} wait="Загрузка…" failed={({ message }) => message}>
        {(week) => (
          <>
            <PrimaryButton
              secondary
              title={`Без даты · ${week.unscheduledCount ?? 0}`}
              onPress={() => queue.toggle("queue")}
            />
            {queue.isOpen("queue") && (
              <JobQueue
                week={week}
                place={place}
                planned={planned}
                turn={(queuePage) => move({ queuePage })}
                onPlanned={(requestId, day) => {
                  // Names the job instead of closing whatever is open, since the user may have
                  // opened another form while this one was being saved.
                  planned.closeOne(requestId);
                  // The week changes only if the planned day lies outside it. From the week of
                  // 2026-03-30, a job planned for 2026-04-02 leaves the week alone, while one for
                  // 2026-04-08 makes that very day the first of the shown week.
                  follow({ queuePage: 1, ...(!isInWeek(day, week.start) && { start: day }) });
                }}
              />
            )}
            {start === week.start ? <Week week={week} /> : <Text style={text.secondary}>Загрузка…</Text>}
          </>
        )}
      </Loaded>
    </Section>
  );
}

interface WeekChoiceProps {
  /** The first day. */
  start: string;
  /** Rather than the present week. */
  isChosen: boolean;
  move: Props["move"];
}

function WeekChoice({ start, isChosen, move }: WeekChoiceProps) {
  const { text } = useTheme();
  // Counts from the shown first day rather than from `place.start`, which is null for the present
  // week. A step of 7 from 2026-03-30 gives 2026-04-06.
  const step = (days: number) => move({ start: addDaysIso(start, days) });
  return (
    <>
      <Text style={text.body}>{weekText(start)}</Text>
      <SideBySide buttons>
        <PrimaryButton secondary title="Предыдущая неделя" onPress={() => step(-7)} />
        <PrimaryButton secondary title="Следующая неделя" onPress={() => step(7)} />
        {isChosen && <PrimaryButton secondary title="Сегодня" onPress={() => move({ start: null })} />}
      </SideBySide>
    </>
  );
}

/**
 * Stands for a branch of null. Machines without a branch are a different choice, the empty text,
 * which `branchLabel` names.
 */
const ALL_BRANCHES = "Все доступные филиалы";

/** What happens on each day, after what may not happen as planned. */
function weekBlocks(week: FleetCalendarWeek): { title: string; links: Linked[] }[] {
  // Both lists are optional in the answer, so a missing one counts as empty. A visit under risk
  // appears twice, in the first block and again on its day. Blocks are told apart by title, so two
  // must not share one.
  const { visits = [], deliveryRisks = [] } = week;
  return [
    { title: "Выезды под риском", links: visits.filter(({ risk }) => risk).map(visitRiskLink) },
    {
      title: "Ремонты под риском из-за поставок",
      links: deliveryRisks.flatMap(deliveryRiskLinks),
    },
    ...calendarDays(week).map(({ day, entries, visits: trips }) => ({
      title: formatIsoDate(day),
      links: [...entries.map(entryLink), ...trips.map(visitLink)],
    })),
  ].filter(({ links }) => links.length > 0);
}

function Week({ week }: { week: FleetCalendarWeek }) {
  const { text, tone } = useTheme();
  // The message looks at entries and visits alone, so a week with nothing but delivery risks shows
  // it above their block.
  return (
    <>
      {week.entries.length + (week.visits?.length ?? 0) === 0 && (
        <Text style={text.secondary}>На эту неделю работ и поставок нет.</Text>
      )}
      <Entries of={weekBlocks(week)} by={({ title }) => title}>
        {({ title, links }) => (
          <Group gap="sm">
            <Text role="heading" style={[text.body, tone.paper]}>
              {title}
            </Text>
            {links.map((link, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the same job may stand on a day twice
              <LinkLines key={index} {...link} />
            ))}
          </Group>
        )}
      </Entries>
    </>
  );
}
