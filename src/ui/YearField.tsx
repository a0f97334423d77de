import { FormField, type FormFieldProps } from "./FormField";

/** A year: of what is typed only digits stay, four at most. */
export function YearField<Name extends string>({ of: form, name, ...field }: FormFieldProps<Name>) {
  return (
    <FormField
      {...field}
      of={form}
      name={name}
      keyboardType="number-pad"
      onChangeText={(text) =>
        form.fill({ [name]: text.replace(/\D/g, "").slice(0, 4) } as Parameters<typeof form.fill>[0])
      }
    />
  );
}
