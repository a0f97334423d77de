import { useState } from "react";

/** Open forms by the keys of their rows: a long list takes a row away once it is far from the screen. */
export type OpenForms<Form> = Map<string, Form>;

/** The form that is open in a row, also when the row was away meanwhile. */
export function useOpenForm<Form>(forms: OpenForms<Form>, key: string) {
  const [form, setForm] = useState(() => forms.get(key));
  return {
    form,
    open: (made: Form) => {
      forms.set(key, made);
      setForm(made);
    },
    close: () => {
      forms.delete(key);
      setForm(undefined);
    },
  };
}
