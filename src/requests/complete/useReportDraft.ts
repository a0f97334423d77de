import { useEffect, useRef, useState } from "react";
import { onFocusChange } from "@/device/appState";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { clearDraft, draftHasContent, saveDraft } from "../steps/completionDraft";
import { draftOf, emptyCompletion } from "./completion";
import type { CompletionForm } from "./completionForm";
import { keepDraft } from "./keepDraft";
import { partsFromRequest } from "./partRows";

/** Keeps on the phone what the engineer has typed, until the report has left the form. */
export function useReportDraft(form: CompletionForm, { id, type, parts }: RequestDetail, userId: string) {
  const [initialParts] = useState(() => partsFromRequest(parts));
  const finished = useRef(false);

  useEffect(() => {
    const draft = keepDraft(form, (all) => {
      if (finished.current) return;
      const typed = draftOf(all, type);
      if (draftHasContent(typed, initialParts)) {
        saveDraft(userId, id, { ...typed, savedAt: new Date().toISOString() }).catch(() => {});
      } else void clearDraft(userId, id);
    });
    const stop = onFocusChange((inFront) => {
      if (!inFront) draft.now();
    });
    return () => {
      stop();
      draft.end();
    };
  }, [form, type, initialParts, userId, id]);

  return {
    /** Empties the form but for the drawn signature; the planned parts come back. */
    discardDraft: (): Promise<void> => {
      const { signature: _, ...empty } = emptyCompletion(initialParts);
      form.fill(empty);
      return clearDraft(userId, id);
    },
    finish: (): Promise<void> => {
      finished.current = true;
      return clearDraft(userId, id);
    },
  };
}
