import { api } from "@/core/api";
import { becomes } from "@/core/taken";
import { useChange } from "@/ui/useChange";
import { type ClaimServiceOrderState, claimServiceOrder } from "./serviceOrder";

/** A step of the order on a claim. `shows`: whether it shows in the order's state. */
export function useOrderStep<Body>(
  claimId: string,
  path: string,
  shows: (order: NonNullable<ClaimServiceOrderState["order"]>, body: Body) => boolean,
) {
  return useChange({
    send: (body: Body, { key }) => api(path, { method: "POST", body, idempotencyKey: key }),
    taken: (body) => becomes(claimServiceOrder(claimId), ({ order }) => !!order && shows(order, body)),
    refresh: [["requests"]],
    refused: "here",
  });
}
