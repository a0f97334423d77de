/*
 * Runs a step on one incoming claim through `useChange`: the caller says how it is sent and how to
 * tell that it was taken, and the hook keeps the claim's detail query up to date with the answer.
 */
import { useQueryClient } from "@tanstack/react-query";
import { putAnswer } from "@/core/putAnswer";
import type { Taken } from "@/core/taken";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { type Change, type ChangeOptions, useChange } from "@/ui/useChange";
import { touchedOn } from "../claimSide";
import { incomingClaim } from "../queries";

interface Step<Input> extends Pick<ChangeOptions<Input, ManufacturerClaim>, "send" | "fields" | "refused"> {
  taken(input: Input): Taken<ManufacturerClaim>;
  done?(): void;
}

/** A step of who got the claim. The answer is the claim as it stands then. */
export function useIncomingStep<Input>(id: string, { done, ...step }: Step<Input>): Change<Input> {
  const queries = useQueryClient();
  return useChange<Input, ManufacturerClaim>({
    ...step,
    refresh: touchedOn({ incoming: true }),
    // The answer goes into the cache first, so the caller's `done` runs with the new claim already
    // there.
    done: (claim) => {
      putAnswer(queries, incomingClaim(id).queryKey, claim);
      done?.();
    },
  });
}
