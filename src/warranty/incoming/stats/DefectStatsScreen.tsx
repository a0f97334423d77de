/*
 * Shows batches of parts that fail repeatedly, from a single query. The answer itself picks the
 * view: with batchInvestigations the batches appear with their checks, without it as plain
 * signals. An empty list of investigations still selects the first view, which then says that
 * there are none.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { BATCH_SIGNAL_MIN_CASES, BATCH_SIGNAL_WINDOW_DAYS } from "@/model/warranty/claimCodes";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { signalLines } from "./batchRules";
import { type BatchInvestigationList, type BatchSignal, defectStats } from "./defectStats";
import { InvestigatedBatch } from "./InvestigatedBatch";

/** The batches of parts that fail again and again, and who looks into them. */
export function DefectStatsScreen() {
  const stats = useQuery(defectStats());
  return (
    <Screen refresh={[stats]}>
      <Loaded of={stats} wait={<Spinner />} retry="Повторить загрузку">
        {({ batchSignals = [], batchInvestigations }) =>
          batchInvestigations ? (
            <Investigations of={batchInvestigations} />
          ) : (
            <Signals signals={batchSignals} />
          )
        }
      </Loaded>
    </Screen>
  );
}

/**
 * The key of an entry is made of three fields, and JSON keeps the borders between them: "A", "BC"
 * and "AB", "C" stay different, while plain joining would make them one.
 */
function Signals({ signals }: { signals: readonly BatchSignal[] }) {
  const { text } = useTheme();
  return (
    <Section title={`Сигналы по партиям · ${BATCH_SIGNAL_WINDOW_DAYS} дней`}>
      {signals.length === 0 && (
        <Text style={text.secondary}>
          {`Пока нет партий с ${BATCH_SIGNAL_MIN_CASES} и более случаями у разных владельцев`}
        </Text>
      )}
      <Entries of={signals} by={(signal) => JSON.stringify([signal.brand, signal.batch, signal.unit])}>
        {(signal) => <Lines of={signalLines(signal)} />}
      </Entries>
    </Section>
  );
}

/**
 * The right to assign is passed on as the list itself. Null hides the button in InvestigatedBatch,
 * whereas an empty array would leave it visible and open a form with nobody to choose.
 */
function Investigations({ of: { items, canAssign, assignees } }: { of: BatchInvestigationList }) {
  const { text } = useTheme();
  return (
    <Section title="Разбор дефектных партий">
      {items.length === 0 && <Text style={text.secondary}>Сигналов по партиям пока нет</Text>}
      <Entries of={items} by={(item) => item.key}>
        {(item) => <InvestigatedBatch item={item} assignees={canAssign ? assignees : null} />}
      </Entries>
    </Section>
  );
}
