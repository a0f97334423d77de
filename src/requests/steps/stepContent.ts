import { z } from "zod";
import { formatRub } from "@/model/money/roubles";
import { reportSummary } from "@/model/requests/reportBasis";
import { dots } from "@/model/text/texts";
import type { QueuedAction } from "@/sync/queuedAction";
import { additionLineText } from "../additions/additionRules";
import { signedAnswer } from "../additions/additionSignature";
import { readable } from "../complete/reportDraft";
import { neededText } from "../partNeeds/partNeedRules";

// The step may have been queued by an earlier version of the app: what can't be read of it is left out.

const text = z.string().catch("");
const priceOrNone = z.number().nullable().catch(null);

const partSchema = z.object({
  name: z.string(),
  article: z.string().nullable().catch(null),
  quantity: z.number(),
  unit: z.string().catch("шт"),
});
const additionLines = readable(
  z.union([
    z.object({ kind: z.literal("WORK"), name: z.string(), hours: z.number(), rate: priceOrNone }),
    partSchema.extend({ kind: z.literal("PART"), price: priceOrNone }),
  ]),
);
const answerSchema = z.object({ agree: z.boolean(), signerName: text, signerPosition: text, reason: text });

const partsOf = (parts: unknown): string[] =>
  (readable(partSchema).safeParse(parts).data ?? []).map(neededText);

const answerOf = (answer: unknown): string => {
  const { data } = answerSchema.safeParse(answer);
  return data ? signedAnswer(data) : "";
};

/** What its user wrote into a step, or had signed. Of a refused one this may be the only place where it can be read. */
export const stepContent = (step: QueuedAction): string[] => contentOf(step).filter(Boolean);

function contentOf({ code, body: sent, signedTotal }: QueuedAction): string[] {
  const body = sent ?? {};
  switch (code) {
    case "COMPLETE":
      return [...reportSummary(body), ...partsOf(body.parts)];
    case "ADDITION": {
      const lines = additionLines.safeParse(body.lines).data ?? [];
      return [text.parse(body.reason), ...lines.map(additionLineText), answerOf(body.signature)];
    }
    case "ADDITION_SIGN":
      return [dots(answerOf(body), typeof signedTotal === "number" && formatRub(signedTotal))];
    case "PART_NEED":
      return [...partsOf(body.lines), text.parse(body.comment)];
    case "WARRANTY_MARK":
      return [text.parse(body.description)];
    default:
      return [];
  }
}
