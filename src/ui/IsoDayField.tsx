import { isoDayError, shapeYearFirst } from "@/model/time/dateInput";
import { FormField, type FormFieldProps } from "./FormField";

/** A day typed as the server writes it, ГГГГ-ММ-ДД, of which only the digits need typing. */
export const IsoDayField = <Name extends string>(props: FormFieldProps<Name>) => (
  <FormField
    keyboardType="number-pad"
    maxLength={10}
    shape={(typed, before) => shapeYearFirst("iso", typed, before)}
    error={(typed) => isoDayError(typed[props.name])}
    {...props}
  />
);
