import { useSyncExternalStore } from "react";
import type { Store } from "./formStore";

export type Plain = string | number | boolean | null | undefined;

/**
 * What a rule says of the typed texts, of one form or of several. Draws anew when its answer changes, which is why
 * answers are plain values: a new object each time would draw for ever.
 */
export function useRule<Values, Answer extends Plain>(
  form: Store<Values>,
  rule: (typed: Values) => Answer,
): Answer;
export function useRule<All extends readonly unknown[], Answer extends Plain>(
  forms: { readonly [I in keyof All]: Store<All[I]> },
  rule: (...typed: All) => Answer,
): Answer;
export function useRule(
  given: Store<unknown> | readonly Store<unknown>[],
  rule: (...typed: never[]) => Plain,
) {
  const forms = [given].flat() as Store<unknown>[];
  const subscribe = (listener: () => void) => {
    const stops = forms.map((form) => form.subscribe(listener));
    return () => {
      for (const stop of stops) stop();
    };
  };
  return useSyncExternalStore(subscribe, () => rule(...(forms.map((form) => form.get()) as never[])));
}
