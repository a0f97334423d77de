import { type Taken, taken } from "@/core/taken";
import { round2 } from "@/model/money/rounding";
import type { TransferInput } from "@/model/parts/stockBodies";
import type { StockRow } from "@/model/parts/stockRecords";
import { partStock } from "./queries";

const quantityIn = (rows: readonly StockRow[], warehouseId: string) =>
  rows.find(({ warehouse }) => warehouse.id === warehouseId)?.quantity ?? 0;

/** A transfer of one part shows in both warehouses: what is there now, against what was there at the press. */
export const movedAs = ({ fromId, toId, lines }: TransferInput, partId: string): Taken<unknown> =>
  taken(partStock(partId), (now, before) => {
    const grownBy = (id: string) => before && round2(quantityIn(now, id) - quantityIn(before, id));
    const moved = lines.find((line) => line.partId === partId)?.quantity ?? 0;
    return grownBy(toId) === moved && grownBy(fromId) === -moved ? now : undefined;
  });
