/*
 * Keeps the revision status codes and their Russian labels together in one table.
 */
import { codes } from "@/model/text/codes";

const statuses = codes({
  PENDING: "Ждёт подтверждения",
  APPROVED: "Согласована",
  REJECTED: "Отклонена",
  WITHDRAWN: "Отозвана",
});
export const ACT_REVISION_STATUSES = statuses.codes;
export const ACT_REVISION_STATUS_LABELS = statuses.labels;
