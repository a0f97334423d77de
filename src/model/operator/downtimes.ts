import { byCode, type CodeOf, codes } from "../text/codes";

/** What a dispatcher may give as the reason of a machine's downtime. */
export const DOWNTIME_CATEGORIES = [
  "REPAIR",
  "PARTS",
  "CONTRACTOR",
  "NO_OPERATOR",
  "MAINTENANCE",
  "OTHER",
] as const;

/** These exist only as downtime inside an operator's shift. */
export const SHIFT_ONLY_DOWNTIME_CATEGORIES = ["NO_WORK_FRONT", "WEATHER"] as const;

export const ALL_DOWNTIME_CATEGORIES = [...DOWNTIME_CATEGORIES, ...SHIFT_ONLY_DOWNTIME_CATEGORIES] as const;
export type DowntimeCategory = CodeOf<typeof ALL_DOWNTIME_CATEGORIES>;

/** For running text, after a machine's downtime days. */
export const DOWNTIME_CATEGORY_LABELS = byCode<DowntimeCategory, string>(
  {
    REPAIR: "в ремонте",
    PARTS: "ждёт запчасть",
    CONTRACTOR: "ждёт подрядчика",
    NO_OPERATOR: "нет машиниста",
    MAINTENANCE: "на ТО",
    OTHER: "другое",
    NO_WORK_FRONT: "нет фронта работ",
    WEATHER: "непогода",
  },
  (code) => code,
);

/** For titles on the operator's screens and in shift reports. */
export const SHIFT_DOWNTIME_LABELS = byCode<DowntimeCategory, string>(
  {
    NO_WORK_FRONT: "Нет фронта работ",
    WEATHER: "Непогода",
    MAINTENANCE: "ТО",
    REPAIR: "Ремонт",
    PARTS: "Ждёт запчасть",
    CONTRACTOR: "Ждёт подрядчика",
    NO_OPERATOR: "Нет машиниста",
    OTHER: "Другое",
  },
  (code) => code,
);

/** What a downtime recorded within a shift may be. */
export const SHIFT_DOWNTIME_CATEGORIES = ["NO_WORK_FRONT", "WEATHER", "MAINTENANCE", "REPAIR"] as const;

const downtimeSources = codes({ REPORT: "сообщение о поломке", REQUEST: "заявка", MANUAL: "вручную" });
export const DOWNTIME_SOURCES = downtimeSources.codes;
export const DOWNTIME_SOURCE_LABELS = downtimeSources.labels;

/** Roubles per day. */
export const DOWNTIME_COST_MAX = 10_000_000;

/** Where a shift report's engine hours came from. */
export const SHIFT_HOURS_SOURCES = ["MANUAL", "TELEMATICS"] as const;
