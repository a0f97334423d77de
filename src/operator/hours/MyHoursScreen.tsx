/*
 * Shows the operator's hours for this month or the one before. The chosen month is the only state
 * that changes: it picks the query, and it is the key of the loaded part, so a new month starts
 * afresh and nothing of the old one stays on view. Month then draws the totals and a row for each
 * day.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import type { MyMonth } from "@/model/operator/shiftReports";
import { dots } from "@/model/text/texts";
import { dayMonth } from "@/model/time/days";
import { monthLabel } from "@/model/time/months";
import { monthBack } from "@/staff/work/workRules";
import { Choice } from "@/ui/Choice";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Row } from "@/ui/Row";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { myHours } from "../queries";
import { formatShiftHours } from "../shiftTexts";

/** The operator's hours on shift, day by day. */
export function MyHoursScreen() {
  // Fixed when the screen opens. With a fresh date on each render, the two choices would move on
  // at the turn of a month, and the chosen value might no longer be among them.
  const [openedAt] = useState(() => new Date());
  const [month, setMonth] = useState(() => monthBack(openedAt, 0));
  return (
    <Screen>
      <Choice
        filters
        spoken="Месяц"
        value={month}
        options={[0, 1].map((offset) => {
          // Made from the same date as the first choice, so offset 0 gives the very value that is
          // selected at the start.
          const value = monthBack(openedAt, offset);
          return { value, label: monthLabel(value) };
        })}
        onChange={(chosen) => setMonth(chosen)}
      />
      <Loaded
        key={month}
        of={useQuery(myHours(month))}
        wait={<Spinner />}
        failed="Не загрузилось — проверьте связь"
      >
        {(hours) => <Month of={hours} />}
      </Loaded>
    </Screen>
  );
}

/**
 * Works on a month that has loaded. A month without shifts still shows its totals, with a sentence
 * in place of the rows.
 */
function Month({ of: { total, shifts, work, downtime, machines, byDay } }: { of: MyMonth }) {
  const { text } = useTheme();
  // Newest day first. The keys are compared as text, so they have to sort as their dates do; being
  // keys of one object, two are never equal.
  const days = Object.entries(byDay).sort(([a], [b]) => (a < b ? 1 : -1));
  return (
    <>
      <Section>
        <Lines
          of={[
            { text: `На смене ${formatShiftHours(total)}`, kind: "heading" },
            dots(
              `Смен ${shifts}`,
              `работа ${formatShiftHours(work)}`,
              downtime > 0 && `простои ${formatShiftHours(downtime)}`,
            ),
            machines.length > 0 && `Машины: ${machines.join(", ")}`,
            {
              text: "Часы на смене — с простоями: вы были на месте. Так же они в табеле у бухгалтера.",
              kind: "caption",
            },
          ]}
        />
      </Section>
      {days.length === 0 ? (
        <Text style={text.secondary}>Смен в этом месяце нет.</Text>
      ) : (
        <Section>
          {days.map(([day, hours]) => (
            <Row key={day} label={dayMonth(day)} value={formatShiftHours(hours)} />
          ))}
        </Section>
      )}
    </>
  );
}
