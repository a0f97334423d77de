/*
 * Shows one question with its state, answer and photo, and offers the actions that the item's
 * flags allow. Reminding, accepting, returning and moving the due date all run through the one
 * `change` passed in, so its busy flag covers them together. Answering goes through AnswerForm and
 * NoErrorCode, which have a change of their own. Which question has its due or return form open is
 * kept by the parent, which also closes those forms after a step.
 */
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import { at } from "@/core/at";
import { AuthImage } from "@/media/AuthImage";
import type { RequestClarification } from "@/model/requests/clarifications";
import { formatDateTimeInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import { DateField } from "@/ui/DateField";
import { FormField } from "@/ui/FormField";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { radius, useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import type { useOneOpen } from "@/ui/useOneOpen";
import { useRule } from "@/ui/useRule";
import { AnswerForm, NoErrorCode } from "./AnswerForm";
import { dueLine, mayBeReviewed, questionLines, readDue } from "./clarificationRules";
import type { ThreadStep } from "./useThreadChange";

type OneOpen = ReturnType<typeof useOneOpen>;

interface Props {
  requestId: string;
  item: RequestClarification;
  /** What the asking side does with a question, for all of them: one step at a time. */
  change: Change<ThreadStep>;
  /**
   * Both open states are keyed by question id and held outside, so the handler that runs after a
   * step can close the form of the question it concerned.
   */
  dueForm: OneOpen;
  returnForm: OneOpen;
}

/** One question with its answer, and what the user may do about either. */
export function Clarification({ requestId, item, change, dueForm, returnForm }: Props) {
  const { text } = useTheme();
  const { id, answer, answeredAt, hasPhoto, waiting, canManage, canAnswer, remindedAt } = item;
  return (
    <>
      <Lines of={[...questionLines(item), answer]} />
      {hasPhoto && (
        <AuthImage
          // A new answer brings a new photo under the same path, and the phone keeps what it has by its address.
          url={`/api/v1${at("requests", requestId, "clarifications", id, "photo")}?v=${Date.parse(answeredAt ?? "")}`}
          thumb={false}
          fit="contain"
          style={styles.photo}
          accessibilityLabel="Фото к ответу"
        />
      )}
      <Lines of={[dueLine(item)]} />
      {canManage && waiting && (
        <>
          <SideBySide buttons>
            <PrimaryButton secondary title="Изменить срок ответа" onPress={() => dueForm.toggle(id)} />
            <PrimaryButton
              secondary
              title={remindedAt ? "Напомнить ещё раз" : "Напомнить"}
              busy={change.busy}
              onPress={() => change.run({ to: [id, "remind"], body: {} })}
            />
          </SideBySide>
          {remindedAt && <Text style={text.caption}>{`Напомнили ${formatDateTime(remindedAt)}`}</Text>}
        </>
      )}
      {mayBeReviewed(item) && (
        <>
          <PrimaryButton
            secondary
            title="Принять ответ"
            busy={change.busy}
            onPress={() => change.run({ to: [id, "review"], body: { answerVersion: answeredAt } })}
          />
          {returnForm.isOpen(id) ? (
            <ReturnForm item={item} change={change} close={returnForm.close} />
          ) : (
            <PrimaryButton secondary title="Нужно уточнить" onPress={() => returnForm.toggle(id)} />
          )}
        </>
      )}
      {dueForm.isOpen(id) && canManage && waiting && <DueForm item={item} change={change} />}
      {canAnswer && (
        <>
          {item.textAnswer === "ERROR_CODE" && <NoErrorCode requestId={requestId} item={item} />}
          <InPlace title="Ответить">
            {(close) => <AnswerForm requestId={requestId} item={item} close={close} />}
          </InPlace>
        </>
      )}
    </>
  );
}

type FormProps = Pick<Props, "item" | "change">;

/**
 * It is mounted only while open, so opening it again starts with an empty remark and takes the
 * answer's time anew. Accepting, by contrast, sends the answeredAt of the item as it is currently
 * rendered.
 */
function ReturnForm({ item, change, close }: FormProps & { close(): void }) {
  // The remark is about the answer that was read when it was begun.
  const [answerVersion] = useState(item.answeredAt);
  const form = useForm({ reason: "" });
  const ready = useRule(form, ({ reason }) => !tooShort(reason));
  // The trimmed remark is sent, and it is also the text that showsStep looks for in returnReason.
  const send = () =>
    change.run({ to: [item.id, "return"], body: { answerVersion, reason: form.get().reason.trim() } });
  return (
    <>
      <FormField of={form} name="reason" label="Что нужно уточнить" multiline maxLength={500} />
      <Missing of={form} names={({ reason }) => [tooShort(reason, 3, "что нужно уточнить")]} />
      <PrimaryButton title="Вернуть на уточнение" busy={change.busy} disabled={!ready} onPress={send} />
      <PrimaryButton secondary title="Отмена" onPress={close} />
    </>
  );
}

/**
 * It starts from the present due date and has no close of its own: the parent closes it by
 * question id once the step is done.
 */
function DueForm({ item, change }: FormProps) {
  const form = useForm({ due: formatDateTimeInput(item.dueAt) });
  // Null counts as ready, since an emptied field is sent as `dueAt: null` and removes the due
  // date. Text that can't be read, such as 31.02.2025, gives undefined and keeps the button
  // disabled.
  const ready = useRule(form, ({ due }) => readDue(due) !== undefined);
  const send = () =>
    change.run({ to: [item.id, "deadline"], method: "PATCH", body: { dueAt: readDue(form.get().due) } });
  return (
    <>
      <DateField withTime of={form} name="due" label="Новый срок ответа" />
      <PrimaryButton title="Сохранить срок" busy={change.busy} disabled={!ready} onPress={send} />
    </>
  );
}

const styles = StyleSheet.create({ photo: { width: "100%", height: 170, borderRadius: radius.md } });
