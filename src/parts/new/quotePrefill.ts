import type { CatalogPart } from "@/model/parts/stockRecords";
import { lowStockQuoteLines } from "@/model/parts/stockRules";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { WorkType } from "@/model/templates/templates";
import { splitTemplateParts } from "@/model/templates/workTypes";
import { formatDateInput } from "@/model/time/dateInput";
import type { PartNeed } from "@/requests/partNeeds/partNeedRecords";
import { type QuoteForm, type QuoteFormLine, quoteFormFromRequest, quoteFormLine } from "./quoteFormRules";

/** Where the parts to ask for come from, as links to the form say. */
export type QuoteParams = {
  requestId?: string;
  /** What an engineer has asked for on that request. */
  needId?: string;
  /** A template whose parts the catalog lacks. */
  workTypeId?: string;
  /** "1": what the company has too little of. */
  lowStock?: string;
  /** One part that a repair will lack. */
  shortagePartId?: string;
  shortageArticle?: string;
  shortageQty?: string;
  /** The day of the repair. */
  shortageDate?: string;
  shortageName?: string;
  shortageUnit?: string;
};

/** The records that the parameters ask for. */
interface Sources {
  request?: RequestDetail | undefined;
  needs?: readonly PartNeed[] | undefined;
  workTypes?: readonly WorkType[] | undefined;
  catalog?: readonly CatalogPart[] | undefined;
  /** The parts that a search for the short article has found. */
  found?: readonly CatalogPart[] | undefined;
}

export interface QuotePrefill {
  initial: QuoteForm;
  requestNumber: string | null;
  /** An engineer's need that still waits, and is told of this price request. */
  needId: string | null;
  /** The customer is on the platform, and may collect the parts himself. */
  customerInKalvor: boolean;
  /** Own suppliers are ticked by what they have in stock and how they answer. */
  pickOwnShops: boolean;
}

/** What the form begins with; null when the short part or its quantity is not known. */
export function quotePrefill(
  params: QuoteParams,
  { request, needs, workTypes, catalog, found }: Sources,
): QuotePrefill | null {
  const need = needs?.find(({ id }) => id === params.needId) ?? null;
  const workType = workTypes?.find(({ id }) => id === params.workTypeId);
  const low = catalog ? lowStockQuoteLines(catalog).lines : [];
  const missing = workType ? splitTemplateParts(workType.parts).missing : [];
  const short = shortLine(params, found);
  if (params.shortagePartId && !short) return null;

  const form = quoteFormFromRequest(request ?? null, need);
  const lines = [short ? [short] : [], missing.map(quoteFormLine), low.map(quoteFormLine)].find(
    ({ length }) => length > 0,
  );
  const neededBy = short && params.shortageDate ? formatDateInput(params.shortageDate) : "";
  return {
    initial: { ...form, neededBy, ...(lines && { lines }) },
    requestNumber: request?.number ?? null,
    needId: need?.status === "PENDING" ? need.id : null,
    customerInKalvor: !!request?.source?.estimateExpected,
    pickOwnShops: low.length > 0,
  };
}

function shortLine(params: QuoteParams, found: Sources["found"]): QuoteFormLine | null {
  const { shortagePartId, shortageArticle, shortageName, shortageUnit = "шт" } = params;
  const quantity = Number(params.shortageQty || Number.NaN);
  if (!Number.isFinite(quantity) || quantity <= 0) return null;
  if (shortagePartId) {
    const part = found?.find(({ id }) => id === shortagePartId);
    return part ? quoteFormLine({ ...part, partId: part.id, quantity }) : null;
  }
  if (!shortageName || !shortageArticle) return null;
  return quoteFormLine({ article: shortageArticle, name: shortageName, unit: shortageUnit, quantity });
}
