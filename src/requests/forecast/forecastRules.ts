import { hasKept } from "@/core/taken";
import { type CodeOf, codes } from "@/model/text/codes";
import { dots } from "@/model/text/texts";
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { FORECAST_PARTY_LABELS, type ForecastParty } from "./forecastParties";

const decisions = codes({
  ALTERNATIVE: "Предложить замену детали",
  OTHER_ORDER: "Выбрать другой заказ",
  RESCHEDULE: "Перенести ремонт",
});
/** What is done about parts that come later than the repair is planned. */
export const DELIVERY_DECISIONS = decisions.codes;
export const DELIVERY_DECISION_LABELS = decisions.labels;
export const DECISION_CHOICES = [{ value: "", label: "Без решения" }, ...decisions.choices];

interface DeliveryDecision {
  action: CodeOf<typeof DELIVERY_DECISIONS>;
  /** Days are YYYY-MM-DD. */
  dueOn: string;
}

/** When a repair will be ready, and what it takes. */
export interface Forecast {
  expectedOn: string;
  blocker: string | null;
  nextParty: ForecastParty;
  nextStep: string;
  deliveryDecision: DeliveryDecision | null;
  /** Of the last move of the day. */
  previousOn?: string;
  changeReason?: string;
  /** Its version. */
  updatedAt: string;
}

export interface RepairForecastRecord {
  forecast: Forecast | null;
  history: { at: string; from: string; to: string; reason: string }[];
  canEdit: boolean;
}

export type ForecastBody = Pick<Forecast, "expectedOn" | "nextParty" | "nextStep"> & {
  blocker: string;
  changeReason: string | null;
  /** Left out where no delivery is decided on. */
  deliveryDecision?: DeliveryDecision | null;
};

export function forecastLines(forecast: Forecast): Line[] {
  const { expectedOn, blocker, nextParty, nextStep, deliveryDecision, previousOn, changeReason } = forecast;
  return [
    `Ожидаемая готовность · ${formatIsoDate(expectedOn)}`,
    blocker && `Сейчас мешает · ${blocker}`,
    `${FORECAST_PARTY_LABELS[nextParty]} · ${nextStep}`,
    deliveryDecision &&
      `${DELIVERY_DECISION_LABELS[deliveryDecision.action]} · решение до ${formatIsoDate(deliveryDecision.dueOn)}`,
    previousOn && dots(`Перенос с ${formatIsoDate(previousOn)}`, changeReason),
  ];
}

/** The button that opens the form. */
export function editTitle(forecast: Forecast | null, lateDelivery: string | undefined): string {
  if (lateDelivery) {
    return forecast?.deliveryDecision ? "Изменить решение по поставке" : "Записать решение по поставке";
  }
  return forecast ? "Обновить прогноз" : "Указать прогноз";
}

type ForecastTyped = Typed<
  "action" | "dueOn" | "expectedOn" | "blocker" | "nextParty" | "nextStep" | "changeReason"
>;

export function forecastForm(forecast: Forecast | null, lateDelivery: string | undefined): ForecastTyped {
  const decision = forecast?.deliveryDecision;
  const expectedOn = forecast?.expectedOn ?? lateDelivery;
  return {
    action: decision?.action ?? (lateDelivery ? "ALTERNATIVE" : ""),
    dueOn: decision ? formatDateInput(decision.dueOn) : "",
    expectedOn: expectedOn ? formatDateInput(expectedOn) : "",
    blocker: forecast?.blocker ?? (lateDelivery ? "Поставка позже ремонта" : ""),
    nextParty: forecast?.nextParty ?? "SERVICE",
    nextStep: forecast?.nextStep ?? "",
    changeReason: "",
  };
}

/** The form as it opens once the server has taken what it sends. */
export function savedForm(
  { blocker, nextStep, changeReason: _, ...body }: ForecastBody,
  before: Forecast | null,
): ForecastTyped {
  const deliveryDecision = before?.deliveryDecision ?? null;
  const texts = { blocker: blocker.trim(), nextStep: nextStep.trim() };
  return forecastForm({ deliveryDecision, updatedAt: "", ...body, ...texts }, undefined);
}

/** The server shows what was sent, over the forecast that was there before. */
export function showsForecast(now: Forecast | null, sent: ForecastBody, before: Forecast | null): boolean {
  const { changeReason } = sent;
  return (
    hasKept(forecastForm(now, undefined), savedForm(sent, before)) &&
    (!changeReason || hasKept(now, { changeReason }))
  );
}

/** A day that can't be read counts as moved too. */
export function movesDay(typed: ForecastTyped, forecast: Forecast | null): boolean {
  return forecast !== null && parseDateInput(typed.expectedOn) !== forecast.expectedOn;
}

export const NEXT_STEP_MIN = 3;

/** Nothing while the form can't be sent. `decides`: it asks for a decision on a delivery. */
export function forecastBody(
  typed: ForecastTyped,
  forecast: Forecast | null,
  decides: boolean,
): ForecastBody | null {
  const { action, blocker, nextStep } = typed;
  const expectedOn = parseDateInput(typed.expectedOn);
  const dueOn = parseDateInput(typed.dueOn);
  const changeReason = movesDay(typed, forecast) ? typed.changeReason : null;
  if (!expectedOn || nextStep.trim().length < NEXT_STEP_MIN || changeReason?.trim() === "") return null;
  const body = { expectedOn, blocker, nextParty: typed.nextParty as ForecastParty, nextStep, changeReason };
  if (!decides) return body;
  if (!action) return { ...body, deliveryDecision: null };
  return dueOn
    ? { ...body, deliveryDecision: { action: action as DeliveryDecision["action"], dueOn } }
    : null;
}
