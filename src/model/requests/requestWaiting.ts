/*
 * Defines what a request may wait for and from whom. Codes and labels come from the same table, so
 * a new entry extends both.
 */
import { codes } from "../text/codes";

const waiting = codes({
  CLARIFICATION: "ответ на уточнение",
  ADDITION: "согласование запчастей и допработ",
  PARTS: "согласование запчастей",
  ACT: "приёмка работ",
});
/** What is awaited. */
export const REQUEST_WAITING_KINDS = waiting.codes;
export const REQUEST_WAITING_LABEL = waiting.labels;

const waitingSides = codes({ CUSTOMER: "Заказчик", DISPATCHER: "Диспетчер" });
/** Who is awaited. */
export const REQUEST_WAITING_SIDES = waitingSides.codes;
export const REQUEST_WAITING_SIDE = waitingSides.labels;
