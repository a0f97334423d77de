import { api } from "@/core/api";
import { at } from "@/core/at";
import type { ClaimPartReceiptInput } from "@/model/parts/stockBodies";
import type { ClaimCompensation, ManufacturerClaim } from "@/model/warranty/claimRecords";
import type { ClaimFulfilmentInput } from "@/model/warranty/compensationBodies";
import { type Change, useChange } from "@/ui/useChange";
import { claimGains, claimShows } from "../claimSide";
import { touchedByClaim } from "../queries";
import { compensationIn, type FollowedCompensation } from "./fulfilmentRules";

export interface CompensationFormProps {
  claim: Pick<ManufacturerClaim, "id" | "requestId">;
  item: FollowedCompensation;
  close(): void;
}

type Input = ClaimFulfilmentInput | ClaimPartReceiptInput;

/** A change of what has come of a compensation: a new day, a manager's eye, a receipt. */
export function useCompensationChange<Body extends Input = ClaimFulfilmentInput>(
  claim: CompensationFormProps["claim"],
  { id }: Pick<ClaimCompensation, "id">,
  done?: () => void,
): Change<Body> {
  const fulfilmentIn = (now: ManufacturerClaim) => compensationIn(now, id)?.fulfilment;
  return useChange<Body>({
    send: (body, { key }) =>
      api(
        at("manufacturer-claims", claim.id, "compensations", id, "action" in body ? "fulfilment" : "receive"),
        { method: "POST", body, idempotencyKey: key },
      ),
    taken: (body: Input) => {
      const side = { claim, incoming: false };
      if ("quantity" in body)
        return claimGains(
          side,
          (now) => fulfilmentIn(now)?.records,
          ({ quantity, on, reference }) =>
            quantity === body.quantity &&
            on === body.receivedOn &&
            (reference ?? "") === (body.reference ?? ""),
        );
      return claimShows(side, (now) => {
        const fulfilment = fulfilmentIn(now);
        return body.action === "ESCALATE" ? !!fulfilment?.escalatedAt : fulfilment?.dueOn === body.dueOn;
      });
    },
    refresh: [...touchedByClaim(claim.requestId), ["stock"]],
    refused: "here",
    done,
  });
}
