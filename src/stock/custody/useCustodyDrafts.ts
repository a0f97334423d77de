import { useState } from "react";
import type { takePhoto } from "@/media/takePhoto";
import type { StockCustodyInput, StockCustodyRow } from "@/model/parts/requestStockBodies";
import type { StockDiscrepancy } from "@/model/parts/stockCodes";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";

const NO_DISCREPANCY = { kind: "SHORTAGE" satisfies StockDiscrepancy, note: "" };
const NO_INSPECTION = { damaged: "", reason: "" };

/** What is typed into a request's custody: quantities by row, and one inspection and one discrepancy at a time. */
export function useCustodyDrafts() {
  const quantities = useForm<string>({});
  const inspection = useForm(NO_INSPECTION);
  const discrepancy = useForm(NO_DISCREPANCY);
  const [inspected, setInspected] = useState<{ row: string; photoId: string | null } | null>(null);
  const [disputed, setDisputed] = useState<string | null>(null);
  return {
    quantities,
    inspection,
    discrepancy,
    inspected,
    disputed,
    inspect(row: string) {
      inspection.fill(NO_INSPECTION);
      setInspected({ row, photoId: null });
    },
    /** The user may have gone on to another row while the photo was on its way. */
    attach(row: string, photoId: string) {
      setInspected((draft) => (draft?.row === row ? { row, photoId } : draft));
    },
    dispute(row: string | null) {
      discrepancy.fill(NO_DISCREPANCY);
      setDisputed(row);
    },
    clear() {
      quantities.fill(Object.fromEntries(Object.keys(quantities.get()).map((row) => [row, ""])));
      setInspected(null);
      setDisputed(null);
    },
  };
}

/** What a row and its drafts are handed. */
export interface CustodyRowProps {
  row: StockCustodyRow;
  isVisit: boolean;
  drafts: ReturnType<typeof useCustodyDrafts>;
  change: Change<StockCustodyInput>;
  photo: Change<{ row: string; source: typeof takePhoto }>;
}
