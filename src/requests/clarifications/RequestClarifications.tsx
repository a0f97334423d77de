/*
 * Draws the clarification block of a request from a polled thread and hides it when there is
 * nothing to show or ask. A single change serves the steps of all questions, and two open states
 * shared by them decide whose due or return form is shown. Once a new question is on the server,
 * AskForm reports back, the fold closes and a counter rises, which gives useSeen a new key for the
 * last question in the list.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { evenLines } from "@/device/evenLines";
import { unbroken } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { useSeen } from "@/ui/inSight";
import { framePaint } from "@/ui/Section";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useOneOpen } from "@/ui/useOneOpen";
import { AskForm } from "./AskForm";
import { Clarification } from "./Clarification";
import { clarifications } from "./clarificationQueries";
import { showsStep, threadTitle, toAnswer } from "./clarificationRules";
import { type ThreadStep, useThreadChange } from "./useThreadChange";

interface Props {
  /** The request's. */
  id: string;
  /** Only the questions that the user can answer. */
  pendingOnly?: boolean;
}

/** The questions to the customer about a request: asked, answered and checked in one place. */
export function RequestClarifications({ id, pendingOnly = false }: Props) {
  const { colors, text } = useTheme();
  const { data: thread } = useQuery(clarifications(id));
  const dueForm = useOneOpen();
  const returnForm = useOneOpen();
  // The button is there again at once: who does not see his question asks twice.
  const [asked, setAsked] = useState(0);
  // A counter gives a fresh key for each question asked, "1" and then "2", where a flag would stay
  // the same the second time. Before the first one the key is undefined.
  const lastQuestion = useSeen(asked > 0 ? String(asked) : undefined);
  const change = useThreadChange(id, {
    step: (step: ThreadStep) => step,
    shows: showsStep,
    // The first path segment is the question's id, so a step to ["q", "deadline"] closes the forms
    // of q and leaves those of other questions open.
    done: ({ to: [itemId = ""] = [] }) => {
      dueForm.closeOne(itemId);
      returnForm.closeOne(itemId);
    },
  });
  // Until the thread is read these defaults give no items and no right to ask, so nothing is
  // drawn.
  const { items = [], canAsk = false, template = "general" } = thread ?? {};
  const shown = pendingOnly ? items.filter(({ canAnswer }) => canAnswer) : items;
  const mayAsk = canAsk && !pendingOnly;
  // The hooks have to stay above this return, because React needs the same ones to run on every
  // render.
  if (shown.length === 0 && !mayAsk) return null;
  // The length check matters because `every` is true for an empty list, which would announce
  // accepted answers where nothing was asked.
  const isAccepted = canAsk && shown.length > 0 && shown.every(({ reviewedAt }) => reviewedAt);
  return (
    <View style={[styles.block, framePaint(colors, toAnswer(shown) > 0)]}>
      <Text role="heading" {...evenLines(text.heading)}>
        {unbroken(threadTitle(shown))}
      </Text>
      {isAccepted && (
        <Text style={[text.secondary, { color: colors.safe }]}>
          Все уточнения приняты. Можно назначать инженера.
        </Text>
      )}
      <Entries of={shown}>
        {(item, place) => (
          <View ref={place === shown.length - 1 ? lastQuestion : undefined} style={styles.question}>
            <Clarification
              requestId={id}
              item={item}
              change={change}
              dueForm={dueForm}
              returnForm={returnForm}
            />
          </View>
        )}
      </Entries>
      <Failure of={[change]} />
      {mayAsk && (
        <Fold title="Задать вопрос" openTitle="Свернуть вопрос">
          {(close) => (
            <AskForm
              requestId={id}
              template={template}
              asked={() => {
                close();
                setAsked((times) => times + 1);
              }}
            />
          )}
        </Fold>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  question: { gap: spacing.lg },
  block: {
    padding: spacing.lg,
    gap: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
