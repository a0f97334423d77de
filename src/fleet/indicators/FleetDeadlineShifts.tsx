import { type UseQueryResult, useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { Text } from "react-native";
import { Entry } from "@/ui/Entry";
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
import type { DeadlineShiftRow } from "./indicatorRecords";

interface Props {
  /** YYYY-MM. */
  month: string;
  /** The steps that were moved again and again. */
  rows: UseQueryResult<DeadlineShiftRow[]>;
}

/** Why next steps were put off, and which of them more than once. */
export function FleetDeadlineShifts({ month, rows }: Props) {
  const reasons = useQuery(deadlineShiftReasons(month));
  const group = useOneOpen();
  const step = useOneOpen();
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
        {(groups) =>
          groups.map((one) => {
            const id = JSON.stringify([one.branchName, one.category]);
            return (
              <Entry key={id}>
                <Details of={[reasonGroupTitle(one)]} id={id} among={group}>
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
              </Entry>
            );
          })
        }
      </Loaded>
      <SubHeading text="Повторные переносы" />
      <Loaded
        of={rows}
        wait="Загрузка…"
        failed="Не удалось загрузить отчёт по переносам."
        empty="За месяц нет шагов с двумя и более переносами."
      >
        {(steps) =>
          steps.map((row) => (
            <Entry key={row.id}>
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
            </Entry>
          ))
        }
      </Loaded>
    </Section>
  );
}

function SubHeading({ text: heading }: { text: string }) {
  const { text, tone } = useTheme();
  return (
    <Text role="heading" style={[text.body, tone.paper]}>
      {heading}
    </Text>
  );
}
