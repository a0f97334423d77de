/*
 * Lets the service find out which factory machine a request is about, by assigning a colleague or
 * by asking the factory. The folded panel loads the match data, and the form starts from the saved
 * review. Both buttons turn the same typed texts into a step and send it through one change,
 * together with the version of the review the form was filled in against. The rules for steps and
 * for comparing them with a review are in matchRules.
 */
import { useQuery } from "@tanstack/react-query";
import { StyleSheet } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { AuthImage } from "@/media/AuthImage";
import type { CommercialMatchData } from "@/model/warranty/commercialRecords";
import { Fold } from "@/ui/Fold";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { useShowAround } from "@/ui/inSight";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useRule } from "@/ui/useRule";
import { commercialMatch } from "../queries";
import { askStep, assignStep, isSame, leftBy, type MatchStep, matchTexts, shows } from "./matchRules";

/** Finds out which machine of a factory a request's machine is. */
export const CommercialMatchPanel = ({ id }: { id: string }) => (
  <Fold title="Разобрать совпадение">
    <Match id={id} />
  </Fold>
);

function Match({ id }: { id: string }) {
  const match = useQuery(commercialMatch(id));
  return (
    <Loaded of={match} wait="Загрузка…" failed={({ message }) => message} retry="Повторить">
      {(data) => <MatchForm id={id} data={data} />}
    </Loaded>
  );
}

function MatchForm({ id, data }: { id: string; data: CommercialMatchData }) {
  const { review, staff, photoIds, canAskFactory } = data;
  // Without a review all three texts start as empty strings.
  const form = useForm(matchTexts(review));
  const photoId = useRule(form, (typed) => typed.photoId);
  // Compared with the review as it is now, not with the one the form opened on. Once a sent step
  // comes back in the review with the same texts, the form no longer counts as typed in.
  const isTyped = useRule(form, (typed) => !isSame(typed, matchTexts(review)));
  const withVersion = useFormVersion(
    commercialMatch(id),
    ({ review: now }) => ({
      version: now?.version,
      // A step takes the factory's answer away: nobody takes one without having read it.
      sent: [matchTexts(now), now?.answer ?? null],
    }),
    isTyped,
  );
  const showAround = useShowAround();
  // Serves both buttons, since the step itself carries its action.
  const send = useChange({
    // The second argument has the same shape as "sent" above: the texts the step will leave,
    // trimmed, and null for the answer. The two have to change together, or the form would take
    // its own step for somebody else's change. A request without a review sends null as its
    // version.
    send: (step: MatchStep) =>
      withVersion(
        (version) =>
          api(at("commercial-warranty", "attention", id), {
            method: "POST",
            body: { ...step, version: version ?? null },
          }),
        [leftBy(step), null],
      ),
    // The review before the step is needed as well: only a version other than that one, with the
    // status and texts of this step, proves that it arrived. If there was no review, its version
    // is undefined and a first review counts as new.
    taken: (step) =>
      taken(commercialMatch(id), (now, before) => shows(now.review, before?.review, step) || undefined),
    refresh: [["commercial-warranty"]],
    refused: "here",
    done: showAround,
  });
  return (
    <Section title="Проверка машины">
      <Form
        of={form}
        body={assignStep}
        lacks={({ assigneeId, note }) => [
          !assigneeId && "ответственный",
          tooShort(note, 3, "что нужно сверить"),
        ]}
        change={send}
        save="Назначить разбор"
        other={
          canAskFactory
            ? {
                title: "Запросить проверку у завода",
                body: askStep,
                // Only the photo is named here, but askStep builds on assignStep, so a missing
                // assignee or a short note leaves it without a step too.
                lacks: (typed) => !typed.photoId && "Для запроса заводу выберите фото таблички",
              }
            : undefined
        }
      >
        <Lines
          of={[
            review?.status === "AWAITING_FACTORY" && "Ждём подтверждения от завода",
            review?.answer && `Ответ завода · ${review.answer}`,
          ]}
        />
        <FormChoice
          marked
          of={form}
          name="assigneeId"
          label="Ответственный"
          options={staff.map((one) => ({ value: one.id, label: one.name }))}
        />
        <FormChoice
          marked
          of={form}
          name="photoId"
          label="Фото таблички"
          options={[
            { value: "", label: "Без фото" },
            ...photoIds.map((value, index) => ({ value, label: `Фото ${index + 1}` })),
          ]}
        />
        {!!photoId && (
          <AuthImage url={`/api/v1${at("photos", photoId)}`} fit="contain" style={styles.plate} />
        )}
        <FormField of={form} name="note" label="Что нужно сверить" multiline maxLength={1500} />
      </Form>
    </Section>
  );
}

const styles = StyleSheet.create({ plate: { width: "100%", height: 160 } });
