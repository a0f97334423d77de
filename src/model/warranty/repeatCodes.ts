import { type CodeOf, codes } from "../text/codes";

// The words of a repair that did not hold, between the customer and the service that did it.

const kinds = codes({ PHOTO: "Фото", VIDEO: "Видео MP4", DOCUMENT: "Документ PDF" });
/** What a service can ask its customer for. */
export const WARRANTY_MATERIAL_KINDS = kinds.codes;
export const WARRANTY_MATERIAL_LABELS = kinds.labels;
export const WARRANTY_MATERIAL_CHOICES = kinds.choices;
export type WarrantyMaterialKind = CodeOf<typeof WARRANTY_MATERIAL_KINDS>;

/** Of one file. */
export const WARRANTY_MATERIAL_MAX_BYTES = 20 * 1024 * 1024;
/** The files of one upload. */
export const WARRANTY_MATERIAL_BATCH_LIMIT = 3;
/** The windows that a customer may choose from, and the works of a plan. */
export const WARRANTY_PLAN_LIMITS = { WINDOWS: 3, WORKS: 25 } as const;

const responses = codes({
  IN_PROGRESS: "Сервис взял обращение в работу",
  WAITING_MATERIALS: "Заказчику нужно предоставить материалы",
  MATERIALS_PROVIDED: "Сервису нужно проверить материалы",
});
export const WARRANTY_RESPONSES = responses.codes;
export const WARRANTY_RESPONSE_LABELS = responses.labels;

const reviews = codes({ ACCEPTED: "Принят", RETURNED: "Нужна замена" });
export const WARRANTY_REVIEWS = reviews.codes;
export const WARRANTY_REVIEW_LABELS = reviews.labels;

const checklist = codes({
  MISSING: "Не приложено",
  PENDING: "На проверке",
  ACCEPTED: "Принято",
  RETURNED: "Нужна замена",
});
/** How far each kind is that the service has asked for. */
export const WARRANTY_CHECKLIST_LABELS = checklist.labels;
export type WarrantyChecklistStatus = CodeOf<typeof checklist.codes>;

const conclusions = codes({
  SENT: "Ждёт подтверждения заказчика",
  ACCEPTED: "Заключение согласовано",
  QUESTION: "Заказчик запросил уточнение",
});
export const WARRANTY_CONCLUSIONS = conclusions.codes;
export const WARRANTY_CONCLUSION_LABELS = conclusions.labels;
