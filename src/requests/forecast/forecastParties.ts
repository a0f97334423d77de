import { type CodeOf, codes } from "@/model/text/codes";

const parties = codes({ SERVICE: "Сервис", CUSTOMER: "Заказчик", SUPPLIER: "Поставщик" });
/** Who takes the next step towards a finished repair. */
export const FORECAST_PARTIES = parties.codes;
export const FORECAST_PARTY_LABELS = parties.labels;
export const PARTY_CHOICES = parties.choices;
export type ForecastParty = CodeOf<typeof FORECAST_PARTIES>;
