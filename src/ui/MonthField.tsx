import { shapeYearFirst } from "@/model/time/dateInput";
import { FormField, type FormFieldProps } from "./FormField";

/** A month typed as ГГГГ-ММ, of which only the digits need typing. */
export const MonthField = <Name extends string>(props: FormFieldProps<Name>) => (
  <FormField
    placeholder="ГГГГ-ММ"
    maxLength={7}
    keyboardType="number-pad"
    shape={(typed, before) => shapeYearFirst("month", typed, before)}
    {...props}
  />
);
