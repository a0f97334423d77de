import { useQueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { readAgain } from "@/core/readAgain";
import type { StockLotBlockInput } from "@/model/parts/lotBodies";
import { useChange } from "@/ui/useChange";

const STOCK = ["stock"];

export const useLotChange = (lotId: string, done?: () => void) =>
  useChange({
    send: (body: StockLotBlockInput) => api(at("stock", "lots", lotId), { method: "PATCH", body }),
    refresh: [STOCK],
    refused: "here",
    done,
  });

/** What a form about a lot needs to send and to close. */
export function useLotForm(lotId: string, close: () => void) {
  const queries = useQueryClient();
  const change = useLotChange(lotId, close);
  const cancel = () => {
    // A colleague was first, or only the answer was lost: the next decision must not start from the old figures.
    if (change.error) void readAgain(queries, STOCK);
    close();
  };
  return { change, cancel };
}
