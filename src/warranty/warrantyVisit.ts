import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ClaimStatus } from "@/model/warranty/claimCodes";

/** A visit under the maker's warranty, on which the service, the fleet and the factory agree. */
export interface WarrantyVisit {
  startsAt: string;
  withdrawnAt: string | null;
  factoryDecision: "APPROVE" | "DECLINE" | null;
  /** None while the claim has not been sent to the factory. */
  claimStatus: ClaimStatus | null;
  /** The request made for a crew from outside the company. */
  crewRequestId: string | null;
}

export const warrantyVisit = (requestId: string) => {
  const path = at("requests", requestId, "warranty-visit");
  return read<{ visit: WarrantyVisit | null }>(["warranty-visits", path], path);
};
