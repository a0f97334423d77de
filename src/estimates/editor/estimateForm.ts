/*
 * Turns typed text into estimates and repair options, and recognises them again in the server's
 * list. Rows pass through `rowErrors`, which the messages, the missing list and the finished lines
 * all rely on, and blank rows are skipped throughout. `estimateBody` joins the lines with the
 * form's fields, and `estimateOption` builds on that body, adding a name and terms. Both give null
 * while something is lacking, so callers use them to enable buttons as well as to send. The
 * remaining functions word an option and a planned margin for display.
 */
import { hasKept } from "@/core/taken";
import type { EstimatePlan } from "@/finance/repairCosts";
import { formatRub } from "@/model/money/roubles";
import { readNumber } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { readDay } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import {
  type Estimate,
  type EstimateInput,
  type EstimateLine,
  type EstimateOptionInput,
  estimateOptionSchema,
} from "../estimateRecords";
import { ESTIMATE_LIMITS, estimateTotals } from "../estimateTotals";

/** A line as typed. */
export interface EstimateRow {
  /**
   * Decides whether `amount` is hours or pieces, and which fields the finished line gets.
   */
  kind: EstimateLine["kind"];
  name: string;
  /** Hours or a quantity. */
  amount: string;
  /** Roubles per hour or per piece. */
  price: string;
}

export const newRow = (kind: EstimateRow["kind"]): EstimateRow => ({ kind, name: "", amount: "", price: "" });

export type EstimateTyped = Typed<
  "vat" | "comment" | "validUntil" | "optionName" | "leadDays" | "warrantyMonths"
>;

/**
 * The warranty starts at "0", which is valid, while the days of work start empty and must be
 * typed.
 */
export const EMPTY_FORM: EstimateTyped = {
  vat: "",
  comment: "",
  validUntil: "",
  optionName: "",
  leadDays: "",
  warrantyMonths: "0",
};

const VAT_RATE = 22;
export const VAT_CHOICES = [
  { value: "", label: "Без НДС" },
  { value: String(VAT_RATE), label: `${VAT_RATE} %` },
];
/**
 * Any non-empty text means VAT is charged; the number is not read back from the text. Null stands
 * for no VAT.
 */
export const vatRateOf = ({ vat }: Pick<EstimateTyped, "vat">) => (vat ? VAT_RATE : null);

/** Blanks between thousands are fine, nothing is 0. */
const typedNumber = (text: string) => readNumber(text, { empty: 0 });

/**
 * The kind does not count, since a new row already has one.
 */
const isBlank = ({ name, amount, price }: EstimateRow) => !(name + amount + price).trim();

/** What is wrong with a row. One in which nothing was typed is no part of the estimate. */
export function rowErrors(row: EstimateRow): { name?: string; amount?: string; price?: string } {
  if (isBlank(row)) return {};
  const isWork = row.kind === "WORK";
  // Undefined means the text is no number. Empty text gives 0, which is too little for an amount
  // but passes as a price.
  const amount = typedNumber(row.amount);
  const price = typedNumber(row.price);
  return {
    name: row.name.trim().length >= 2 ? undefined : isWork ? "Что за работа" : "Что за запчасть",
    amount:
      amount === undefined
        ? `${isWork ? "Часы" : "Количество"} — числом`
        : amount <= 0
          ? "Больше нуля"
          : undefined,
    price: price === undefined ? "Сумма — числом" : price < 0 ? "Не меньше нуля" : undefined,
  };
}

/** What the rows still need. */
export function missingInRows(rows: readonly EstimateRow[]): string[] {
  const filled = rows.filter((row) => !isBlank(row));
  if (filled.length === 0) return ["работа или запчасть"];
  // Each row is asked in turn and the texts are merged afterwards, so they stand in the order in
  // which the rows first need them.
  const missing = filled.flatMap((row) => {
    const { name, amount, price } = rowErrors(row);
    const isWork = row.kind === "WORK";
    return [
      name && (isWork ? "что сделать" : "наименование"),
      amount && (isWork ? "часы" : "количество"),
      // The sum counts an empty price as 0, but nobody means to work for nothing without a word.
      (price || !row.price.trim()) && (isWork ? "ставка" : "цена"),
    ].filter((text) => !!text);
  });
  return [...new Set(missing as string[])];
}

/** The rows that make up the estimate so far. */
export function estimateLines(rows: readonly EstimateRow[]): EstimateLine[] {
  // An empty price is no error here, so such a row stays in with 0. That keeps the running total
  // going, while `missingInRows` stops the sending.
  return rows
    .filter((row) => !isBlank(row) && !Object.values(rowErrors(row)).some(Boolean))
    .map(({ kind, name: typedName, amount: typedAmount, price: typedPrice }) => {
      const name = typedName.trim();
      // Unreadable numbers were filtered out above; the fallback only satisfies the type.
      const amount = typedNumber(typedAmount) ?? 0;
      const price = typedNumber(typedPrice) ?? 0;
      return kind === "WORK"
        ? { kind, name, hours: amount, rate: price }
        : { kind, name, article: null, quantity: amount, unit: "шт", price };
    });
}

