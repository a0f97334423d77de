import { useState } from "react";
import { type FormStore, formStore, type Typed } from "./formStore";

/**
 * The typed texts of a form. It never draws anew: its fields show their texts, and `useRule` reads what else depends
 * on them.
 */
export function useForm<Name extends string>(initial: Typed<Name>): FormStore<Name> {
  const [form] = useState(() => formStore(initial));
  return form;
}
