import { dateTimeError, dayError, shapeDateInput } from "@/model/time/dateInput";
import { FormField, type FormFieldProps } from "./FormField";

interface Props<Name extends string> extends FormFieldProps<Name> {
  /** A time may follow the day: `parseDateTimeInput` reads it. Without it `readDay` does. */
  withTime?: boolean;
}

/** A day typed as ДД.ММ.ГГГГ, of which only the digits need typing. */
export function DateField<Name extends string>({ withTime, ...props }: Props<Name>) {
  return (
    <FormField
      placeholder={withTime ? "ДД.ММ.ГГГГ ЧЧ:ММ" : "ДД.ММ.ГГГГ"}
      keyboardType="number-pad"
      // A moment copied from a screen has a comma more.
      maxLength={withTime ? 17 : 10}
      shape={(typed, before) => shapeDateInput(withTime ? "moment" : "day", typed, before)}
      error={(typed) => (withTime ? dateTimeError : dayError)(typed[props.name])}
      {...props}
    />
  );
}
