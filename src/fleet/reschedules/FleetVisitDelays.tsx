/*
 * Reports why visits were moved to a later time, grouped by cause, for a chosen number of days.
 * The outer component holds the period and which group is open, and hands both to Delays, which
 * reads the report for that period and renders the events of a group through a function given to
 * Details.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { Section } from "@/ui/Section";
import { useOneOpen } from "@/ui/useOneOpen";
import { Details } from "../Details";
import { DELAY_PERIODS, type DelayPeriod, visitDelays } from "./rescheduleQueries";
import { delayGroupText, delayLines } from "./rescheduleTexts";

/** Why agreed visits began later. */
export function FleetVisitDelays() {
  // What is chosen outlasts the folded report.
  const [days, setDays] = useState<DelayPeriod>("30");
  // Shared by all groups, so opening one closes another; it is held here because the choice of a
  // period has to reach it.
  const cause = useOneOpen();
  const choose = (period: DelayPeriod) => {
    setDays(period);
    // Groups are identified by cause, and the same cause may occur in the next period too, where
    // it would otherwise appear already open.
    cause.close();
  };
  return (
    <Section title="Задержки перед выездом">
      <Fold title="Открыть отчёт" openTitle="Свернуть">
        <Group gap="sm" role="radiogroup">
          {DELAY_PERIODS.map((period) => (
            <OptionRow
              filters
              key={period}
              title={`Последние ${period} дней`}
              selected={period === days}
              onPress={() => choose(period)}
            />
          ))}
        </Group>
        <Delays days={days} cause={cause} />
      </Fold>
    </Section>
  );
}

function Delays({ days, cause }: { days: DelayPeriod; cause: ReturnType<typeof useOneOpen> }) {
  // The period is part of the query key, so each one has its own cached answer and a new choice
  // reads its own report.
  const delays = useQuery(visitDelays(days));
  return (
    <Loaded
      of={delays}
      wait="Загрузка…"
      failed={({ message }) => message}
      retry="Повторить"
      empty="За этот период подтверждённых переносов на более позднее время нет."
    >
      {(groups) => (
        <Entries of={groups} by={(group) => group.cause ?? ""}>
          {(group) => (
            <Details of={[delayGroupText(group)]} id={group.cause ?? ""} among={cause}>
              {() =>
                group.events.map((event) => (
                  <Lines key={`${event.requestId} ${event.confirmedAt}`} of={delayLines(event)} />
                ))
              }
            </Details>
          )}
        </Entries>
      )}
    </Loaded>
  );
}
