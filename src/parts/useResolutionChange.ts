import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, hasKept, type Taken } from "@/core/taken";
import type { DiscrepancyResolution, PartOrder, ReceiptDiscrepancy } from "@/model/parts/quoteRecords";
import { useChange } from "@/ui/useChange";
import { marketQuote, partQuote } from "./queries";

/** Which discrepancy, and who looks at it. */
export interface ResolutionPlace {
  /** The price request's. */
  quoteId: string;
  row: Pick<ReceiptDiscrepancy, "id" | "resolution">;
  seller: boolean;
}

interface Options<Body> {
  method: "POST" | "PATCH";
  step: "resolution" | "promise";
  /** What the resolution shows once the server has taken the step. */
  leaves(body: Body): Partial<DiscrepancyResolution>;
  done(): void;
}

/** A step between buyer and supplier about a discrepancy. */
export function useResolutionChange<Body>(
  { quoteId, row, seller }: ResolutionPlace,
  { method, step, leaves, done }: Options<Body>,
) {
  return useChange({
    send: (body: Body) => {
      const root = seller ? "parts-market" : "part-quotes";
      return api(at(root, quoteId, "receipt-discrepancies", row.id, step), { method, body });
    },
    taken: (body) => {
      const isThere = ({ order }: { order?: PartOrder | null }) => {
        const discrepancy = order?.receiptDiscrepancies?.find(({ id }) => id === row.id);
        return hasKept(discrepancy?.resolution, leaves(body));
      };
      return (
        seller ? becomes(marketQuote(quoteId), isThere) : becomes(partQuote(quoteId), isThere)
      ) as Taken;
    },
    refresh: [["part-quotes"], ["parts-market"]],
    refused: "here",
    done,
  });
}
