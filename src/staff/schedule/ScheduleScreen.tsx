/*
 * Shows one week of the engineers' work, day by day, with buttons to move between weeks. The
 * chosen first day is part of the query, so a new choice asks for another week. The loaded week is
 * then split into days by scheduleByDay, and Day draws each of them. The specialization gaps
 * appear above the days when the answer has them.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { WeekButtons } from "../WeekButtons";
import { SpecializationGaps } from "./SpecializationGaps";
import { weekSchedule } from "./scheduleQueries";
import { type ScheduleDay, scheduleByDay } from "./scheduleRules";

/** A week of all engineers: who has how much to do, who is free, who is away. */
export function ScheduleScreen() {
  const { text } = useTheme();
  // Null until a week is chosen, which leaves the choice of the first day to the server.
  // WeekButtons gets the first day from the answer, not from here.
  const [from, setFrom] = useState<string | null>(null);
  // Kept on the screen and not in the block itself, so it stays as set when the block goes away
  // while another week loads.
  const [areGapsOpen, setGapsOpen] = useState(false);
  const schedule = useQuery(weekSchedule(from));
  // The week buttons stand outside Loaded, so they remain on the screen while a week loads or
  // after it has failed.
  return (
    <Screen refresh={[schedule]}>
      <Text style={text.secondary}>
        Заявки по дням планового срока: назначены, в работе, на объекте, сданы.
      </Text>
      <WeekButtons first={schedule.data?.days[0]?.date} show={setFrom} />
      <Loaded of={schedule} wait={<Spinner />} failed="Не удалось загрузить. Потяните вниз, чтобы повторить">
        {(week) => (
          <>
            {week.specializationGaps && (
              <SpecializationGaps
                gaps={week.specializationGaps}
                isOpen={areGapsOpen}
                toggle={() => setGapsOpen(!areGapsOpen)}
              />
            )}
            {scheduleByDay(week).map((day) => (
              <Day key={day.date} {...day} />
            ))}
          </>
        )}
      </Loaded>
    </Screen>
  );
}

/**
 * An engineer who is away with requests still due appears twice: among the busy with a call to
 * reassign, and in the line of those absent.
 */
function Day({ label, busy, free, away, unassigned }: ScheduleDay) {
  const { text, tone } = useTheme();
  return (
    <Section title={label}>
      <Entries of={busy}>
        {(engineer) => (
          <Text style={text.body}>
            {`${engineer.name} — ${engineer.count}`}
            {engineer.hours && (
              <Text style={engineer.overload ? tone.crit : tone.smoke}> · {engineer.hours}</Text>
            )}
            {engineer.away && <Text style={tone.warn}>{` · ${engineer.away}, переназначьте`}</Text>}
          </Text>
        )}
      </Entries>
      <Lines
        of={[
          away.length > 0 && { text: `Отсутствуют: ${away.join(", ")}`, kind: "secondary", tone: "warn" },
          free.length > 0 && { text: `Свободны: ${free.join(", ")}`, kind: "secondary", tone: "safe" },
          unassigned > 0 && { text: `Без инженера: ${unassigned}`, kind: "secondary", tone: "warn" },
        ]}
      />
    </Section>
  );
}
