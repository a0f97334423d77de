import { at } from "@/core/at";
import { read } from "@/core/read";
import type { RequestManufacturerClaim } from "@/model/warranty/claimRecords";

/** The claim to the machine's maker that a warranty request may need before it is closed. */
export const manufacturerClaim = (requestId: string) =>
  read<RequestManufacturerClaim>(
    ["requests", "manufacturer-claim", requestId],
    at("requests", requestId, "manufacturer-claim"),
  );
