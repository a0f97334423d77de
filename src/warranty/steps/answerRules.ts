import { readNumber, withComma } from "@/model/text/decimals";
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import type { CompensationKind } from "@/model/warranty/claimCodes";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import type { Typed } from "@/ui/formStore";

type AnswerTyped = Typed<
  "decision" | "text" | "letterDate" | "kind" | "description" | "quantity" | "amount" | "hours" | "rate"
>;

/** What the answer of a maker outside the platform starts from. */
export function answerTexts(
  { demand, demandAmount }: Pick<ManufacturerClaim, "demand" | "demandAmount">,
  today: string,
): AnswerTyped {
  const wantsMoney = demand === "COMPENSATION";
  return {
    decision: "ACCEPTED",
    text: "",
    letterDate: formatDateInput(today),
    kind: wantsMoney ? "MONEY" : "PART",
    description: wantsMoney ? "Возмещение по рекламации" : "",
    quantity: "1",
    amount: wantsMoney && demandAmount ? withComma(demandAmount) : "",
    hours: "",
    rate: "",
  };
}

const COUNTED: Record<CompensationKind, readonly (keyof AnswerTyped)[]> = {
  PART: ["quantity", "amount"],
  MONEY: ["amount"],
  LABOR: ["hours", "rate"],
};

/** The numbers that this kind of compensation has; nothing while one of them can't be read. */
function compensationFrom(typed: AnswerTyped) {
  const kind = typed.kind as CompensationKind;
  const counted = COUNTED[kind].map((name) => [name, readNumber(typed[name])] as const);
  if (counted.some(([, value]) => value === undefined)) return null;
  const numbers = { hours: null, rate: null, amount: null, ...Object.fromEntries(counted) };
  return { kind, description: typed.description, ...numbers };
}

/** The fields of the form that is sent; nothing while the letter has no day or a number can't be read. */
export function answerFields(typed: AnswerTyped) {
  const { decision, text } = typed;
  const letterDate = parseDateInput(typed.letterDate);
  const granted = decision === "ACCEPTED" ? compensationFrom(typed) : undefined;
  if (!letterDate || granted === null) return null;
  return { decision, text, letterDate, compensations: JSON.stringify(granted ? [granted] : []) };
}

export type AnswerFields = NonNullable<ReturnType<typeof answerFields>>;

export const COMPENSATION_ERRORS = [
  "compensations",
  ...["kind", "description", "hours", "rate", "amount", "quantity"].map(
    (field) => `compensations.0.${field}`,
  ),
];
