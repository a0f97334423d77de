/*
 * Translates repair costs between stored numbers, typed texts and lines on the screen. For the
 * forms, costTexts and rateText write amounts as text, while costBody and rateBody parse text and
 * let the schemas decide what may be sent. The line functions put records into words and keep a
 * missing value distinct from zero. The repairs of a margin report are filtered and split here as
 * well.
 */
import {
  REPAIR_COST_FIELDS,
  REPAIR_COST_LABELS,
  REPAIR_MARGIN_REASONS,
  type RepairCostField,
  type RepairCostInput,
  repairCostsSchema,
  repairRateSchema,
} from "@/model/finance/repairCosts";
import { formatRub } from "@/model/money/roubles";
import { readNumber, withComma } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { RepairCostsRecord } from "../repairCosts";
import type { MarginRepair, RepairMarginReport } from "./costRecords";

/** A typed amount; not a number for what can't be read, which no rule then takes. */
export const optionalRepairMoney = (text: string): number | null => {
  // Three outcomes stay apart: null for an empty text, a number for a readable one, and NaN for
  // the rest, which makes the schema fail instead of passing for a missing value.
  const amount = readNumber(text);
  return amount === undefined ? Number.NaN : amount;
};

/**
 * Only the plus is added, as formatRub writes the minus itself: 200 gives "+200 ₽" and -200 gives
 * "-200 ₽". Zero has no sign.
 */
const signed = (amount: number | null): string =>
  amount === null ? "Нет данных" : `${amount > 0 ? "+" : ""}${formatRub(amount)}`;

/**
 * Hours that are null have not been entered, whereas 0 is shown as a number. An unknown rate is
 * left out of the line.
 */
export const hoursLine = ({ hours, effectiveHourlyRate: rate }: RepairCostsRecord): Line => ({
  text: dots(
    hours === null ? "Часы из отчёта ещё не внесены" : `${formatNumber(hours)} ч по отчёту`,
    rate !== null && `внутренняя ставка ${formatRub(rate)}/ч`,
  ),
  kind: "secondary",
});

/** One kind of cost, planned and real. */
export const costLines = ({
  kind,
  planned,
  actual,
  difference,
}: RepairCostsRecord["lines"][number]): Line[] => [
  REPAIR_COST_LABELS[kind],
  {
    text: dots(
      `План ${formatRub(planned)}`,
      `факт ${formatRub(actual)}`,
      difference !== null && `отклонение ${signed(difference)}`,
    ),
    kind: "caption",
  },
];

/**
 * While the calculation is preliminary, a sentence takes the place of the margin, so that an
 * incomplete figure is not read as final.
 */
export const totalLines = (record: RepairCostsRecord): Line[] => [
  `Учтённые затраты ${formatRub(record.knownCosts)}`,
  record.missingParts > 0 && `Запчастей без учтённой себестоимости: ${record.missingParts}`,
  `Выручка по работам без НДС ${formatRub(record.revenue)}`,
  record.preliminary
    ? "Предварительный расчёт. Маржа появится после внесения факта и оформления выручки."
    : { text: `Маржа по прямым затратам ${formatRub(record.contribution)}`, kind: "heading" },
];

/** How the margin has moved away from the plan that was agreed. */
export function baselineLines({ marginBaseline: baseline }: RepairCostsRecord): Line[] {
  // Without an agreed plan there is nothing to compare, and the whole block is left out, heading
  // included.
  if (!baseline) return [];
  const { approvedAt, margin, difference, revenueDifference, lines } = baseline;
  return [
    { text: "Отклонение от согласованной маржи", kind: "heading" },
    dots(
      `План от ${formatDate(approvedAt)}`,
      `маржа ${formatRub(margin)}`,
      `изменение ${signed(difference)}`,
    ),
    { text: dots("Изменение выручки без НДС", signed(revenueDifference)), kind: "caption" },
    ...lines.map(
      ({ kind, planned, impact }): Line => ({
        text: dots(REPAIR_COST_LABELS[kind], `план ${formatRub(planned)}`, signed(impact)),
        kind: "caption",
      }),
    ),
  ];
}

/**
 * What the form holds: a text for every cost field, including those without data.
 */
type CostTexts = Readonly<Record<RepairCostField, string>>;

/**
 * The order of the keys is the order of the fields in the form. Object.keys returns plain strings,
 * hence the cast.
 */
export const COST_FIELDS = Object.keys(REPAIR_COST_FIELDS) as RepairCostField[];

/**
 * Builds a value for every cost field, so the texts and the body can't differ in which fields they
 * have.
 */
const ofFields = <T>(make: (name: RepairCostField) => T) =>
  Object.fromEntries(COST_FIELDS.map((name) => [name, make(name)])) as Record<RepairCostField, T>;

/**
 * The loose comparison catches undefined as well as null. Zero passes on to withComma, since an
 * empty text would be read back as no data.
 */
const moneyText = (amount: number | null | undefined): string => (amount == null ? "" : withComma(amount));

/**
 * The counterpart of costBody: stored inputs that go through both come back equal.
 */
export const costTexts = (inputs: RepairCostInput): CostTexts => ofFields((name) => moneyText(inputs[name]));

/**
 * One refused field makes the whole body undefined, so costs are never sent in part.
 */
export const costBody = (typed: CostTexts): RepairCostInput | undefined =>
  repairCostsSchema.safeParse(ofFields((name) => optionalRepairMoney(typed[name]))).data;

export const rateText = moneyText;

/**
 * An empty text still gives a body, with a null rate. costError relies on this: it judges each
 * cost by the rate's rule and shows nothing under an empty field.
 */
export const rateBody = ({ hourlyRate }: { hourlyRate: string }) =>
  repairRateSchema.safeParse({ hourlyRate: optionalRepairMoney(hourlyRate) }).data;

/** What stands under a cost whose text is no amount. */
export const costError = (text: string) =>
  rateBody({ hourlyRate: text })
    ? undefined
    : "Введите положительную сумму или ноль, до двух знаков после запятой";

/**
 * The names are also the keys of the report's two group lists, so a grouping can index the report
 * directly.
 */
export type MarginGrouping = "clients" | "workTypes";

/** The repairs of a group, or all: those with a margin, and those that still lack something. */
export function shownRepairs(
  { repairs }: RepairMarginReport,
  grouping: MarginGrouping,
  group: string | null,
) {
  // Keys must come from the same grouping as the chosen group: a client's key is compared with
  // clientKey, a work type with workType.
  const keyOf = ({ clientKey, workType }: MarginRepair) => (grouping === "clients" ? clientKey : workType);
  const shown = repairs.filter((repair) => group === null || keyOf(repair) === group);
  return {
    completed: shown.filter(({ margin }) => margin !== null),
    preliminary: shown.filter(({ margin }) => margin === null),
  };
}

/**
 * Without a margin only the known costs are shown. The reasons for what is missing follow as
 * warnings in either case.
 */
export function marginLines({ revenue, costs, margin, missing }: MarginRepair): Line[] {
  const figures =
    margin === null
      ? `Учтённые затраты ${formatRub(costs)}`
      : dots(`Выручка ${formatRub(revenue)}`, `затраты ${formatRub(costs)}`, `маржа ${formatRub(margin)}`);
  return [
    { text: figures, kind: "caption" },
    ...missing.map((code): Line => ({ text: REPAIR_MARGIN_REASONS[code], kind: "caption", tone: "warn" })),
  ];
}
