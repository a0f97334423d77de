import { FormField, type FormFieldProps } from "./FormField";

/** A day typed as ДД.ММ.ГГГГ. `readDay` reads it. */
export function DateField<Name extends string>(props: FormFieldProps<Name>) {
  return (
    <FormField placeholder="ДД.ММ.ГГГГ" keyboardType="numbers-and-punctuation" maxLength={10} {...props} />
  );
}
