/*
 * Reads the checks made after repairs in a period, for all performers or a chosen one, and shows
 * them by branch in lists that unfold. `FleetRepairQualityReport` holds the period, the performer
 * and what is open; `Report` reads by them and hands changes back through `choose`. A new period
 * goes back to all performers, and a new performer closes the open list.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Picker } from "@/ui/Picker";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useOneOpen } from "@/ui/useOneOpen";
import { branchLabel } from "../branches";
import { Details } from "../Details";
import { PeriodForm } from "../PeriodForm";
import type { Period } from "../reportPeriod";
import { useReportPeriod } from "../useReportPeriod";
import type { Performer, RepairQualityReport } from "./qualityRecords";
import { checkLines, checkLists, performerText, replacedText } from "./qualityTexts";

/**
 * The mark for nobody in particular: the first option of the picker, the starting choice, and what
 * a new period returns to. `Performers` compares with it to decide whether to narrow its lines.
 */
const ALL = "";

/** `performer`: the key of one, or all. */
const repairQuality = (period: Period, performer: string) =>
  read<RepairQualityReport>(["fleet", "repair-quality", period, performer], at("fleet", "repair-quality"), {
    query: { ...period, performer: performer || undefined },
  });

type OneOpen = ReturnType<typeof useOneOpen>;

/** Which repairs held, whose they were, and which machines broke again. */
export function FleetRepairQualityReport() {
  // What is chosen outlasts the folded report.
  const period = useReportPeriod();
  const [performer, setPerformer] = useState(ALL);
  // The picker and the lists of checks are tracked apart, so opening one does not change what is
  // open in the other.
  const performers = useOneOpen();
  const list = useOneOpen();
  return (
    <Section title="Качество ремонта">
      <Fold title="Открыть отчёт" openTitle="Свернуть отчёт">
        <Report
          period={period}
          performer={performer}
          choose={(key) => {
            // The id of a list is made of places, such as "0 2" for the third list of the first
            // branch. In another performer's report the same id may belong to another branch, so
            // the open list is closed along with the change.
            setPerformer(key);
            list.close();
          }}
          performers={performers}
          list={list}
        />
      </Fold>
    </Section>
  );
}

interface ReportProps {
  period: ReturnType<typeof useReportPeriod>;
  performer: string;
  choose(performer: string): void;
  performers: OneOpen;
  /** The checks behind one of the numbers. */
  list: OneOpen;
}

function Report({ period, performer, choose, performers, list }: ReportProps) {
  const { text } = useTheme();
  // The key changes with the period as well as the performer, so in both cases the last answer
  // stays on screen until the new one comes. Without it the picker, which is drawn from the
  // answer, would go away at every choice.
  const report = useQuery({
    ...repairQuality(period.applied, performer),
    // Until another performer's checks are here, the choice of performers stays.
    placeholderData: keepPreviousData,
  });
  // The form reads the new period for all performers, which is the very query the report asks for
  // once `onShow` has reset the choice. A performer picked earlier may have no checks in the new
  // period. A list with no checks keeps its title with the count of 0 but cannot be opened.
  return (
    <>
      <PeriodForm of={period} read={(days) => repairQuality(days, ALL)} onShow={() => choose(ALL)} />
      <Loaded of={report} wait="Загрузка…" failed={({ message }) => message}>
        {({ performers: known = [], branches }) => (
          <>
            {known.length > 0 && (
              <Performers of={known} chosen={performer} choose={choose} opened={performers} />
            )}
            {branches.length === 0 && (
              <Text style={text.secondary}>За этот период проверок после ремонта нет.</Text>
            )}
            <Entries of={branches} by={({ branchName }) => branchName ?? ""}>
              {({ branchName, rows }, place) => (
                <>
                  <Lines of={[{ text: branchLabel(branchName), tone: "paper" }]} />
                  <Group>
                    {checkLists(rows).map(({ title, rows: listed }, kind) => (
                      <Details
                        key={title}
                        of={[{ text: title, tone: listed.length ? "chalk" : "smoke" }]}
                        id={`${place} ${kind}`}
                        among={list}
                        disabled={listed.length === 0}
                      >
                        {() => listed.map((check) => <Lines key={check.id} of={checkLines(check)} />)}
                      </Details>
                    ))}
                  </Group>
                  <Lines of={[{ text: replacedText(rows) ?? "", kind: "caption" }]} />
                </>
              )}
            </Entries>
          </>
        )}
      </Loaded>
    </>
  );
}

interface PerformersProps {
  of: readonly Performer[];
  chosen: string;
  choose(performer: string): void;
  opened: OneOpen;
}

/**
 * The picker offers all known performers whatever is chosen, while the lines below narrow to the
 * chosen one. If the key is not among them, the title falls back to that of everybody and no line
 * is shown.
 */
function Performers({ of: performers, chosen, choose, opened }: PerformersProps) {
  const everybody = "Все исполнители";
  const shown = chosen === ALL ? performers : performers.filter(({ key }) => key === chosen);
  return (
    <>
      <Picker
        filters
        of={opened}
        name="performer"
        title={performers.find(({ key }) => key === chosen)?.name ?? everybody}
        options={[
          { value: ALL, label: everybody },
          ...performers.map(({ key, name }) => ({ value: key, label: name })),
        ]}
        choose={choose}
      />
      <Lines of={shown.map((performer) => ({ text: performerText(performer), kind: "secondary" }))} />
    </>
  );
}
