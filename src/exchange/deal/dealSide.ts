import type { RequestDetail } from "@/model/requests/requestDetail";

export type DealSide = "customer" | "contractor";

/** On which side of a deal the request's company stands; null without a deal. */
export function dealSide({
  contractor,
  source,
}: Pick<RequestDetail, "contractor" | "source">): DealSide | null {
  if (contractor) return "customer";
  return source ? "contractor" : null;
}
