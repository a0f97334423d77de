import { useState } from "react";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { useDraft } from "@/ui/useDraft";
import { clearDraft, draftFile, draftHasContent } from "../steps/completionDraft";
import { draftOf, emptyCompletion } from "./completion";
import type { CompletionForm } from "./completionForm";
import { partsFromRequest } from "./partRows";

/** Keeps on the phone what the engineer has typed, until the report has left the form. */
export function useReportDraft(form: CompletionForm, { id, type, parts }: RequestDetail, userId: string) {
  const [initialParts] = useState(() => partsFromRequest(parts));
  const { finish } = useDraft(form, draftFile(userId, id), (all) => {
    const typed = draftOf(all, type);
    return draftHasContent(typed, initialParts) ? typed : null;
  });
  return {
    /** Empties the form but for the drawn signature; the planned parts come back. */
    discardDraft: (): Promise<void> => {
      const { signature: _, ...empty } = emptyCompletion(initialParts);
      form.fill(empty);
      return clearDraft(userId, id);
    },
    finish,
  };
}
