/*
 * Holds the texts and types for demo deals: their label, an invented account, the trial scenarios
 * and the steps of a trial's result. A result names its scenario and lists its steps, and each
 * step can be made into one line of text. Nothing here moves money or works out a balance.
 */
import { formatMoney } from "@/model/money/money";
import { byCode, type CodeOf, codes } from "@/model/text/codes";
import { PLATFORM_OPERATOR } from "./platformOperator";

export const DEMO_PAYMENTS_LABEL = "Демо: вымышленные данные, деньги не двигаются";

/** The nominal account of demo deals. No bank knows it. */
export const DEMO_NOMINAL = {
  name: `${PLATFORM_OPERATOR.name} (ДЕМО)`,
  inn: "0000000000",
  kpp: null,
  bankName: "ДЕМО-БАНК (вымышленный)",
  bik: "000000000",
  account: "40702810000000000000",
  corrAccount: "30101810000000000000",
} as const;

/**
 * The list of codes, the labels and the scenario type are all derived from this object, so a new
 * scenario is added here alone.
 */
const trials = codes({
  PAYOUT: "Оплата и выплата исполнителю",
  REFUND: "Отмена и возврат заказчику",
});
export const NOMINAL_TRIALS = trials.codes;
export const NOMINAL_TRIAL_LABELS = trials.labels;
export type NominalTrialScenario = CodeOf<typeof NOMINAL_TRIALS>;

/**
 * The keys define the step kinds, so the type follows when an entry is added.
 */
const STEPS = {
  CREDIT: "Пополнение",
  RESERVE: "Резерв по сделке",
  COMMISSION: "Комиссия Kalvor",
  PAYOUT: "Выплата исполнителю",
  REFUND: "Возврат заказчику",
  DUPLICATE: "Повтор запроса пропущен",
};
type NominalTrialStepKind = keyof typeof STEPS;
export const NOMINAL_TRIAL_STEP_LABELS = byCode<NominalTrialStepKind, string>(STEPS, () => "");

/** Amounts are in kopecks. */
interface NominalTrialStep {
  kind: NominalTrialStepKind;
  amount: number;
  balance: number;
  reserved: number;
}

export interface NominalTrialResult {
  scenario: NominalTrialScenario;
  steps: NominalTrialStep[];
}

/**
 * The three amounts go to formatMoney in kopecks, undivided.
 */
export const trialStepText = ({ kind, amount, balance, reserved }: NominalTrialStep): string =>
  `${NOMINAL_TRIAL_STEP_LABELS[kind]} · ${formatMoney(amount)} · остаток ${formatMoney(balance)} · резерв ${formatMoney(reserved)}`;
