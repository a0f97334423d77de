/*
 * Shows what was decided about an examined unit and offers the steps open to the user's side.
 * dispositionRights turns the decision, the return progress and the side into flags, and the forms
 * and buttons appear according to them. Each control sends its step through useUnitStep for the
 * same place. The main component itself remembers only whether the user has opened the dispute
 * form.
 */
import { useState } from "react";
import type { ReturnProgress } from "@/model/warranty/claimRecords";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { DecisionForm, ReturnForm } from "./DecisionForms";
import { type Disposition, dispositionLines, dispositionRights } from "./dispositionRules";
import { KnownIssue, ReturnIssueForm } from "./ReturnIssue";
import { SAID_MIN, type UnitStep } from "./unitSteps";
import { type SentStep, type UnitPlace, useUnitStep } from "./useUnitStep";

interface Props {
  place: UnitPlace;
  value: Disposition;
  progress: ReturnProgress | null;
  /** The user may act on the claim. */
  writable: boolean;
}

/** What becomes of a unit after its examination, and its way back to who had sent it. */
export function ShipmentDisposition({ place, value, progress, writable }: Props) {
  const { incoming } = place;
  // A saved RETURN that has not been shipped keeps decide true, so the decision form and
  // ReturnForm stand together. With the unit on its way and no issue, the service may confirm or
  // dispute, while the factory can at most remind.
  const may = dispositionRights(value, progress, { incoming, writable });
  const [reporting, setReporting] = useState(false);
  // Before any decision, only a user who may decide sees something; for others even the heading
  // from dispositionLines is left out.
  if (!value && !may.decide) return null;
  // The flag alone is not enough: once an issue is recorded, dispute turns false and the form
  // disappears even if reporting is still true. While the form is open, the confirm and dispute
  // buttons give way to it.
  const isReporting = reporting && may.dispute;
  const issue = value?.returned?.issue;
  return (
    <>
      <Lines of={dispositionLines(value, progress)} />
      {may.decide && <DecisionForm place={place} saved={value} />}
      {may.decide && value?.decision === "RETURN" && <ReturnForm place={place} />}
      {may.remind && (
        <StepButton
          secondary
          place={place}
          title={incoming ? "Напомнить сервису о получении" : "Напомнить заводу об отправке"}
          step={{ action: "REMIND_RETURN" }}
        />
      )}
      <Lines of={[progress?.reminded && { text: "Напоминание отправлено", kind: "caption" }]} />
      {issue && <KnownIssue side={place} issue={issue} />}
      {may.answer && <AnswerForm place={place} />}
      {may.confirm && !isReporting && (
        <StepButton place={place} title="Подтвердить получение узла" step={{ action: "CONFIRM_RETURN" }} />
      )}
      {may.dispute && !isReporting && (
        <PrimaryButton secondary title="Сообщить о расхождении" onPress={() => setReporting(true)} />
      )}
      {isReporting && <ReturnIssueForm place={place} close={() => setReporting(false)} />}
    </>
  );
}

interface StepButtonProps {
  place: UnitPlace;
  title: string;
  secondary?: boolean;
  /**
   * Complete as given, since the button collects no input. That suits steps such as REMIND_RETURN
   * and CONFIRM_RETURN, which consist of an action alone.
   */
  step: UnitStep;
}

/**
 * Every button has a change of its own, so the busy state and a failure show at the button that
 * was pressed.
 */
function StepButton({ place, title, secondary, step }: StepButtonProps) {
  const change = useUnitStep(place);
  return (
    <>
      <PrimaryButton
        secondary={secondary}
        title={title}
        busy={change.busy}
        onPress={() => change.run({ step })}
      />
      <Failure of={[change]} />
    </>
  );
}

/** The factory answers what was wrong with the unit that came back. */
function AnswerForm({ place }: { place: UnitPlace }) {
  const form = useForm({ text: "" });
  // No callback is needed: when the issue has its answer, may.answer turns false and the parent
  // drops this form.
  const answer = useUnitStep(place);
  // Tests the same minimum as lacks, so a text that blocks sending is also named to the user as
  // missing.
  const body = ({ text }: { text: string }): SentStep | null =>
    tooShort(text, SAID_MIN) ? null : { step: { action: "RESOLVE_RETURN", text } };
  return (
    <Form
      of={form}
      body={body}
      lacks={({ text }) => [tooShort(text, SAID_MIN, "ответ")]}
      change={answer}
      save="Ответить по возврату"
    >
      <FormField
        of={form}
        name="text"
        label="Ответ завода по возврату"
        multiline
        maxLength={1500}
        testID="shipment-return-answer"
      />
    </Form>
  );
}
