import type { ClaimPartReceiptInput } from "@/model/parts/stockBodies";
import { type NumberLimits, numberError, parseDecimal, withComma } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { isoDayError } from "@/model/time/dateInput";
import { formatDate, formatDateTime } from "@/model/time/dates";
import type {
  ClaimCompensation,
  CompensationFulfilment,
  ManufacturerClaim,
} from "@/model/warranty/claimRecords";
import { compensationUnit } from "@/model/warranty/claimRules";
import type { ClaimFulfilmentInput } from "@/model/warranty/compensationBodies";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";

/** A compensation that somebody follows up. */
export type FollowedCompensation = ClaimCompensation & { fulfilment: CompensationFulfilment };

export const compensationIn = ({ compensations }: Pick<ManufacturerClaim, "compensations">, id: string) =>
  compensations.find((one) => one.id === id);

const caption = (text: string): Line => ({ text, kind: "caption" });

/** How much is agreed and how much has come, and when the rest is due. */
export function fulfilmentLines(item: FollowedCompensation): Line[] {
  const { agreed, received, remaining, dueOn, overdue } = item.fulfilment;
  const amount = (value: number) => `${formatNumber(value)} ${compensationUnit(item)}`;
  return [
    item.description,
    caption(
      dots(
        `Согласовано ${agreed === null ? "по решению производителя" : amount(agreed)}`,
        `получено ${amount(received)}`,
        remaining !== null && `осталось ${amount(remaining)}`,
      ),
    ),
    dueOn !== null && {
      text: dots(overdue ? "Возмещение просрочено" : "Ожидается к", formatDate(dueOn)),
      kind: "caption",
      tone: overdue ? "crit" : undefined,
    },
  ];
}

export const promiseLines = ({
  from,
  to,
  reason,
  author,
  at,
}: NonNullable<CompensationFulfilment["promises"]>[number]): Line[] => [
  `${from ? formatDate(from) : "Без срока"} → ${to ? formatDate(to) : "Срок снят"}`,
  caption(dots(author, formatDateTime(at), reason)),
];

/** Who watches it, and what has come so far. */
export function receiptLines(item: FollowedCompensation): Line[] {
  const { escalatedAt, records } = item.fulfilment;
  const unit = compensationUnit(item);
  return [
    escalatedAt && dots("Передано на контроль руководителю", formatDateTime(escalatedAt)),
    ...records.map(({ on, quantity, reference }) =>
      caption(dots(formatDate(on), `${formatNumber(quantity)} ${unit}`, reference)),
    ),
  ];
}

/** The figures that a colleague may have changed since the user saw them; the server compares them with its own. */
export type SeenFigures = Pick<CompensationFulfilment, "received" | "dueOn">;

/** What is sent, without the figures seen. */
export type FulfilmentStep =
  | { action: "ESCALATE" }
  | Omit<Extract<ClaimFulfilmentInput, { action: "SET_DUE" }>, "expectedDueOn">
  | Omit<Extract<ClaimFulfilmentInput, { action: "RECEIVE" }>, "expectedReceived">
  | Omit<ClaimPartReceiptInput, "expectedReceived">;

export function asSeen(
  step: FulfilmentStep,
  { received, dueOn }: SeenFigures,
): ClaimFulfilmentInput | ClaimPartReceiptInput {
  if ("quantity" in step) return { ...step, expectedReceived: received };
  return step.action === "SET_DUE" ? { ...step, expectedDueOn: dueOn } : step;
}

/** A day that was promised is only moved with a reason. */
export const reasonLack = (typed: Typed<"dueOn" | "reason">, promised: string | null) =>
  !!promised && typed.dueOn.trim() !== promised && tooShort(typed.reason, 3, "причина изменения срока");

export function dueBody(typed: Typed<"dueOn" | "reason">, promised: string | null) {
  if (isoDayError(typed.dueOn) || reasonLack(typed, promised)) return null;
  return { action: "SET_DUE", dueOn: typed.dueOn.trim() || null, reason: typed.reason.trim() } as const;
}

export type ReceiptTyped = Typed<"quantity" | "receivedOn" | "reference" | "article" | "warehouseId">;

/** All that is still missing comes at once, as a rule; a part comes to where the last one went. */
export const receiptTexts = (
  { fulfilment: { remaining }, received }: FollowedCompensation,
  today: string,
): ReceiptTyped => ({
  quantity: remaining === null ? "1" : withComma(remaining),
  receivedOn: today,
  reference: "",
  article: received?.part.article ?? "",
  warehouseId: received?.warehouse.id ?? "",
});

/** What can have come at once, in roubles or hours, or in parts. */
const MOST = { positive: true, hundredths: true, most: 99_999_999 };
const MOST_PARTS = { positive: true, most: 1_000_000 };

export const receivedError = ({ kind }: Pick<ClaimCompensation, "kind">, text: string) =>
  numberError(text, kind === "PART" ? MOST_PARTS : MOST);

/** What a receipt of money, hours or parts holds alike. */
function receiptFrom(typed: ReceiptTyped, limits: NumberLimits) {
  const quantity = parseDecimal(typed.quantity);
  const receivedOn = typed.receivedOn.trim();
  if (!quantity || numberError(typed.quantity, limits) || !receivedOn || isoDayError(receivedOn)) return null;
  return { quantity, receivedOn, reference: typed.reference.trim() };
}

export function receiveBody(typed: ReceiptTyped) {
  const receipt = receiptFrom(typed, MOST);
  return receipt && ({ action: "RECEIVE", ...receipt } as const);
}

export function partReceiptBody(
  typed: ReceiptTyped,
  { description }: Pick<ClaimCompensation, "description">,
  warehouseId: string | undefined,
) {
  const receipt = receiptFrom(typed, MOST_PARTS);
  const article = typed.article.trim();
  if (!receipt || !article || !warehouseId) return null;
  return {
    warehouseId,
    partId: null,
    article,
    name: description.trim(),
    unit: null,
    ...receipt,
  };
}

/** What a receipt still needs. */
export const receiptLacks = ({ quantity, receivedOn }: ReceiptTyped) => [
  !quantity.trim() && "количество",
  !receivedOn.trim() && "дата получения",
];
