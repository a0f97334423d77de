import type { QueryKey } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { Taken } from "@/core/taken";
import type { AgreementUpdate } from "@/model/exchange/agreementBodies";
import { type NumberLimits, numberError, parseDecimal, withComma } from "@/model/text/decimals";
import { Form } from "@/ui/Form";
import { FormField, type FormFieldProps } from "@/ui/FormField";
import { type ChangeOptions, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";

interface Props extends Pick<FormFieldProps<"typed">, "label" | "keyboardType" | "maxLength"> {
  agreementId: string;
  name: keyof Pick<AgreementUpdate, "budgetLimit" | "repairHours">;
  value: number | null;
  limits: NumberLimits;
  save: string;
  /** How a saved number shows. */
  taken(value: number | null): Taken;
  refresh?: readonly QueryKey[];
  refused: ChangeOptions<number | null, unknown>["refused"];
}

const textOf = (value: number | null) => (value === null ? "" : withComma(value));

/** One of the few terms of an agreement that are changed on the phone. An emptied field takes the term away. */
export function AgreementNumber(props: Props) {
  const { agreementId, name, value: known, limits, save: title, taken, refresh, refused, ...field } = props;
  const form = useForm({ typed: textOf(known) });
  const save = useChange<number | null, unknown>({
    send: (value) => api(at("agreements", agreementId), { method: "PATCH", body: { [name]: value } }),
    taken,
    refresh,
    refused,
    done: (_, value) => form.fill({ typed: textOf(value) }),
  });
  // None is a value to send as well, which a form would take for nothing to send.
  const change = { ...save, run: ({ value }: { value: number | null }) => save.run(value) };
  return (
    <Form
      of={form}
      body={({ typed }) => {
        const value = parseDecimal(typed);
        return numberError(typed, limits) || value === known ? null : { value };
      }}
      change={change}
      save={title}
    >
      <FormField {...field} of={form} name="typed" error={({ typed }) => numberError(typed, limits)} />
    </Form>
  );
}
