import { useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { putAnswer } from "@/core/putAnswer";
import { becomes } from "@/core/taken";
import { useChange } from "@/ui/useChange";
import { type ClaimServiceOrderState, claimServiceOrder } from "./serviceOrder";

/** A step of the order on a claim. `shows`: whether it shows in the order's state. */
export function useOrderStep<Body>(
  claimId: string,
  path: string,
  shows: (order: NonNullable<ClaimServiceOrderState["order"]>, body: Body) => boolean,
) {
  const queries = useQueryClient();
  const state = claimServiceOrder(claimId);
  return useChange({
    send: (body: Body, { key }) =>
      api<ClaimServiceOrderState>(path, { method: "POST", body, idempotencyKey: key }),
    taken: (body) => becomes(state, ({ order }) => !!order && shows(order, body)),
    refresh: [state.queryKey, ["requests"]],
    refused: "here",
    done: (answer) => putAnswer(queries, state.queryKey, answer),
  });
}
