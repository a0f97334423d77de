import { useEffect, useState } from "react";
import { type FormStore, followed, formStore, type Typed } from "./formStore";

/**
 * The typed texts of a form. It never draws anew: its fields show their texts, and `useRule` reads what else depends
 * on them. A field that nobody has touched follows the record that the form was filled from; with `asWhole`, only in a
 * form that nobody has begun.
 */
export function useForm<Name extends string>(initial: Typed<Name>, asWhole?: boolean): FormStore<Name> {
  const [form] = useState(() => formStore(initial));
  const [follow] = useState(() => followed(form, initial, asWhole));
  useEffect(() => follow(initial));
  return form;
}
