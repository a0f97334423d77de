import { useQueryClient } from "@tanstack/react-query";
import { at } from "@/core/at";
import { readAgain } from "@/core/readAgain";
import { becomes } from "@/core/taken";
import type { StockLotBlockInput } from "@/model/parts/lotBodies";
import type { StockLot } from "@/model/parts/stockLots";
import { useChange } from "@/ui/useChange";
import { sendLotChange } from "../returns/useReturnChange";
import { stockLots } from "./lotQueries";

const STOCK = ["stock"];

type NamedLot = Pick<StockLot, "id" | "code">;

export const useLotChange = ({ id, code }: NamedLot, done?: () => void) =>
  useChange({
    send: (body: StockLotBlockInput) => sendLotChange(at("stock", "lots", id), { method: "PATCH", body }),
    taken: (body) =>
      "operationId" in body
        ? becomes(stockLots(code, undefined, false), (lots) =>
            lots.some((lot) => lot.id === id && isDecided(lot, body.operationId)),
          )
        : "repeatable",
    refresh: [STOCK],
    refused: "here",
    done,
  });

const isDecided = ({ quarantineProgress }: StockLot, operationId: string | undefined) =>
  !!quarantineProgress?.events.some((event) => event.operationId === operationId);

/** What a form about a lot needs to send and to close. */
export function useLotForm(lot: NamedLot, close: () => void) {
  const queries = useQueryClient();
  const change = useLotChange(lot, close);
  const cancel = () => {
    // A colleague was first, or only the answer was lost: the next decision must not start from the old figures.
    if (change.error) void readAgain(queries, STOCK);
    close();
  };
  return { change, cancel };
}
