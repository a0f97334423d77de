import { isoDayError } from "@/model/time/dateInput";
import { FormField, type FormFieldProps } from "@/ui/FormField";

/** A day typed as ГГГГ-ММ-ДД. */
export const IsoDayField = <Name extends string>(props: FormFieldProps<Name>) => (
  <FormField maxLength={10} error={(typed) => isoDayError(typed[props.name])} {...props} />
);
