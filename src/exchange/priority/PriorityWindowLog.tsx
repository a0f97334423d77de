/*
 * Shows how first windows went, either for one request or for all that the company took part in.
 * With a `requestId` it is a section that opens and closes; without one it is a fold with a
 * summary of refusal reasons above the list. Both ways end in `Windows`, which loads the records
 * and leaves their wording to `windowLines`.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { PRIORITY_DECLINE_REASON_LABELS } from "@/model/exchange/exchange";
import { dots } from "@/model/text/texts";
import { Choice } from "@/ui/Choice";
import { Entries } from "@/ui/Entries";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { type DeclinePeriod, declineSummary, priorityWindows } from "../queries";
import { windowLines } from "./windowRules";

/**
 * The values are strings because they serve both as options of the choice and as the argument of
 * the `declineSummary` query.
 */
const PERIODS: { value: DeclinePeriod; label: string }[] = [
  { value: "7", label: "7 дней" },
  { value: "30", label: "30 дней" },
  { value: "90", label: "90 дней" },
];

/** How the first window of a request went, or those of all customers of the company and why it declined. */
export function PriorityWindowLog({ requestId }: { requestId?: string }) {
  if (requestId) return <RequestWindows requestId={requestId} />;
  return (
    <Fold title="Итоги первого окна" openTitle="Свернуть итоги первого окна">
      <DeclineReasons />
      <Windows />
    </Fold>
  );
}

/** Open from the start, and away as long as the request has had no first window. */
function RequestWindows({ requestId }: { requestId: string }) {
  const [open, setOpen] = useState(true);
  // Closing the section disables this query, but the data already read stays, so the button
  // remains to open it again.
  const { data, error } = useQuery({ ...priorityWindows(requestId), enabled: open });
  // Nothing shows during the first load or for an empty list. An error does bring up the section,
  // since `Windows` then has its message to tell.
  if (!data?.length && !error) return null;
  return (
    <Section>
      <PrimaryButton secondary title="Статус приоритетного окна" onPress={() => setOpen(!open)} />
      {open && <Windows requestId={requestId} />}
    </Section>
  );
}

function DeclineReasons() {
  // The period is part of the query, so another choice asks for another summary. It starts at 30
  // days.
  const [days, setDays] = useState<DeclinePeriod>("30");
  const summary = useQuery(declineSummary(days));
  return (
    <>
      <Choice
        filters
        label="Период причин отказа"
        value={days}
        options={PERIODS}
        onChange={(period) => setDays(period)}
      />
      <Loaded of={summary} failed={({ message }) => message} empty="За этот период причин отказа нет">
        {(rows) => (
          <Lines
            of={rows.map(({ reason, count }) => ({
              text: dots(PRIORITY_DECLINE_REASON_LABELS[reason], String(count)),
              kind: "caption",
            }))}
          />
        )}
      </Loaded>
    </>
  );
}

/** Those of one request, or of all that the company was offered first. */
function Windows({ requestId }: { requestId?: string }) {
  // Uses the same query as `RequestWindows` when a request is given. Entries are told apart by
  // listing and publishing time together, because the listing's id alone would clash if one
  // listing had two windows.
  const windows = useQuery(priorityWindows(requestId));
  return (
    <Loaded
      of={windows}
      wait="Загрузка…"
      failed={({ message }) => message}
      empty="История первых окон пока пуста"
    >
      {(data) => (
        <Entries of={data} by={(window) => `${window.listingId} ${window.publishedAt}`}>
          {(window) => <Lines of={windowLines(window, !requestId)} />}
        </Entries>
      )}
    </Loaded>
  );
}
