import { useSyncExternalStore } from "react";
import type { Store } from "./formStore";

export type Plain = string | number | boolean | null | undefined;

/**
 * What a rule says of the typed texts. Draws anew when its answer changes, which is why answers are plain values: a
 * new object each time would draw for ever.
 */
export function useRule<Values, Answer extends Plain>(
  form: Store<Values>,
  rule: (typed: Values) => Answer,
): Answer {
  return useSyncExternalStore(form.subscribe, () => rule(form.get()));
}
