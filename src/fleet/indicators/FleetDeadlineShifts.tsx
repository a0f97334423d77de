/*
 * Shows two reports on postponed steps under one title: the reasons grouped by branch and
 * category, and the steps that were moved repeatedly. The first is queried here by month, while
 * the second is handed in by the screen. Each has its own loading, failure and empty texts, so one
 * can be read while the other is still on its way or has failed. Both lead on to the history of a
 * step through `stepHistory`.
 */
import { type UseQueryResult, useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { Text } from "react-native";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useOneOpen } from "@/ui/useOneOpen";
import { Details } from "../Details";
import {
  reasonEntryText,
  reasonGroupTitle,
  shiftChangeText,
  shiftSummary,
  shiftTitle,
  stepHistory,
} from "./deadlineTexts";
import { deadlineShiftReasons } from "./indicatorQueries";
import type { DeadlineShiftReasonGroup, DeadlineShiftRow } from "./indicatorRecords";

/**
 * Both props have to speak of the same month: `month` drives the query for the reasons, and `rows`
 * is already the result for one.
 */
interface Props {
  /** YYYY-MM. */
  month: string;
  /** The steps that were moved again and again. */
  rows: UseQueryResult<DeadlineShiftRow[]>;
}

/** Why next steps were put off, and which of them more than once. */
export function FleetDeadlineShifts({ month, rows }: Props) {
  // The screen's refresh list does not hold this query, as it lives here; its `Loaded` is given a
  // retry label, unlike the one for the repeated shifts.
  const reasons = useQuery(deadlineShiftReasons(month));
  // Two separate states, so that opening a group of reasons leaves an opened step as it is, and
  // the ids of the two lists cannot meet.
  const group = useOneOpen();
  const step = useOneOpen();
  // Entries of a group are keyed by id together with the time of the change, which keeps apart two
  // that share an id but were made at different times.
  return (
    <Section title="Отчёт по переносам">
      <SubHeading text="Причины переносов по филиалам" />
      <Loaded
        of={reasons}
        wait="Загрузка…"
        failed="Не удалось загрузить причины переносов."
        retry="Повторить"
        empty="За месяц сроки не сдвигались на более позднюю дату."
      >
        {(groups) => (
          <Entries of={groups} by={groupId}>
            {(one) => (
              <Details of={[reasonGroupTitle(one)]} id={groupId(one)} among={group}>
                {() =>
                  one.entries.map((entry) => (
                    <Lines
                      key={`${entry.id} ${entry.at}`}
                      of={[
                        { text: entry.number, to: stepHistory(entry) },
                        { text: reasonEntryText(entry), kind: "secondary" },
                      ]}
                    />
                  ))
                }
              </Details>
            )}
          </Entries>
        )}
      </Loaded>
      <SubHeading text="Повторные переносы" />
      <Loaded
        of={rows}
        wait="Загрузка…"
        failed="Не удалось загрузить отчёт по переносам."
        empty="За месяц нет шагов с двумя и более переносами."
      >
        {(steps) => (
          <Entries of={steps}>
            {(row) => (
              <Details
                of={[shiftTitle(row), { text: shiftSummary(row), kind: "secondary" }]}
                id={row.id}
                among={step}
              >
                {() => (
                  <>
                    <Lines
                      of={row.changes.map((change) => ({ text: shiftChangeText(change), kind: "secondary" }))}
                    />
                    <PrimaryButton
                      secondary
                      title="Открыть историю"
                      onPress={() => router.push(stepHistory(row))}
                    />
                  </>
                )}
              </Details>
            )}
          </Entries>
        )}
      </Loaded>
    </Section>
  );
}

/**
 * A group has no id of its own, so the pair that defines it serves as one. JSON keeps null apart
 * from the text "null" and marks where the name ends, which plain joining would not: [null,null]
 * and ["null",null] stay different.
 */
const groupId = ({ branchName, category }: DeadlineShiftReasonGroup) =>
  JSON.stringify([branchName, category]);

/**
 * The prop is renamed because `text` is also what the theme calls its styles.
 */
function SubHeading({ text: heading }: { text: string }) {
  const { text, tone } = useTheme();
  return (
    <Text role="heading" style={[text.body, tone.paper]}>
      {heading}
    </Text>
  );
}
