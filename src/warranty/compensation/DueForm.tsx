/*
 * Sets, moves or withdraws the day on which the rest of a compensation is expected, with the
 * checks in fulfilmentRules and the sending in useCompensationChange.
 */
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { IsoDayField } from "@/ui/IsoDayField";
import { useForm } from "@/ui/useForm";
import { dueBody, reasonLack } from "./fulfilmentRules";
import { type CompensationFormProps, useCompensationChange } from "./useCompensationChange";

/** When the rest is expected. */
export function DueForm({ claim, item, close }: CompensationFormProps) {
  // The promised day goes to both rules. Moving 2026-10-10 to 2026-10-20 needs a reason, while a
  // first day or an unchanged one needs none. An emptied field is sent as null.
  const { dueOn } = item.fulfilment;
  const form = useForm({ dueOn: dueOn ?? "", reason: "" });
  const change = useCompensationChange(claim, item, close);
  return (
    <Form
      of={form}
      body={(typed) => dueBody(typed, dueOn)}
      lacks={(typed) => [reasonLack(typed, dueOn)]}
      change={change}
      save="Сохранить возмещение"
      cancel={close}
    >
      <IsoDayField of={form} name="dueOn" label="Ожидается к" placeholder="ГГГГ-ММ-ДД" />
      <FormField of={form} name="reason" label="Причина изменения срока" maxLength={500} />
    </Form>
  );
}
