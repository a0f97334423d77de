import { type CodeOf, codes } from "@/model/text/codes";

/** How far a claim to a machine's maker is. */
const statuses = codes({
  DRAFT: "Черновик",
  SENT: "Отправлена, ждём ответа",
  INFO_REQUESTED: "Производитель запросил данные",
  ACCEPTED: "Принята производителем",
  REJECTED: "Отклонена производителем",
  WITHDRAWN: "Отозвана",
});
export const CLAIM_STATUSES = statuses.codes;
export const CLAIM_STATUS_LABELS = statuses.labels;
export type ClaimStatus = CodeOf<typeof CLAIM_STATUSES>;
