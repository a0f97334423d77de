/*
 * Sends a transfer between two warehouses and tells from the part's stock rows whether it has gone
 * through.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { books, type Taken } from "@/core/taken";
import { round2 } from "@/model/money/rounding";
import type { TransferInput } from "@/model/parts/stockBodies";
import type { StockRow } from "@/model/parts/stockRecords";
import type { ChangeOptions } from "@/ui/useChange";
import { partStock } from "./queries";

/** Moves a part to another warehouse. */
export const MOVE_STOCK: Pick<ChangeOptions<TransferInput, unknown>, "send" | "taken" | "refresh"> = {
  send: (body, { key }) => api(at("stock", "transfers"), { method: "POST", body, idempotencyKey: key }),
  taken: (body) => movedAs(body),
  refresh: [["stock"]],
};

/**
 * A warehouse without a row for the part counts as holding zero, so the first delivery to it still
 * shows as growth.
 */
const quantityIn = (rows: readonly StockRow[], warehouseId: string) =>
  rows.find(({ warehouse }) => warehouse.id === warehouseId)?.quantity ?? 0;

/** It shows in both warehouses: what is there now, against what was there at the press. */
function movedAs({ fromId, toId, lines }: TransferInput): Taken {
  // One line is compared, and the list must not be empty; ReservePart sends exactly one line per
  // transfer.
  const { partId, quantity } = lines[0]!;
  return books("movement", partStock(partId), (now, before) => {
    const grownBy = (id: string) => before && round2(quantityIn(now, id) - quantityIn(before, id));
    // Both sides must fit: moving 2 from 5 to 1 needs 3 and 3 now. Rounding makes 0.3 - 0.1 equal
    // 0.2.
    return grownBy(toId) === quantity && grownBy(fromId) === -quantity ? now : undefined;
  });
}
