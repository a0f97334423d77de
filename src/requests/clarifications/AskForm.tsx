/*
 * Lets the asking side write one question or start from the template for the kind of request. The
 * drafts hold only field names and photo flags, while the texts are kept in the form store under
 * those names. On saving, askBody joins the two into a body, and useThreadChange posts it and
 * looks for the new questions in the thread.
 */
import { useState } from "react";
import { CLARIFICATION_TEMPLATES, type ClarificationTemplate } from "@/model/requests/clarifications";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SwitchRow } from "@/ui/SwitchRow";
import { useForm } from "@/ui/useForm";
import { askBody, type DraftQuestion, questionsLack, showsQuestions } from "./clarificationRules";
import { useThreadChange } from "./useThreadChange";

interface Props {
  requestId: string;
  template: ClarificationTemplate;
  /** Called once everything asked is on the server. */
  asked(): void;
}

/**
 * Both the first render and dropTemplate use this draft; its name points at the `question` text of
 * the form.
 */
const SINGLE: readonly DraftQuestion[] = [{ name: "question", photoRequired: false }];

/** Asks one question of the user's own, or those that suit the kind of request. */
export function AskForm({ requestId, template, asked }: Props) {
  // The key type is a plain string because template questions bring field names that are made at
  // run time.
  const form = useForm<string>({ question: "", due: "" });
  const [drafts, setDrafts] = useState(SINGLE);
  const [fromTemplate, setFromTemplate] = useState(false);
  const ask = useThreadChange(requestId, {
    // Without `to` the body is posted to the thread's own path, and useThreadChange then adds the
    // idempotency key.
    step: (body: NonNullable<ReturnType<typeof askBody>>) => ({ body }),
    shows: showsQuestions,
    adds: true,
    done: asked,
  });

  const suggest = () => {
    const questions = CLARIFICATION_TEMPLATES[template];
    // A name comes from the place in the template and stays as it is when a neighbour is removed:
    // dropping the second of three leaves template0 and template2, so both keep their texts and
    // React keys.
    const named = questions.map(({ question, photoRequired }, index) => ({
      name: `template${index}`,
      question,
      photoRequired,
    }));
    // The texts go in before the drafts change, so the new fields find them when they appear. The
    // user's own question is emptied, and `due` is left out of the fill.
    form.fill({ question: "", ...Object.fromEntries(named.map(({ name, question }) => [name, question])) });
    setDrafts(named.map(({ name, photoRequired }) => ({ name, photoRequired })));
    setFromTemplate(true);
  };
  // Template texts are not cleared here, but askBody reads only the fields that the drafts name,
  // so they are not sent.
  const dropTemplate = () => {
    setDrafts(SINGLE);
    setFromTemplate(false);
  };
  const needPhoto = (name: string, photoRequired: boolean) =>
    setDrafts(drafts.map((draft) => (draft.name === name ? { name, photoRequired } : draft)));

  return (
    <Form
      of={form}
      body={(typed) => askBody(typed, drafts, fromTemplate)}
      lacks={(typed) => questionsLack(typed, drafts)}
      change={ask}
      save={fromTemplate ? "Отправить вопросы" : "Задать вопрос"}
    >
      {!fromTemplate && (
        <PrimaryButton secondary title="Подставить вопросы по типу заявки" onPress={suggest} />
      )}
      {drafts.map(({ name, photoRequired }, index) => (
        <Question
          key={name}
          label={fromTemplate ? `Вопрос шаблона ${index + 1}` : "Вопрос заказчику"}
          form={form}
          name={name}
          photoRequired={photoRequired}
          needPhoto={(needed) => needPhoto(name, needed)}
          remove={fromTemplate ? () => setDrafts(drafts.filter((draft) => draft.name !== name)) : undefined}
        />
      ))}
      {fromTemplate && <PrimaryButton secondary title="Отмена шаблона" onPress={dropTemplate} />}
      <DateField
        withTime
        of={form}
        name="due"
        label="Ответ до"
        placeholder="Срок ответа · ДД.ММ.ГГГГ ЧЧ:ММ"
      />
    </Form>
  );
}

interface QuestionProps extends DraftQuestion {
  label: string;
  form: ReturnType<typeof useForm<string>>;
  needPhoto(needed: boolean): void;
  /**
   * Absent for the user's own question, which leaves that form with its one draft.
   */
  remove?(): void;
}

function Question({ label, form, name, photoRequired, needPhoto, remove }: QuestionProps) {
  return (
    <>
      <FormField of={form} name={name} label={label} multiline maxLength={500} />
      <SwitchRow label="Требуется фото" value={photoRequired} onChange={needPhoto} />
      {remove && <PrimaryButton secondary title="Убрать вопрос" onPress={remove} />}
    </>
  );
}
