/*
 * Shows the settled decision as lines and, for a user who may edit, swaps them for a form that
 * writes it back. The form starts from the decision it is given and sends its three texts as a new
 * one through useCaseChange, on the same customerCase source that the rest of the customer's
 * section uses. Closing the form, by cancel or as the change's done, brings the lines back.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { RepeatDecision as Decision, RepeatWarrantyCase } from "@/model/warranty/repeatRecords";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useForm } from "@/ui/useForm";
import { customerCase } from "./caseQueries";
import { decisionLines } from "./caseTexts";
import { isSameDecision } from "./conclusionRules";
import { useCaseChange } from "./useCaseChange";

interface Props {
  /** The request's. */
  id: string;
  decision: Decision | null;
  canEdit: boolean;
}

/** What both sides have settled on: the customer fixes it, with a conclusion of the service or without. */
export function RepeatDecision({ id, decision, canEdit }: Props) {
  const [isEditing, setEditing] = useState(false);
  if (isEditing) return <DecisionForm id={id} decision={decision} close={() => setEditing(false)} />;
  return (
    <>
      {decision && <Lines of={decisionLines(decision)} />}
      {canEdit && <PrimaryButton secondary title="Зафиксировать решение" onPress={() => setEditing(true)} />}
    </>
  );
}

function DecisionForm({ id, decision, close }: Omit<Props, "canEdit"> & { close(): void }) {
  // With no decision yet, the empty object lets the three defaults apply, so the form opens with
  // blank fields instead of undefined ones.
  const { coveredWork = "", paidWork = "", reason = "" } = decision ?? {};
  const form = useForm({ coveredWork, paidWork, reason });
  const save = useCaseChange<RepeatWarrantyCase, Decision>(customerCase(id), {
    // The version that useCaseChange hands over goes out as ifMatch, which makes the PUT
    // conditional on the case still being at that version.
    send: (body, { version }) =>
      api(at("requests", id, "repeat-warranty"), { method: "PUT", body, ifMatch: version }),
    sent: (now) => now.decision,
    shows: (now, sent) => isSameDecision(now.decision, sent),
    done: close,
  });
  return (
    <Form of={form} body={(typed): Decision => typed} change={save} save="Сохранить решение" cancel={close}>
      <FormField of={form} name="coveredWork" label="По гарантии" multiline />
      <FormField of={form} name="paidWork" label="По отдельной смете" multiline />
      <FormField of={form} name="reason" label="Основание" multiline />
    </Form>
  );
}
