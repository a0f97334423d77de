import { type CodeOf, codes } from "../text/codes";

const moveKinds = codes({
  RECEIPT: "Приход",
  ISSUE: "Списание в заявку",
  TRANSFER: "Перемещение",
  ADJUST: "Инвентаризация",
  RETURN: "Возврат",
});
export const STOCK_MOVE_KINDS = moveKinds.codes;
export const STOCK_MOVE_LABELS = moveKinds.labels;

const lotChecks = codes({
  PENDING: "Ждём осмотра",
  OK: "Проверено, замена не нужна",
  NEEDS_REPLACEMENT: "Требуется замена",
});
export const STOCK_LOT_CHECKS = lotChecks.codes;
export const STOCK_LOT_CHECK_LABELS = lotChecks.labels;

const custodyActions = codes({
  ISSUE: "Отметить выдачу",
  RECEIVE: "Подтвердить получение",
  REQUEST_RETURN: "Оформить возврат",
  ACCEPT_RETURN: "Принять возврат на склад",
  CORRECT_ISSUE: "Сверить и исправить выдачу",
});
/** The steps of a part from the warehouse to the engineer and back; the labels are those of their buttons. */
export const STOCK_CUSTODY_ACTIONS = custodyActions.codes;
export const STOCK_CUSTODY_ACTION_LABELS = custodyActions.labels;
export type StockCustodyAction = CodeOf<typeof STOCK_CUSTODY_ACTIONS>;

const discrepancies = codes({ SHORTAGE: "Получено меньше", WRONG_LOT: "Другая партия" });
/** What can be wrong with the parts that an engineer got for a visit. */
export const STOCK_DISCREPANCIES = discrepancies.codes;
export const STOCK_DISCREPANCY_LABELS = discrepancies.labels;
export const STOCK_DISCREPANCY_CHOICES = discrepancies.choices;
export type StockDiscrepancy = CodeOf<typeof STOCK_DISCREPANCIES>;

/** Lines of one price request for what runs low. */
export const LOW_STOCK_QUOTE_MAX_LINES = 50;
/** One export for 1C: its days, both ends counted, and its moves. */
export const STOCK_1C_MAX_DAYS = 366;
export const STOCK_1C_MAX_MOVES = 5000;
