import { z } from "zod";
import { formatRub } from "@/model/money/roubles";
import { reportSummary } from "@/model/requests/reportBasis";
import { dots } from "@/model/text/texts";
import type { QueuedAction } from "@/sync/queuedAction";
import type { Line } from "@/ui/Lines";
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
const answerSchema = z.object({ agree: z.boolean(), signerName: text, signerPosition: text, reason: text });
const additionLine = z.union([
  z.object({ kind: z.literal("WORK"), name: z.string(), hours: z.number(), rate: priceOrNone }),
  partSchema.extend({
    kind: z.literal("PART"),
    price: priceOrNone,
    partId: z.string().optional().catch(undefined),
  }),
]);
const additionSchema = z.object({
  reason: text,
  lines: readable(additionLine).catch([]),
  signature: answerSchema.optional().catch(undefined),
});

/** What a queued addition asks for. */
export const queuedAddition = ({ body }: Pick<QueuedAction, "body">) =>
  additionSchema.safeParse(body).data ?? additionSchema.parse({});

const partsOf = (parts: unknown): string[] =>
  (readable(partSchema).safeParse(parts).data ?? []).map(neededText);

/** What its user wrote into a step, or had signed. Of a refused one this may be the only place where it can be read. */
export const stepContent = (step: QueuedAction): Line[] =>
  contentOf(step).flatMap((words) => (words ? [{ text: words, kind: "secondary" }] : []));

function contentOf(step: QueuedAction): (string | false | undefined)[] {
  const { signedTotal } = step;
  const body = step.body ?? {};
  switch (step.code) {
    case "COMPLETE":
      return [...reportSummary(body), ...partsOf(body.parts)];
    case "ADDITION": {
      const { reason, lines, signature } = queuedAddition(step);
      return [reason, ...lines.map(additionLineText), signature && signedAnswer(signature)];
    }
    case "ADDITION_SIGN": {
      const { data: answer } = answerSchema.safeParse(body);
      return [
        dots(answer && signedAnswer(answer), typeof signedTotal === "number" && formatRub(signedTotal)),
      ];
    }
    case "PART_NEED":
      return [...partsOf(body.lines), text.parse(body.comment)];
    case "WARRANTY_MARK":
      return [text.parse(body.description)];
    default:
      return [];
  }
}
