import { type UseQueryResult, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import type { PartOrder } from "@/model/parts/quoteRecords";
import type { Warehouse } from "@/model/parts/stockRecords";
import { warehouses } from "@/stock/queries";

/** Where the parts of an order are received, and from where they go back. */
export interface ReceivingWarehouse {
  /** The ones to choose from. */
  all: UseQueryResult<Warehouse[]>;
  id: string | undefined;
  choose(id: string): void;
  /** The lots that parts go back from, by the line of the price request. */
  lots: Lots;
  chooseLots(lots: Lots): void;
}

type Lots = Readonly<Record<string, string | undefined>>;

const NO_LOTS = { warehouseId: "", lots: {} };

export function useReceivingWarehouse({ warehouse }: PartOrder, enabled: boolean): ReceivingWarehouse {
  const all = useQuery({
    ...warehouses(),
    enabled,
    select: (known) => known.filter(({ isActive }) => isActive),
  });
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [chosen, setChosen] = useState<{ warehouseId: string; lots: Lots }>(NO_LOTS);
  const id = chosenId ?? warehouse?.id ?? all.data?.[0]?.id;
  return {
    all,
    id,
    choose: (warehouseId) => {
      setChosenId(warehouseId);
      setChosen(NO_LOTS);
    },
    // A receipt may also have changed the warehouse, in which these lots are not.
    lots: chosen.warehouseId === id ? chosen.lots : NO_LOTS.lots,
    chooseLots: (lots) => setChosen({ warehouseId: id ?? "", lots }),
  };
}
