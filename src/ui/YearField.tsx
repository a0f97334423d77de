import { FormField, type FormFieldProps } from "./FormField";

/** A year: of what is typed only digits stay, four at most. */
export function YearField<Name extends string>(props: FormFieldProps<Name>) {
  return <FormField {...props} keyboardType="number-pad" shape={yearOf} />;
}

const yearOf = (typed: string) => typed.replace(/\D/g, "").slice(0, 4);
