import { codes } from "../text/codes";

const partSources = codes({
  STOCK: "Свой склад",
  CUSTOMER: "Запчасти заказчика",
  SUPPLIER: "У поставщика",
});
/** Where a part of a request comes from. */
export const PART_SOURCES = partSources.codes;
export const PART_SOURCE_LABELS = partSources.labels;
