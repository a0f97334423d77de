/*
 * Shows how often an engineer's acts were corrected over a chosen number of months. Corrections
 * holds the period and runs the query for it, and Loaded passes the answer on to Found, or to a
 * plain sentence if no request was closed. Found takes its figures and wording from workRules and
 * lists the latest corrected requests, each leading to the request itself.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import { formatDate } from "@/model/time/dates";
import { Choice } from "@/ui/Choice";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { actCorrections } from "./workQueries";
import type { ActCorrections } from "./workRecords";
import { closingNote, correctedText, correctionFigures } from "./workRules";

/**
 * `value` is the number of months that goes to the server, and the labels are for the user alone.
 */
const PERIODS = [
  { value: 1, label: "Месяц" },
  { value: 3, label: "3 мес" },
  { value: 6, label: "6 мес" },
];

/** How often a dispatcher corrected the engineer's acts, and in what. */
export function Corrections() {
  const { text } = useTheme();
  // The period is part of the query key, so a change of it starts a reading of its own, and one
  // chosen before can be shown from the cache.
  const [months, setMonths] = useState(1);
  const work = useQuery(actCorrections(months));
  return (
    <Section title="Правки актов">
      <Choice<number> filters spoken="Месяц" value={months} options={PERIODS} onChange={setMonths} />
      <Loaded of={work} wait={<Spinner />} failed="Не загрузилось. Проверьте связь.">
        {(found) =>
          found.closed === 0 ? (
            <Text style={text.secondary}>Закрытых заявок за период нет.</Text>
          ) : (
            <Found work={found} />
          )
        }
      </Loaded>
    </Section>
  );
}

/**
 * Drawn only when `closed` is not 0, so the figures do not describe a period without closed
 * requests.
 */
function Found({ work }: { work: ActCorrections }) {
  const { text } = useTheme();
  // The labels of the figures serve as React keys and must differ from each other. What was
  // corrected is shown by the count in `corrected`, whereas the list of requests goes by its own
  // length. An empty `what` on a listed request means that just its prices were changed, and the
  // row says so.
  return (
    <>
      {correctionFigures(work).map((figure) => (
        <Row key={figure.label} {...figure} />
      ))}
      {work.corrected > 0 && (
        <Group>
          <Text style={text.label}>Что правили</Text>
          <Text style={text.body}>{correctedText(work)}</Text>
          <Text style={text.caption}>
            Чаще правят нормо-часы — выбирайте типовую работу при сдаче; запчасти — ищите в справочнике; отчёт
            — пишите, что сделано и чем.
          </Text>
        </Group>
      )}
      <Group gap="sm">
        {work.recent.length > 0 && <Text style={text.label}>Последние поправленные</Text>}
        {work.recent.map(({ requestId, number, closedAt, what }) => (
          <OptionRow
            key={requestId}
            title={`${number} · ${formatDate(closedAt)}`}
            subtitle={what.length > 0 ? `поправлено: ${what.join(", ")}` : "поправлены цены"}
            onPress={() => router.push(requestPath(requestId))}
          />
        ))}
      </Group>
      <Text style={text.caption}>{closingNote(work)}</Text>
    </>
  );
}
