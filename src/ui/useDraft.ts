import { useEffect, useEffectEvent, useRef } from "react";
import { dropDraft, storeDraft } from "@/core/drafts";
import { onFocusChange } from "@/device/appState";
import type { Store } from "./formStore";
import { keepDraft } from "./keepDraft";

/**
 * Keeps on the phone what a form holds, in a file of this name, until it has left the form: also when the screen
 * closes or the app leaves the front. `draftOf` gives what is kept, or nothing while there is nothing to lose.
 */
export function useDraft<Values>(
  form: Store<Values>,
  file: string,
  draftOf: (typed: Values) => object | null,
) {
  const finished = useRef(false);
  const write = useEffectEvent((to: string, typed: Values) => {
    if (finished.current) return;
    const draft = draftOf(typed);
    if (draft) storeDraft(to, { ...draft, savedAt: new Date().toISOString() });
    else void dropDraft(to);
  });
  useEffect(() => {
    const draft = keepDraft(form, (typed) => write(file, typed));
    const stop = onFocusChange((inFront) => {
      if (!inFront) draft.now();
    });
    return () => {
      stop();
      draft.end();
    };
  }, [form, file]);
  return {
    /** What was typed is on its way: nothing more is kept. */
    finish: (): Promise<void> => {
      finished.current = true;
      return dropDraft(file);
    },
  };
}
