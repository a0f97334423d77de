/*
 * Shows how far a supplier's making good for one discrepancy row has come, and offers the forms
 * that move it on. The step flags from resolutionSteps choose the forms: a claim opens the matter
 * and a decision answers it. Both forms write to the same "resolution" step through
 * useResolutionChange, the claim with POST and the decision with PATCH, and close themselves once
 * the change is done. One place object, made of quote id, row and side, goes to every child, so
 * they all act on the same row.
 */
import type { SupplierDecisionInput, SupplierResolutionInput } from "@/model/parts/quoteBodies";
import {
  SUPPLIER_RESOLUTION_CHOICES,
  SUPPLIER_RESOLUTION_LABELS,
  SUPPLIER_RESOLUTION_OUTCOMES,
  type SupplierResolutionOutcome,
} from "@/model/parts/quoteCodes";
import { dayError } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { PromiseSteps } from "./PromiseSteps";
import { claimBody, decisionBody, resolutionLines, resolutionSteps } from "./resolutionRules";
import { type ResolutionPlace, useResolutionChange } from "./useResolutionChange";

/**
 * The side is optional here although ResolutionPlace has it, because the component fills in false,
 * which is the buyer's side.
 */
interface Props extends Omit<ResolutionPlace, "seller"> {
  seller?: boolean;
  editable?: boolean;
}

/** What the buyer asks of the supplier for parts that did not come as ordered, and how the supplier makes good. */
export function SupplierResolution({ quoteId, row, seller = false, editable = true }: Props) {
  const { resolution } = row;
  const place = { quoteId, row, seller };
  const { mayClaim, mayDecide } = resolutionSteps(resolution, { seller, editable });
  // Without a resolution there is nothing to tell, so the group appears just for someone who may
  // start a claim. Past this line the resolution may still be missing, hence the checks below.
  if (!resolution && !mayClaim) return null;
  return (
    <Group gap="lg">
      {resolution && <Lines of={resolutionLines(resolution)} />}
      {resolution?.promiseStatus && (
        <PromiseSteps place={place} resolution={resolution} editable={editable} />
      )}
      {mayClaim && (
        <InPlace key="claim" title="Обратиться к поставщику">
          {(close) => <ClaimForm place={place} close={close} />}
        </InPlace>
      )}
      {mayDecide && (
        <InPlace key="decision" title={seller ? "Ответить на обращение" : "Записать ответ поставщика"}>
          {(close) => <DecisionForm place={place} close={close} />}
        </InPlace>
      )}
    </Group>
  );
}

interface FormProps {
  place: ResolutionPlace;
  close(): void;
}

/**
 * Keeps the order of the given outcomes and takes the labels from one table, so a claim and its
 * answer name the same outcome alike.
 */
const choicesOf = (outcomes: readonly SupplierResolutionOutcome[]) =>
  outcomes.map((value) => ({ value, label: SUPPLIER_RESOLUTION_LABELS[value] }));

function ClaimForm({ place, close }: FormProps) {
  const form = useForm({ requested: "REPLACEMENT", note: "" });
  const claim = useResolutionChange<SupplierResolutionInput>(place, {
    method: "POST",
    step: "resolution",
    leaves: (sent) => sent,
    done: close,
  });
  return (
    <Form of={form} body={claimBody} change={claim} save="Отправить обращение" cancel={close}>
      <FormChoice
        of={form}
        name="requested"
        label="Что запросить"
        options={choicesOf(SUPPLIER_RESOLUTION_CHOICES)}
      />
      <FormField of={form} name="note" label="Комментарий" multiline maxLength={500} />
    </Form>
  );
}

function DecisionForm({ place, close }: FormProps) {
  // The answer starts from what was asked for, so agreeing to it needs no new choice. The fallback
  // covers a row that carries no resolution.
  const form = useForm({
    outcome: place.row.resolution?.requested ?? "REPLACEMENT",
    promiseOn: "",
    response: "",
  });
  // A refusal has no agreed day: this flag hides the date field and turns the comment into the
  // reason for refusing.
  const isDeclined = useRule(form, ({ outcome }) => outcome === "DECLINED");
  const decide = useResolutionChange<SupplierDecisionInput>(place, {
    method: "PATCH",
    step: "resolution",
    leaves: (sent) => sent,
    done: close,
  });
  // What is lacking depends on the outcome, and blanks count as empty. DECLINED with a response of
  // two spaces lacks "причина отказа"; REPLACEMENT with an empty promiseOn lacks "согласованный
  // срок", while its comment may stay empty.
  return (
    <Form
      of={form}
      body={decisionBody}
      lacks={({ outcome, promiseOn, response }) => [
        outcome === "DECLINED"
          ? !response.trim() && "причина отказа"
          : !promiseOn.trim() && "согласованный срок",
      ]}
      change={decide}
      save="Сохранить ответ"
      cancel={close}
    >
      <FormChoice
        of={form}
        name="outcome"
        label="Решение"
        options={choicesOf(SUPPLIER_RESOLUTION_OUTCOMES)}
      />
      {!isDeclined && (
        <DateField
          of={form}
          name="promiseOn"
          label="Согласованный срок"
          error={({ promiseOn }) => dayError(promiseOn)}
        />
      )}
      <FormField
        of={form}
        name="response"
        label={isDeclined ? "Причина отказа" : "Комментарий"}
        multiline
        maxLength={500}
      />
    </Form>
  );
}
