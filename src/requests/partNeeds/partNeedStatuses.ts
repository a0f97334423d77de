import { codes } from "@/model/text/codes";

const statuses = codes({
  PENDING: "Ждёт диспетчера",
  QUOTED: "Запрошены цены у поставщиков",
  ISSUED: "Выдано или заказано",
  REJECTED: "Отказ",
});
export const PART_NEED_STATUSES = statuses.codes;
export const PART_NEED_STATUS_LABELS = statuses.labels;

/** Photos of the name plate or of the old part, per need. */
export const MAX_PART_NEED_PHOTOS = 3;
