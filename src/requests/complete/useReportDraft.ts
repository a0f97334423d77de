import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { isTemporaryError } from "@/core/errors";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { stockCustody } from "@/stock/queries";
import { useDraft } from "@/ui/useDraft";
import { clearDraft, draftFile, draftHasContent } from "./reportDraft";
import type { ReportStore } from "./reportFields";
import { clearedReport, draftOf, isWorthKeeping, type TypedReport, withPartsNow } from "./typedReport";

const RETRY_MS = 60_000;

/** What the form is opened with. */
export interface Opening {
  typed: TypedReport;
  /** What the request alone fills in. */
  fill: TypedReport;
  /** When the draft in it was saved. */
  savedAt: string | null;
}

/** Keeps on the phone what the engineer has typed, until the report has left the form. */
export function useReportDraft(form: ReportStore, request: RequestDetail, userId: string, opening: Opening) {
  const { id, type, parts } = request;
  // Not every phone has opened the request's card, which reads this too. Without an answer it is asked for again.
  const custody = useQuery({
    ...stockCustody(id),
    refetchInterval: ({ state }) => !!state.error && isTemporaryError(state.error) && RETRY_MS,
  }).data?.rows;
  const fill = withPartsNow(opening.fill, parts, custody);
  const [isDraft, setIsDraft] = useState(opening.savedAt !== null);
  // Parts that come while he writes join his report, and what he gives back leaves it.
  useEffect(() => form.fill(withPartsNow(form.get(), parts, custody)), [form, parts, custody]);
  const { finish } = useDraft(form, draftFile(userId, id), (typed) => {
    const draft = draftOf(typed, type);
    const isKept = isDraft ? draftHasContent(draft, fill.parts) : isWorthKeeping(typed, fill, type);
    return isKept ? draft : null;
  });
  return {
    /** Takes all that was typed out of the form, but for the drawn signature. */
    discardDraft: (): Promise<void> => {
      const { signature: _, ...cleared } = clearedReport(request, fill);
      setIsDraft(false);
      form.fill(cleared);
      return clearDraft(userId, id);
    },
    finish,
  };
}
