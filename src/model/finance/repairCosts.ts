import { z } from "zod";
import { type CodeOf, codes } from "../text/codes";

const LARGEST = 999_999_999.99;

/** Roubles with whole kopecks; null: no data yet, which is not the same as 0. */
const repairMoney = z
  .number()
  .min(0)
  .max(LARGEST)
  .refine((amount) => Number(amount.toFixed(2)) === amount)
  .nullable();

/** What an hour of an engineer costs the company. */
export const repairRateSchema = z.strictObject({ hourlyRate: repairMoney });
export type RepairRate = z.infer<typeof repairRateSchema>;

/** What a service centre enters about one repair, with the labels of the form. */
export const REPAIR_COST_FIELDS = {
  hourlyRate: "Своя ставка за час, ₽",
  trip: "Фактически на выезд, ₽",
  subcontract: "Фактически подрядчикам, ₽",
  plannedLabor: "План на труд, ₽",
  plannedParts: "План на запчасти, ₽",
  plannedTrip: "План на выезд, ₽",
  plannedSubcontract: "План на подрядчиков, ₽",
} as const;
export type RepairCostField = keyof typeof REPAIR_COST_FIELDS;

export const repairCostsSchema = z.strictObject({
  hourlyRate: repairMoney,
  trip: repairMoney,
  subcontract: repairMoney,
  plannedLabor: repairMoney,
  plannedParts: repairMoney,
  plannedTrip: repairMoney,
  plannedSubcontract: repairMoney,
} satisfies Record<RepairCostField, typeof repairMoney>);
export type RepairCostInput = z.infer<typeof repairCostsSchema>;

export const EMPTY_REPAIR_COST_INPUT: RepairCostInput = {
  hourlyRate: null,
  trip: null,
  subcontract: null,
  plannedLabor: null,
  plannedParts: null,
  plannedTrip: null,
  plannedSubcontract: null,
};

const planned = z.number().nullable();

/** What an estimate was planned to earn, in roubles; null: it can't be planned yet. */
export const estimateCostBaselineSchema = z.strictObject({
  /** The revenue without VAT. */
  net: z.number(),
  values: z.strictObject({ labor: planned, parts: planned, trip: planned, subcontract: planned }),
  margin: planned,
});
export type EstimateCostBaseline = z.infer<typeof estimateCostBaselineSchema>;

const lines = codes({ LABOR: "Труд", PARTS: "Запчасти", TRIP: "Выезд", SUBCONTRACT: "Подрядчики" });
/** The direct costs in which plan and fact are compared. */
export const REPAIR_COST_LABELS = lines.labels;
export type RepairCostLine = CodeOf<typeof lines.codes>;

const reasons = codes({
  HOURS: "Укажите фактические часы инженера",
  LABOR_RATE: "Укажите внутреннюю ставку за час",
  PART_PRICE: "Укажите закупочную цену деталей",
  PART_ISSUE: "Проверьте списание деталей со склада",
  TRIP: "Укажите расходы на выезд",
  SUBCONTRACT: "Укажите расходы на подрядчиков",
  ACT_DATA: "Проверьте акт и исполнителя ремонта",
  REVENUE: "Проверьте цену работ или сумму счёта",
});
/** What keeps a repair's margin preliminary. */
export const REPAIR_MARGIN_REASONS = reasons.labels;
export type RepairMarginReason = CodeOf<typeof reasons.codes>;

export const monthForm = z.string().regex(/^20\d{2}-(0[1-9]|1[0-2])$/, "Месяц в формате ГГГГ-ММ");
export const repairMarginQuerySchema = z.object({ month: monthForm });
export type RepairMarginQuery = z.input<typeof repairMarginQuerySchema>;
