import type { Role } from "../company/companies";
import { codes } from "../text/codes";

// The tables come with their choices, in the order in which screens offer them.

const attention = codes({
  DOWNTIME: "Машина стоит",
  REPAIR_OVERDUE: "Истёк срок ремонта",
  MAINTENANCE_OVERDUE: "Истёк срок ТО",
  CLAIM_OVERDUE: "Истёк срок ответа на рекламацию",
  CLAIM_INFO: "Получатель запросил данные",
});
/** Events that need a fleet dispatcher. */
export const FLEET_ATTENTION_KINDS = attention.codes;
export type FleetAttentionKind = (typeof FLEET_ATTENTION_KINDS)[number];
/** An event that is due or overdue. */
export const FLEET_ATTENTION_LABELS = attention.labels;

/** The type of an event, whatever its deadline. */
export const FLEET_ATTENTION_TYPES = codes({
  DOWNTIME: "Машина стоит",
  REPAIR_OVERDUE: "Срок ремонта",
  MAINTENANCE_OVERDUE: "Срок ТО",
  CLAIM_OVERDUE: "Срок ответа на рекламацию",
  CLAIM_INFO: "Получатель запросил данные",
});

/** Who can be given the next step of an event. */
export const FLEET_TASK_ROLES = [
  "ADMIN",
  "MANAGER",
  "DISPATCHER",
  "ENGINEER",
] as const satisfies readonly Role[];

export const FLEET_TASK_HISTORY_LABELS = codes({
  ASSIGNED: "Назначен шаг",
  UPDATED: "Изменён шаг",
  COMPLETED: "Шаг выполнен",
}).labels;

/** Why a next step or a deadline was moved. */
export const FLEET_DELAY_REASONS = codes({
  PARTS: "Запчасти",
  CONTRACTOR: "Подрядчик",
  APPROVAL: "Согласование",
  SITE_ACCESS: "Доступ на объект",
  OTHER: "Другое",
});

/** The time to acknowledge a shift handover. */
export const DEFAULT_FLEET_ACK_MINUTES = 30;

export const VISIT_RISK_LABELS = codes({
  WAITING: "Готовность объекта не подтверждена",
  BLOCKED: "Есть препятствие для выезда",
}).labels;

/** Why a confirmed visit was moved to a later window. */
export const VISIT_DELAY_CAUSES = codes({
  PARTS: "Запчасти",
  ACCESS: "Допуск на объект",
  CLARIFICATION: "Уточнения по заявке",
  ENGINEER: "Инженер недоступен",
  OTHER: "Другая причина",
});

/** The customer's answer. */
export const SITE_READINESS_LABELS = codes({
  READY: "Объект готов к выезду",
  BLOCKED: "Есть препятствие для выезда",
}).labels;

const repairQuality = codes({
  CONFIRMED: "Неисправность устранена",
  PENDING: "Ждёт проверки",
  REPEAT: "Повторная поломка",
  SUPERSEDED: "Заменено новой проверкой",
});
/** What the check after a repair has shown. */
export const REPAIR_QUALITY_LABELS = repairQuality.labels;
export type RepairQuality = (typeof repairQuality.codes)[number];

/** Machines that wait for the check after their repair. */
export const REPAIR_CHECK_QUEUE_LABELS = codes({
  OVERDUE: "Просрочена проверка после ремонта",
  READY: "Пора проверить после ремонта",
  HOURS_STALE: "Уточнить моточасы для проверки",
}).labels;

/** What the minutes of a downtime were spent on. */
export const FLEET_DOWNTIME_STAGES = codes({
  UNCLASSIFIED: "Нет данных об этапе",
  ENGINEER: "Ожидание инженера",
  PARTS: "Ожидание запчастей",
  REPAIR: "Ремонт",
  ACCEPTANCE: "Приёмка",
});

/** Unscheduled requests on one page of the works calendar. */
export const FLEET_CALENDAR_PAGE_SIZE = 50;
