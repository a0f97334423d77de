import { readNumber } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { CLAIM_LIMITS, CLAIM_REPLY_FIELD_LABELS } from "@/model/warranty/claimCodes";
import type { ClaimEvent, ManufacturerClaim } from "@/model/warranty/claimRecords";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";
import { claimReplyChanges } from "../claimTexts";

export type ReplyTyped = Typed<"questionId" | "text" | "serialNumber" | "engineHours">;

type Asked = Pick<ManufacturerClaim, "events" | "commercialDecisions">;

/** Open questions about single lines of a commercial repair: each has an answer of its own. */
export function rowQuestions({ events, commercialDecisions = [] }: Asked): ClaimEvent[] {
  const open = commercialDecisions.filter(({ status }) => status === "INFO_REQUESTED");
  const asked = open.map(({ questionId }) => questionId);
  return events.filter(({ id }) => asked.includes(id));
}

/** The question that is answered. */
export function questionOf(claim: Asked, chosenId: string): ClaimEvent | undefined {
  const questions = rowQuestions(claim);
  return (
    questions.find(({ id }) => id === chosenId) ??
    questions[0] ??
    claim.events.findLast(({ kind }) => kind === "INFO_REQUESTED")
  );
}

export const rowTitle = (
  { commercialWork }: Pick<ManufacturerClaim, "commercialWork">,
  question: Pick<ClaimEvent, "commercialRowId"> | undefined,
): string | undefined =>
  question?.commercialRowId && commercialWork?.rows.find(({ id }) => id === question.commercialRowId)?.title;

/** What a reply without anything new has to say at least. */
export const REPLY_MIN = 10;
const MAX_HOURS = 1_000_000;

export function hoursError({ engineHours }: Pick<ReplyTyped, "engineHours">): string | undefined {
  const hours = readNumber(engineHours, { form: /^\d+$/ });
  return hours !== undefined && (hours ?? 0) <= MAX_HOURS
    ? undefined
    : "Введите целое число от 0 до 1 000 000";
}

/** Without the blanks that a large number may be typed with: the server takes digits alone. */
const digitsOf = ({ engineHours }: Pick<ReplyTyped, "engineHours">) => engineHours.replace(/\s/g, "");

/** What the factory gets to read anew, a line each. */
export const changeLines = (claim: ManufacturerClaim, typed: ReplyTyped): string[] =>
  claimReplyChanges(claim, { ...typed, engineHours: hoursError(typed) ? "" : digitsOf(typed) }).map(
    ({ key, before, after }) => dots(CLAIM_REPLY_FIELD_LABELS[key], `${before ?? "—"} → ${after}`),
  );

export const photosAllowed = (hasFile: boolean): number => CLAIM_LIMITS.MAX_REPLY_FILES - (hasFile ? 1 : 0);

/** Only a maker on the platform takes corrected data and files; another one gets them by letter. */
export function replyFields(claim: ManufacturerClaim, typed: ReplyTyped, files: number) {
  const text = typed.text;
  const questionId = questionOf(claim, typed.questionId)?.id ?? null;
  const corrected = claim.manufacturer.inKalvor;
  if (claim.status !== "INFO_REQUESTED") return null;
  if (corrected && hoursError(typed)) return null;
  if (tooShort(text, REPLY_MIN) && !(corrected && (files > 0 || changeLines(claim, typed).length > 0)))
    return null;
  return {
    text,
    questionId,
    serialNumber: (corrected && typed.serialNumber.trim()) || null,
    engineHours: (corrected && digitsOf(typed)) || null,
  };
}
export type ReplyFields = NonNullable<ReturnType<typeof replyFields>>;
