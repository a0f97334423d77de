/*
 * Lists the answers waiting for a check, filtered by period, with at most one of them unfolded.
 * `shownAnswers` works out both the list and the open answer from the loaded items, the two pieces
 * of local state and the route's parameters. Only the open item mounts `Answer`, which reads the
 * full request and passes it on to the review history.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { dots } from "@/model/text/texts";
import { Choice } from "@/ui/Choice";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { requestDetail } from "../queries";
import { AcceptanceReviewHistory } from "./AcceptanceReviewHistory";
import { answersToReview } from "./queries";
import { answerCaption, answerId, PERIOD_CHOICES, type Period, shownAnswers } from "./queueRules";
import type { AcceptanceReviewQueueItem } from "./reviews";

/** The engineers' answers to remarks, each to be confirmed or returned again. */
export function ReviewQueue() {
  const { text } = useTheme();
  // Set when a notification has led here: the request and the key of the answered line.
  const target = useLocalSearchParams<{ requestId?: string; row?: string }>();
  const answers = useQuery(answersToReview());
  const [period, setPeriod] = useState<Period>("ALL");
  // Three states: null means nothing has been pressed yet and the route's target decides, "" means
  // the user has folded the open answer, anything else is an `answerId`. An id always has a slash
  // in it, so "" matches none.
  const [chosen, setChosen] = useState<string | null>(null);
  return (
    <Section title={dots("Ответы ждут проверки", answers.data && String(answers.data.length))}>
      {!!answers.data?.length && (
        <Choice
          filters
          spoken="Период ответов"
          value={period}
          options={PERIOD_CHOICES}
          onChange={(next) => setPeriod(next)}
        />
      )}
      <Loaded of={answers} wait="Загрузка…" retryTells retry="Повторить загрузку ответов">
        {(items) => {
          // The open answer is sought among the shown ones only. Changing the period can thus hide
          // it, but `chosen` stays, and it unfolds again when its period returns.
          const { shown, open } = shownAnswers(items, period, chosen, target);
          // Also reached when the period leaves nothing, although the title still counts the
          // answers of all periods.
          if (shown.length === 0) return <Text style={text.secondary}>Ответов на проверку нет.</Text>;
          return (
            <Entries of={shown} by={answerId}>
              {(item) => (
                <>
                  <Lines
                    of={[
                      { text: dots(item.number, item.title), kind: "heading" },
                      item.label,
                      { text: answerCaption(item), kind: "caption" },
                    ]}
                  />
                  <PrimaryButton
                    secondary
                    title={item === open ? "Свернуть ответ" : "Проверить ответ"}
                    onPress={() => setChosen(item === open ? "" : answerId(item))}
                  />
                  {item === open && <Answer item={item} />}
                </>
              )}
            </Entries>
          );
        }}
      </Loaded>
    </Section>
  );
}

function Answer({ item }: { item: AcceptanceReviewQueueItem }) {
  // The queue item has neither the request's version nor its allowed transitions, and the history
  // below needs both.
  const request = useQuery(requestDetail(item.requestId));
  return (
    <Loaded of={request} wait="Загрузка…" retryTells retry="Повторить загрузку заявки">
      {({ id, updatedAt, availableTransitions }) => (
        <AcceptanceReviewHistory
          id={id}
          enabled
          version={updatedAt}
          canReturn={availableTransitions.includes("RETURN")}
          focus={item}
        />
      )}
    </Loaded>
  );
}
