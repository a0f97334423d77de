import { api } from "@/core/api";
import { at } from "@/core/at";
import type { StockLotBlockInput } from "@/model/parts/lotBodies";
import { useChange } from "@/ui/useChange";

export const useLotChange = (lotId: string, done?: () => void) =>
  useChange({
    send: (body: StockLotBlockInput) => api(at("stock", "lots", lotId), { method: "PATCH", body }),
    refresh: { keys: [["stock"]], after: "success" },
    refused: "here",
    done,
  });
