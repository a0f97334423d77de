import { useSyncExternalStore } from "react";
import type { FormStore, Typed } from "./formStore";

type Plain = string | number | boolean | null | undefined;

/**
 * What a rule says of the typed texts. Draws anew when its answer changes, which is why answers are plain values: a
 * new object each time would draw for ever.
 */
export function useRule<Name extends string, Answer extends Plain>(
  form: FormStore<Name>,
  rule: (typed: Typed<Name>) => Answer,
): Answer {
  return useSyncExternalStore(form.subscribe, () => rule(form.get()));
}
