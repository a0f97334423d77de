/*
 * Changes one lot with a PATCH and recognises in the list around its card whether the change has
 * been taken.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { StockLotBlockInput } from "@/model/parts/lotBodies";
import type { StockLot } from "@/model/parts/stockLots";
import { useChange } from "@/ui/useChange";
import { isChangedSo } from "./lotRules";
import { useLotTaken } from "./shownLots";

export function useLotChange({ id }: StockLot, done?: () => void) {
  const takenSo = useLotTaken();
  return useChange({
    send: (body: StockLotBlockInput, { key }) =>
      api(at("stock", "lots", id), {
        method: "PATCH",
        // Sent again after a lost answer, the same decision must not move the parts twice.
        body: "quantity" in body ? { ...body, operationId: key } : body,
      }),
    taken: (body) =>
      takenSo({
        id,
        // When the lot is no longer found, useLotTaken counts the change as taken too, provided
        // the lot stood in the list at the press.
        find: (lots) => lots.find((lot) => lot.id === id),
        shows: (now, before) => isChangedSo(now, before, body),
        adds: "quantity" in body,
      }),
    refresh: [["stock"]],
    refused: "here",
    done,
  });
}
