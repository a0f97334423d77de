/*
 * Defines the states of an addition in one table, from which both codes and labels are taken.
 */
import { codes } from "../text/codes";

const additionStatuses = codes({
  PENDING: "Ждёт согласования",
  APPROVED: "Согласовано",
  REJECTED: "Заказчик отказался",
  WITHDRAWN: "Отозвано",
  LAPSED: "Не согласовано — не выполнялось",
});
export const ADDITION_STATUSES = additionStatuses.codes;
export const ADDITION_STATUS_LABELS = additionStatuses.labels;
