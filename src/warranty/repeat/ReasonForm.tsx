import type { WarrantyWorkPlanInput } from "@/model/warranty/repeatBodies";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { type PlanSide, usePlanStep } from "./usePlanStep";
import { sendablePlan } from "./workPlanRules";

interface Props<Data> {
  side: PlanSide<Data>;
  /** The work that it is about, if it is about one. */
  taskId?: string;
  label: string;
  save: string;
  body(text: string): WarrantyWorkPlanInput;
  close(): void;
}

/** A step of the work plan that needs a few words. */
export function ReasonForm<Data>({ side, taskId, label, save, body, close }: Props<Data>) {
  const form = useForm({ text: "" });
  const step = usePlanStep(side, { taskId, done: close });
  return (
    <Form
      of={form}
      body={({ text }) => sendablePlan(body(text))}
      lacks={({ text }) => [tooShort(text, 3, label.toLowerCase())]}
      change={step}
      save={save}
      cancel={close}
    >
      <FormField of={form} name="text" label={label} multiline maxLength={500} />
    </Form>
  );
}
