import { api } from "@/core/api";
import { at } from "@/core/at";
import type { ClaimPartReceiptInput } from "@/model/parts/stockBodies";
import type { ClaimCompensation, ManufacturerClaim } from "@/model/warranty/claimRecords";
import type { ClaimFulfilmentInput } from "@/model/warranty/compensationBodies";
import { type Change, useChange } from "@/ui/useChange";
import { claimShows } from "../claimSide";
import { touchedByClaim } from "../queries";
import { compensationIn, type FollowedCompensation } from "./fulfilmentRules";

export interface CompensationFormProps {
  claim: Pick<ManufacturerClaim, "id" | "requestId">;
  item: FollowedCompensation;
  close(): void;
}

type Input = ClaimFulfilmentInput | ClaimPartReceiptInput;

interface Options<Body> {
  /** Whether the compensation shows the change. */
  shows(now: ClaimCompensation, body: Body): boolean;
  done?(): void;
}

/** A change of what has come of a compensation: a new day, a manager's eye, a receipt. */
export function useCompensationChange<Body extends Input = ClaimFulfilmentInput>(
  claim: CompensationFormProps["claim"],
  { id }: Pick<ClaimCompensation, "id">,
  { shows, done }: Options<Body>,
): Change<Body> {
  return useChange<Body>({
    send: (body, { key }) =>
      api(
        at("manufacturer-claims", claim.id, "compensations", id, "action" in body ? "fulfilment" : "receive"),
        { method: "POST", body, idempotencyKey: key },
      ),
    taken: (body) =>
      claimShows({ claim, incoming: false }, (now) => {
        const item = compensationIn(now, id);
        return !!item && shows(item, body);
      }),
    refresh: [...touchedByClaim(claim.requestId), ["stock"]],
    refused: "here",
    done,
  });
}
