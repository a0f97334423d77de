import type { ComponentProps } from "react";
import { Field } from "./Field";
import { useFieldError } from "./fieldErrorsContext";
import type { FormStore, Typed } from "./formStore";
import { useRule } from "./useRule";

type TextOf<Name extends string> = string | undefined | ((typed: Typed<Name>) => string | undefined);

export interface FormFieldProps<Name extends string>
  extends Omit<ComponentProps<typeof Field>, "value" | "defaultValue" | "error" | "hint"> {
  of: FormStore<Name>;
  name: NoInfer<Name>;
  /** What is wrong with the text. Without it the server's error for this name shows. */
  error?: TextOf<NoInfer<Name>>;
  hint?: TextOf<NoInfer<Name>>;
}

/** A text field of a form. A key typed draws this field alone. */
export function FormField<Name extends string>({
  of: form,
  name,
  error,
  hint,
  onChangeText,
  ...field
}: FormFieldProps<Name>) {
  const refusal = useFieldError(name);
  return (
    <Field
      {...field}
      value={useRule(form, (typed) => typed[name])}
      error={useRule(form, (typed) => textOf(error, typed)) || refusal}
      hint={useRule(form, (typed) => textOf(hint, typed))}
      onChangeText={(text) => {
        form.fill({ [name]: text } as Partial<Typed<Name>>);
        onChangeText?.(text);
      }}
    />
  );
}

const textOf = <Name extends string>(text: TextOf<Name>, typed: Typed<Name>) =>
  typeof text === "function" ? text(typed) : text;
