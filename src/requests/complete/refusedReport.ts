/*
 * Rebuilds an editable draft from a queued completion body. The body is read leniently: a damaged
 * field falls back to empty or is left out, so that it doesn't cost the engineer the rest of the
 * report. Amounts become text with a comma again, as the form holds them. The signer's name
 * survives but the drawn signature does not, and the picked works start out empty.
 */
import { z } from "zod";
import { controlKey, controlResultsSchema } from "@/model/requests/controlSteps";
import { withComma } from "@/model/text/decimals";
import {
  type CompleteDraft,
  type CompletePartRow,
  type ControlDraftEntry,
  draftHasContent,
  warrantyDraftSchema,
} from "./reportDraft";

const textOrEmpty = z.string().catch("");
const textOrNone = z.string().optional().catch(undefined);
/**
 * 4.5 becomes "4,5", while 0, a negative number or a non-number becomes "", so it has to be typed
 * anew.
 */
const amountOrEmpty = z.number().positive().transform(withComma).catch("");

/**
 * The name has no fallback: a part without a text for it fails as a whole and is dropped. A null
 * article merely becomes "".
 */
const partSchema = z.object({
  name: z.string(),
  article: textOrEmpty,
  quantity: amountOrEmpty,
  unit: z.string().catch("шт"),
  plannedPartId: textOrNone,
  lotId: textOrNone,
  warehouseId: textOrNone,
  partId: textOrNone,
});

/** A completion as it was queued, possibly by an earlier version of the app. */
const sentSchema = z.object({
  engineerReport: textOrEmpty,
  engineerHours: amountOrEmpty,
  equipmentHoursAtWork: z.number().transform(withComma).catch(""),
  parts: z.array(z.unknown()).catch([]),
  controlResults: controlResultsSchema.catch([]),
  customerSignature: z.object({ signerName: textOrEmpty }).catch({ signerName: "" }),
  claim: warrantyDraftSchema.optional().catch(undefined),
  failedUnit: textOrNone,
  failureCause: textOrEmpty,
});

/** Turns a queued completion back into what its form held; nothing when there is nothing in it to keep. */
export function draftFromCompletePayload(
  body: unknown,
  savedAt: string,
  seenParts?: readonly string[],
): CompleteDraft | null {
  const sent = sentSchema.safeParse(body).data;
  if (!sent) return null;
  const { claim, failedUnit, failureCause } = sent;
  const draft: CompleteDraft = {
    savedAt,
    report: sent.engineerReport,
    hours: sent.engineerHours,
    equipmentHours: sent.equipmentHoursAtWork,
    signerName: sent.customerSignature.signerName,
    parts: sent.parts.flatMap((part, index): CompletePartRow[] => {
      // The index counts dropped parts too, so keys stay unique. The prefix must not look like
      // that of a row the engineer added himself, which `partRows` tells by "p-", "c-" or "v-".
      const row = partSchema.safeParse(part).data;
      return row ? [{ key: `restored-${index}`, ...row }] : [];
    }),
    ...(seenParts && { seenParts: [...seenParts] }),
    pickedWorks: [],
    ...(sent.controlResults.length > 0 && { controlDraft: controlDraftOf(sent.controlResults) }),
    ...(claim && { claim }),
    ...(failedUnit !== undefined && { failure: { failedUnit, failureCause } }),
  };
  return draftHasContent(draft, []) ? draft : null;
}

/**
 * Keys the results by work and step, as the form looks them up; should two share a key, the later
 * one wins.
 */
function controlDraftOf(results: z.infer<typeof controlResultsSchema>): Record<string, ControlDraftEntry> {
  return Object.fromEntries(
    results.map(({ workTypeId, step, ...entry }) => [controlKey({ workTypeId, step }), entry]),
  );
}
