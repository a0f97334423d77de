import { books } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { removeTemporary } from "@/media/removeTemporary";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { type Change, type ChangeOptions, useChange } from "@/ui/useChange";
import { manufacturerClaim, replacementReturn } from "../queries";
import type { UnitToShip } from "./claimStep";

export interface StepProps {
  requestId: string;
  claim: ManufacturerClaim;
  /** Goes to the factory under the claim. */
  unit: UnitToShip | null;
  heading: string;
  /** Closes the screen. */
  leave(): void;
}

interface Step<Input> extends Pick<ChangeOptions<Input, ManufacturerClaim>, "send" | "fields"> {
  /** Whether the claim shows the step. */
  shows(now: ManufacturerClaim, input: Input, before: ManufacturerClaim): boolean;
  /** What goes along; its copies on the phone go once the claim has it. */
  files?: readonly { uri: string }[];
  /** What the user reads after it. */
  told(now: ManufacturerClaim, input: Input): string;
}

/** One step in the life of a claim: it is told, and the screen closes. */
export function useClaimStep<Input>(
  { requestId, unit, leave }: StepProps,
  { shows, told, send, fields, files = [] }: Step<Input>,
): Change<Input> {
  // The same words with another photo are another step.
  const change = useChange<{ input: Input; files: readonly string[] }, ManufacturerClaim>({
    send: ({ input }, context) => send(input, context),
    fields,
    refresh: [
      ["requests"],
      ["manufacturer-claims"],
      ["replacement-return", requestId],
      ["commercial-warranty", requestId],
      ["fleet", "overview"],
    ],
    taken: ({ input }) => {
      type Claimed = { claim: ManufacturerClaim | null };
      const seen = ({ claim: now }: Claimed, before?: Claimed) =>
        now && before?.claim && shows(now, input, before.claim) ? now : undefined;
      const what = String(fields);
      return unit
        ? books(what, replacementReturn(requestId), seen)
        : books(what, manufacturerClaim(requestId), seen);
    },
    refused: ["Не сохранено", "Повторите"],
    done: (now, { input }) => {
      for (const { uri } of files) void removeTemporary(uri);
      void tell(now.number, told(now, input));
      leave();
    },
  });
  return { ...change, run: (input) => change.run({ input, files: files.map(({ uri }) => uri) }) };
}
