/*
 * Pairs each failure cause and claim verdict code with its Russian label. The enums in claims.ts
 * are built from these codes, so adding or removing one changes what those schemas accept.
 */
import { type CodeOf, codes } from "../text/codes";

const failureCauses = codes({
  MANUFACTURING_DEFECT: "Производственный дефект",
  NORMAL_WEAR: "Естественный износ",
  OPERATION_VIOLATION: "Нарушение условий эксплуатации",
  UNDETERMINED: "Не установлена",
});
export const FAILURE_CAUSES = failureCauses.codes;
export const FAILURE_CAUSE_LABELS = failureCauses.labels;
export type FailureCause = CodeOf<typeof FAILURE_CAUSES>;

const claimVerdicts = codes({ ACCEPTED: "Признана гарантийной", REJECTED: "Отклонена" });
export const CLAIM_VERDICTS = claimVerdicts.codes;
export const CLAIM_VERDICT_LABELS = claimVerdicts.labels;
