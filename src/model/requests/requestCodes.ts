import { byCode, type CodeOf, codes } from "../text/codes";

interface StatusMeta {
  label: string;
  /** The palette colour's name as a style token. */
  token: string;
  hex: string;
  /** No further work happens on the request. */
  terminal: boolean;
}

export const REQUEST_STATUSES = [
  "DRAFT",
  "ASSIGNED",
  "IN_PROGRESS",
  "ON_OBJECT",
  "COMPLETED_BY_ENGINEER",
  "CLOSED",
  "CANCELLED",
] as const;
export type RequestStatus = CodeOf<typeof REQUEST_STATUSES>;

const META: Record<RequestStatus, StatusMeta> = {
  DRAFT: { label: "Черновик", token: "--smoke", hex: "#4A5D78", terminal: false },
  ASSIGNED: { label: "Назначен", token: "--circuit", hex: "#1D8CE0", terminal: false },
  IN_PROGRESS: { label: "В работе", token: "--blaze", hex: "#F07A20", terminal: false },
  ON_OBJECT: { label: "На объекте", token: "--warn", hex: "#E8C020", terminal: false },
  COMPLETED_BY_ENGINEER: { label: "Выполнено инженером", token: "--info", hex: "#5BAAEE", terminal: false },
  CLOSED: { label: "Закрыта", token: "--safe", hex: "#1EB87A", terminal: true },
  CANCELLED: { label: "Отменена", token: "--crit", hex: "#E04030", terminal: true },
};
/** A request with a status that this version does not know counts as open. */
export const STATUS_META = byCode(META, (label) => ({ ...META.DRAFT, label }));

/** Work is still ahead, so parts and visits can be planned for it. */
export const isOpenForPlanning = (status: RequestStatus): boolean =>
  ["DRAFT", "ASSIGNED", "IN_PROGRESS", "ON_OBJECT"].includes(status);

const requestTypes = codes({
  MAINTENANCE: "Плановое ТО",
  REPAIR: "Коммерческий ремонт",
  BREAKDOWN: "Аварийный отказ",
  WARRANTY: "Рекламация",
  DIAGNOSTICS: "Диагностика",
});
export const REQUEST_TYPES = requestTypes.codes;
export const REQUEST_TYPE_LABELS = requestTypes.labels;
export type RequestType = CodeOf<typeof REQUEST_TYPES>;

const priorities = codes({
  LOW: "Низкий",
  NORMAL: "Обычный",
  HIGH: "Высокий",
  CRITICAL: "Критический",
});
export const PRIORITIES = priorities.codes;
export const PRIORITY_LABELS = priorities.labels;
export type Priority = CodeOf<typeof PRIORITIES>;
