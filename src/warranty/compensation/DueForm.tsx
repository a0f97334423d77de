import { useState } from "react";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { IsoDayField } from "@/ui/IsoDayField";
import { useForm } from "@/ui/useForm";
import { dueBody } from "./fulfilmentRules";
import { type CompensationFormProps, useCompensationChange } from "./useCompensationChange";

/** When the rest is expected. */
export function DueForm({ claim, item, close }: CompensationFormProps) {
  // The server compares it with its own: a colleague's newer day is not overwritten.
  const [expected] = useState(item.fulfilment.dueOn);
  const form = useForm({ dueOn: expected ?? "", reason: "" });
  const change = useCompensationChange(claim, item, close);
  return (
    <Form
      of={form}
      body={(typed) => dueBody(typed, expected)}
      change={change}
      save="Сохранить возмещение"
      cancel={close}
    >
      <IsoDayField of={form} name="dueOn" label="Ожидается к" placeholder="ГГГГ-ММ-ДД" />
      <FormField of={form} name="reason" label="Причина изменения срока" maxLength={500} />
    </Form>
  );
}
