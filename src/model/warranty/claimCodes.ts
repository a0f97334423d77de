import { type CodeOf, codes } from "../text/codes";

// The words of claims to the makers of machines, and of the failed units that travel with them.

const statuses = codes({
  DRAFT: "Черновик",
  SENT: "Отправлена, ждём ответа",
  INFO_REQUESTED: "Производитель запросил данные",
  ACCEPTED: "Принята производителем",
  REJECTED: "Отклонена производителем",
  WITHDRAWN: "Отозвана",
});
/** How far a claim is. */
export const CLAIM_STATUSES = statuses.codes;
export const CLAIM_STATUS_LABELS = statuses.labels;
export type ClaimStatus = CodeOf<typeof CLAIM_STATUSES>;

/** What the filer can ask for. */
export const CLAIM_DEMANDS = ["REPLACEMENT", "COMPENSATION"] as const;
const demands = codes({
  REPLACEMENT: "Замена детали",
  COMPENSATION: "Возмещение затрат",
  /** Set by the server alone: the recipient only says whether the case is under warranty. */
  ASSESSMENT: "Рассмотреть по гарантии",
});
export const CLAIM_DEMAND_LABELS = demands.labels;
export type ClaimDemand = CodeOf<typeof demands.codes>;

const eventKinds = codes({
  SENT: "Отправлена производителю",
  INFO_REQUESTED: "Производитель запросил данные",
  INFO_PROVIDED: "Ответ на запрос данных",
  ACCEPTED: "Производитель принял",
  REJECTED: "Производитель отклонил",
  WITHDRAWN: "Отозвана",
  MANUFACTURER_JOINED: "Производитель подключился к КАЛВОР",
  SHIPMENT_RESPONSE: "Ответ сервиса по приёмке узла",
  SHIPMENT_EXPERTISE: "Материалы экспертизы узла",
});
export const CLAIM_EVENT_KINDS = eventKinds.codes;
export const CLAIM_EVENT_LABELS = eventKinds.labels;
export type ClaimEventKind = CodeOf<typeof CLAIM_EVENT_KINDS>;

const compensationKinds = codes({ PART: "Замена детали", MONEY: "Деньги", LABOR: "Нормо-часы" });
export const COMPENSATION_KINDS = compensationKinds.codes;
export const COMPENSATION_KIND_LABELS = compensationKinds.labels;
export type CompensationKind = CodeOf<typeof COMPENSATION_KINDS>;
/** In sums over many claims; a single one counts in `compensationUnit`. */
export const COMPENSATION_SUMMARY_UNITS = codes({ PART: "шт", MONEY: "₽", LABOR: "нормо-ч" }).labels;

const compensationShipments = codes({
  SENT: "В пути",
  CONFIRMED: "Подтверждено получателем",
  DISPUTED: "Требует сверки",
});
export const COMPENSATION_SHIPMENT_STATUSES = compensationShipments.codes;
export const COMPENSATION_SHIPMENT_LABELS = compensationShipments.labels;

const infoItems = codes({
  PLATE_PHOTO: "Фото шильдика",
  SERIAL: "VIN или заводской номер",
  ENGINE_HOURS: "Моточасы",
  FAILURE: "Описание отказа",
  REPAIR_ACT: "Акт ремонта",
});
/** What a recipient can ask for before he decides. */
export const CLAIM_INFO_ITEMS = infoItems.codes;
export const CLAIM_INFO_LABELS = infoItems.labels;
export type ClaimInfoItem = CodeOf<typeof CLAIM_INFO_ITEMS>;

const replyFields = codes({ serialNumber: "Заводской номер", engineHours: "Моточасы" });
/** What an answer to such a question can put right. */
export const CLAIM_REPLY_FIELDS = replyFields.codes;
export const CLAIM_REPLY_FIELD_LABELS = replyFields.labels;
export type ClaimReplyField = CodeOf<typeof CLAIM_REPLY_FIELDS>;

const dispositions = codes({
  STORE: "Оставить на хранении",
  RETURN: "Вернуть отправителю",
  DISPOSE: "Утилизировать",
});
/** What becomes of a unit after its examination. */
export const SHIPMENT_DISPOSITIONS = dispositions.codes;
export const SHIPMENT_DISPOSITION_LABELS = dispositions.labels;
export type ShipmentDisposition = CodeOf<typeof SHIPMENT_DISPOSITIONS>;

const returnIssues = codes({
  DAMAGE: "Повреждение",
  SERIAL: "Другой серийный номер",
  INCOMPLETE: "Неполная комплектация",
});
/** What can be wrong with a unit that came back. */
export const RETURN_ISSUES = returnIssues.codes;
export const RETURN_ISSUE_LABELS = returnIssues.labels;
export type ReturnIssue = CodeOf<typeof RETURN_ISSUES>;

const filters = codes({
  OPEN: "В работе",
  OVERDUE: "Срок истёк",
  DECIDED: "Решённые",
  FULFILMENT: "Возмещение",
  FULFILMENT_OVERDUE: "Просрочено возмещение",
  ALL: "Все",
  RETURN: "Возвраты узлов",
});
/** The filer's claims, by where they stand. */
export const CLAIM_FILTERS = filters.codes;
export const CLAIM_FILTER_CHOICES = filters.choices;
export type ClaimFilter = CodeOf<typeof CLAIM_FILTERS>;

export const CLAIM_LIMITS = {
  RESPONSE_WORKING_DAYS: 5,
  MAX_PHOTOS: 12,
  /** Of one answer to a question: the document and the photos together. */
  MAX_REPLY_FILES: 4,
  DESCRIPTION_MIN: 20,
  DESCRIPTION_MAX: 3000,
  MAIL_ATTEMPTS: 3,
  MAIL_WINDOW_MIN: 10,
} as const;

export const CLAIM_SHIPMENT_LIMITS = { MAX_PHOTOS: 5, MAX_RECEIPT_PHOTOS: 3 } as const;

// One batch of parts that fails on the machines of several owners.
export const BATCH_SIGNAL_WINDOW_DAYS = 90;
export const BATCH_SIGNAL_MIN_CASES = 3;
export const BATCH_SIGNAL_MIN_OWNERS = 2;
export const BATCH_SIGNAL_NOTIFICATION = "N159";

const returnStages = codes({
  SHIP: "Ждёт отправки заводом",
  RECEIVE: "В пути · ждём сервис",
  DISPUTE: "Ждём ответа завода",
  CONFIRM: "Ждём подтверждения сервиса",
  RECEIVED: "Получен",
});
/** The way of a unit that the recipient sends back. */
export const SHIPMENT_RETURN_LABELS = returnStages.labels;
export type ReturnStage = CodeOf<typeof returnStages.codes>;
export const SHIPMENT_RETURN_WORKING_DAYS = { SHIP: 3, RECEIVE: 7 } as const;

const expertiseStates = codes({
  OVERDUE: "Просрочена",
  SOON: "Срок подходит",
  UNASSIGNED: "Ждёт назначения",
  ASSIGNED: "В работе",
});
/** A factory's examinations by what is due. */
export const EXPERTISE_QUEUE_LABELS = expertiseStates.labels;
export type ExpertiseState = CodeOf<typeof expertiseStates.codes>;
