import { type CodeOf, codes } from "../text/codes";

/** Who pays for a repair that repeats an earlier one. */
export const { codes: REPAIR_REPEAT_WARRANTIES, labels: REPAIR_REPEAT_WARRANTY_LABELS } = codes({
  COVERED: "По гарантии",
  PARTIAL: "Частично по гарантии",
  PAID: "По отдельной смете",
  UNKNOWN: "Решение по гарантии ожидается",
});
export type RepairRepeatWarranty = CodeOf<typeof REPAIR_REPEAT_WARRANTIES>;

/** Whether what was decided after a repeat has helped. */
export const {
  codes: REPAIR_VERIFICATION_OUTCOMES,
  labels: REPAIR_VERIFICATION_LABELS,
  choices: REPAIR_VERIFICATION_CHOICES,
} = codes({
  EFFECTIVE: "Решение помогло",
  REPEATED: "Дефект повторился · нужен новый разбор",
  INCONCLUSIVE: "Нужна дополнительная проверка",
});
export type RepairVerificationOutcome = CodeOf<typeof REPAIR_VERIFICATION_OUTCOMES>;
