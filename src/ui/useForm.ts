import { useState } from "react";

/** The typed texts of a form. `field(name)` connects one of them to its control. */
export function useForm<Values extends Record<string, string>>(initial: Values) {
  const [values, setValues] = useState(initial);
  const set = (change: Partial<Values>) => setValues((current) => ({ ...current, ...change }));
  const field = <Name extends keyof Values & string>(name: Name) => ({
    name,
    value: values[name],
    onChangeText: (text: string) => set({ [name]: text } as Partial<Values>),
  });
  return { values, set, field };
}
