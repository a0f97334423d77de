/*
 * Edits the owner, date and next step of a lot's quarantine task in a form opened in place.
 * `planTexts` turns the task into field texts, and `planBody` turns them back into a PLAN change,
 * or null while it can't be sent.
 */
import type { QuarantineQueue, StockLot } from "@/model/parts/stockLots";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { InPlace } from "@/ui/InPlace";
import { useForm } from "@/ui/useForm";
import { nextSteps, planBody, planTexts } from "./lotRules";
import { useLotChange } from "./useLotChange";

interface Props {
  lot: StockLot;
  task: NonNullable<StockLot["quarantineTask"]>;
  owners: QuarantineQueue["owners"];
}

/** Who takes the next step on a lot in quarantine, and by when. */
export function QuarantinePlan(props: Props) {
  return <InPlace title="Ответственный и срок">{(close) => <PlanForm {...props} close={close} />}</InPlace>;
}

function PlanForm({ lot, task, owners, close }: Props & { close(): void }) {
  // An owner who is no longer among `owners` starts as an empty choice, so the form lacks one
  // until somebody else is picked. The step starts from the task, so it isn't listed as lacking.
  const form = useForm(planTexts(task, owners));
  return (
    <Form
      of={form}
      change={useLotChange(lot, close)}
      cancel={close}
      body={planBody}
      lacks={({ ownerId, dueOn }) => [!ownerId && "ответственный", !dueOn.trim() && "срок"]}
      save="Сохранить срок"
    >
      <FormChoice
        marked
        of={form}
        name="ownerId"
        label="Ответственный"
        options={owners.map(({ id, fullName }) => ({ value: id, label: fullName }))}
      />
      <DateField of={form} name="dueOn" label="Срок" />
      <FormChoice of={form} name="step" label="Следующий шаг" options={nextSteps(lot)} />
    </Form>
  );
}
