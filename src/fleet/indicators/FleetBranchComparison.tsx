/*
 * Draws one entry per branch with its three summary lines, and opens it to the machines and
 * requests behind them. The query is made by the caller and passed in whole, so that `Loaded` can
 * tell waiting, failure and data apart. The texts come from `branchLines` for the closed entry and
 * `branchDetails` for the opened one.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import { Text } from "react-native";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useOneOpen } from "@/ui/useOneOpen";
import { branchLabel } from "../branches";
import { Details } from "../Details";
import { branchDetails, branchLines } from "./branchTexts";
import type { BranchComparisonReport } from "./indicatorRecords";

/** How the branches did in a month, with the machines and requests behind each figure. */
export function FleetBranchComparison({ report }: { report: UseQueryResult<BranchComparisonReport> }) {
  const { text } = useTheme();
  // Entries are told apart here by their place in the list, and the same place may belong to
  // another branch in another month. The screen gives this component a key with the month, so a
  // change of month starts with a fresh state.
  const opened = useOneOpen();
  return (
    <Section title="Сравнение филиалов">
      <Loaded of={report} wait="Загрузка…" failed="Не удалось загрузить сравнение филиалов.">
        {({ branches }) =>
          branches.length === 0 ? (
            <Text style={text.secondary}>Нет данных за месяц.</Text>
          ) : (
            <Entries of={branches} by={(branch) => branch.branchName ?? ""}>
              {(branch, place) => (
                <Details
                  of={[
                    { text: branchLabel(branch.branchName), tone: "paper" },
                    ...branchLines(branch).map((line) => ({ text: line, kind: "secondary" as const })),
                  ]}
                  id={String(place)}
                  among={opened}
                >
                  {() =>
                    branchDetails(branch).map((lines, index) => (
                      // biome-ignore lint/suspicious/noArrayIndexKey: one machine may stand twice
                      <Lines key={index} of={lines} />
                    ))
                  }
                </Details>
              )}
            </Entries>
          )
        }
      </Loaded>
    </Section>
  );
}
