import { byCode } from "@/model/text/codes";
import type { ClaimStatus } from "@/model/warranty/claimCodes";

/** A claim to the maker as the customer sees it on the page of his request. */
export interface CustomerClaimView {
  label: string;
  manufacturer: string;
  sentAt: string | null;
  /** While the maker's answer is due. */
  deadlineAt: string | null;
  decidedAt: string | null;
  outcome: "ACCEPTED" | "REJECTED" | null;
}

interface Claim extends Pick<CustomerClaimView, "sentAt" | "deadlineAt" | "decidedAt"> {
  status: ClaimStatus;
  manufacturerName: string;
}

const LABELS = byCode<Exclude<ClaimStatus, "DRAFT">, string>(
  {
    SENT: "Гарантия: рекламация у производителя, ждём ответа",
    INFO_REQUESTED: "Гарантия: производитель запросил дополнительные данные",
    ACCEPTED: "Гарантия: производитель признал гарантийный случай",
    REJECTED: "Гарантия: производитель не признал гарантийный случай",
    WITHDRAWN: "Ремонт выполнен как коммерческий",
  },
  (code) => code,
);

/** Nothing of a claim that has not been sent. */
export function customerClaim(claim: Claim): CustomerClaimView | null {
  const { status, manufacturerName, sentAt, deadlineAt, decidedAt } = claim;
  if (status === "DRAFT") return null;
  return {
    label: LABELS[status],
    manufacturer: manufacturerName,
    sentAt,
    deadlineAt: status === "SENT" ? deadlineAt : null,
    decidedAt,
    outcome: status === "ACCEPTED" || status === "REJECTED" ? status : null,
  };
}
