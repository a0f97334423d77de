/*
 * Sends each change to the fulfilment of a compensation and recognises from the claim whether it
 * has arrived. The figures the user saw travel with the step, so that the server can compare them
 * with its own. Afterwards the claim's queries and the stock are refreshed, since a part receipt
 * changes both.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { ClaimCompensation, ManufacturerClaim } from "@/model/warranty/claimRecords";
import { type Change, useChange } from "@/ui/useChange";
import { useFormVersion } from "@/ui/useFormVersion";
import { claimGains, claimShows } from "../claimSide";
import { manufacturerClaim, touchedByClaim } from "../queries";
import {
  asSeen,
  compensationIn,
  type FollowedCompensation,
  type FulfilmentStep,
  type SeenFigures,
} from "./fulfilmentRules";

export interface CompensationFormProps {
  claim: Pick<ManufacturerClaim, "id" | "requestId">;
  /**
   * The forms read the fulfilment without a check, so only an item that has one may be passed.
   */
  item: FollowedCompensation;
  /**
   * Serves both for cancelling and as the callback after a successful change.
   */
  close(): void;
}

/** A change of what has come of a compensation: a new day, a manager's eye, a receipt. */
export function useCompensationChange(
  claim: CompensationFormProps["claim"],
  { id }: Pick<ClaimCompensation, "id">,
  done?: () => void,
): Change<FulfilmentStep> {
  const fulfilmentIn = (now: ManufacturerClaim | null) => now && compensationIn(now, id)?.fulfilment;
  // These figures are the version: the server knows no other one here.
  const withSeen = useFormVersion(manufacturerClaim(claim.requestId), ({ claim: now }) => {
    const { received = 0, dueOn = null } = fulfilmentIn(now) ?? {};
    // Only these two figures, in a fixed order, make up the version. A new escalation or a changed
    // history leaves the string as it was.
    const seen: SeenFigures = { received, dueOn };
    return { version: JSON.stringify(seen), sent: seen };
  });
  return useChange<FulfilmentStep>({
    // The version comes back as text and is parsed into the figures for asSeen. Steps with an
    // action go to "fulfilment"; a part receipt has none and goes to "receive".
    send: (step, { key }) =>
      withSeen((seen = "{}") =>
        api(
          at(
            "manufacturer-claims",
            claim.id,
            "compensations",
            id,
            "action" in step ? "fulfilment" : "receive",
          ),
          { method: "POST", body: asSeen(step, JSON.parse(seen)), idempotencyKey: key },
        ),
      ),
    taken: (body) => {
      const side = { claim, incoming: false };
      // Both kinds of receipt carry a quantity, and no other step does. They have no id yet, so
      // quantity, day and reference identify the booking; a missing reference equals an empty one.
      if ("quantity" in body)
        return claimGains(
          `receipt for ${id}`,
          side,
          (now) => fulfilmentIn(now)?.records,
          ({ quantity, on, reference }) =>
            quantity === body.quantity &&
            on === body.receivedOn &&
            (reference ?? "") === (body.reference ?? ""),
        );
      return claimShows(side, (now) => {
        const fulfilment = fulfilmentIn(now);
        // For a withdrawn day body.dueOn is null. A missing fulfilment gives undefined, which is
        // not equal to null and so does not pass for success.
        return body.action === "ESCALATE" ? !!fulfilment?.escalatedAt : fulfilment?.dueOn === body.dueOn;
      });
    },
    refresh: [...touchedByClaim(claim.requestId), ["stock"]],
    refused: "here",
    done,
  });
}
