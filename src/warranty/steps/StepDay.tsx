import { readDay } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import type { FormStore } from "@/ui/formStore";

interface Props<Name extends string> {
  of: FormStore<Name>;
  name: NoInfer<Name>;
  label: string;
  /** A day as it has to be typed. */
  example: string;
}

/** The day of a step, without which it can't be saved. */
export const StepDay = <Name extends string>({ of: form, name, label, example }: Props<Name>) => (
  <DateField
    of={form}
    name={name}
    label={label}
    error={(typed) => (readDay(typed[name]) === undefined ? `Формат: ${example}` : undefined)}
  />
);
