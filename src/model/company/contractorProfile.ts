export const WORK_KINDS = [
  "Двигатель",
  "Гидравлика",
  "Трансмиссия и ходовая",
  "Электрика и электроника",
  "Компьютерная диагностика",
  "Топливная аппаратура",
  "Плановое ТО",
  "Капитальный ремонт агрегатов",
  "Сварка и металлоконструкции",
  "Кондиционер и отопление",
  "Шины",
] as const;

/** The most characters and tags that a contractor profile takes. */
export const PROFILE_LIMITS = {
  ABOUT: 1500,
  BRANDS: 30,
  EQUIPMENT_KINDS: 20,
  WORK_KINDS: 20,
  CITIES: 30,
  /** Characters of one tag. */
  TAG: 60,
  /** Arrivals; applied by the platform's server. */
  MIN_ARRIVALS: 5,
} as const;

/** The address of a contractor's public page. */
export const PUBLIC_SLUG_RE = /^[a-z0-9](?:[a-z0-9-]{1,38}[a-z0-9])$/;

/** Applied by the platform's server. */
export const PUBLIC_PROFILE_PER_MINUTE = 120;

/** How long a contractor usually takes to arrive. */
export function arrivalLabel(hours: number | null): string {
  if (hours === null) return "мало данных";
  if (hours < 1) return `~${Math.max(5, Math.round((hours * 60) / 5) * 5)} мин`;
  if (hours < 48) return `~${Math.round(hours)} ч`;
  return `~${Math.round(hours / 24)} дн`;
}

export function percentLabel(share: number | null): string {
  return share === null ? "—" : `${Math.round(share * 100)}\u00a0%`;
}

/** What a company says of its engineers. */
export interface EngineersSummary {
  engineers: number;
  /** Attested by a maker. */
  attested: { brand: string; count: number }[];
  experienced10: number;
  experienced5: number;
}