/**
 * Empty text is not wrong: `readDay` gives null for it, and undefined only for text that is no
 * date.
 */
export const isDateWrong = ({ validUntil }: Pick<EstimateTyped, "validUntil">) =>
  readDay(validUntil) === undefined;

/** Nothing while there is no line, or one lacks something. */
export function estimateBody(typed: EstimateTyped, rows: readonly EstimateRow[]): EstimateInput | null {
  const validUntil = readDay(typed.validUntil);
  // Checking the rows first matters, because `estimateLines` drops faulty rows silently and would
  // otherwise yield a shorter estimate.
  if (missingInRows(rows).length > 0 || validUntil === undefined) return null;
  return { lines: estimateLines(rows), vatRate: vatRateOf(typed), comment: typed.comment, validUntil };
}

/**
 * Only the typed name is trimmed, as the names of added options already are. " РЕМОНТ " therefore
 * clashes with "Ремонт".
 */
const isTaken = (name: string, others: readonly EstimateOptionInput[]) =>
  others.some((other) => other.name.toLowerCase() === name.trim().toLowerCase());

export const nameError = (name: string, others: readonly EstimateOptionInput[]): string | undefined =>
  isTaken(name, others) ? "Такой вариант уже есть" : undefined;

/** The option as it would join the others; nothing while it can't. */
export function estimateOption(
  typed: EstimateTyped,
  rows: readonly EstimateRow[],
  others: readonly EstimateOptionInput[],
): EstimateOptionInput | null {
  const body = estimateBody(typed, rows);
  if (!body || others.length >= ESTIMATE_LIMITS.MAX_OPTIONS) return null;
  // An empty term reads as 0, which the schema accepts for the warranty and refuses for the days
  // of work.
  const [leadDays, warrantyMonths] = [typed.leadDays, typed.warrantyMonths].map((term) =>
    readNumber(term, { empty: 0 }),
  );
  // `data` is undefined when the schema refuses the values, so a bad name or term ends in null
  // below without an exception.
  const option = estimateOptionSchema.safeParse({
    ...body,
    name: typed.optionName,
    leadDays,
    warrantyMonths,
  }).data;
  return option && !isTaken(option.name, others) ? option : null;
}

/** One estimate, or several ways to repair. */
export type Offer = EstimateInput | { options: readonly EstimateOptionInput[] };

/** What the server has made of an offer since `before`; nothing while a part of it is missing. */
export function offerIn(now: readonly Estimate[], before: readonly Estimate[] | undefined, sent: Offer) {
  // Without an earlier list `known` is undefined, and the strict comparison with false below then
  // fails for every estimate: nothing can be called new.
  const known = before?.map(({ id }) => id);
  // A match must be new, be an option exactly when the input has a name, and hold what was sent.
  // The option's fields are spread to the top level and the line totals removed, to give the
  // estimate the flat shape of the input.
  const isOf = ({ id, option, lines, ...estimate }: Estimate, input: EstimateInput) =>
    known?.includes(id) === false &&
    !option === !("name" in input) &&
    hasKept({ ...estimate, ...option, lines: lines.map(({ total: _, ...line }) => line) }, input);
  if (!("options" in sent)) return now.find((estimate) => isOf(estimate, sent));
  // An option without a match adds nothing, so a shorter result shows that one is missing: two
  // found out of three sent give undefined.
  const made = sent.options.flatMap((option) => now.find((estimate) => isOf(estimate, option)) ?? []);
  return made.length === sent.options.length ? made : undefined;
}

export function optionLine({ name, lines, vatRate, leadDays, warrantyMonths }: EstimateOptionInput): string {
  const { total } = estimateTotals(lines, vatRate);
  return dots(name, formatRub(total), `${leadDays} дн.`, `гарантия ${warrantyMonths} мес.`);
}

/** What the estimate leaves of its revenue. */
export function planLines({ net, costs, missing, margin }: EstimatePlan): Line[] {
  // Without a margin there is no result line. A margin of -500 is shown as a loss of 500, because
  // the wording already carries the sign; 0 counts as a margin.
  const result = margin !== null && {
    text: dots(margin < 0 ? "Плановый убыток" : "Маржа по плану", formatRub(Math.abs(margin))),
    tone: margin < 0 ? ("crit" as const) : ("safe" as const),
  };
  return [
    `Выручка без НДС ${formatRub(net)} · учтённые затраты ${formatRub(costs)}`,
    missing.length > 0 && { text: `Заполните план затрат в заявке · ${missing.join(", ")}`, tone: "warn" },
    result,
  ];
}
