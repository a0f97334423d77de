import { useState } from "react";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { useDraft } from "@/ui/useDraft";
import { partsFromRequest } from "./partRows";
import { clearDraft, draftFile, draftHasContent } from "./reportDraft";
import type { ReportStore } from "./reportFields";
import { draftOf, emptyReport } from "./typedReport";

/** Keeps on the phone what the engineer has typed, until the report has left the form. */
export function useReportDraft(form: ReportStore, { id, type, parts }: RequestDetail, userId: string) {
  const [initialParts] = useState(() => partsFromRequest(parts));
  const { finish } = useDraft(form, draftFile(userId, id), (all) => {
    const typed = draftOf(all, type);
    return draftHasContent(typed, initialParts) ? typed : null;
  });
  return {
    /** Empties the form but for the drawn signature; the planned parts come back. */
    discardDraft: (): Promise<void> => {
      const { signature: _, ...empty } = emptyReport(initialParts);
      form.fill(empty);
      return clearDraft(userId, id);
    },
    finish,
  };
}
