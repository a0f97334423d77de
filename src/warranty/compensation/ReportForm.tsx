/*
 * Takes the maker's report of a sent quantity and its reference, and hands it to the parent's
 * change, which sends it and closes the form.
 */
import { numberError } from "@/model/text/decimals";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { tooShort } from "@/ui/tooShort";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { type Reconciling, reportBody } from "./reconciliationRules";

/** The maker tells what he has sent. */
export function ReportForm({ unit, change }: { unit: string; change: Change<Reconciling> }) {
  // Both fields start empty, so nothing is suggested from the agreed amount. reportBody turns "1
  // 012,5" into 1012.5 and yields null for zero, a negative number or a reference that is too
  // short, so such a report has no body to send.
  const form = useForm({ quantity: "", reference: "" });
  return (
    <Form
      of={form}
      body={reportBody}
      lacks={({ quantity, reference }) => [
        !quantity.trim() && "количество",
        tooShort(reference, 2, "номер платежа или отправки"),
      ]}
      change={change}
      save="Сохранить отправку"
    >
      <FormField
        of={form}
        name="quantity"
        label={`Отправлено, ${unit}`}
        keyboardType="decimal-pad"
        error={({ quantity }) => numberError(quantity, { positive: true })}
      />
      <FormField of={form} name="reference" label="Номер платежа или отправки" />
    </Form>
  );
}
