/*
 * Lists finished repairs that resemble a request, and lets the user open one, take its parts over
 * and say whether it helped. The list comes from one query; a single shared state says which case
 * is open, and only an open case mounts its details and buttons. Taking parts sends the whole plan
 * computed by the rules and confirms it by reading the request. Opening a case and judging it use
 * the same feedback call, with null standing for mere opening.
 */
import { useQuery } from "@tanstack/react-query";
import { useRef } from "react";
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { read } from "@/core/read";
import { holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { unbroken } from "@/model/text/texts";
import { requestDetail } from "@/requests/queries";
import { Chip } from "@/ui/Chip";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useOneOpen } from "@/ui/useOneOpen";
import {
  amountOf,
  caseFacts,
  caseLines,
  caseTitle,
  isPlanned,
  matchText,
  nothingToTake,
  planWith,
  type SimilarCase,
  takeQuestion,
} from "./similarRules";

/**
 * Fresh for ten minutes (600,000 ms), so coming back to the request within that time doesn't ask
 * again by itself. The key starts with "requests", the prefix that TakeParts refreshes.
 */
const similarRepairs = (requestId: string) =>
  read<{ items: SimilarCase[] }>(["requests", requestId, "similar"], at("requests", requestId, "similar"), {
    staleTime: 10 * 60_000,
  });

interface Props {
  requestId: string;
  /** The request that can take over a case's parts. */
  takeFor?: RequestDetail;
}

/** What was done in repairs like this one. */
export function SimilarRepairs({ requestId, takeFor }: Props) {
  const { data } = useQuery(similarRepairs(requestId));
  const open = useOneOpen();
  // A ref, because noting an opened case changes nothing on screen and needs no new render. It
  // lasts as long as the section is mounted.
  const opened = useRef(new Set<string>());
  // Stands after the hooks, which must run in the same order on every render. While loading, after
  // a failure without data and for an empty list the section isn't shown at all.
  if (!data?.items.length) return null;
  const toggle = (id: string) => {
    open.toggle(id);
    // Closing and reopening a case reports it no second time. The id is noted before the call, so
    // a failed one isn't repeated either.
    if (opened.current.has(id)) return;
    opened.current.add(id);
    // That a case was opened helps the ranking; nobody waits for it.
    sendFeedback(requestId, id, null).catch(() => {});
  };
  return (
    <Section title={`Похожие ремонты (${data.items.length})`}>
      <Lines of={[{ text: "Что делали на этой машине или модели в похожих случаях", kind: "caption" }]} />
      <Entries of={data.items}>
        {(known) => (
          <Case
            known={known}
            requestId={requestId}
            takeFor={takeFor}
            isOpen={open.isOpen(known.id)}
            toggle={() => toggle(known.id)}
          />
        )}
      </Entries>
    </Section>
  );
}

/**
 * True and false are the user's verdict, null says only that the case was opened.
 */
const sendFeedback = (requestId: string, caseId: string, helpful: boolean | null) =>
  api(at("requests", requestId, "similar", caseId, "feedback"), { method: "POST", body: { helpful } });

interface CaseProps extends Props {
  known: SimilarCase;
  isOpen: boolean;
  toggle(): void;
}

/**
 * The head is always shown and toggles the case. Parts can be taken only when the caller passed a
 * request to take them for, and the button appears even if none is in the catalog, because
 * pressing it then explains why.
 */
function Case({ known, requestId, takeFor, isOpen, toggle }: CaseProps) {
  const { text, tone } = useTheme();
  return (
    <>
      <Tap aria-expanded={isOpen} onPress={toggle} style={styles.head}>
        <Text style={text.body}>
          {caseTitle(known)}
          <Text style={tone.blazeText}>{isOpen ? "\u00A0▴" : "\u00A0▾"}</Text>
        </Text>
        <Text style={text.caption}>{unbroken(caseFacts(known))}</Text>
      </Tap>
      {isOpen && (
        <>
          <Group gap="xs">
            <Lines of={caseLines(known)} />
            {known.parts.map((part, place) => (
              // A repair may list a part twice.
              // biome-ignore lint/suspicious/noArrayIndexKey: see above
              <Text key={place} style={text.body}>
                {part.name}
                {part.article && " "}
                {part.article && <Text style={text.mono}>{part.article}</Text>}
                {unbroken(` — ${amountOf(part)}`)}
              </Text>
            ))}
            <Lines of={[{ text: matchText(known), kind: "caption" }]} />
          </Group>
          {takeFor && known.parts.length > 0 && <TakeParts known={known} request={takeFor} />}
          <Verdict known={known} requestId={requestId} />
        </>
      )}
    </>
  );
}

function TakeParts({
  known,
  request: { id, parts, updatedAt },
}: {
  known: SimilarCase;
  request: RequestDetail;
}) {
  // Computed anew on each render from the request's current parts, and used both as the body and
  // as the measure of success. It holds the lines already planned as well as the new ones, since
  // the call puts the full list.
  const planned = planWith(known, parts);
  const take = useChange({
    ask: () => takeQuestion(known),
    // ifMatch carries the updatedAt of the same request that the plan was computed from, so the
    // two must come from one record.
    send: () =>
      api(at("requests", id, "planned-parts"), {
        method: "PUT",
        body: { parts: planned },
        ifMatch: updatedAt,
      }),
    // Looks at the request itself: the step has succeeded when each line of the plan is found
    // among its open parts.
    taken: () => holds(requestDetail(id), ({ parts: now }) => isPlanned(now, planned)),
    refresh: [["requests"]],
    // Only an ApiError has a message meant for the user; any other failure is told as a lost
    // connection.
    refused: (failure) =>
      void tell("Не добавлено", failure instanceof ApiError ? failure.message : "Нет связи — повторите"),
  });
  const press = () => {
    // Asked before the change runs, so the user isn't invited to confirm a takeover that would add
    // nothing.
    const reason = nothingToTake(known);
    if (reason) void tell("Нет в справочнике", reason);
    else take.run();
  };
  return (
    <PrimaryButton
      secondary
      title={`Взять запчасти (${known.parts.length})`}
      busy={take.busy}
      onPress={press}
    />
  );
}

const VERDICTS = [
  { helpful: true, label: "Помогло" },
  { helpful: false, label: "Не то" },
];

/**
 * Before a verdict myFeedback is null and neither chip is selected. The strict comparison matters
 * here, as a loose test would take null for "Не то".
 */
function Verdict({ known: { id, myFeedback }, requestId }: { known: SimilarCase; requestId: string }) {
  const say = useChange({
    send: (helpful: boolean) => sendFeedback(requestId, id, helpful),
    // The verdict is confirmed by the list itself: this case must be in it with exactly the value
    // that was sent.
    taken: (helpful) =>
      holds(similarRepairs(requestId), ({ items }) =>
        items.some((one) => one.id === id && one.myFeedback === helpful),
      ),
    // Whether it has been counted shows on the buttons alone.
    refused: "here",
  });
  return (
    <View role="radiogroup" aria-label="Помог ли этот случай" style={styles.verdicts}>
      {VERDICTS.map(({ helpful, label }) => (
        <Chip
          key={label}
          role="radio"
          label={label}
          selected={myFeedback === helpful}
          disabled={say.busy}
          onPress={() => say.run(helpful)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  head: { minHeight: TAP_SIZE, justifyContent: "center", gap: spacing.xs },
  verdicts: { flexDirection: "row", gap: spacing.sm },
});
