/*
 * Pairs the decisions on quarantined parts with Russian texts, worded once as an instruction and
 * once as the outcome on a lot. Both sets go by the same QuarantineAction codes, while the next
 * steps at the end are a code set of their own.
 */
import { byCode, type CodeOf, codes } from "../text/codes";

const actions = codes({
  RESTORE: "Принять после повторного осмотра",
  RETURN_SUPPLIER: "Вернуть поставщику",
  SEND_REPAIR: "Отправить на восстановление",
  WRITE_OFF: "Списать",
});
/** What can be decided on parts in quarantine. */
export const QUARANTINE_ACTIONS = actions.codes;
export const QUARANTINE_ACTION_LABELS = actions.labels;
export type QuarantineAction = CodeOf<typeof QUARANTINE_ACTIONS>;

/** A lot on which it was decided. */
export const QUARANTINE_STATUS_LABELS = byCode<QuarantineAction, string>(
  {
    RETURN_SUPPLIER: "Возвращена поставщику",
    SEND_REPAIR: "На восстановлении",
    WRITE_OFF: "Списана",
    RESTORE: "Принята после повторного осмотра",
  },
  (code) => code,
);

/**
 * Not interchangeable with the actions: DECIDE and REINSPECT exist only here, and RETURN_SUPPLIER
 * is in both sets.
 */
const steps = codes({
  DECIDE: "Принять решение",
  RETURN_SUPPLIER: "Вернуть поставщику",
  REINSPECT: "Повторно осмотреть",
});
export const QUARANTINE_STEPS = steps.codes;
export const QUARANTINE_NEXT_STEPS = steps.labels;
