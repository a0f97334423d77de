/*
 * Shows where downtime went in a period, for one machine or the whole fleet. With an `equipmentId`
 * the answer is drawn as the machine's separate stops; without one, as branches with their longest
 * downtimes, followed by failures that came back. `FleetReliability` keeps the period and what is
 * open above the fold, and `Analysis` reads and draws by them.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useOneOpen } from "@/ui/useOneOpen";
import { branchLabel } from "../branches";
import { Details } from "../Details";
import { PeriodForm } from "../PeriodForm";
import type { Period } from "../reportPeriod";
import { useReportPeriod } from "../useReportPeriod";
import type { BranchDowntime, FleetReliabilityReport, RepeatedFailure } from "./reliabilityRecords";
import { longDowntimeLines, repeatedCaseLines, stageLines, stopLines } from "./reliabilityTexts";

/**
 * The machine is part of the key, and stays undefined for the fleet, so the two kinds of answer
 * are never taken for one another.
 */
const reliability = (period: Period, equipmentId: string | undefined) =>
  read<FleetReliabilityReport>(["fleet", "reliability", period, equipmentId], at("fleet", "reliability"), {
    query: { ...period, equipmentId },
  });

type OneOpen = ReturnType<typeof useOneOpen>;

interface Props {
  /** None: the whole fleet. */
  equipmentId?: string;
}

/** What the downtimes of a period were spent on, the longest of them, and what broke again. */
export function FleetReliability({ equipmentId }: Props) {
  // What is chosen outlasts the folded analysis.
  const period = useReportPeriod();
  // Branches and repeated failures are tracked apart, so one of each can be open at a time.
  const branch = useOneOpen();
  const repeat = useOneOpen();
  return (
    <Section title="Простой по этапам">
      <Fold title="Открыть анализ простоев" openTitle="Свернуть анализ">
        <Analysis equipmentId={equipmentId} period={period} branch={branch} repeat={repeat} />
      </Fold>
    </Section>
  );
}

interface AnalysisProps extends Props {
  period: ReturnType<typeof useReportPeriod>;
  branch: OneOpen;
  repeat: OneOpen;
}

function Analysis({ equipmentId, period, branch, repeat }: AnalysisProps) {
  const { text } = useTheme();
  const analysis = useQuery(reliability(period.applied, equipmentId));
  // Showing another period closes the open failure but leaves an open branch, whose id is its name
  // and so means the same branch in the next answer. The form builds its query with the same
  // function and machine as the analysis, so both use one key. `stops` and `repeated` may be
  // absent from an answer and then count as empty.
  return (
    <>
      <PeriodForm of={period} read={(days) => reliability(days, equipmentId)} onShow={repeat.close} />
      <Loaded of={analysis} wait="Загрузка…" failed={({ message }) => message}>
        {({ branches, stops = [], repeated = [] }) => (
          <>
            {branches.length === 0 && <Text style={text.secondary}>За этот период простоев нет.</Text>}
            {equipmentId ? (
              <Entries of={stops}>{(stop) => <Lines of={stopLines(stop)} />}</Entries>
            ) : (
              <>
                <Branches of={branches} opened={branch} />
                <Repeated of={repeated} opened={repeat} />
              </>
            )}
          </>
        )}
      </Loaded>
    </>
  );
}

/**
 * The time by stage is in view at once, and the longest downtimes unfold below it. A branch
 * without them gets no fold, so there is nothing to open in vain.
 */
function Branches({ of: branches, opened }: { of: readonly BranchDowntime[]; opened: OneOpen }) {
  return (
    <Entries apart of={branches} by={({ name }) => name ?? ""}>
      {({ name, minutes, longest = [] }) => (
        <>
          <Lines of={[{ text: branchLabel(name), tone: "paper" }, ...stageLines(minutes)]} />
          {longest.length > 0 && (
            <Details of={["Самые долгие простои"]} id={name ?? ""} among={opened}>
              {() => longest.map((downtime) => <Lines key={downtime.id} of={longDowntimeLines(downtime)} />)}
            </Details>
          )}
        </>
      )}
    </Entries>
  );
}

/**
 * The heading stays when nothing broke again, so that the text below it has a subject. The number
 * in a title is that of the cases behind it.
 */
function Repeated({ of: groups, opened }: { of: readonly RepeatedFailure[]; opened: OneOpen }) {
  const { text, tone } = useTheme();
  return (
    <>
      <Text role="heading" style={[text.body, tone.paper]}>
        Повторные поломки по моделям и узлам
      </Text>
      {groups.length === 0 && <Text style={text.secondary}>За этот период повторных поломок нет.</Text>}
      <Entries of={groups} by={failureId}>
        {(failure) => (
          <Details
            of={[`${failure.model} · ${failure.unit} · ${failure.cases.length}`]}
            id={failureId(failure)}
            among={opened}
          >
            {() => failure.cases.map((repeat) => <Lines key={repeat.id} of={repeatedCaseLines(repeat)} />)}
          </Details>
        )}
      </Entries>
    </>
  );
}

/**
 * Serves both as the key of an entry and as the id of what is open. Written as a JSON array, model
 * and unit keep their border: "A B" with "C" and "A" with "B C" would be the same if merely joined
 * by a space.
 */
const failureId = ({ model, unit }: RepeatedFailure) => JSON.stringify([model, unit]);
