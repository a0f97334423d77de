import { codes } from "../text/codes";
/** For one request. */
export const REPLACED_UNITS_MAX = 30;

/** What an earlier conclusion recorded of a unit with the same serial number. */
export const UNIT_INSTALLATION_HISTORY_LABELS = codes({
  STORED: "Узел оставлен на хранении",
  DISPOSED: "По узлу зафиксирована утилизация",
  IN_TRANSIT: "Узел числится в пути",
  DISPUTED: "По возврату узла зафиксировано расхождение",
  RETURNED: "Возврат узла подтверждён",
  WAITING_SHIPMENT: "Узел ждёт отправки заводом",
}).labels;

/** What is known of a unit with the serial number of one that is being installed. */
export interface UnitInstallationCheck {
  /** It counts as installed on another machine. */
  installedElsewhere: boolean;
  history: {
    state: keyof typeof UNIT_INSTALLATION_HISTORY_LABELS | null;
    conclusion: string;
    publishedAt: string;
    /** The request that holds the conclusion. */
    number: string;
    requestId: string;
  } | null;
}

/** Earlier removals of a unit with the same serial number. */
export interface UnitRemovalCheck {
  previousRemovals: {
    requestId: string;
    number: string;
    repairedAt: string;
    removed: string;
    installed: string;
  }[];
}
