import { at } from "@/core/at";
import { read } from "@/core/read";

/** The claim to the machine's maker that a warranty request may need before it is closed. */
interface RequestManufacturerClaim {
  required: boolean;
  claim: { status: string } | null;
}

export const manufacturerClaim = (requestId: string) =>
  read<RequestManufacturerClaim>(
    ["requests", "manufacturer-claim", requestId],
    at("requests", requestId, "manufacturer-claim"),
  );
