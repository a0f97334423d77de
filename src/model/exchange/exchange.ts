import { type CodeOf, codes } from "../text/codes";

const listingModes = codes({
  OFFERS: {
    title: "Собрать предложения",
    hint: "Исполнители предлагают цену и срок, вы выбираете",
  },
  FIXED_PRICE: {
    title: "Фиксированная цена",
    hint: "Исполнители откликаются на вашу цену. Вы выбираете, кому передать заявку",
  },
});
export const LISTING_MODES = listingModes.codes;
export const LISTING_MODE_LABELS = listingModes.labels;
export type ListingMode = CodeOf<typeof LISTING_MODES>;

export const LISTING_STATUSES = ["OPEN", "AWARDED", "WITHDRAWN"] as const;
export type ListingStatus = CodeOf<typeof LISTING_STATUSES>;

const offerStatuses = codes({
  ACTIVE: "Отклик отправлен",
  WITHDRAWN: "Отклик отозван",
  ACCEPTED: "Выбран исполнителем",
  REJECTED: "Выбран другой исполнитель",
});
export const OFFER_STATUSES = offerStatuses.codes;
export const OFFER_STATUS_LABELS = offerStatuses.labels;

/** How the request list narrows down to the exchange. */
const exchangeFilters = codes({
  listed: "На бирже",
  noOffers: "На общей бирже без откликов",
  contracted: "У исполнителя",
  review: "Ждут приёмки",
  incoming: "Получены с биржи",
});
export const EXCHANGE_FILTERS = exchangeFilters.codes;
export const EXCHANGE_FILTER_LABELS = exchangeFilters.labels;
export type ExchangeFilter = CodeOf<typeof EXCHANGE_FILTERS>;

const offerSorts = codes({
  price: "Дешевле",
  rating: "Выше оценка",
  start: "Раньше начнёт",
  brand: "Подходит по марке",
});
export const OFFER_SORTS = offerSorts.codes;
export const OFFER_SORT_LABELS = offerSorts.labels;
export const OFFER_SORT_CHOICES = offerSorts.choices;
export type OfferSort = CodeOf<typeof OFFER_SORTS>;

/** A change of price or date that a contractor proposes for a running deal. */
const contractChangeStatuses = codes({
  PENDING: "Ждёт решения заказчика",
  ACCEPTED: "Согласовано",
  REJECTED: "Отклонено",
  WITHDRAWN: "Отозвано",
});
export const CONTRACT_CHANGE_STATUSES = contractChangeStatuses.codes;
export const CONTRACT_CHANGE_STATUS_LABELS = contractChangeStatuses.labels;

/** A contractor's complaint about a review. */
const complaintStatuses = codes({
  OPEN: "На рассмотрении у владельца платформы",
  ACCEPTED: "Принята — отзыв скрыт",
  DISMISSED: "Отклонена — отзыв остаётся",
});
export const COMPLAINT_STATUSES = complaintStatuses.codes;
export const COMPLAINT_STATUS_LABELS = complaintStatuses.labels;

// A customer's own service may become its priority service by an invitation. It then sees each new listing
// alone for a while: the priority window.

const priorityInvitations = codes({
  PENDING: "Ждёт подтверждения",
  EXPIRED: "Ссылка истекла",
  CONNECTED: "Связь подтверждена",
  DISABLED: "Приоритет отключён",
  REVOKED: "Приглашение отозвано",
});
export const PRIORITY_INVITATIONS = priorityInvitations.codes;
export const PRIORITY_INVITATION_LABELS = priorityInvitations.labels;
export type PriorityInvitation = CodeOf<typeof PRIORITY_INVITATIONS>;

export const PRIORITY_INVITATION_EVENT_LABELS = codes({
  COPIED: "Действующая ссылка запрошена для копирования",
  ISSUED: "Приглашение выпущено",
  REISSUED: "Приглашение перевыпущено",
  REVOKED: "Приглашение отозвано",
  CONFIRMED: "Заказчик подтвердил связь",
  DISABLED: "Заказчик отключил приоритет",
}).labels;

/** How a priority window ended. */
export const PRIORITY_WINDOW_END_LABELS = codes({
  ACTIVE: "Первое окно открыто",
  EXPIRED: "Открылась общая биржа по сроку",
  DECLINED: "Сервис отказался",
  OPENED_BY_CUSTOMER: "Заказчик открыл общую биржу",
  WITHDRAWN: "Заказчик снял заявку",
  AWARDED: "Исполнитель выбран",
}).labels;

const declineReasons = codes({
  NO_ENGINEER: "Нет свободного инженера",
  NO_PART: "Нет нужной детали",
  OUTSIDE_AREA: "Объект вне зоны выезда",
  UNSUPPORTED_WORK: "Работы вне специализации",
  OTHER: "Другая причина",
});
export const PRIORITY_DECLINE_REASONS = declineReasons.codes;
export const PRIORITY_DECLINE_REASON_LABELS = declineReasons.labels;
export const PRIORITY_DECLINE_CHOICES = declineReasons.choices;
export type PriorityDeclineReason = CodeOf<typeof PRIORITY_DECLINE_REASONS>;

export function isPriorityDeclineReason(value: string | null): value is PriorityDeclineReason {
  return PRIORITY_DECLINE_REASONS.some((reason) => reason === value);
}

/** The token of a pasted invitation link, which carries it after "#", or of the bare token. */
export function priorityInviteToken(text: string): string {
  return /(?:^|#)([0-9a-f]{48})$/.exec(text.trim())?.[1] ?? "";
}

export const EXCHANGE_LIMITS = {
  /** How long a new listing takes offers unless the customer chooses otherwise. */
  DEFAULT_OFFERS_HOURS: 24,
  MAX_OFFERS_HOURS: 14 * 24,
  /** Roubles. */
  MAX_PRICE: 100_000_000,
  MAX_DURATION_HOURS: 2000,
  MAX_COMMENT_LENGTH: 1000,
} as const;

/** Said to either side of a deal until the customer has paid in advance. */
export const CONTACTS_AFTER_PREPAYMENT = {
  contractor: "Контакт на объекте и телефоны заказчика откроются, когда поступит его предоплата",
  customer: "Телефоны исполнителя и инженера откроются, когда поступит ваша предоплата",
} as const;

// The platform's server applies the rest; the app reads none of it.

export const REVIEW_EDIT_DAYS = 7;

/** The end of the time in which a review may be changed. */
export function reviewEditableUntil(createdAt: Date | string): Date {
  return new Date(new Date(createdAt).getTime() + REVIEW_EDIT_DAYS * 24 * 3_600_000);
}

export const EXCHANGE_EMPTY_REMINDER_HOURS = 2;
export const EXCHANGE_EXTENSION_HOURS = 24;

export const EXCHANGE_NOTIFICATION_CODES = [
  "N13",
  "N14",
  "N15",
  "N16",
  "N17",
  "N18",
  "N19",
  "N20",
  "N21",
  "N22",
  "N23",
  "N24",
  "N25",
  "N26",
  "N171",
] as const;

export function isExchangeNotification(code: string): boolean {
  return EXCHANGE_NOTIFICATION_CODES.some((known) => known === code);
}
