import { useQuery } from "@tanstack/react-query";
import { StyleSheet, Text, View } from "react-native";
import { evenLines } from "@/device/evenLines";
import { unbroken } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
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
  const change = useThreadChange(id, {
    step: (step: ThreadStep) => step,
    shows: showsStep,
    done: ({ to: [itemId = ""] = [] }) => {
      dueForm.closeOne(itemId);
      returnForm.closeOne(itemId);
    },
  });
  const { items = [], canAsk = false, template = "general" } = thread ?? {};
  const shown = pendingOnly ? items.filter(({ canAnswer }) => canAnswer) : items;
  const mayAsk = canAsk && !pendingOnly;
  if (shown.length === 0 && !mayAsk) return null;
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
        {(item) => (
          <Clarification
            requestId={id}
            item={item}
            change={change}
            dueForm={dueForm}
            returnForm={returnForm}
          />
        )}
      </Entries>
      <Failure of={[change]} />
      {mayAsk && (
        <Fold title="Задать вопрос" openTitle="Свернуть вопрос">
          {(close) => <AskForm requestId={id} template={template} asked={close} />}
        </Fold>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  block: {
    padding: spacing.lg,
    gap: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
